/*
 * Keeps the part of the current view's window that a screen keyboard covers, and raises Showing or
 * Hiding when it changes.
 */
#include "veltramond/platform/input/input_pane.h"

#include "veltramond/platform/input/core_window.h"

namespace veltramond::platform {

InputPane* InputPane::GetForCurrentView() {
    auto* window = CoreWindow::GetForCurrentThread();
    return window ? &window->InputPane() : nullptr;
}

void InputPane::SetOccludedRect(const Rect& value) {
    // A rectangle without area counts as hidden, so hiding twice raises Hiding once.
    Rect present = value.width > 0 && value.height > 0 ? value : Rect::Empty;
    if (present == occludedRect) return;
    occludedRect = present;
    present.IsEmpty() ? hiding.Raise(*this, nullptr) : showing.Raise(*this, present);
}

}  // namespace veltramond::platform
