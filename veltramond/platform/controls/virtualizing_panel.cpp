/*
 * Lets a panel get containers from its items control and give back those out of its range, sparing
 * the one with the focus.
 */
#include "veltramond/platform/controls/virtualizing_panel.h"

#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>

namespace veltramond::platform {

int VirtualizingPanel::ItemCount() const {
    return owner ? owner->Items().Count() : 0;
}

Ref<UIElement> VirtualizingPanel::MakeContainer(int index) {
    return owner->MakeContainer(index);
}

void VirtualizingPanel::KeepContainers(int first, int last) {
    if (!owner) return;
    auto focused = View() ? View()->Focus().FocusedElement() : nullptr;
    auto route = focused ? EventRoute::OfKeys(*focused).Elements() : std::vector<Ref<UIElement>>();
    // Goes through a copy, because removing may change the entries.
    for (const auto& entry : std::vector(owner->containers.Entries())) {
        // Both ends count: 3 and 5 keep three containers.
        bool isShown = entry.index >= first && entry.index <= last;
        if (!isShown && std::ranges::find(route, entry.container) == route.end()) owner->RemoveContainer(*entry.container);
    }
}

}  // namespace veltramond::platform
