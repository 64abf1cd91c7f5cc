/*
 * Shows hidden tool windows as tabs, through nested items controls: each tool window container in
 * the strip gets a group, and each window in the group gets a tab. Placement flows from strip to
 * group to tab, and the tab templates from strip to group, by bindings made when a container is
 * prepared and dropped when it is cleared. A tab follows the open state of its window and, on a
 * primary press, Enter or Space, has the popup opened or closed. A secondary release opens a
 * context menu through the strip, for a tab's window or for the strip alone.
 */
#include "veltramond/docking/panels/auto_hide_tab_strip.h"

#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/windows/tool_window.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::docking {

using platform::UIElement;
using ui::FrameworkElementExtensions;

// The default of IsHorizontal has to agree with the default Placement, Top, because the change
// callback does not run for a default value.
DEFINE_PROPERTY(AutoHideTabStrip, Placement, Side::Top, platform::Affects::Nothing, &AutoHideTabStrip::OnPlacementChanged)
DEFINE_READ_ONLY_PROPERTY(AutoHideTabStrip, IsHorizontal, true)
DEFINE_PROPERTY(AutoHideTabStrip, TabItemTemplate, nullptr)
DEFINE_PROPERTY(AutoHideTabStrip, TabItemTemplateSelector, nullptr)
DEFINE_PROPERTY(AutoHideTabGroup, Placement, Side::Top, platform::Affects::Nothing, &AutoHideTabGroup::OnPlacementChanged)
DEFINE_PROPERTY(AutoHideTabItem, Placement, Side::Top, platform::Affects::Nothing, &AutoHideTabItem::OnLookChanged)
DEFINE_PROPERTY(AutoHideTabItem, IsAutoHidePopupOpen, false, platform::Affects::Nothing, &AutoHideTabItem::OnLookChanged)
DEFINE_READ_ONLY_PROPERTY(AutoHideTabItem, IsImageVisible, false)

/// Lets the items follow each other along the side. There is no panel before the first one comes.
static void UpdateItemsPanel(const platform::ItemsControl& control, Side placement) {
    using platform::Orientation;
    auto panel = base::As<platform::StackPanel>(control.ItemsPanelRoot());
    if (!panel) return;
    // The orientation of a side is the direction in which its popup slides, and the tabs run
    // across it: at the left the popup moves horizontally, so the tabs stand one below the other.
    bool isVertical = OrientationOf(placement) == Orientation::Horizontal;
    panel->SetOrientation(isVertical ? Orientation::Vertical : Orientation::Horizontal);
}

// --- Strip

void AutoHideTabStrip::OnConstructed() {
    ItemsControl::OnConstructed();
    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    released = adapter->PointerReleased().Subscribe([this](auto&, const ui::InputPointerButtonEventArgs& release) {
        // A release that a tab has already handled is turned away inside OpenContextMenu, so one
        // click does not ask for two menus.
        if (release.ButtonKind() == ui::InputPointerButtonKind::Secondary) OpenContextMenu(release, nullptr);
    });
    adapter->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerReleased);
}

void AutoHideTabStrip::OnPlacementChanged() {
    SetValue(IsHorizontalProperty(), Placement() == Side::Top || Placement() == Side::Bottom);
    UpdateItemsPanel(*this, Placement());
}

bool AutoHideTabStrip::IsItemItsOwnContainerOverride(const Value& item) const {
    // A ready-made group is taken as it is. It is then its own item and not a ToolWindowContainer,
    // so PrepareContainerForItemOverride binds nothing on it.
    return base::As<AutoHideTabGroup>(item.Object()) != nullptr;
}

Ref<UIElement> AutoHideTabStrip::GetContainerForItemOverride() const {
    return Make<AutoHideTabGroup>();
}

void AutoHideTabStrip::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    // Placement may have changed before there was an items panel, and then the change had no
    // effect. Applying it with each container makes up for that.
    UpdateItemsPanel(*this, Placement());
    auto* group = dynamic_cast<AutoHideTabGroup*>(&container);
    auto windows = base::As<ToolWindowContainer>(item.Object());
    if (!group || !windows) return;
    // The strip is the source, so a later change of its placement or templates reaches the groups
    // that already exist.
    auto bind = [&](const platform::DependencyProperty& target, const platform::DependencyProperty& source) {
        FrameworkElementExtensions::BindToProperty(*group, target, RefOf(this), source);
    };
    bind(AutoHideTabGroup::PlacementProperty(), PlacementProperty());
    bind(ItemTemplateProperty(), TabItemTemplateProperty());
    bind(ItemTemplateSelectorProperty(), TabItemTemplateSelectorProperty());
    // Comes after the bindings, so that the placement and the templates are in place when the
    // group makes its tabs.
    group->SetItemsSource(RefOf(&windows->Windows()));
}

