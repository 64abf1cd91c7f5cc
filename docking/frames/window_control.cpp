/*
 * Keeps the place, size and state of a framed window that lives on a canvas. Left and Top are the
 * source of its location: a change is copied to the canvas properties and then announced. A change
 * of state is only announced, and what follows from it is left to the subscribers.
 */
#include "docking/frames/window_control.h"

#include "docking/frames/floating_window_control.h"
#include "platform/elements/canvas.h"

#include <cmath>

namespace veltramond::docking {

using platform::Affects;

DEFINE_PROPERTY(WindowControl, Left, 0.0, Affects::Nothing, &WindowControl::OnLocationChanged)
DEFINE_PROPERTY(WindowControl, Top, 0.0, Affects::Nothing, &WindowControl::OnLocationChanged)
DEFINE_PROPERTY(WindowControl, WindowState, docking::WindowState::Normal, Affects::Nothing, &WindowControl::OnStateChanged)
DEFINE_PROPERTY(WindowControl, IsActive, false)
DEFINE_PROPERTY(WindowControl, Title, u"")
DEFINE_PROPERTY(WindowControl, Icon, nullptr)
DEFINE_PROPERTY(WindowControl, HasTitleBar, true)
DEFINE_PROPERTY(WindowControl, HasMinimizeButton, true)
DEFINE_PROPERTY(WindowControl, HasRestoreButton, true)
DEFINE_PROPERTY(WindowControl, HasMaximizeButton, true)
DEFINE_PROPERTY(WindowControl, HasCloseButton, true)

Rect WindowControl::Bounds() const {
    // Width and Height are NaN while they are not set, and then the size from the last layout is
    // used: an unset width with an ActualWidth of 300 gives 300.
    return {Left(), Top(), std::isnan(Width()) ? ActualWidth() : Width(), std::isnan(Height()) ? ActualHeight() : Height()};
}

// The values are set one after the other, so LocationChanged can come twice, and its handlers run
// before the new size is in place.
void WindowControl::SetBounds(const Rect& value) {
    SetLeft(value.x);
    SetTop(value.y);
    SetWidth(value.width);
    SetHeight(value.height);
}

void WindowControl::OnLocationChanged() {
    // The canvas is told before the event is raised, so handlers find both places in agreement.
    platform::Canvas::SetLeft(*this, Left());
    platform::Canvas::SetTop(*this, Top());
    locationChanged.Raise(*this, nullptr);
}

void WindowControl::OnStateChanged() {
    stateChanged.Raise(*this, nullptr);
}

}  // namespace veltramond::docking
