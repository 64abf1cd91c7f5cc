#pragma once

#include "veltramond/editor/view/margins/line_selection_margin.h"
#include "veltramond/editor/view/text_view_line_number_provider.h"

namespace veltramond::editor {

/// The line numbers of a view, as its margin shows them on the screen or on paper.
class LineNumbers {
public:
    explicit LineNumbers(TextView& view);

    /// From the control's own settings, the style of line numbers, or that of plain text.
    platform::Font font;

    /// Of the number that needs the most room.
    double Width() const;
    /// Each number stands on the baseline of its line.
    void Draw(TextViewDrawContext& context, double right, Color color) const;

private:
    TextView& view;
    Ref<ITextViewLineNumberProvider> provider;
};

/// Shows the number of each document line.
class EditorLineNumberMargin final : public LineSelectionMargin {
    CLASS(EditorLineNumberMargin, LineSelectionMargin)
public:
    explicit EditorLineNumberMargin(EditorView& view);

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;

private:
    double MeasureWidth() const;

    Subscription textAreaLayout;
};

}  // namespace veltramond::editor
