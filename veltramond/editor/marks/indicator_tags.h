#pragma once

#include "veltramond/base/notify.h"
#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/text/lexing/tagging/tag_range.h"

namespace veltramond::editor {

class ITextViewLine;
class TextViewDrawContext;

/// A sign beside a line that belongs to its text, such as a bookmark.
class IIndicatorTag {
    INTERFACE(IIndicatorTag)
public:
    virtual ~IIndicatorTag() = default;
    /// What a tip says about it; null for no tip.
    virtual const Ref<IContentProvider>& ContentProvider() const = 0;
    virtual void SetContentProvider(Ref<IContentProvider> value) = 0;
    /// Whatever its owner wants to find there.
    virtual const Value& Tag() const = 0;
    virtual void SetTag(Value value) = 0;

    /// The bounds are those of the line in the margin.
    virtual void DrawGlyph(TextViewDrawContext& context, const ITextViewLine& viewLine,
                           const text::TagSnapshotRange<IIndicatorTag>& tagRange, const Rect& bounds) = 0;
};

class IndicatorTagBase : public base::ObservableObject, public IIndicatorTag {
    CLASS(IndicatorTagBase, base::ObservableObject)
public:
    const Ref<IContentProvider>& ContentProvider() const override { return contentProvider; }
    void SetContentProvider(Ref<IContentProvider> value) override { contentProvider = std::move(value); }
    const Value& Tag() const override { return tag; }
    void SetTag(Value value) override { tag = std::move(value); }
    virtual Size GlyphSize() const { return {16, 16}; }

protected:
    /// Where a glyph of that size stands, in the middle of the bounds and on whole units.
    Rect GetGlyphBounds(const Rect& bounds) const;

private:
    Ref<IContentProvider> contentProvider;
    Value tag;
};

/// An indicator that gives its text another look, too.
class IndicatorClassificationTagBase : public IndicatorTagBase, public text::IClassificationTag {
    CLASS(IndicatorClassificationTagBase, IndicatorTagBase)
};

class BookmarkIndicatorTag final : public IndicatorTagBase {
    CLASS(BookmarkIndicatorTag, IndicatorTagBase)
public:
    bool IsEnabled() const { return isEnabled; }
    void SetIsEnabled(bool value) { SetProperty(isEnabled, value, u"IsEnabled"); }
    void DrawGlyph(TextViewDrawContext& context, const ITextViewLine& viewLine,
                   const text::TagSnapshotRange<IIndicatorTag>& tagRange, const Rect& bounds) override;

private:
    bool isEnabled = true;
};

class BreakpointIndicatorTag final : public IndicatorClassificationTagBase {
    CLASS(BreakpointIndicatorTag, IndicatorClassificationTagBase)
public:
    bool IsEnabled() const { return isEnabled; }
    void SetIsEnabled(bool value) { SetProperty(isEnabled, value, u"IsEnabled"); }
    const Ref<text::IClassificationType>& ClassificationType() const override;
    void DrawGlyph(TextViewDrawContext& context, const ITextViewLine& viewLine,
                   const text::TagSnapshotRange<IIndicatorTag>& tagRange, const Rect& bounds) override;

private:
    bool isEnabled = true;
};

/// Where a program that is being debugged stands.
class CurrentStatementIndicatorTag final : public IndicatorClassificationTagBase {
    CLASS(CurrentStatementIndicatorTag, IndicatorClassificationTagBase)
public:
    const Ref<text::IClassificationType>& ClassificationType() const override;
    void DrawGlyph(TextViewDrawContext& context, const ITextViewLine& viewLine,
                   const text::TagSnapshotRange<IIndicatorTag>& tagRange, const Rect& bounds) override;
};

}  // namespace veltramond::editor
