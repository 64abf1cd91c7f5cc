/*
 * Runs a strip of tabs together with the content of the selected one. Two values hold the
 * selection: selectedIndex, the place, and SelectedItem, the value; SelectTab sets the place
 * first, and the property callback then mirrors it in the tabs and renews the content. Changes to
 * the list pass through OnItemsMoved, which carries the place along, and OnItemsChanged, which
 * picks a neighbour when the selected item has gone. The looks of tabs are properties of the
 * control, copied into each container when it is prepared and again when they change. The panel
 * announces itself through SetTabPanel; until then, work on it is skipped.
 */
#include "veltramond/docking/tabs/advanced_tab_control.h"

#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/tabs/advanced_tab_panel.h"
#include "veltramond/docking/tabs/container_tab_controls.h"
#include "veltramond/docking/tabs/tab_automation_peers.h"
#include "veltramond/docking/tabs/tab_drag_processor.h"
#include "veltramond/docking/tabs/value_converters.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Affects;
using platform::UIElement;
using ui::FrameworkElementExtensions;
using TabControl = AdvancedTabControl;

// The last argument is the method that runs when the value changes. What alters the size or place
// of tabs leads to InvalidateTabPanel. Looks that tabs copy, such as TabCornerRadius, may have no
// callback here, since OnPropertyChanged passes them on.
DEFINE_PROPERTY(AdvancedTabControl, SelectedItem, nullptr, Affects::Nothing, &TabControl::OnSelectedItemChanged)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, SelectedContent, nullptr)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, SelectedContentTemplate, nullptr)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, SelectedContentTemplateSelector, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, IsActive, false, Affects::Nothing, &TabControl::OnIsActiveChanged)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, IsKeyboardFocusWithin, false)
DEFINE_PROPERTY(AdvancedTabControl, CanTabsCloseOnMiddleClick, true)
DEFINE_PROPERTY(AdvancedTabControl, CanTabsDrag, false)
DEFINE_PROPERTY(AdvancedTabControl, CanTabsPin, false)
DEFINE_PROPERTY(AdvancedTabControl, CanTabsPromote, true)
DEFINE_PROPERTY(AdvancedTabControl, HasNewTabButton, false, Affects::Nothing, &TabControl::InvalidateTabPanel)
DEFINE_PROPERTY(AdvancedTabControl, HasTabCloseButtons, false, Affects::Nothing, &TabControl::UpdateTabButtons)
DEFINE_PROPERTY(AdvancedTabControl, HasTabImages, false, Affects::Nothing, &TabControl::UpdateTabImages)
DEFINE_PROPERTY(AdvancedTabControl, IsTabKeyboardAccessEnabled, true)
DEFINE_PROPERTY(AdvancedTabControl, IsTabKeyboardSwitchingEnabled, true)
DEFINE_PROPERTY(AdvancedTabControl, TabStripPlacement, Side::Top, Affects::Nothing, &TabControl::OnTabStripPlacementChanged)
DEFINE_PROPERTY(AdvancedTabControl, IsTabStripVisible, true, Affects::Nothing,
                [](TabControl& control) { control.UpdateVisualState(false); })
DEFINE_PROPERTY(AdvancedTabControl, IsLayoutAnimationEnabled, true)
DEFINE_PROPERTY(AdvancedTabControl, TabOverflowBehavior, docking::TabOverflowBehavior::Shrink, Affects::Nothing,
                &TabControl::OnOverflowBehaviorChanged)
DEFINE_PROPERTY(AdvancedTabControl, MinTabExtent, 30.0, Affects::Nothing, &TabControl::InvalidateTabPanel)
DEFINE_PROPERTY(AdvancedTabControl, MaxTabExtent, 260.0, Affects::Nothing, &TabControl::InvalidateTabPanel)
DEFINE_PROPERTY(AdvancedTabControl, TabSpacing, 0.0, Affects::Nothing, &TabControl::InvalidateTabPanel)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, AreScrollButtonsVisible, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, CanScrollBackward, false, Affects::Nothing,
                          [](TabControl& control) { control.ScrollBackwardCommand()->RaiseCanExecuteChanged(); })
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, CanScrollForward, false, Affects::Nothing,
                          [](TabControl& control) { control.ScrollForwardCommand()->RaiseCanExecuteChanged(); })
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, IsMenuButtonVisible, false)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, IsOverflowed, false, Affects::Nothing,
                          [](TabControl& control) { control.UpdateVisualState(false); })
