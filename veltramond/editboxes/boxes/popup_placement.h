#pragma once

#include "veltramond/base/event.h"
#include "veltramond/editboxes/names.h"

#include <functional>

namespace veltramond::platform {
class FrameworkElement;
}

namespace veltramond::editboxes {

/// Puts a popup below the box that its template belongs to, with some room between. It stays inside the window: above the
/// box where there is more room, else moved along, and never higher than the window. It is never narrower than the box, and
/// just as wide on demand.
void PlaceEditBoxPopup(platform::Popup& popup, const platform::FrameworkElement& box, double gap, bool isAsWide = false);

/// Places an open popup anew whenever its box has moved, or the window has another size, as long as the subscription lives.
base::Subscription FollowPlace(platform::FrameworkElement& box, std::function<void()> place);

}  // namespace veltramond::editboxes
