/*
 * Collects what the handlers of a drag event want to be waited for, and converts the event's
 * position for them.
 */
#include "veltramond/platform/input/drag_events.h"

#include "veltramond/platform/elements/ui_element.h"

#include <utility>

namespace veltramond::platform {

Deferral Deferrals::Get() {
    base::TaskSource<> source;
    pending.push_back(source.Result());
    return Deferral(std::move(source));
}

base::Task<> Deferrals::Complete() {
    // Emptying pending first keeps the loop valid if a handler asks for another deferral
    // meanwhile; this call does not wait for that one.
    for (auto& one : std::exchange(pending, {})) co_await one;
}

Point DragEventArgs::GetPosition(const UIElement* relativeTo) const {
    return PlaceIn(relativeTo, windowPosition);
}

}  // namespace veltramond::platform
