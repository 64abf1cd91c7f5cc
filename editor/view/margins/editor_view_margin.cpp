/*
 * Holds what the editor's margins share and the factory for the default set. A margin takes its
 * view, key, placement and orderings in the constructor and settles its visibility in
 * OnConstructed. The factory makes new margins on each call.
 */
#include "editor/view/margins/editor_view_margin.h"

#include "editor/view/margins/editor_indicator_margin.h"
#include "editor/view/margins/editor_line_number_margin.h"
#include "editor/view/margins/editor_outlining_margin.h"
#include "editor/view/margins/editor_ruler_margin.h"
#include "editor/view/margins/editor_selection_margin.h"
#include "editor/view/margins/editor_word_wrap_glyph_margin.h"

namespace veltramond::editor {

EditorViewMargin::EditorViewMargin(EditorView& view, std::u16string_view key, EditorViewMarginPlacement placement,
                                   std::vector<text::Ordering> orderings)
    : view(view), key(key), placement(placement), orderings(std::move(orderings)) {}

void EditorViewMargin::OnConstructed() {
    Control::OnConstructed();
    // Cannot move into the constructor, where a virtual call would not yet reach the override of
    // the derived margin.
    UpdateVisibility();
}

std::vector<Ref<EditorViewMargin>> DefaultEditorViewMarginFactory::CreateMargins(EditorView& view) {
    return {Make<EditorSelectionMargin>(view), Make<EditorLineNumberMargin>(view), Make<EditorIndicatorMargin>(view),
            Make<EditorOutliningMargin>(view), Make<EditorRulerMargin>(view),      Make<EditorWordWrapGlyphMargin>(view)};
}

}  // namespace veltramond::editor
