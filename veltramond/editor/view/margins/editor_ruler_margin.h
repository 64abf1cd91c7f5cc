#pragma once

#include "veltramond/editor/view/margins/editor_view_margin.h"

namespace veltramond::editor {

/// Counts the columns above the text.
class EditorRulerMargin final : public EditorViewMargin {
    CLASS(EditorRulerMargin, EditorViewMargin)
public:
    explicit EditorRulerMargin(EditorView& view);

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;
};

}  // namespace veltramond::editor
