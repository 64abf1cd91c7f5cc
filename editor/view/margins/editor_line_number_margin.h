/*
 * Declares the margin for line numbers, which measures and draws itself and builds on
 * LineSelectionMargin for the rest.
 */
#pragma once

#include "editor/view/margins/line_selection_margin.h"
#include "editor/view/text_view_line_number_provider.h"

namespace veltramond::editor {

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
    platform::Font GetFont() const;
    Ref<ITextViewLineNumberProvider> GetLineNumberProvider() const;
    double MeasureWidth() const;

    // Kept as a member so that listening to layouts lasts as long as the margin and ends with it.
    Subscription textAreaLayout;
};

}  // namespace veltramond::editor
