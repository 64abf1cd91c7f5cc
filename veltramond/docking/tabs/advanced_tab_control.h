#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/docking/tabs/tab_brushes.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/ui/data/event_args.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/input_adapter.h"

#include <functional>
#include <optional>

namespace veltramond::platform {
class ButtonBase;
class ContentPresenter;
}  // namespace veltramond::platform

namespace veltramond::docking {

class AdvancedTabPanel;
class NewTabButton;
class TabDragProcessor;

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
///
/// Template parts: "PART_MenuButton", "PART_NewTabButton", "PART_SelectedContentHost"; the items panel is an
/// AdvancedTabPanel. Visual states: "FocusWithin", "FocusNotWithin"; "Overflowed", "NotOverflowed"; "TabStripVisible",
/// "TabStripHidden"; "TabStripLeft", …
///
/// What belongs where: scrolling, menus and keys in advanced_tab_control_navigation.cpp.
class AdvancedTabControl : public platform::ItemsControl {
    CLASS(AdvancedTabControl, platform::ItemsControl)
public:
    ~AdvancedTabControl() override;

    // Selection
    PROPERTY(Value, SelectedItem)
    READ_ONLY_PROPERTY(Value, SelectedContent)
    READ_ONLY_PROPERTY(Ref<platform::DataTemplate>, SelectedContentTemplate)
    READ_ONLY_PROPERTY(Ref<platform::DataTemplateSelector>, SelectedContentTemplateSelector)
    Ref<AdvancedTabItem> SelectedTabItem() const;
    /// Items may be equal: then the place says which one is selected.
    int SelectedIndex() const { return selectedIndex; }
    /// Whether the selected tab shows that the keyboard goes there. Follows the focus, unless somebody sets it.
    PROPERTY(bool, IsActive)
    READ_ONLY_PROPERTY(bool, IsKeyboardFocusWithin)

    // What the user may do
    PROPERTY(bool, CanTabsCloseOnMiddleClick)
    PROPERTY(bool, CanTabsDrag)
    PROPERTY(bool, CanTabsPin)
    PROPERTY(bool, CanTabsPromote)
    PROPERTY(bool, HasNewTabButton)
    PROPERTY(bool, HasTabCloseButtons)
    PROPERTY(bool, HasTabImages)
    PROPERTY(bool, IsTabKeyboardAccessEnabled)
    PROPERTY(bool, IsTabKeyboardSwitchingEnabled)

    // The strip
    PROPERTY(Side, TabStripPlacement)
    platform::Orientation TabStripOrientation() const;
    PROPERTY(bool, IsTabStripVisible)
    PROPERTY(bool, IsLayoutAnimationEnabled)
    PROPERTY(docking::TabOverflowBehavior, TabOverflowBehavior)
    PROPERTY(double, MinTabExtent)
    PROPERTY(double, MaxTabExtent)
    PROPERTY(double, TabSpacing)
    READ_ONLY_PROPERTY(bool, AreScrollButtonsVisible)
    READ_ONLY_PROPERTY(bool, CanScrollBackward)
    READ_ONLY_PROPERTY(bool, CanScrollForward)
    READ_ONLY_PROPERTY(bool, IsMenuButtonVisible)
    READ_ONLY_PROPERTY(bool, IsOverflowed)
    /// 0 when the first tab can be seen, else less.
    READ_ONLY_PROPERTY(double, ScrollOffset)

    // Looks of the strip
    PROPERTY(Ref<const platform::Style>, EmbeddedButtonStyle)
    PROPERTY(Ref<const platform::Style>, NewTabButtonStyle)
    PROPERTY(Ref<platform::DataTemplate>, MenuButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, OverflowMenuButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ScrollBackwardButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ScrollForwardButtonContentTemplate)
    PROPERTY(Ref<platform::Brush>, HighlightBrushActive)
    PROPERTY(Ref<platform::Brush>, HighlightBrushInactive)
    PROPERTY(platform::Thickness, HighlightThickness)
    // The same as for tabs at the top, turned to where they are.
    READ_ONLY_PROPERTY(platform::Thickness, RotatedBorderThickness)
    READ_ONLY_PROPERTY(platform::Thickness, RotatedHighlightThickness)
    READ_ONLY_PROPERTY(platform::Thickness, RotatedPadding)

    // Looks of the tabs. Each tab takes them over.
    PROPERTY(bool, AreTabEmbeddedButtonsAlwaysVisible)
    PROPERTY(bool, CanTabsHighlightOnPointerOverWhenInactive)
    PROPERTY(bool, IsTabContentHorizontal)
    PROPERTY(platform::CornerRadius, TabCornerRadius)
    PROPERTY(Ref<const platform::Style>, TabEmbeddedButtonStyle)
    PROPERTY(platform::Thickness, TabPadding)
    PROPERTY(Ref<platform::Brush>, TabBackground)
    PROPERTY(Ref<platform::Brush>, TabBorderBrush)
    PROPERTY(Ref<platform::Brush>, TabForeground)

    const Ref<ui::DelegateCommand>& OpenMenuCommand() const { return openMenuCommand; }
    const Ref<ui::DelegateCommand>& RequestNewTabCommand() const { return requestNewTabCommand; }
    const Ref<ui::DelegateCommand>& ScrollBackwardCommand() const { return scrollBackwardCommand; }
    const Ref<ui::DelegateCommand>& ScrollForwardCommand() const { return scrollForwardCommand; }
    /// Its parameter is the item.
    const Ref<ui::DelegateCommand>& SelectItemCommand() const { return selectItemCommand; }

