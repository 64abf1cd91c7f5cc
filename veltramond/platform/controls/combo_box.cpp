/*
 * Joins a box that shows the choice with a list in a popup. IsDropDownOpen is the one switch
 * between them: pointer and keys only change that property, and its handler opens or closes the
 * popup. While the list is open, keys move the focus through its items and Commit turns one into
 * the selection; while it is closed, the arrow keys, Home and End select directly. The list is
 * placed anew after each layout for as long as it is open.
 */
#include "veltramond/platform/controls/combo_box.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/popup_placement.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(ComboBox, IsDropDownOpen, false, Affects::Nothing, &ComboBox::OnIsDropDownOpenChanged)
DEFINE_PROPERTY(ComboBox, MaxDropDownHeight, 320.0)
DEFINE_PROPERTY(ComboBox, PlaceholderText, {}, Affects::Nothing, &ComboBox::UpdateSelectionBox)
DEFINE_READ_ONLY_PROPERTY(ComboBox, SelectionBoxItem, nullptr)
DEFINE_READ_ONLY_PROPERTY(ComboBox, SelectionBoxItemTemplate, nullptr)

bool ComboBox::IsItemItsOwnContainerOverride(const Value& item) const {
    return As<ComboBoxItem>(item.Object()) != nullptr;
}

void ComboBox::OnApplyTemplate() {
    // The popup may also be closed from elsewhere. Its Closed event is written back to
    // IsDropDownOpen, or the next click would try to close a list that is gone.
    popup = GetTemplateChild<Popup>(u"Popup");
    if (popup)
        popupClosed = popup->Closed().Subscribe([this](auto&, auto) { ChangeValue(IsDropDownOpenProperty(), false); });
    UpdateSelectionBox();
    Interactive::OnApplyTemplate();
}

// --- The box

void ComboBox::OnPropertyChanged(const PropertyChange& change) {
    Interactive::OnPropertyChanged(change);
    bool isShown = change.property == SelectedItemProperty() || change.property == ItemTemplateProperty() ||
                   change.property == DisplayMemberPathProperty();
    if (isShown) UpdateSelectionBox();
}

void ComboBox::UpdateSelectionBox() {
    // A container stands for its content: an item holding a text shows that text, while one
    // holding an element shows nothing, as an element cannot stand in two places.
    Value item = SelectedItem();
    // An element stands in the list already; what it shows is shown here, unless that is an element too.
    if (auto container = As<ContentControl>(item.Object())) item = container->Content();
    if (As<UIElement>(item.Object())) item = nullptr;
    // Asks for the selected item again, since the local one may have become null just above. A
    // choice that cannot be shown still counts as filled and does not bring up the placeholder.
    bool isEmpty = SelectedItem().IsNull();
    SetValue(SelectionBoxItemTemplateProperty(), isEmpty ? nullptr : TemplateInForce());
    SetValue(SelectionBoxItemProperty(), isEmpty ? Value(PlaceholderText()) : item);
    VisualStateManager::GoToState(*this, isEmpty ? u"Empty" : u"Filled", false);
}

std::u16string ComboBox::CommonState() const {
    return IsDropDownOpen() && IsEnabled() ? u"Pressed" : Interactive::CommonState();
}

void ComboBox::OnPointerPressed(PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    bool isLeft = arguments.GetCurrentPoint(this).properties.pointerUpdateKind == PointerUpdateKind::LeftButtonPressed;
    if (arguments.Handled() || !isLeft) return;
    arguments.SetHandled(true);
    if (IsTabStop()) Focus(FocusState::Pointer);
    ChangeValue(IsDropDownOpenProperty(), !IsDropDownOpen());
}

// --- The list

void ComboBox::OnIsDropDownOpenChanged() {
    if (IsDropDownOpen()) {
        // The popup comes from the template, which may not have been applied when the property is
        // set early.
        ApplyTemplate();
        Open();
        dropDownOpened.Raise(*this, nullptr);
    } else {
        // Stops following the layout first, so that closing does not place the list once more.
        layoutUpdated.End();
        if (popup) popup->SetIsOpen(false);
        dropDownClosed.Raise(*this, nullptr);
    }
    UpdateStates(true);
}

