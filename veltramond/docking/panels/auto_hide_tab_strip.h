#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/ui/input/input_adapter.h"

namespace veltramond::docking {

/// The tabs of the containers that are hidden at one side of a dock host: a group for each container.
class AutoHideTabStrip : public platform::ItemsControl {
    CLASS(AutoHideTabStrip, platform::ItemsControl)
public:
    PROPERTY(Side, Placement)
    READ_ONLY_PROPERTY(bool, IsHorizontal)
    PROPERTY(Ref<platform::DataTemplate>, TabItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, TabItemTemplateSelector)

    /// Whether the tabs show the images of their windows has changed.
    void UpdateIsImageVisibleRecursive();
    /// For the window, or for the strip itself.
    void OpenContextMenu(const ui::InputPointerButtonEventArgs& arguments, const Ref<ToolWindow>& toolWindow);

protected:
    void OnConstructed() override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;

private:
    void OnPlacementChanged();

    std::unique_ptr<ui::InputAdapter> adapter;
    Subscription released;
};

/// The tabs of one container.
class AutoHideTabGroup : public platform::ItemsControl {
    CLASS(AutoHideTabGroup, platform::ItemsControl)
public:
    PROPERTY(Side, Placement)

    void UpdateIsImageVisibleRecursive();

protected:
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnPlacementChanged();
};

/// Stands for a hidden window: pressing it lets the window slide in, or out again. Its content is the window, which the
/// template must not present. Visual states: "Normal", "PointerOver", "PopupOpen", "PopupOpenPointerOver"; "TabStripLeft", …
class AutoHideTabItem : public platform::ContentControl {
    CLASS(AutoHideTabItem, platform::ContentControl)
public:
    PROPERTY(Side, Placement)
    PROPERTY(bool, IsAutoHidePopupOpen)
    READ_ONLY_PROPERTY(bool, IsImageVisible)

    void UpdateIsImageVisible();

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    Ref<docking::ToolWindow> ToolWindow() const;
    /// Lets the window slide in, or out again. Answers whether there is one.
    bool Toggle();
    void UpdateVisualState(bool useTransitions);
    void OnLookChanged() { UpdateVisualState(false); }
    void OnPointerOver(bool value);
    void OnPressed(const ui::InputPointerButtonEventArgs& arguments);
    void OnReleased(const ui::InputPointerButtonEventArgs& arguments);

    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
    bool isPointerOver = false;
};

}  // namespace veltramond::docking
