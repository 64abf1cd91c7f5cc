/*
 * Brings a panel's children in line with a list: those no longer listed go, new ones come, and
 * those in both stay attached throughout.
 */
#include "veltramond/charts/logical_children.h"

#include "veltramond/platform/elements/panel.h"

#include <algorithm>

namespace veltramond::charts {

void SetLogicalChildren(platform::Panel& panel, const std::vector<Ref<platform::UIElement>>& children) {
    auto held = panel.Children();
    // Backwards, so that a removal does not shift the children still to be checked.
    for (int i = held.Count() - 1; i >= 0; --i) {
        if (std::ranges::find(children, held[i]) == children.end()) held.RemoveAt(i);
    }
    for (const auto& child : children) {
        if (held.Contains(*child)) continue;
        // An element can have only one visual parent, so it leaves its former panel first.
        if (auto* former = dynamic_cast<platform::Panel*>(child->VisualParent())) former->Children().Remove(*child);
        held.Add(child);
    }
}

}  // namespace veltramond::charts