void ComboBox::OnViewChanged() {
    Interactive::OnViewChanged();
    // One that was to be open before it stood anywhere. Its place is known after the layout.
    if (View() && IsDropDownOpen()) {
        // The list may have been closed again before this runs, so the property is checked a
        // second time.
        RunLater([this] {
            if (IsDropDownOpen()) Open();
        });
    }
}

// Does nothing without a popup or a view; OnViewChanged tries again once there is a view. The
// order matters: place, open, place again, follow the layout, and only then move the focus, since
// the items can take it only in an open list.
void ComboBox::Open() {
    if (!popup || !View()) return;
    // Sets the width and height limits before the popup opens, so that its first layout already
    // keeps to them.
    PlaceList();
    popup->SetIsOpen(true);
    PlaceList();  // now that its size is known
    // The box may be scrolled, or its window made smaller.
    layoutUpdated = LayoutUpdated().Subscribe([this](auto&, auto) { PlaceList(); });
    // Where the choice is, or else at the first item that can be one.
    if (!FocusItem(SelectedIndex())) MoveFocus(0);
}

void ComboBox::PlaceList() {
    auto list = As<FrameworkElement>(popup->Child());
    if (!list || !View()) return;
    Rect bounds = View()->Window().Bounds();
    Rect box = TransformToVisual(nullptr).TransformBounds(Rect({}, RenderSize()));
    list->SetMinWidth(ActualWidth());
    // The list may use the larger of the spaces above and below the box, less the gap of 2. In a
    // window 400 high with the box from 200 to 230, there are 200 above and 170 below, so the list
    // gets at most 198.
    list->SetMaxHeight(std::min(MaxDropDownHeight(), std::max(box.Top(), bounds.Bottom() - box.Bottom()) - 2));
    // The box is made taller by 2 at the top and the bottom, which leaves that gap on whichever
    // side the list lands.
    Point place = PlaceBeside(box.Inflate(0, 2), list->DesiredSize(), PlacementMode::Bottom, bounds);
    // PlaceBeside works in window coordinates, while the popup's offsets count from the box.
    popup->SetHorizontalOffset(place.x - box.x);
    popup->SetVerticalOffset(place.y - box.y);
}

void ComboBox::Commit(int index) {
    // Handlers of the closing or of the selection may let go of the box while this still runs.
    auto keep = RefTo(this);
    ChangeValue(IsDropDownOpenProperty(), false);
    // Picking the item that is selected already changes no property, so this event is the only
    // sign of it. An index of -1 does not count as a pick.
    if (index == SelectedIndex() && index >= 0) return selectedItemPicked.Raise(*this, nullptr);
    ChangeValue(SelectedIndexProperty(), index);
}

void ComboBoxItem::OnPointerEntered(PointerRoutedEventArgs& arguments) {
    SelectorItem::OnPointerEntered(arguments);
    // The focus follows the pointer, so mouse and keys share one current item, and Enter takes the
    // one last pointed at.
    Focus(FocusState::Pointer);
}

void ComboBoxItem::OnPointerReleased(PointerRoutedEventArgs& arguments) {
    SelectorItem::OnPointerReleased(arguments);
    auto* owner = As<ComboBox>(Owner());
    if (arguments.Handled() || !owner) return;
    arguments.SetHandled(true);
    // The choice is made at the release. The item need not have seen the press, so one can press
    // elsewhere and let go here.
    owner->Commit(owner->IndexFromContainer(*this));
}

// --- Keys

