/*
 * Holds what the margins have in common, their first visibility update and their automation name,
 * and makes the editor's own set of them. Derived classes that override OnConstructed call this
 * one first and then add their input.
 */
#include "veltramond/editor/view/margins/editor_view_margin.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/automation/part_automation_peer.h"
#include "veltramond/editor/view/margins/editor_indicator_margin.h"
#include "veltramond/editor/view/margins/editor_line_number_margin.h"
#include "veltramond/editor/view/margins/editor_outlining_margin.h"
#include "veltramond/editor/view/margins/editor_ruler_margin.h"
#include "veltramond/editor/view/margins/editor_selection_margin.h"
#include "veltramond/editor/view/margins/editor_word_wrap_glyph_margin.h"

#include <algorithm>

namespace veltramond::editor {

EditorViewMargin::EditorViewMargin(EditorView& view, std::u16string_view key, EditorViewMarginPlacement placement,
                                   std::vector<text::Ordering> orderings)
    : view(view), key(key), placement(placement), orderings(std::move(orderings)) {}

void EditorViewMargin::OnConstructed() {
    Control::OnConstructed();
    // Called here and not in the constructor, where a virtual call would not yet reach the derived
    // class.
    UpdateVisibility();
}

Ref<platform::AutomationPeer> EditorViewMargin::OnCreateAutomationPeer() {
    // The key "Word-Wrap Glyph" becomes "word wrap glyph margin". Only this copy is changed, as
    // the key itself also serves for ordering.
    std::u16string name = base::ToLower(key) + u" margin";
    std::ranges::replace(name, u'-', u' ');
    return Make<PartAutomationPeer>(*this, platform::AutomationControlType::Pane, name);
}

std::vector<Ref<EditorViewMargin>> DefaultEditorViewMarginFactory::CreateMargins(EditorView& view) {
    return {Make<EditorSelectionMargin>(view), Make<EditorLineNumberMargin>(view), Make<EditorIndicatorMargin>(view),
            Make<EditorOutliningMargin>(view), Make<EditorRulerMargin>(view),      Make<EditorWordWrapGlyphMargin>(view)};
}

}  // namespace veltramond::editor