DEFINE_READABLE_PROPERTY(Ordinary, AdvancedTabControl, ScrollOffset, 0.0, Affects::Nothing,
                         &TabControl::OnScrollOffsetChanged)
DEFINE_PROPERTY(AdvancedTabControl, EmbeddedButtonStyle, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, NewTabButtonStyle, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, MenuButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, OverflowMenuButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, ScrollBackwardButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, ScrollForwardButtonContentTemplate, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, HighlightBrushActive, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, HighlightBrushInactive, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, HighlightThickness, {}, Affects::Nothing, &TabControl::UpdateRotatedThicknesses)
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, RotatedBorderThickness, {})
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, RotatedHighlightThickness, {})
DEFINE_READ_ONLY_PROPERTY(AdvancedTabControl, RotatedPadding, {})
DEFINE_PROPERTY(AdvancedTabControl, AreTabEmbeddedButtonsAlwaysVisible, false)
DEFINE_PROPERTY(AdvancedTabControl, CanTabsHighlightOnPointerOverWhenInactive, false)
DEFINE_PROPERTY(AdvancedTabControl, IsTabContentHorizontal, true, Affects::Nothing, &TabControl::OnTabStripPlacementChanged)
DEFINE_PROPERTY(AdvancedTabControl, TabCornerRadius, {})
DEFINE_PROPERTY(AdvancedTabControl, TabEmbeddedButtonStyle, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, TabPadding, platform::Thickness(5, 2, 5, 2), Affects::Nothing,
                &TabControl::InvalidateTabPanel)
DEFINE_PROPERTY(AdvancedTabControl, TabBackground, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, TabBorderBrush, nullptr)
DEFINE_PROPERTY(AdvancedTabControl, TabForeground, nullptr)
#define DEFINE_BRUSH(Name) DEFINE_PROPERTY(AdvancedTabControl, Tab##Name, nullptr)
TAB_STATE_BRUSHES(DEFINE_BRUSH)
#undef DEFINE_BRUSH

AdvancedTabControl::~AdvancedTabControl() = default;

void TabControl::OnConstructed() {
    ItemsControl::OnConstructed();
    auto self = RefOf(this);
    auto command = [&](auto action, ui::DelegateCommand::Predicate canExecute = nullptr) {
        return Make<ui::DelegateCommand>(self, action, canExecute);
    };
    // A parameter that is no element becomes null, and OpenMenu then falls back to the menu
    // button.
    openMenuCommand =
        command([this](const Value& parameter) { OpenMenu(base::As<platform::FrameworkElement>(parameter.Object())); });
    requestNewTabCommand = command([this](auto&) { RequestNewTab(); });
    // The parameter is looked up by value, so among equal items this does not tell one place from
    // another. ChooseTab turns away a negative index.
    selectItemCommand = command([this](const Value& parameter) { ChooseTab(Items().IndexOf(parameter)); });
    static constexpr double page = 0.9;  // of what can be seen
    // Steps count from targetScrollOffset, not from ScrollOffset, which may still be on its way
    // there. So quick repeated clicks add up instead of starting again from a halfway point.
    auto scroll = [this](double pages) {
        ScrollTo(targetScrollOffset + (tabPanel ? pages * tabPanel->GetViewportExtent() : 0));
    };
    // Offsets are 0 or less, so going backward adds. With a viewport of 400 and a target of -500,
    // one step asks for -500 + 0.9 * 400 = -140. The tenth left over keeps some tabs in sight from
    // one page to the next.
    scrollBackwardCommand = command([scroll](auto&) { scroll(page); }, [this](auto&) { return CanScrollBackward(); });
    // Forward subtracts: from 0 with a viewport of 400, the step asks for -360.
    scrollForwardCommand = command([scroll](auto&) { scroll(-page); }, [this](auto&) { return CanScrollForward(); });

    adapter = std::make_unique<ui::InputAdapter>(self);
    subscriptions.push_back(
        adapter->PointerWheelChanged().Subscribe([this](auto&, const auto& turn) { OnPointerWheelTurned(turn); }));
    adapter->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerWheelChanged);
    subscriptions.push_back(SizeChanged().Subscribe([this](auto&, const auto& change) { OnSizeChanged(change); }));
    // This carries the focus into IsActive: OnGotFocus and OnLostFocus set IsKeyboardFocusWithin,
    // the binding passes it on, and OnIsActiveChanged updates the looks.
    FrameworkElementExtensions::BindToProperty(*this, IsActiveProperty(), self, IsKeyboardFocusWithinProperty());
}

