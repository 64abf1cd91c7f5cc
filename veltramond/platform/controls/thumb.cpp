/*
 * Turns a captured press of the left button into a drag with one start, moves and one end. The
 * flag isDragging guards the whole path: it is set once the capture is won, and EndDrag clears it.
 * Release and loss of capture both lead there, so whichever comes first ends the drag and the
 * other finds nothing to do.
 */
#include "veltramond/platform/controls/thumb.h"

#include "veltramond/platform/automation/framework_element_automation_peer.h"

#include <utility>

namespace veltramond::platform {

std::u16string Thumb::CommonState() const {
    return isDragging ? u"Pressed" : Interactive::CommonState();
}

void Thumb::OnPointerPressed(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    if (isDragging || arguments.Handled() || !arguments.GetCurrentPoint(this).properties.isLeftButtonPressed) return;
    arguments.SetHandled(true);
    if (!CapturePointer(arguments.Pointer())) return;
    isDragging = true;
    start = arguments.GetPosition(nullptr);
    UpdateStates(true);
    dragStarted.Raise(*this, nullptr);
}

void Thumb::OnPointerMoved(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerMoved(arguments);
    // Counted from the start, not from the last move: going from 10 to 15 to 18 raises 5, then 8.
    if (isDragging) dragDelta.Raise(*this, arguments.GetPosition(nullptr) - start);
}

void Thumb::OnPointerReleased(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerReleased(arguments);
    bool isOtherButton = arguments.GetCurrentPoint(this).properties.isLeftButtonPressed;
    // Another button went up while the left one is still down, so the drag goes on.
    if (!isDragging || isOtherButton) return;
    arguments.SetHandled(true);
    ReleasePointerCaptures();
    EndDrag();
}

void Thumb::OnPointerCaptureLost(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerCaptureLost(arguments);
    EndDrag();
}

void Thumb::EndDrag() {
    if (!std::exchange(isDragging, false)) return;
    UpdateStates(true);
    dragCompleted.Raise(*this, nullptr);
}

Ref<AutomationPeer> Thumb::OnCreateAutomationPeer() {
    return Make<FrameworkElementAutomationPeer>(*this, AutomationControlType::Thumb);
}

}  // namespace veltramond::platform
