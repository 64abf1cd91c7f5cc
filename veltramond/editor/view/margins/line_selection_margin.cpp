/*
 * Hands primary presses on the margin to the view's pointer input, which carries out the
 * selection; the margin itself keeps no selection state.
 */
#include "veltramond/editor/view/margins/line_selection_margin.h"

#include "veltramond/editor/view/custom_cursors.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_pointer_input.h"
#include "veltramond/ui/input/cursor_behavior.h"

namespace veltramond::editor {

void LineSelectionMargin::OnConstructed() {
    EditorViewMargin::OnConstructed();
    ui::CursorBehavior::SetCursor(*this, CustomCursors::ReverseArrow());
    input = std::make_unique<ui::InputAdapter>(RefTo(this));
    pressed = input->PointerPressed().Subscribe([this](auto&, const ui::InputPointerButtonEventArgs& arguments) {
        // A press that another handler has already dealt with must not start a selection as well.
        if (arguments.IsPrimaryButton() && !arguments.Handled()) View().PointerInput().StartPointerSelection(arguments);
    });
    input->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed);
}

}  // namespace veltramond::editor
