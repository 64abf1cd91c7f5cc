/*
 * Lists the elements that an event visits, innermost first, with a strong reference to each, so
 * that none dies while handlers run.
 */
#include "veltramond/platform/input/event_route.h"

namespace veltramond::platform {

EventRoute EventRoute::OfKeys(UIElement& source) {
    EventRoute route;
    for (UIElement* element = &source; element; element = element->parent) route.elements.push_back(RefOf(*element));
    return route;
}

// The source itself is in the list, so it has at least one element; FindTabRoot relies on that.
EventRoute EventRoute::OfPointer(UIElement& source) {
    EventRoute route;
    for (UIElement* element = &source; element; element = element->VisualParent()) route.elements.push_back(RefOf(*element));
    return route;
}

EventRoute EventRoute::Only(UIElement& element) {
    return EventRoute({RefOf(element)});
}

}  // namespace veltramond::platform
