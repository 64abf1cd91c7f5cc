#include "veltramond/base/string_table.h"
#include "veltramond/base/unicode.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_panel.h"
#include "veltramond/docking/tabs/container_tab_controls.h"
#include "veltramond/docking/tabs/tab_drag_processor.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::docking {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using TabControl = AdvancedTabControl;

// --- Scrolling

double TabControl::MinScrollOffset() const {
    return tabPanel ? std::min(0.0, tabPanel->GetViewportExtent() - tabPanel->TotalTabExtent()) : 0;
}

void TabControl::ScrollTo(double offset, bool instantaneous) {
    offset = std::min(0.0, std::max(MinScrollOffset(), offset));
    bool hasChanged = offset != targetScrollOffset;
    targetScrollOffset = offset;
    if (hasChanged || (instantaneous && ScrollOffset() != offset)) {
        double duration = instantaneous || !IsLayoutAnimationEnabled() ? 0 : AnimationSeconds;
        ui::FrameworkElementExtensions::AnimateDoubleProperty(RefOf(this), u"ScrollOffset", offset, {.duration = duration});
    }
    UpdateCanScrollProperties();
}

void TabControl::OnScrollOffsetChanged() {
    if (!tabPanel) return;
    bool isHorizontal = TabStripOrientation() == platform::Orientation::Horizontal;
    double offset = ScrollOffset();
    tabPanel->SetMargin(isHorizontal ? platform::Thickness(offset, 0, 0, 0) : platform::Thickness(0, offset, 0, 0));
    PlaceNewTabButton();
}

void TabControl::UpdateCanScrollProperties() {
    double least = MinScrollOffset();
    SetValue(CanScrollBackwardProperty(), targetScrollOffset < 0);
    SetValue(CanScrollForwardProperty(), targetScrollOffset > least);
    SetValue(IsOverflowedProperty(), tabPanel && tabPanel->TotalDesiredTabExtent() > tabPanel->GetViewportExtent());
}

/// Behind the tabs, which may be scrolled.
void TabControl::PlaceNewTabButton() {
    auto place = newTabButton ? base::As<platform::TranslateTransform>(newTabButton->RenderTransform()) : nullptr;
    if (!place) return;
    bool isHorizontal = TabStripOrientation() == platform::Orientation::Horizontal;
    double offset = newTabButtonOffset + ScrollOffset();
    place->SetX(isHorizontal ? offset : 0);
    place->SetY(isHorizontal ? 0 : offset);
}

void TabControl::OnTabsArranged(double offset) {
    newTabButtonOffset = offset;
    PlaceNewTabButton();
    LimitScrollOffset();
}

/// There may be fewer tabs than before, or more room.
void TabControl::LimitScrollOffset() {
    bool isOutside = targetScrollOffset < MinScrollOffset();
    ScrollTo(targetScrollOffset, isOutside);
}

void TabControl::EnsureItemVisible(const Value& item) {
    if (auto tab = GetTabItem(Items().IndexOf(item))) EnsureTabItemVisible(*tab);
}

void TabControl::EnsureTabItemVisible(AdvancedTabItem& tabItem, bool instantaneous) {
    double delta = tabPanel ? tabPanel->GetScrollOffsetDeltaToMakeTabItemVisible(tabItem, targetScrollOffset) : 0;
    if (delta != 0) ScrollTo(targetScrollOffset + delta, instantaneous);
}

void TabControl::OnSizeChanged(const platform::SizeChangedEventArgs& change) {
    LimitScrollOffset();  // when the tabs were arranged, the room around them was still the former one
    auto extent = [this](Size size) {
        return TabStripOrientation() == platform::Orientation::Horizontal ? size.width : size.height;
    };
    auto tab = SelectedTabItem();
    if (tab && IsOverflowed() && extent(change.newSize) < extent(change.previousSize)) EnsureTabItemVisible(*tab, true);
}

void TabControl::OnPointerWheelTurned(const ui::InputPointerWheelEventArgs& arguments) {
    if (arguments.Handled() || !tabPanel || !arguments.IsPositionOver(tabPanel.get()) || MinScrollOffset() == 0) return;
    static constexpr int unit = ui::InputPointerWheelEventArgs::SingleUnitDelta;
    static constexpr double step = 50;
    int delta = arguments.Delta();
    int notches = (delta > 0 ? std::max(unit, delta) : std::min(-unit, delta)) / unit;
    ScrollTo(targetScrollOffset + notches * step);
    arguments.SetHandled(true);
}

void TabControl::OnOverflowBehaviorChanged() {
    using enum docking::TabOverflowBehavior;
    auto behavior = TabOverflowBehavior();
    SetValue(AreScrollButtonsVisibleProperty(), behavior == Scroll || behavior == ScrollWithMenu);
    SetValue(IsMenuButtonVisibleProperty(), behavior == Menu || behavior == ShrinkWithMenu || behavior == ScrollWithMenu);
    InvalidateTabPanel();
    ScrollTo(0, true);
}

