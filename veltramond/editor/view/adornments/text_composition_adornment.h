#pragma once

#include "veltramond/editor/view/adornments/spacer_adornment_managers.h"
#include "veltramond/platform/input/text_composition.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"

#include <memory>
#include <utility>

namespace veltramond::ui {
class TextLayout;
}

namespace veltramond::editor {

class EditorView;

/// Makes room in a line for what an input method composes there, in place of the selected text.
class TextCompositionTag final : public Object, public IIntraTextSpacerTag {
    CLASS(TextCompositionTag, Object)
public:
    TextCompositionTag(Value key, platform::TextComposition composition, std::shared_ptr<const ui::TextLayout> layout,
                       platform::Size size, double baseline, double drop)
        : key(std::move(key)),
          composition(std::move(composition)),
          layout(std::move(layout)),
          size(size),
          baseline(baseline),
          drop(drop) {}

    Value Key() const override { return key; }
    platform::Size Size() const override { return size; }
    double Baseline() const override { return baseline; }
    bool HidesText() const override { return true; }

    const platform::TextComposition& Composition() const { return composition; }
    const ui::TextLayout& Layout() const { return *layout; }
    /// From the top of the line to that of the layout.
    double Drop() const { return drop; }

private:
    Value key;
    platform::TextComposition composition;
    std::shared_ptr<const ui::TextLayout> layout;
    platform::Size size;
    double baseline;
    double drop;
};

/// Puts what an input method composes at each caret of a view, where it will stand. Part of its view.
class TextCompositionTagger final : public text::CollectionTagger<IIntraTextSpacerTag> {
    CLASS(TextCompositionTagger, text::CollectionTagger<IIntraTextSpacerTag>)
public:
    explicit TextCompositionTagger(EditorView& view);

    void Show(const platform::TextComposition& composition);
    /// Whether a composition stands in place of this selected text.
    bool Replaces(const text::TextPositionRange& selected) const { return Count() > 0 && CanReplace(selected); }
    /// How far the carets stand before the end of it.
    double WidthBehindCaret() const { return widthBehindCaret; }

protected:
    void OnConstructed() override;
    void OnClosed() override { subscriptions.clear(); }

private:
    /// What goes over several lines stays in view until the text is there.
    static bool CanReplace(const text::TextPositionRange& selected) {
        return !selected.IsZeroLength() && selected.startPosition.line == selected.endPosition.line;
    }

    EditorView& view;
    double widthBehindCaret = 0;
    std::vector<Subscription> subscriptions;
};

class TextCompositionAdornmentManager final : public IntraTextAdornmentManagerBase<TextCompositionTag> {
    CLASS(TextCompositionAdornmentManager, IntraTextAdornmentManagerBase<TextCompositionTag>)
public:
    explicit TextCompositionAdornmentManager(TextView& view)
        : IntraTextAdornmentManagerBase(view, AdornmentLayerDefinitions::CollapsedRegion(), false) {}

protected:
    void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                      const text::TagSnapshotRange<TextCompositionTag>& tagRange, const TextBounds& bounds) override;
};

}  // namespace veltramond::editor