void ComboBox::OnKeyDown(KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    if (IsDropDownOpen()) return OnKeyDownInList(arguments);

    auto* window = CoreWindow::GetForCurrentThread();
    bool isAlt = window && Has(window->KeyModifiers(), VirtualKeyModifiers::Menu);
    // With 3 items and a waiting index of 7 this gives 3, so that Up leads to 2, the last item
    // there is.
    int current = std::min(SelectedIndex(), Items().Count());  // what waits for its item may be further out
    int target = current;
    switch (arguments.Key()) {
        case VirtualKey::F4:
        case VirtualKey::Space:
            ChangeValue(IsDropDownOpenProperty(), true);
            return arguments.SetHandled(true);
        case VirtualKey::Up:
            --target;
            break;
        case VirtualKey::Down:
            ++target;
            break;
        case VirtualKey::Home:
            target = 0;
            break;
        case VirtualKey::End:
            target = Items().Count() - 1;
            break;
        default:
            return;
    }
    arguments.SetHandled(true);
    // With Alt, each of the four moving keys opens the list and leaves the selection as it is.
    if (isAlt) {
        ChangeValue(IsDropDownOpenProperty(), true);
    } else if (Items().Count() > 0) {
        // The result tells GoTowards whether the index was taken, and only an item that can be
        // chosen is ever selected.
        GoTowards(current, target, [this](int index) {
            bool isChosen = CanChoose(index);
            if (isChosen) ChangeValue(SelectedIndexProperty(), index);
            return isChosen;
        });
    }
}

// Keeps the keys off disabled and hidden items while the list is closed. The layout is forced when
// there is no items panel yet, since without containers nothing could be ruled out. An index
// without a container counts as one that can be chosen.
bool ComboBox::CanChoose(int index) {
    // Only the list knows, which may never have been open.
    if (!ItemsPanelRoot() && popup && popup->Child()) popup->Child()->UpdateLayout();
    auto container = As<Control>(ContainerFromIndex(index));
    return !container || (container->IsEnabled() && container->Visibility() == Visibility::Visible);
}

void ComboBox::OnKeyDownInList(KeyRoutedEventArgs& arguments) {
    constexpr int ItemsOfAPage = 8;
    // Set for all keys in advance, and taken back in the default case, so that unknown keys travel
    // on.
    arguments.SetHandled(true);
    int current = FocusedIndex();
    switch (arguments.Key()) {
        case VirtualKey::Enter:
        case VirtualKey::Space:
            return Commit(current);
        case VirtualKey::F4:
        case VirtualKey::Escape:
            return ChangeValue(IsDropDownOpenProperty(), false);
        case VirtualKey::Up:
        case VirtualKey::Left:
            return MoveFocus(current - 1);
        case VirtualKey::Down:
        case VirtualKey::Right:
            return MoveFocus(current + 1);
        case VirtualKey::PageUp:
            // Pages are counted in items and not in height: from 20 the focus aims for 12.
            return MoveFocus(current - ItemsOfAPage);
        case VirtualKey::PageDown:
            return MoveFocus(current + ItemsOfAPage);
        case VirtualKey::Home:
            return MoveFocus(0);
        case VirtualKey::End:
            return MoveFocus(Items().Count() - 1);
        // Handled without doing anything, so the focus does not leave the open list.
        case VirtualKey::Tab:
            return;  // the list is left with a decision only
        default:
            arguments.SetHandled(false);
    }
}

void ComboBox::MoveFocus(int target) {
    int current = FocusedIndex();
    if (Items().Count() == 0 || GoTowards(current, target, [this](int index) { return FocusItem(index); })) return;
    // The attempts in FocusItem have scrolled the list even though none succeeded, so the item
    // that kept the focus is brought back into view.
    ScrollIntoView(current);
}

bool ComboBox::FocusItem(int index) {
    // Scrolling and then the layout have to come before the container is asked for, as a row out
    // of view may not have one.
    ScrollIntoView(index);
    if (ItemsPanelRoot()) ItemsPanelRoot()->UpdateLayout();  // a row that comes into view has its container then
    // From one item to the next it goes by keys only, and has to be seen.
    bool isInBox = FocusState() != platform::FocusState::Unfocused;
    auto container = ContainerFromIndex(index);
    // While the box itself has the focus, its way of having it is passed on, so a list opened with
    // the mouse starts as focused by the pointer. False means that the row has no container or did
    // not take the focus, and the caller may try another.
    return container && container->Focus(isInBox ? FocusState() : platform::FocusState::Keyboard);
}

Ref<AutomationPeer> ComboBox::OnCreateAutomationPeer() {
    return Make<ComboBoxAutomationPeer>(*this);
}

}  // namespace veltramond::platform