void TabControl::OnApplyTemplate() {
    ItemsControl::OnApplyTemplate();
    // The old panel belonged to the old template. Until the new one calls SetTabPanel, null keeps
    // sizes, orientation and drags from reaching a panel that is no longer shown.
    tabPanel = nullptr;
    // A template may leave out parts. Each of them can be null, and their users have to check.
    menuButton = GetTemplateChild<platform::ButtonBase>(u"PART_MenuButton");
    newTabButton = GetTemplateChild<docking::NewTabButton>(u"PART_NewTabButton");
    // The transform lets the button be shifted along the strip without another layout pass.
    if (newTabButton) newTabButton->SetRenderTransform(Make<platform::TranslateTransform>());
    selectedContentHost = GetTemplateChild<platform::ContentPresenter>(u"PART_SelectedContentHost");
    // Both updates are repeated here because the states set earlier applied to the previous
    // template, or to none.
    UpdateRotatedThicknesses();
    UpdateVisualState(false);
}

Ref<platform::AutomationPeer> TabControl::OnCreateAutomationPeer() {
    return Make<AdvancedTabControlAutomationPeer>(*this);
}

platform::Orientation TabControl::TabStripOrientation() const {
    using platform::Orientation;
    bool isLevel = TabStripPlacement() == Side::Top || TabStripPlacement() == Side::Bottom;
    return isLevel ? Orientation::Horizontal : Orientation::Vertical;
}

Ref<platform::FrameworkElement> TabControl::TabPanel() const {
    return tabPanel;
}

// Property callbacks run only on a change, so a panel that arrives later would miss the values
// already set. It gets the orientations and the scroll offset here.
void TabControl::SetTabPanel(const Ref<AdvancedTabPanel>& value) {
    tabPanel = value;
    OnTabStripPlacementChanged();
    OnScrollOffsetChanged();
}

// Arrangement is invalidated as well: a new measure that ends in the same size need not lead to a
// new arrangement, though tabs may have to move.
void TabControl::InvalidateTabPanel() {
    if (!tabPanel) return;
    tabPanel->InvalidateMeasure();
    tabPanel->InvalidateArrange();
}

// Serves IsTabContentHorizontal too, as both orientations go to the panel together. The scroll
// offset comes last, when the panel already knows its direction.
void TabControl::OnTabStripPlacementChanged() {
    using platform::Orientation;
    if (tabPanel) {
        tabPanel->SetOrientation(TabStripOrientation());
        tabPanel->SetContentOrientation(IsTabContentHorizontal() ? Orientation::Horizontal : Orientation::Vertical);
    }
    UpdateRotatedThicknesses();
    UpdateVisualState(false);
    OnScrollOffsetChanged();
}

// Works from the unturned values each time, so calling it again does not turn them further. It
// must run whenever the side or one of the three thicknesses changes.
void TabControl::UpdateRotatedThicknesses() {
    auto side = TabStripPlacement();
    SetValue(RotatedBorderThicknessProperty(), Rotate(BorderThickness(), side));
    SetValue(RotatedHighlightThicknessProperty(), Rotate(HighlightThickness(), side));
    SetValue(RotatedPaddingProperty(), Rotate(Padding(), side));
}

// Picks one state from each of four independent groups. The names have to match those in the
// template.
void TabControl::UpdateVisualState(bool useTransitions) {
    auto go = [&](std::u16string_view state) { platform::VisualStateManager::GoToState(*this, state, useTransitions); };
    go(IsActive() ? u"FocusWithin" : u"FocusNotWithin");
    go(IsOverflowed() ? u"Overflowed" : u"NotOverflowed");
    go(IsTabStripVisible() ? u"TabStripVisible" : u"TabStripHidden");
    go(TabStripState(TabStripPlacement()));
}

// --- Tabs

