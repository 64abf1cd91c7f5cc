#pragma once

#include "veltramond/editor/view/margins/editor_view_margin.h"

namespace veltramond::editor {

/// Marks the lines that go on in the next row.
class EditorWordWrapGlyphMargin final : public EditorViewMargin {
    CLASS(EditorWordWrapGlyphMargin, EditorViewMargin)
public:
    explicit EditorWordWrapGlyphMargin(EditorView& view);

    void Draw(TextViewDrawContext& context) override;
    void UpdateVisibility() override;

    static void DrawGlyph(TextViewDrawContext& context, const Rect& bounds, const Ref<const platform::Brush>& brush);
};

}  // namespace veltramond::editor
