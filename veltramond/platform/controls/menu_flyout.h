#pragma once

#include "veltramond/platform/controls/flyout_base.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/controls/menu_flyout_item.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::platform {

/// The open menu: its items below each other.
class MenuFlyoutPresenter : public ItemsControl {
    CLASS(MenuFlyoutPresenter, ItemsControl)
protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;

private:
    /// To the next item that can be chosen, around the ends.
    void MoveFocus(int from, int direction);
};

/// A menu that opens beside an element or at the pointer. An empty one does not open.
class MenuFlyout : public FlyoutBase {
    CLASS(MenuFlyout, FlyoutBase)
public:
    OwnedCollection<MenuFlyoutItemBase>& Items() { return items; }
    PROPERTY(Ref<const Style>, MenuFlyoutPresenterStyle)

protected:
    Ref<FrameworkElement> CreatePresenter() override;

private:
    OwnedCollection<MenuFlyoutItemBase> items{[] {}};
    WeakRef<MenuFlyoutPresenter> lastPresenter;
};

}  // namespace veltramond::platform