void AutoHideTabStrip::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    // Undoes what PrepareContainerForItemOverride set, so that a group out of use does not hold on
    // to the windows or follow the strip. Whatever is bound there has to be cleared here as well.
    for (const auto* property : {&ItemsSourceProperty(), &ItemTemplateProperty(), &ItemTemplateSelectorProperty(),
                                 &AutoHideTabGroup::PlacementProperty()}) {
        container.ClearValue(*property);
    }
}

void AutoHideTabStrip::UpdateIsImageVisibleRecursive() {
    for (int i = 0; i < Items().Count(); ++i) {
        // An item whose container has not been made yet yields null and is skipped; its tabs work
        // out their image when they are prepared.
        if (auto group = base::As<AutoHideTabGroup>(ContainerFromIndex(i))) group->UpdateIsImageVisibleRecursive();
    }
}

void AutoHideTabStrip::OpenContextMenu(const ui::InputPointerButtonEventArgs& arguments, const Ref<ToolWindow>& toolWindow) {
    auto* dockHost = platform::VisualTreeHelper::GetAncestor<DockHost>(*this);
    auto* dockSite = dockHost ? dockHost->GetDockSite() : nullptr;
    // The menu is made by the dock site, so a strip outside a dock host shows none.
    if (!dockSite || arguments.Handled()) return;
    DockingMenuEventArgs menuArguments;
    menuArguments.kind = DockingMenuKind::AutoHideContextMenu;
    menuArguments.window = toolWindow;
    menuArguments.menu = dockSite->CreateAutoHideContextMenu(RefOf(dockHost), Placement());
    // Handlers may put another menu in the arguments or cancel, so the menu is read back only
    // afterwards.
    dockSite->RaiseMenuOpeningEvent(menuArguments);
    const auto& menu = menuArguments.menu;
    // Leaves the arguments unhandled, as no menu was shown.
    if (menuArguments.cancel || !menu || menu->Items().Count() == 0) return;
    using enum platform::PlacementMode;
    // Indexed by the numeric value of Side, so the entries must stay in the order of that enum. If
    // Side were reordered, the menus would open in the wrong direction.
    static constexpr platform::PlacementMode inward[] = {Right, Bottom, Left, Top};
    menu->SetPlacement(inward[static_cast<int>(Placement())]);
    menu->ShowAt(*this, arguments.GetPosition(this));
    arguments.SetHandled(true);
}

// --- Group

Ref<platform::AutomationPeer> AutoHideTabGroup::OnCreateAutomationPeer() {
    return Make<AutoHideTabGroupAutomationPeer>(*this);
}

void AutoHideTabGroup::OnPlacementChanged() {
    UpdateItemsPanel(*this, Placement());
}

bool AutoHideTabGroup::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<AutoHideTabItem>(item.Object()) != nullptr;
}

Ref<UIElement> AutoHideTabGroup::GetContainerForItemOverride() const {
    return Make<AutoHideTabItem>();
}

void AutoHideTabGroup::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    // The base class puts the item into the tab's Content, from which UpdateIsImageVisible below
    // gets the window, so it has to run first.
    ItemsControl::PrepareContainerForItemOverride(container, item);
    UpdateItemsPanel(*this, Placement());
    auto* tab = dynamic_cast<AutoHideTabItem*>(&container);
    if (!tab) return;
    tab->UpdateIsImageVisible();
    FrameworkElementExtensions::BindToProperty(*tab, AutoHideTabItem::PlacementProperty(), RefOf(this), PlacementProperty());
    // The tab follows the window itself, so it shows the right state however the popup was opened
    // or closed.
    if (auto window = base::As<ToolWindow>(item.Object())) {
        FrameworkElementExtensions::BindToProperty(*tab, AutoHideTabItem::IsAutoHidePopupOpenProperty(), window,
                                                   ToolWindow::IsAutoHidePopupOpenProperty());
    }
}

void AutoHideTabGroup::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    // Without this a tab out of use would go on following a window it no longer stands for.
    container.ClearValue(AutoHideTabItem::IsAutoHidePopupOpenProperty());
    container.ClearValue(AutoHideTabItem::PlacementProperty());
}

void AutoHideTabGroup::UpdateIsImageVisibleRecursive() {
    for (int i = 0; i < Items().Count(); ++i) {
        if (auto tab = base::As<AutoHideTabItem>(ContainerFromIndex(i))) tab->UpdateIsImageVisible();
    }
}

// --- Tab

Ref<platform::AutomationPeer> AutoHideTabItem::OnCreateAutomationPeer() {
    return Make<AutoHideTabItemAutomationPeer>(*this);
}