namespace {

/// What each tab takes over from its control.
struct TabSetting {
    // References, since OnPropertyChanged compares addresses to find out which property has
    // changed; a copy would match nothing.
    const platform::DependencyProperty& ofTab;
    const platform::DependencyProperty& ofControl;
};

// One entry here is enough for a new setting: preparing a tab, passing on a change and clearing a
// tab all go through this list. It is built at the first call, not during static initialisation,
// when properties defined in another source file might not be ready.
const std::vector<TabSetting>& TabSettings() {
    using Tab = AdvancedTabItem;
    using Control = AdvancedTabControl;
// The control's name carries a prefix: BRUSH(Background) pairs Tab::BackgroundProperty() with
// Control::TabBackgroundProperty(). The comma is part of the macro, so uses stand side by side.
#define BRUSH(Name) {Tab::Name##Property(), Control::Tab##Name##Property()},
    static const std::vector<TabSetting> settings = {
        BRUSH(Background) BRUSH(BorderBrush) BRUSH(Foreground) TAB_STATE_BRUSHES(BRUSH)  //
        {Tab::AreEmbeddedButtonsAlwaysVisibleProperty(), Control::AreTabEmbeddedButtonsAlwaysVisibleProperty()},
        {Tab::CanHighlightOnPointerOverWhenInactiveProperty(), Control::CanTabsHighlightOnPointerOverWhenInactiveProperty()},
        {Tab::CanPinProperty(), Control::CanTabsPinProperty()},
        {Tab::CanPromoteProperty(), Control::CanTabsPromoteProperty()},
        {Tab::CornerRadiusProperty(), Control::TabCornerRadiusProperty()},
        {Tab::EmbeddedButtonStyleProperty(), Control::TabEmbeddedButtonStyleProperty()},
        {Tab::IsContentHorizontalProperty(), Control::IsTabContentHorizontalProperty()},
        {Tab::PaddingProperty(), Control::TabPaddingProperty()},
        {Tab::TabStripPlacementProperty(), Control::TabStripPlacementProperty()},
    };
#undef BRUSH
    return settings;
}

}  // namespace

void TabControl::OnPropertyChanged(const platform::PropertyChange& change) {
    ItemsControl::OnPropertyChanged(change);
    // These two properties come from the base class, so no callback of this class is registered
    // with them and they are caught here.
    if (&change.property == &BorderThicknessProperty() || &change.property == &PaddingProperty()) UpdateRotatedThicknesses();
    for (const auto& setting : TabSettings()) {
        if (&change.property != &setting.ofControl) continue;
        // Items that have no container yet miss this, and read the current value when
        // PrepareContainerForItemOverride runs.
        ForEachTab([&](AdvancedTabItem& tab) { tab.SetValue(setting.ofTab, change.newValue); });
        // Comes after the tabs have the new value, so that an override sees the brushes now in
        // force.
        UpdateHighlightBrushes();
    }
}

// A tab put into the items is shown as it is. Anything else gets a new tab around it.
bool TabControl::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<AdvancedTabItem>(item.Object()) != nullptr;
}

Ref<UIElement> TabControl::GetContainerForItemOverride() const {
    return Make<AdvancedTabItem>();
}

// The settings go in first, before the tab works out its buttons and image. What is set here on
// behalf of the item is taken back in ClearContainerForItemOverride.
void TabControl::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* tab = dynamic_cast<AdvancedTabItem*>(&container);
    if (!tab) return;
    for (const auto& setting : TabSettings()) tab->SetValue(setting.ofTab, GetValue(setting.ofControl));
    if (base::As<platform::FrameworkElement>(item.Object())) {
        // For an element the context is its DataContext, which may change later, hence a binding.
        // The converter stands between them because the value might itself be an element.
        FrameworkElementExtensions::BindToProperty(*tab, AdvancedTabItem::ContextContentProperty(), item.Object(),
                                                   DataContextProperty(), platform::BindingMode::OneWay,
                                                   Make<NonUIElementConverter>());
    } else {
        tab->SetContextContent(item);
    }
    // Without a title of its own, it bears the item. An element can stand in one place only.
    if (!base::As<UIElement>(item.Object()) && tab->Header().IsNull()) tab->SetHeader(item);
    tab->UpdateButtons();
    tab->UpdateIsImageVisible();
    if (IsLayoutAnimationEnabled()) tab->AnimateWhenLoaded();
    // Only a tab that is its own item can ask to be selected by its flag. In a generated container
    // the flag says nothing about the item, so it is set from selectedIndex: with 2 selected, the
    // container at 2 gets true and the others false.
    if (tab->IsSelected() && item.Object().get() == tab) {
        SelectTab(IndexFromContainer(*tab));  // the tab was made that way
    } else {
        tab->ChangeValue(AdvancedTabItem::IsSelectedProperty(), IndexFromContainer(*tab) == selectedIndex);
    }
}