// --- Menus

void TabControl::OpenMenu(const Ref<platform::FrameworkElement>& placementTarget) {
    auto target = placementTarget ? placementTarget : menuButton;
    AdvancedTabControlMenuEventArgs arguments{nullptr, Make<platform::MenuFlyout>()};
    for (int i = 0; i < Items().Count(); ++i) {
        auto tab = GetTabItem(i);
        if (!tab) continue;
        auto entry = Make<platform::ToggleMenuFlyoutItem>();
        entry->SetName(base::FormatText(u"SelectItem{0}MenuItem", {base::FromUtf8(std::to_string(i + 1))}));
        entry->SetText(tab->GetOrCreateAutomationPeer()->GetName());
        entry->SetIsChecked(tab->IsSelected());
        entry->SetCommand(Make<ui::DelegateCommand>(RefOf(this), [this, i](const Value& item) {
            // The tabs may have changed while the menu was open.
            bool isThere = i < Items().Count() && Items()[i] == item;
            ChooseTab(isThere ? i : Items().IndexOf(item));
        }));
        entry->SetCommandParameter(Items()[i]);
        arguments.menu->Items().Add(entry);
    }
    using platform::PlacementMode;
    bool isLevel = TabStripOrientation() == platform::Orientation::Horizontal;
    if (target) {
        arguments.menu->SetPlacement(isLevel ? PlacementMode::Bottom : PlacementMode::Left);
    } else {
        arguments.menu->SetPlacement(isLevel ? PlacementMode::Right : PlacementMode::Bottom);
    }
    menuOpening.Raise(*this, arguments);
    if (arguments.menu) arguments.menu->ShowAt(target ? *target : *this);
}

void TabControl::NotifyTabMenuRequested(const Ref<AdvancedTabItem>& tabItem, std::optional<Point> point) {
    AdvancedTabControlMenuEventArgs arguments{tabItem, nullptr};
    menuOpening.Raise(*this, arguments);
    if (!tabItem || !arguments.menu || arguments.menu->Items().Count() == 0) return;
    arguments.menu->SetPlacement(platform::PlacementMode::Bottom);
    if (point) {
        arguments.menu->ShowAt(*tabItem, *point);
    } else {
        arguments.menu->ShowAt(*tabItem);
    }
}

// --- Keys

void TabControl::OnPreviewKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ItemsControl::OnPreviewKeyDown(arguments);
    if (arguments.Handled() || arguments.Key() != VirtualKey::Escape || !dragProcessor || !dragProcessor->IsDragging())
        return;
    dragProcessor->Stop(true);
    arguments.SetHandled(true);
}

void TabControl::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    auto modifiers = ui::Keyboard::ModifierKeys();
    if (IsTabKeyboardSwitchingEnabled() && !arguments.Handled() && arguments.Key() == VirtualKey::Tab) {
        if (modifiers == VirtualKeyModifiers::Control) arguments.SetHandled(SelectNextTab(1));
        if (modifiers == (VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift))
            arguments.SetHandled(SelectNextTab(-1));
    }
    ItemsControl::OnKeyDown(arguments);
    if (!arguments.Handled() && IsTabKeyboardAccessEnabled()) AccessTab(arguments);
}

/// In one direction, around the ends.
bool TabControl::SelectNextTab(int direction) {
    int count = Items().Count();
    int selected = SelectedIndex();
    int start = selected >= 0 ? selected : direction > 0 ? -1 : count;
    for (int i = 1; i <= count; ++i) {
        int index = ((start + i * direction) % count + count) % count;
        auto tab = index == selected ? nullptr : GetTabItem(index);
        if (!tab || tab->Visibility() != platform::Visibility::Visible) continue;
        tab->ChangeValue(AdvancedTabItem::IsSelectedProperty(), true);
        return true;
    }
    return false;
}

/// Ctrl and a digit select a tab by its place, with Alt a pinned one.
void TabControl::AccessTab(platform::KeyRoutedEventArgs& arguments) {
    int digit = static_cast<int>(arguments.Key()) - static_cast<int>(VirtualKey::Number0);
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool isPinned = modifiers == (VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
    if (digit < 0 || digit > 9 || !tabPanel || (!isPinned && modifiers != VirtualKeyModifiers::Control)) return;
    auto tabs = tabPanel->GetTabItemElements(isPinned ? TabLayoutKind::Pinned : TabLayoutKind::Normal);
    size_t place = digit == 0 ? 9 : digit - 1;
    if (place >= tabs.size()) return;
    arguments.SetHandled(true);
    if (tabs[place]->IsSelected()) {
        EnsureTabItemVisible(*tabs[place]);
    } else {
        tabs[place]->ChangeValue(AdvancedTabItem::IsSelectedProperty(), true);
    }
}

}  // namespace veltramond::docking