void AutoHideTabItem::OnConstructed() {
    ContentControl::OnConstructed();
    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    auto over = [this](auto&, const auto&) { OnPointerOver(true); };
    subscriptions.push_back(adapter->PointerEntered().Subscribe(over));
    // A move counts as being over the tab too, which makes up for an entry that was not seen.
    // OnPointerOver drops repeated values, so frequent moves cost little.
    subscriptions.push_back(adapter->PointerMoved().Subscribe(over));
    subscriptions.push_back(adapter->PointerExited().Subscribe([this](auto&, const auto&) { OnPointerOver(false); }));
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this](auto&, const auto& press) { OnPressed(press); }));
    subscriptions.push_back(
        adapter->PointerReleased().Subscribe([this](auto&, const auto& release) { OnReleased(release); }));
    using enum ui::InputAdapterEventKinds;
    // Names the same five events that are subscribed to above; the two lists belong together.
    adapter->SetAttachedEventKinds(PointerEntered | PointerMoved | PointerExited | PointerPressed | PointerReleased);
}

void AutoHideTabItem::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    // The first state is taken without transitions, so a new tab does not animate into its look.
    UpdateVisualState(false);
}

Ref<docking::ToolWindow> AutoHideTabItem::ToolWindow() const {
    return base::As<docking::ToolWindow>(Content().Object());
}

void AutoHideTabItem::UpdateIsImageVisible() {
    auto window = ToolWindow();
    auto container = window ? base::As<ToolWindowContainer>(window->ParentActiveContainer()) : nullptr;
    // Shows an image only if the container wants images on its tabs and the window has one.
    // Nothing here observes either of them: the value is renewed when the tab is prepared and when
    // UpdateIsImageVisibleRecursive is called.
    SetValue(IsImageVisibleProperty(), container && container->HasTabImages() && window->ImageSource());
}

void AutoHideTabItem::OnPointerOver(bool value) {
    if (value == isPointerOver) return;
    isPointerOver = value;
    UpdateVisualState(true);
}

void AutoHideTabItem::UpdateVisualState(bool useTransitions) {
    using platform::VisualStateManager;
    // Two independent states are set: one for the side, one for the popup and the pointer. An open
    // popup with keyboard focus on its tab gives "PopupOpenPointerOver"; a closed one with neither
    // pointer nor keyboard focus gives "Normal".
    VisualStateManager::GoToState(*this, TabStripState(Placement()), useTransitions);
    // The keyboard leaves the same mark as the pointer.
    bool isOver = isPointerOver || FocusState() == platform::FocusState::Keyboard;
    std::u16string_view open = isOver ? u"PopupOpenPointerOver" : u"PopupOpen";
    std::u16string_view closed = isOver ? u"PointerOver" : u"Normal";
    VisualStateManager::GoToState(*this, IsAutoHidePopupOpen() ? open : closed, useTransitions);
}

bool AutoHideTabItem::Toggle() {
    auto* dockHost = platform::VisualTreeHelper::GetAncestor<DockHost>(*this);
    auto window = ToolWindow();
    if (!dockHost || !window) return false;
    // Also true when the popup shows another window, so pressing a second tab switches to it
    // rather than closing the popup.
    if (dockHost->AutoHidePopupToolWindow() != window) {
        window->Activate();
        return true;
    }
    dockHost->CloseAutoHidePopup(false, true);
    // The window may not have been the active one.
    auto active = window->GetDockSite() ? window->GetDockSite()->ActiveWindow() : nullptr;
    // The press has put the focus on this tab. It goes on to the active window, unless that is the
    // window just hidden or the focus has already moved elsewhere.
    if (active && active != window && FocusHelper::IsFocusWithin(*this)) FocusHelper::FocusWithin(*active);
    return true;
}

void AutoHideTabItem::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    if (arguments.Handled() || !arguments.IsPrimaryButton()) return;
    // Has to come before Toggle, which checks whether the focus is in this tab, and which may
    // activate a window that takes the focus over. Pointer focus does not leave the keyboard's
    // mark.
    Focus(platform::FocusState::Pointer);
    // Without a dock host or a window the press stays unhandled for others.
    arguments.SetHandled(Toggle());
}

void AutoHideTabItem::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ContentControl::OnKeyDown(arguments);
    bool isPress = arguments.Key() == platform::VirtualKey::Enter || arguments.Key() == platform::VirtualKey::Space;
    if (isPress && !arguments.Handled()) arguments.SetHandled(Toggle());
}

void AutoHideTabItem::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    // FocusState is part of the look, so each change of focus has to renew it.
    UpdateVisualState(true);
}

void AutoHideTabItem::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnLostFocus(arguments);
    UpdateVisualState(true);
}

void AutoHideTabItem::OnReleased(const ui::InputPointerButtonEventArgs& arguments) {
    auto* strip = platform::VisualTreeHelper::GetAncestor<AutoHideTabStrip>(*this);
    if (arguments.Handled() || !strip || arguments.ButtonKind() != ui::InputPointerButtonKind::Secondary) return;
    strip->OpenContextMenu(arguments, ToolWindow());
    // Set even if OpenContextMenu showed nothing, for instance after a cancel. Otherwise the
    // strip's own handler could ask again, without a window.
    arguments.SetHandled(true);
}

}  // namespace veltramond::docking