// The counterpart of PrepareContainerForItemOverride. A tab that is its own item may be put in
// again elsewhere and should not keep the looks of this control.
void TabControl::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    if (!dynamic_cast<AdvancedTabItem*>(&container)) return;
    for (const auto& setting : TabSettings()) container.ClearValue(setting.ofTab);
    container.ClearValue(AdvancedTabItem::ContextContentProperty());
    // The same test as when preparing: for an element the header was not taken from the item, so
    // it belongs to the tab and stays.
    if (!base::As<UIElement>(item.Object())) container.ClearValue(AdvancedTabItem::HeaderProperty());
}

Ref<AdvancedTabItem> TabControl::GetTabItem(int index) const {
    return base::As<AdvancedTabItem>(ContainerFromIndex(index));
}

// Items without a container are passed over, so the action cannot count on reaching every item.
void TabControl::ForEachTab(const std::function<void(AdvancedTabItem&)>& action) const {
    for (int i = 0; i < Items().Count(); ++i) {
        if (auto tab = GetTabItem(i)) action(*tab);
    }
}

void TabControl::UpdateTabButtons() {
    ForEachTab([](AdvancedTabItem& tab) { tab.UpdateButtons(); });
}

void TabControl::UpdateTabImages() {
    ForEachTab([](AdvancedTabItem& tab) { tab.UpdateIsImageVisible(); });
}

// With a source, the source is changed and not Items(), which merely reflects it. A source that is
// no IList stays as it is, and so does the tab. The selection is put right by OnItemsMoved and
// OnItemsChanged.
void TabControl::RemoveTab(const AdvancedTabItem& tabItem) {
    int index = IndexFromContainer(tabItem);
    if (index < 0) return;
    if (ItemsSource().IsNull()) {
        Items().RemoveAt(index);
    } else if (auto list = base::As<base::IList>(ItemsSource().Object())) {
        list->RemoveAt(index);
    }
}

// --- Selection

Ref<AdvancedTabItem> TabControl::SelectedTabItem() const {
    // A selected tab is found even when it is not among the items. For other items the container
    // at selectedIndex serves, which may be null.
    auto tab = base::As<AdvancedTabItem>(SelectedItem().Object());
    return tab ? tab : GetTabItem(selectedIndex);
}

void TabControl::OnSelectedItemChanged(const platform::PropertyChange& change) {
    // SelectTab sets the place before the property, and that place must survive equal items. With
    // A, B, A and a step from 1 to 2, Items()[2] is already A and 2 stays; IndexOf alone would
    // find the first A at 0.
    bool isThere = selectedIndex >= 0 && selectedIndex < Items().Count() && Items()[selectedIndex] == SelectedItem();
    // Reached when somebody sets the property from outside. It has to precede the flags below:
    // clearing the old tab's flag while selectedIndex still named it would make
    // OnIsSelectedChanged deselect everything.
    if (!isThere) selectedIndex = Items().IndexOf(SelectedItem());
    // It may not be here any more, or not yet.
    if (auto tab = base::As<AdvancedTabItem>(change.oldValue.Object()))
        tab->ChangeValue(AdvancedTabItem::IsSelectedProperty(), false);
    if (auto tab = base::As<AdvancedTabItem>(change.newValue.Object()))
        tab->ChangeValue(AdvancedTabItem::IsSelectedProperty(), true);
    // The loop also covers generated containers, which the two casts above do not reach.
    ShowSelection();
    OnSelectionChanged();
}

// The index is -1 for no selection, else it must lie within the items.
void TabControl::SelectTab(int index) {
    // Ends the circle in which a tab's flag selects the tab and the selection sets the flag.
    if (index == selectedIndex) return;
    selectedIndex = index;
    auto item = index >= 0 ? Items()[index] : Value();
    // The property's callback, OnSelectedItemChanged, does the rest on this path.
    if (item != SelectedItem()) return ChangeValue(SelectedItemProperty(), item);
    // The new item equals the old one, as when going from 0 to 1 in A, A. The property does not
    // change and calls nobody, so the same two steps are taken here.
    ShowSelection();
    OnSelectionChanged();
}

/// The tabs mirror it.
void TabControl::ShowSelection() const {
    // selectedIndex must be settled before this runs. Then flags that report back to
    // OnIsSelectedChanged ask for what is already so, and nothing happens.
    for (int i = 0; i < Items().Count(); ++i) {
        if (auto tab = GetTabItem(i)) tab->ChangeValue(AdvancedTabItem::IsSelectedProperty(), i == selectedIndex);
    }
}

