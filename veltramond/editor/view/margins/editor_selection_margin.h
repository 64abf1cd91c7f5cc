#pragma once

#include "veltramond/editor/view/margins/line_selection_margin.h"

namespace veltramond::editor {

/// Marks the lines that were changed since the document was saved.
class EditorSelectionMargin final : public LineSelectionMargin {
    CLASS(EditorSelectionMargin, LineSelectionMargin)
public:
    explicit EditorSelectionMargin(EditorView& view);

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;

protected:
    Size MeasureOverride(Size available) override;
};

}  // namespace veltramond::editor
