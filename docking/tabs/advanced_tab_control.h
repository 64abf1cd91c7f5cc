#pragma once

#include "docking/docking_types.h"
#include "platform/controls/items_control.h"
#include "ui/shared/event_args.h"
#include "ui/shared/input/input_event_args.h"

#include <functional>
#include <optional>

namespace veltramond::docking {

// Events of a tab control. Handlers may change what they get.

struct AdvancedTabItemEventArgs : ui::CancelableEventArgs {
    Ref<AdvancedTabItem> tabItem;
};

/// A tab is about to be dragged out. A handler that takes it over cancels, and may leave something to be done afterwards.
struct AdvancedTabItemDragEventArgs : AdvancedTabItemEventArgs {
    Point dragDelta;
    const ui::InputPointerEventArgs* sourceEventArgs = nullptr;
    std::function<void()> postCancelAction;
};

struct AdvancedTabControlMenuEventArgs {
    /// Null for the menu of tabs that have no room.
    Ref<AdvancedTabItem> tabItem;
    Ref<platform::MenuFlyout> menu;
};

/// Tabs, and the content of the selected one. In a container of windows its items are the windows.
class AdvancedTabControl : public platform::ItemsControl {
    CLASS(AdvancedTabControl, platform::ItemsControl)
public:
    // What the containers of windows use
    Event<AdvancedTabControl&, AdvancedTabControlMenuEventArgs&>& MenuOpening() { return menuOpening; }
    Event<AdvancedTabControl&, std::nullptr_t>& NewTabRequested() { return newTabRequested; }
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&>& TabClosing() { return tabClosing; }
    Event<AdvancedTabControl&, AdvancedTabItemDragEventArgs&>& TabDragLeaving() { return tabDragLeaving; }
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&>& TabDragReordered() { return tabDragReordered; }
    void EnsureItemVisible(const Value& item);
    platform::Orientation TabStripOrientation() const;
    /// Null without a template.
    Ref<platform::FrameworkElement> TabPanel() const;
    /// Raises MenuOpening for the tab, and shows the menu that comes of it.
    void NotifyTabMenuRequested(const Ref<AdvancedTabItem>& tabItem, std::optional<Point> point);
    bool IsMenuButtonVisible() const;
    void OpenMenu();
    Ref<AdvancedTabItem> SelectedTabItem() const;

private:
    Event<AdvancedTabControl&, AdvancedTabControlMenuEventArgs&> menuOpening;
    Event<AdvancedTabControl&, std::nullptr_t> newTabRequested;
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&> tabClosing;
    Event<AdvancedTabControl&, AdvancedTabItemDragEventArgs&> tabDragLeaving;
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&> tabDragReordered;
};

}  // namespace veltramond::docking