// A tab that is not in place yet is ignored; PrepareContainerForItemOverride looks at its flag
// later.
void TabControl::OnIsSelectedChanged(const AdvancedTabItem& tabItem) {
    int index = IndexFromContainer(tabItem);
    if (index < 0) return;
    if (tabItem.IsSelected()) {
        SelectTab(index);
    } else if (index == selectedIndex) {
        // Only the selected tab can end the selection by clearing its flag. Others clear theirs
        // because another tab has been chosen.
        SelectTab(-1);
    }
}

void TabControl::OnSelectionChanged() {
    // Asked before the content is exchanged, since focused content that is taken away loses the
    // focus, and the answer would then be no.
    bool hadFocus = selectedContentHost && IsKeyboardFocusWithin();
    UpdateSelectedContent();
    UpdateHighlightBrushes();
    InvalidateTabPanel();
    if (!View()) return;
    auto work = [this, hadFocus, index = selectedIndex] {
        // The selection may have moved on before this runs. Then this job leaves the scrolling to
        // the later one.
        auto tab = index == selectedIndex ? GetTabItem(index) : nullptr;
        if (tab) EnsureTabItemVisible(*tab);
        // Whoever has taken the focus meanwhile keeps it.
        if (hadFocus && (FocusHelper::IsFocusFree() || FocusHelper::IsFocusWithin(*this))) FocusSelectedContent();
    };
    // Low priority lets layout go first, so that the new tab has a place to scroll to and the new
    // content can take the focus. The work holds a bare this, hence the reference that goes along.
    Dispatcher()->RunAsync(platform::CoreDispatcherPriority::Low, work, RefOf(this)).Forget();
}

/// The item needs no tab for that: the strip may be hidden.
void TabControl::UpdateSelectedContent() {
    // A tab brings its own content and templates. Any other item is the content itself, shown with
    // the item templates of the control.
    auto tab = base::As<AdvancedTabItem>(SelectedItem().Object());
    SetValue(SelectedContentTemplateProperty(), tab ? tab->ContentTemplate() : TemplateInForce());
    SetValue(SelectedContentTemplateSelectorProperty(), tab ? tab->ContentTemplateSelector() : ItemTemplateSelector());
    // Set after the templates, so that new content does not meet the template of the old.
    SetValue(SelectedContentProperty(), tab ? tab->Content() : SelectedItem());
}

void TabControl::OnItemsMoved(const ItemsChange& change) {
    ItemsControl::OnItemsMoved(change);
    // Follows the item to its new place; the item is the same, so no change of selection is
    // announced. A negative result means it has gone, which OnItemsChanged relies on.
    if (selectedIndex >= 0) selectedIndex = change.IndexAfter(selectedIndex);
    // Another one that is equal does not count as the one that has gone.
    if (selectedIndex < 0 && change.action != base::CollectionChange::Remove) {
        // Also finds an item that was selected before it was added, or one that is there again
        // after the list was refilled.
        selectedIndex = Items().IndexOf(SelectedItem());
    }
}

/// When the selected item has gone, its neighbour is selected.
void TabControl::OnItemsChanged(const ItemsChange& change) {
    ItemsControl::OnItemsChanged(change);
    // Places have shifted, so the flags are compared with selectedIndex anew.
    if (selectedIndex >= 0) return ShowSelection();
    // After a removal the next item has moved into the gap. Other changes start at 0, which is how
    // the first item added to an empty control becomes selected.
    int index = change.action == base::CollectionChange::Remove ? change.oldStartingIndex : 0;
    // When the last of 4 items goes, the old index 3 is limited to 2, the new last one. An empty
    // list gives -1.
    index = std::min(index, Items().Count() - 1);
    if (index >= 0) {
        SelectTab(index);
    } else {
        // SelectTab(-1) would return at once, because selectedIndex is already -1, and the old
        // item would remain in SelectedItem with its content on show.
        ChangeValue(SelectedItemProperty(), Value());
    }
}

void TabControl::ChooseTab(int index) {
    if (index < 0 || index >= Items().Count()) return;
    // SelectTab does nothing for the tab already selected, so one that has been scrolled out of
    // sight is brought back here. For another tab OnSelectionChanged sees to it.
    if (auto tab = index == selectedIndex ? GetTabItem(index) : nullptr) EnsureTabItemVisible(*tab);
    SelectTab(index);
    FocusSelectedContent();
}

