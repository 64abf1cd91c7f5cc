#pragma once

#include "veltramond/editor/marks/delimiter_highlight_tagger.h"
#include "veltramond/editor/marks/squiggle_tag.h"
#include "veltramond/editor/view/adornments/decoration_adornment_manager.h"

#include <map>

namespace veltramond::editor {

/// Draws a box behind each marked delimiter.
class DelimiterHighlightAdornmentManager final : public DecorationAdornmentManagerBase<IDelimiterHighlightTag> {
    CLASS(DelimiterHighlightAdornmentManager, DecorationAdornmentManagerBase<IDelimiterHighlightTag>)
public:
    explicit DelimiterHighlightAdornmentManager(TextView& view)
        : DecorationAdornmentManagerBase(view, AdornmentLayerDefinitions::Highlight(), false) {}

protected:
    void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                      const text::TagSnapshotRange<IDelimiterHighlightTag>& tagRange, const TextBounds& bounds) override;
};

/// Draws a wavy line below each mistake.
class SquiggleAdornmentManager final : public DecorationAdornmentManagerBase<ISquiggleTag> {
    CLASS(SquiggleAdornmentManager, DecorationAdornmentManagerBase<ISquiggleTag>)
public:
    explicit SquiggleAdornmentManager(TextView& view)
        : DecorationAdornmentManagerBase(view, AdornmentLayerDefinitions::Squiggle(), false) {}

protected:
    void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                      const text::TagSnapshotRange<ISquiggleTag>& tagRange, const TextBounds& bounds) override;

private:
    void Draw(TextViewDrawContext& context, const Adornment& adornment) const;
};

/// Draws thin lines at the tab stops in the indent of each line, so that blocks line up. They go on through empty lines.
class IndentationGuideAdornmentManager final : public AdornmentManagerBase {
    CLASS(IndentationGuideAdornmentManager, AdornmentManagerBase)
public:
    explicit IndentationGuideAdornmentManager(TextView& view)
        : AdornmentManagerBase(view, AdornmentLayerDefinitions::Guides(), false) {}

protected:
    void OnConstructed() override;
    void OnIsActiveChanged() override { View().InvalidateRender(); }
    void OnClosed() override;

private:
    void OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments);
    /// The indent of the text above an empty line.
    int GetInheritedIndentAmount(const ITextViewLine& viewLine) const;
    void Draw(TextViewDrawContext& context) const;

    Ref<Adornment> guides;
    /// In blanks, of the lines that are laid out.
    std::map<const ITextViewLine*, int> indentAmounts;
    Subscription layout;
};

}  // namespace veltramond::editor