    Event<AdvancedTabControl&, AdvancedTabControlMenuEventArgs&>& MenuOpening() { return menuOpening; }
    Event<AdvancedTabControl&, std::nullptr_t>& NewTabRequested() { return newTabRequested; }
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&>& TabClosing() { return tabClosing; }
    Event<AdvancedTabControl&, AdvancedTabItemDragEventArgs&>& TabDragLeaving() { return tabDragLeaving; }
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&>& TabDragReordered() { return tabDragReordered; }

    // For the rest of the library
    static constexpr double AnimationSeconds = 0.2;
    /// Null where there is none.
    Ref<AdvancedTabItem> GetTabItem(int index) const;
    void EnsureItemVisible(const Value& item);
    void FocusSelectedContent();
    /// Null without a template.
    Ref<platform::FrameworkElement> TabPanel() const;
    /// Raises MenuOpening for the tab, and shows the menu that comes of it.
    void NotifyTabMenuRequested(const Ref<AdvancedTabItem>& tabItem, std::optional<Point> point);
    /// All tabs, at the element or at the menu button.
    void OpenMenu(const Ref<platform::FrameworkElement>& placementTarget = nullptr);
    virtual void UpdateHighlightBrushes() {}

    // For the tabs
    void OnIsSelectedChanged(const AdvancedTabItem& tabItem);
    /// Answers whether somebody prevented it.
    bool RaiseTabClosingEvent(const Ref<AdvancedTabItem>& tabItem);
    void RemoveTab(const AdvancedTabItem& tabItem);
    void StartPossibleTabDrag(const Ref<AdvancedTabItem>& tabItem, const ui::InputPointerButtonEventArgs& arguments);

    // For the panel
    void SetTabPanel(const Ref<AdvancedTabPanel>& value);
    void InvalidateTabPanel();
    const Ref<TabDragProcessor>& DragProcessor() const { return dragProcessor; }
    const Ref<docking::NewTabButton>& NewTabButton() const { return newTabButton; }
    void OnTabsArranged(double newTabButtonOffset);

    // For a drag
    bool CanReorderTabs() const;
    void MoveTab(int oldIndex, int newIndex);
    void EndTabDrag();
    void EnsureTabItemVisible(AdvancedTabItem& tabItem, bool instantaneous = false);
    void AnimateNewTabButtonOpacity(double opacity);
    /// What a handler that takes the drag over wants to do; null when nobody does.
    std::function<void()> RaiseTabDragLeavingEvent(const ui::InputPointerEventArgs& sourceEventArgs,
                                                   const Ref<AdvancedTabItem>& tabItem, Point dragDelta);
    void RaiseTabDragReorderedEvent(const Ref<AdvancedTabItem>& tabItem);

    // Colours of tabs in each of their states
#define DECLARE_BRUSH(Name) PROPERTY(Ref<platform::Brush>, Tab##Name)
    TAB_STATE_BRUSHES(DECLARE_BRUSH)
#undef DECLARE_BRUSH

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void OnItemsMoved(const ItemsChange& change) override;
    void OnItemsChanged(const ItemsChange& change) override;
    void OnPreviewKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    virtual void OnSelectionChanged();

private:
    void ForEachTab(const std::function<void(AdvancedTabItem&)>& action) const;
    void OnSelectedItemChanged(const platform::PropertyChange& change);
    void UpdateSelectedContent();
    void SelectTab(int index);
    void ShowSelection() const;
    /// The way of a person, who goes on with the content.
    void ChooseTab(int index);
    void RequestNewTab();
    void OnIsActiveChanged();
    void OnTabStripPlacementChanged();
    void UpdateTabButtons();
    void UpdateTabImages();
    void UpdateRotatedThicknesses();
    void UpdateVisualState(bool useTransitions);

    double MinScrollOffset() const;
    void ScrollTo(double offset, bool instantaneous = false);
    void OnScrollOffsetChanged();
    void LimitScrollOffset();
    void UpdateCanScrollProperties();
    void OnOverflowBehaviorChanged();
    void PlaceNewTabButton();
    void OnPointerWheelTurned(const ui::InputPointerWheelEventArgs& arguments);
    void OnSizeChanged(const platform::SizeChangedEventArgs& change);
    bool SelectNextTab(int direction);
    void AccessTab(platform::KeyRoutedEventArgs& arguments);

    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
    Ref<AdvancedTabPanel> tabPanel;
    Ref<TabDragProcessor> dragProcessor;
    Ref<platform::ButtonBase> menuButton;
    Ref<docking::NewTabButton> newTabButton;
    Ref<platform::ContentPresenter> selectedContentHost;
    int selectedIndex = -1;
    double targetScrollOffset = 0;  // where ScrollOffset is going
    double newTabButtonOffset = 0;

    Ref<ui::DelegateCommand> openMenuCommand;
    Ref<ui::DelegateCommand> requestNewTabCommand;
    Ref<ui::DelegateCommand> scrollBackwardCommand;
    Ref<ui::DelegateCommand> scrollForwardCommand;
    Ref<ui::DelegateCommand> selectItemCommand;
    Event<AdvancedTabControl&, AdvancedTabControlMenuEventArgs&> menuOpening;
    Event<AdvancedTabControl&, std::nullptr_t> newTabRequested;
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&> tabClosing;
    Event<AdvancedTabControl&, AdvancedTabItemDragEventArgs&> tabDragLeaving;
    Event<AdvancedTabControl&, AdvancedTabItemEventArgs&> tabDragReordered;
};

}  // namespace veltramond::docking
