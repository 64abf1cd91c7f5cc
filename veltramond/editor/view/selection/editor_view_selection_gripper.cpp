/*
 * Lets a finger move one end of the selection by a handle below the text. The control takes the
 * press and works out how far the finger is from the text it means, and the view's pointer input
 * carries on from there. A second tap selects a word instead, and a press by another device turns
 * the handles off.
 */
#include "veltramond/editor/view/selection/editor_view_selection_gripper.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_pointer_input.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/input/manipulation_events.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/input_adapter.h"

#include <utility>

namespace veltramond::editor {

EditorViewSelectionGripper::~EditorViewSelectionGripper() = default;

void EditorViewSelectionGripper::OnConstructed() {
    Control::OnConstructed();
    input = std::make_unique<ui::InputAdapter>(RefTo(this));
    pressed = input->PointerPressed().Subscribe([this](auto&, const auto& arguments) { OnPressed(arguments); });
    input->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed);
    // The finger moves the selection, and the text stays, also when it is thrown.
    dragged = ManipulationDelta().Subscribe(
        [](platform::UIElement&, platform::ManipulationDeltaRoutedEventArgs& arguments) { arguments.SetHandled(true); });
}

void EditorViewSelectionGripper::SetLocation(Point value) {
    if (std::exchange(location, value) == value) return;
    if (auto* panel = VisualParent()) panel->InvalidateArrange();
}

void EditorViewSelectionGripper::HangBelow(Point place) {
    // The padding reaches above the place, so that the visible part begins there: with a width of
    // 20 and a top padding of 6, the place (100, 50) gives (90, 44).
    SetLocation({place.x - Width() / 2, place.y - Padding().top});
}

void EditorViewSelectionGripper::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    auto view = ui::VisualTreeHelperExtended::GetAncestor<EditorView>(*this);
    if (!view) return;
    if (arguments.DeviceKind() != ui::InputDeviceKind::Touch) return view->SetAreSelectionGrippersActive(false);
    if (!arguments.IsPrimaryButton()) return;
    if (presses.Add(arguments.WrappedEventArgs(), view) > 1) {
        // The next tap counts as a first one again. The first tap has started a touch selection,
        // which must end before the word is selected.
        presses = {};
        view->PointerInput().StopPointerAction();
        return view->Selection().SelectWord();
    }
    // What is meant lies above the round part, by half its height.
    Point finger = arguments.GetPosition(this);
    Size size = DesiredSize();
    double handleHeight = size.height - Padding().Vertical();
    // With a size of 20 by 32 and paddings of 6 above and below, the handle is 20 high and the
    // point is (10, -4), above the control. A finger at (12, 16) then gives a delta of (-2, -20).
    Point meant(size.width / 2, Padding().top - handleHeight / 2);
    view->PointerInput().StartTouchSelection(arguments, isForSelectionEnd, meant - finger);
}

}  // namespace veltramond::editor