void TabControl::FocusSelectedContent() {
    if (selectedContentHost) FocusHelper::FocusWithin(*selectedContentHost);
}

void TabControl::RequestNewTab() {
    // With the focus brought in first, OnSelectionChanged can carry it on to the content of a tab
    // that a handler adds and selects.
    if (!IsKeyboardFocusWithin()) FocusSelectedContent();
    newTabRequested.Raise(*this, nullptr);
}

void TabControl::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ItemsControl::OnGotFocus(arguments);
    SetValue(IsKeyboardFocusWithinProperty(), true);
}

void TabControl::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ItemsControl::OnLostFocus(arguments);
    // The focus may just be passing from one element inside to another, so the helper is asked
    // instead of assuming that it has left.
    SetValue(IsKeyboardFocusWithinProperty(), FocusHelper::IsFocusWithin(*this));
}

void TabControl::OnIsActiveChanged() {
    UpdateVisualState(true);
    // Other tabs are left alone, since activity shows on the selected one.
    if (auto tab = SelectedTabItem()) tab->UpdateHighlightKind();
}

// --- Events and dragging

bool TabControl::RaiseTabClosingEvent(const Ref<AdvancedTabItem>& tabItem) {
    // Handlers have run by the time Raise returns, so cancel is final. Nothing is removed here;
    // that is up to the caller.
    AdvancedTabItemEventArgs arguments;
    arguments.tabItem = tabItem;
    tabClosing.Raise(*this, arguments);
    return arguments.cancel;
}

std::function<void()> TabControl::RaiseTabDragLeavingEvent(const ui::InputPointerEventArgs& sourceEventArgs,
                                                           const Ref<AdvancedTabItem>& tabItem, Point dragDelta) {
    AdvancedTabItemDragEventArgs arguments;
    arguments.tabItem = tabItem;
    arguments.dragDelta = dragDelta;
    // A pointer to the caller's arguments, good for the duration of the event. A handler that
    // needs them in its postCancelAction has to copy what it wants.
    arguments.sourceEventArgs = &sourceEventArgs;
    tabDragLeaving.Raise(*this, arguments);
    // Null means that nobody took the drag. A handler that cancels without leaving an action
    // yields an empty function, so the caller can tell the two apart.
    if (!arguments.cancel) return nullptr;
    return arguments.postCancelAction ? arguments.postCancelAction : [] {};
}

void TabControl::RaiseTabDragReorderedEvent(const Ref<AdvancedTabItem>& tabItem) {
    AdvancedTabItemEventArgs arguments;
    arguments.tabItem = tabItem;
    tabDragReordered.Raise(*this, arguments);
}

void TabControl::StartPossibleTabDrag(const Ref<AdvancedTabItem>& tabItem,
                                      const ui::InputPointerButtonEventArgs& arguments) {
    if (!tabPanel) return;
    // There is one drag at a time: an earlier one is stopped before its processor is replaced.
    if (dragProcessor) dragProcessor->Stop(true);
    dragProcessor = std::make_shared<TabDragProcessor>(*this, tabPanel, tabItem, arguments);
}

// Lets go of the processor, after which DragProcessor() answers null and the panel sees no drag.
void TabControl::EndTabDrag() {
    dragProcessor = nullptr;
}

/// A list that is only read keeps its order.
bool TabControl::CanReorderTabs() const {
    return ItemsSource().IsNull() || base::As<base::IList>(ItemsSource().Object());
}

// Ask CanReorderTabs first: a source that is no IList would end in the branch for the control's
// own items.
void TabControl::MoveTab(int oldIndex, int newIndex) {
    if (auto list = base::As<base::IList>(ItemsSource().Object())) {
        list->Move(oldIndex, newIndex);
    } else {
        Items().Move(oldIndex, newIndex);
    }
    // The moved tab ends up selected. If it was so before, OnItemsMoved may already have carried
    // the place along, and this does nothing.
    SelectTab(newIndex);
}

void TabControl::AnimateNewTabButtonOpacity(double opacity) {
    if (!newTabButton) return;
    // Runs for AnimationSeconds, 0.2 s, whatever the starting opacity.
    FrameworkElementExtensions::AnimateDoubleProperty(newTabButton, u"Opacity", opacity, {.duration = AnimationSeconds});
}

}  // namespace veltramond::docking
