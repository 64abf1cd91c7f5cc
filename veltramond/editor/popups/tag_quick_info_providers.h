/*
 * Declares three providers that open quick info tips for tags: on wavy lines, on signs in the
 * indicator margin and on folded regions. They share one shape: a GetContext override wraps the
 * tag found in a TagContext, and the matching Open receives that context in its own type. Contexts
 * compare by value, which lets an open tip be recognised as being about the same thing. Which
 * GetContext overload does the work depends on whether the tag is found by text offset or by a hit
 * test.
 */
#pragma once

#include "veltramond/editor/marks/indicator_tags.h"
#include "veltramond/editor/marks/squiggle_tag.h"
#include "veltramond/editor/popups/quick_info_provider.h"
#include "veltramond/editor/view/lines/spacer_tags.h"

namespace veltramond::editor {

/// A tag with its place: the same tag is the same thing.
template <class Tag>
struct TagContext {
    text::TagSnapshotRange<Tag> tagRange;
    bool operator==(const TagContext&) const = default;
};
using IndicatorTagContext = TagContext<IIndicatorTag>;
using CollapsedRegionContext = TagContext<IIntraTextSpacerTag>;
using SquiggleTagContext = TagContext<ISquiggleTag>;

/// Says what is wrong where the text has a wavy line.
class SquiggleTagQuickInfoProvider final : public QuickInfoProvider<SquiggleTagContext> {
    CLASS(SquiggleTagQuickInfoProvider, QuickInfoProvider<SquiggleTagContext>)
public:
    explicit SquiggleTagQuickInfoProvider(std::u16string key = u"SquiggleTag") : QuickInfoProvider(std::move(key)) {}

    using QuickInfoProviderBase::GetContext;
    // Overriding one overload hides the others of that name, so the using declaration above keeps
    // the base's hit test overload callable on this type.
    Value GetContext(EditorView& view, int32_t offset) override;

protected:
    bool Open(EditorView& view, const SquiggleTagContext& context) override;
};

/// Says what the signs beside the lines mean.
class IndicatorQuickInfoProvider final : public QuickInfoProvider<IndicatorTagContext> {
    CLASS(IndicatorQuickInfoProvider, QuickInfoProvider<IndicatorTagContext>)
public:
    explicit IndicatorQuickInfoProvider(std::u16string key = u"Indicator") : QuickInfoProvider(std::move(key)) {}

    Value GetContext(const HitTestResult& hitTestResult) override;
    // A sign is found by the margin and line under the pointer; an offset in the text alone never
    // yields one.
    Value GetContext(EditorView&, int32_t) override { return {}; }

protected:
    bool Open(EditorView& view, const IndicatorTagContext& context) override;
};

/// Shows what a folded region hides.
class CollapsedRegionQuickInfoProvider : public QuickInfoProvider<CollapsedRegionContext> {
    CLASS(CollapsedRegionQuickInfoProvider, QuickInfoProvider<CollapsedRegionContext>)
public:
    // The provider is ordered after the key SquiggleTag, which is the default key of the provider
    // for wavy lines.
    explicit CollapsedRegionQuickInfoProvider(std::u16string key = u"CollapsedRegion");

    bool IsSyntaxHighlightingEnabled() const { return isSyntaxHighlightingEnabled; }
    // Read each time content is made, so a change affects the next tip and not one that is already
    // open.
    void SetIsSyntaxHighlightingEnabled(bool value) { isSyntaxHighlightingEnabled = value; }

    Value GetContext(const HitTestResult& hitTestResult) override;
    Value GetContext(EditorView&, int32_t) override { return {}; }

protected:
    bool Open(EditorView& view, const CollapsedRegionContext& context) override;
    // Derived classes may replace what is shown. Returning null makes Open return false without
    // creating a session.
    virtual Ref<platform::FrameworkElement> GetContent(EditorView& view, const text::TextSnapshotRange& snapshotRange);

private:
    bool isSyntaxHighlightingEnabled = true;
};

}  // namespace veltramond::editor

VALUE_TYPE(veltramond::editor::SquiggleTagContext, u"SquiggleTagContext")
VALUE_TYPE(veltramond::editor::IndicatorTagContext, u"IndicatorTagContext")
VALUE_TYPE(veltramond::editor::CollapsedRegionContext, u"CollapsedRegionContext")
