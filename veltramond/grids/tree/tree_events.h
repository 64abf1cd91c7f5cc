#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/grids/tree/tree_types.h"
#include "veltramond/ui/data/event_args.h"

#include <optional>

namespace veltramond::grids {

/// Something is about to happen to an item. The container is null while the item is not on the screen.
struct TreeListBoxItemEventArgs : ui::CancelableEventArgs {
    TreeListBoxItemEventArgs(Value item, Ref<TreeListBoxItem> container)
        : item(std::move(item)), container(std::move(container)) {}

    const Value item;
    const Ref<TreeListBoxItem> container;
};

struct TreeListBoxItemExpansionEventArgs : TreeListBoxItemEventArgs {
    TreeListBoxItemExpansionEventArgs(Value item, Ref<TreeListBoxItem> container, TreeExpansionKind kind, Value sourceItem)
        : TreeListBoxItemEventArgs(std::move(item), std::move(container)), kind(kind), sourceItem(std::move(sourceItem)) {}

    const TreeExpansionKind kind;
    /// Where somebody began to expand; null for the whole tree.
    const Value sourceItem;
};

/// Somebody wants a menu. Handlers put one in; it opens where the pointer was, or at the row.
struct TreeListBoxItemMenuEventArgs : TreeListBoxItemEventArgs {
    TreeListBoxItemMenuEventArgs(Value item, Ref<TreeListBoxItem> container, std::optional<Point> pointerLocation,
                                 bool isBackground)
        : TreeListBoxItemEventArgs(std::move(item), std::move(container)),
          pointerLocation(pointerLocation),
          isBackground(isBackground) {}

    /// Relative to the row.
    std::optional<Point> pointerLocation;
    /// Beside what the row shows.
    const bool isBackground;
    Ref<platform::MenuFlyout> menu;
};

}  // namespace veltramond::grids
