/*
 * Passes a text on to the listeners of one event for the whole program, with the window of the
 * place; without a view or a text nothing is raised.
 */
#include "veltramond/platform/automation/announcement.h"

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/windows/view_context.h"

namespace veltramond::platform {

void Announce(const UIElement& place, const std::u16string& text) {
    if (place.View() && !text.empty()) Announced().Raise(place.View()->Window(), text);
}

base::Event<Window&, const std::u16string&>& Announced() {
    static Event<Window&, const std::u16string&> announced;
    return announced;
}

}  // namespace veltramond::platform
