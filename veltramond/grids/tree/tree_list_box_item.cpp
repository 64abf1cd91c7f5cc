/*
 * Turns a tree node into a row, and what happens to the row into calls on its node and list.
 * SetTreeNode binds and unbinds the two, as a row may be given another node; afterwards changes of
 * IsExpanded and IsSelected flow to the node, and UpdateVisualState draws the result. A press
 * leaves flags that the move, release and tap after it read to tell a selection, a drag and an
 * edit apart. Answers about a drag arrive later and count only if dragVersion is still the same.
 */
#include "veltramond/grids/tree/tree_list_box_item.h"

#include "veltramond/base/unicode.h"
#include "veltramond/grids/tree/automation_peers.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/input/drag_events.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/controls/editable_content_control.h"
#include "veltramond/ui/input/input_event_args.h"
#include "veltramond/ui/input/keyboard.h"

#include <cmath>

namespace veltramond::grids {

using platform::Affects;
using platform::SelectionMode;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;
using platform::VisualStateManager;

// The default indent of 20 is repeated in UpdateIndentAmount for a row without a node, so both
// must change together.
DEFINE_PROPERTY(TreeListBoxItem, IsExpandable, false)
DEFINE_PROPERTY(TreeListBoxItem, IsExpanded, false, Affects::Nothing, &TreeListBoxItem::OnIsExpandedChanged)
DEFINE_PROPERTY(TreeListBoxItem, IsSelectable, true, Affects::Nothing, &TreeListBoxItem::ShowStates)
DEFINE_PROPERTY(TreeListBoxItem, IsSelected, false, Affects::Nothing, &TreeListBoxItem::OnIsSelectedChanged)
DEFINE_PROPERTY(TreeListBoxItem, IndentAmount, 20.0, Affects::Nothing, &TreeListBoxItem::OnIndentAmountChanged)
DEFINE_READ_ONLY_PROPERTY(TreeListBoxItem, DropIndicatorArea, TreeItemDropArea::None, Affects::Nothing,
                          &TreeListBoxItem::ShowStates)
DEFINE_PROPERTY(TreeListBoxItem, DefaultActionCommand, nullptr)
DEFINE_PROPERTY(TreeListBoxItem, ToggleExpansionButtonStyle, nullptr)

/// Text, icons and panels, as long as nothing gives them a ground.
static bool IsPlain(platform::FrameworkElement& element) {
    // A path that stretches grows with the row and so counts as a ground.
    if (auto* path = As<platform::Path>(&element)) return path->Stretch() == platform::Stretch::None;
    if (As<platform::StackPanel>(&element) || As<platform::Grid>(&element)) {
        const auto& ground = platform::Panel::BackgroundProperty();
        // A bound one may come later.
        return element.GetValue(ground).IsNull() &&
               element.ReadLocalValue(ground) == platform::DependencyProperty::UnsetValue();
    }
    return As<platform::TextBlock>(&element) || As<platform::ContentPresenter>(&element);
}

/// Tells whether something in there is as high as the row. What isn't stands in the middle, unless it says where.
static bool FillsRow(platform::FrameworkElement& element) {
    bool fills = !IsPlain(element);
    auto* stack = As<platform::StackPanel>(&element);
    // Controls and vertical stacks arrange their own content, so nothing inside them is looked at
    // or moved.
    bool hasOwnLayout =
        As<platform::Control>(&element) || (stack && stack->Orientation() == platform::Orientation::Vertical);
    if (!hasOwnLayout) {
        for (const auto& child : element.VisualChildren()) {
            auto* inside = As<platform::FrameworkElement>(child.get());
            // The loop goes on after the first that fills, because each child must be visited to
            // be centred.
            if (inside && FillsRow(*inside)) fills = true;
        }
    }
    // An element with its own alignment or height is left as it is and never fills, whatever is in
    // it.
    if (element.VerticalAlignment() != platform::VerticalAlignment::Stretch || !std::isnan(element.Height())) return false;
    const auto& place = platform::FrameworkElement::VerticalAlignmentProperty();
    bool isUndecided = element.ReadLocalValue(place) == platform::DependencyProperty::UnsetValue();
    // An unstretched icon and a text in a horizontal stack are centred, and so is the stack. With
    // a stretched border beside them the stack stays stretched, and only the icon and the text are
    // centred.
    if (!fills && isUndecided) element.SetVerticalAlignment(platform::VerticalAlignment::Center);
    return fills;
}

Size TreeItemContentPresenter::MeasureOverride(Size available) {
    for (const auto& child : VisualChildren()) {
        // Comes before the base measures, so that the alignment already counts in this pass.
        if (auto* element = As<platform::FrameworkElement>(child.get())) FillsRow(*element);
    }
    return ContentPresenter::MeasureOverride(available);
}

void TreeListBoxItem::OnConstructed() {
    ContentControl::OnConstructed();
    dragStarting = DragStarting().Subscribe([this](auto&, platform::DragStartingEventArgs& arguments) {
        auto* owner = Owner();
        if (!owner || !owner->InitializeDataObject(arguments.Data())) return arguments.SetCancel(true);
        arguments.DragUI().SetContentFromDataPackage();
    });
}

// --- The node

TreeListBox* TreeListBoxItem::Owner() const {
    // Null while the row has no node, so callers that may run then must check.
    return treeNode ? &treeNode->Owner() : nullptr;
}

void TreeListBoxItem::SetTreeNode(const Ref<grids::TreeNode>& value) {
    if (treeNode == value) return;
    // The node may have got another row already, and that one must keep it.
    if (treeNode && treeNode->Container().get() == this) treeNode->SetContainer(nullptr);
    // An edit that was waiting for the timer would otherwise begin on the new node.
    tapTimer.Stop();
    // What the row says from now on is about another node.
    treeNode = nullptr;
    isPointerOver = isPressed = selectsOnRelease = false;
    if (!value) return;
    // With treeNode still null, the change handlers find no node to write to. A row that goes from
    // an open node to a closed one changes IsExpanded to false without collapsing the old node.
    ChangeValue(IsExpandedProperty(), value->IsExpanded());
    ChangeValue(IsSelectedProperty(), value->IsSelected());
    treeNode = value;
    treeNode->SetContainer(RefTo(this));
    UpdateIndentAmount();
    // These ask the item, which may fail.
    ChangeValue(IsSelectableProperty(), value->IsSelectable());
    value->UpdateIsExpandable();
}

void TreeListBoxItem::UpdateIndentAmount() {
    auto* owner = Owner();
    if (!owner) return ChangeValue(IndentAmountProperty(), 20.0);
    auto itemAdapter = owner->ItemAdapter();
    int depth = treeNode->Depth();
    // The formula holds without an adapter: with an increment of 20 and a top level indent of 5,
    // depth 3 gives 65. A negative top level indent cannot push a row below 0.
    ChangeValue(IndentAmountProperty(), itemAdapter && !treeNode->Item().IsNull()
                                            ? itemAdapter->GetIndentAmount(*owner, treeNode->Item(), depth)
                                            : std::max(0.0, depth * owner->IndentIncrement() + owner->TopLevelIndent()));
}

void TreeListBoxItem::OnIsExpandedChanged() {
    // The copy keeps the node alive if its handlers unbind this row.
    if (Ref<grids::TreeNode> node = treeNode) node->SetIsExpanded(IsExpanded());
}

void TreeListBoxItem::OnIsSelectedChanged() {
    if (Ref<grids::TreeNode> node = treeNode) node->SetIsSelected(IsSelected());
    UpdateVisualState(true);
}

// --- Looks

void TreeListBoxItem::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    UpdateVisualState(false);
}

void TreeListBoxItem::OnPropertyChanged(const platform::PropertyChange& change) {
    ContentControl::OnPropertyChanged(change);
    if (change.property == IsEnabledProperty()) UpdateVisualState(true);
}

void TreeListBoxItem::UpdateVisualState(bool useTransitions) {
    bool isListFocused = Owner() && Owner()->IsKeyboardFocusWithin();
    // The order decides: disabled before selected, pressed before pointer over. A row that cannot
    // be selected doesn't react to the pointer.
    auto common = [&]() -> std::u16string_view {
        if (!IsEnabled()) return u"Disabled";
        if (IsSelected()) {
            if (isPressed) return u"SelectedPressed";
            if (isPointerOver) return u"SelectedPointerOver";
            return isListFocused ? u"Selected" : u"SelectedUnfocused";
        }
        if (!IsSelectable()) return u"Normal";
        return isPressed ? u"Pressed" : isPointerOver ? u"PointerOver" : u"Normal";
    };
    // The pointer brings no focus. A template that knows no such state shows the usual one.
    bool isOverUnfocused = IsEnabled() && IsSelected() && isPointerOver && !isPressed && !isListFocused;
    if (!isOverUnfocused || !VisualStateManager::GoToState(*this, u"SelectedUnfocusedPointerOver", useTransitions)) {
        VisualStateManager::GoToState(*this, common(), useTransitions);
    }

    auto focus = FocusState();
    // Keyboard focus goes straight to Focused; other focus does so only if the template has no
    // PointerFocused.
    if (focus == platform::FocusState::Unfocused) {
        VisualStateManager::GoToState(*this, u"Unfocused", useTransitions);
    } else if (focus == platform::FocusState::Keyboard ||
               !VisualStateManager::GoToState(*this, u"PointerFocused", useTransitions)) {
        VisualStateManager::GoToState(*this, u"Focused", useTransitions);
    }

    // Indexed by the enum's value, so the order must match TreeItemDropArea.
    constexpr std::u16string_view DropStates[] = {u"Off", u"Before", u"On", u"After"};
    VisualStateManager::GoToState(*this, DropStates[static_cast<int>(DropIndicatorArea())], useTransitions);
}

Ref<platform::AutomationPeer> TreeListBoxItem::OnCreateAutomationPeer() {
    return Make<TreeListBoxItemAutomationPeer>(*this);
}

// --- Pointer

void TreeListBoxItem::SetIsPointerOver(bool value) {
    // Every pointer move over the row comes through here, so only a real change draws anew.
    if (std::exchange(isPointerOver, value) != value) UpdateVisualState(true);
}

void TreeListBoxItem::OnPointerEntered(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerEntered(arguments);
    SetIsPointerOver(true);
}

void TreeListBoxItem::OnPointerExited(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerExited(arguments);
    SetIsPointerOver(false);
}

void TreeListBoxItem::OnPointerPressed(platform::PointerRoutedEventArgs& routed) {
    ContentControl::OnPointerPressed(routed);
    ui::InputPointerButtonEventArgs arguments(routed);
    bool isPrimary = arguments.IsPrimaryButton();
    bool isSecondary = arguments.ButtonKind() == ui::InputPointerButtonKind::Secondary;
    if (arguments.Handled() || !IsEnabled()) return;
    // A press ends a waiting edit, also the second one of a double click.
    tapTimer.Stop();
    if (!isPrimary && !isSecondary) return;
    isDragMoveChecked = false;
    bool isDouble = false;
    if (isPrimary) {
        if (auto* owner = Owner()) isDouble = owner->NotePress(arguments);
        isPressed = true;
        UpdateVisualState(true);
        CapturePointer(routed.Pointer());
    }
    bool hadFocus = FocusState() != platform::FocusState::Unfocused;
    Focus(platform::FocusState::Pointer);
    // Taking the focus runs handlers that may have unbound the row.
    if (!treeNode) return;
    arguments.SetHandled(true);
    if (isDouble) {
        // The release of the second press brings another tap, which must not start an edit.
        ignoreNextTap = true;
        return OnDoublePressed(arguments);
    }
    bool hasSelected = SelectByPress(arguments);
    // A selection of several is left alone until then, since a drag may follow.
    selectsOnRelease = isPrimary && !hasSelected;
    // A first click selects or focuses, so its tap is ignored. A later click on the row, selected
    // and focused by then, changes neither, and its tap may start an edit.
    ignoreNextTap = hasSelected || !hadFocus;
}

// Answers whether the press has settled the selection. False means that the row was selected
// before and stays so, which leaves the decision to the release.
bool TreeListBoxItem::SelectByPress(const ui::InputPointerButtonEventArgs& arguments) {
    Ref<grids::TreeNode> node = treeNode;
    auto& owner = node->Owner();
    auto mode = owner.SelectionMode();
    auto modifiers = arguments.ModifierKeys();
    // Both keys count only in Extended mode. With both held, Control wins and the row is toggled.
    bool isControl = mode == SelectionMode::Extended && Has(modifiers, VirtualKeyModifiers::Control);
    bool isShift = mode == SelectionMode::Extended && Has(modifiers, VirtualKeyModifiers::Shift);
    if (mode == SelectionMode::Multiple || isControl) {
        // A menu for the whole selection opens anywhere on it.
        if (!arguments.IsPrimaryButton() && node->IsSelected()) return false;
        node->IsSelected() ? owner.RemoveFromSelection(*node) : owner.AddToSelection(*node, true, true);
        return true;
    }
    if (isShift) {
        // Without an anchor nothing is selected, yet the press counts as settled.
        if (auto anchor = owner.SelectionAnchorTreeNode()) owner.SelectVisibleRange(*anchor, *node);
        return true;
    }
    if (node->IsSelected()) return false;
    owner.AddToSelection(*node, false, true);
    return true;
}

void TreeListBoxItem::OnDoublePressed(const ui::InputPointerButtonEventArgs&) {
    if (Ref<grids::TreeNode> node = treeNode) node->ExecuteDefaultAction();
}

void TreeListBoxItem::OnPointerReleased(platform::PointerRoutedEventArgs& routed) {
    ContentControl::OnPointerReleased(routed);
    ui::InputPointerButtonEventArgs arguments(routed);
    if (!arguments.IsPrimaryButton() && arguments.ButtonKind() != ui::InputPointerButtonKind::Secondary) return;
    auto* owner = Owner();
    bool isSelecting = isPressed && selectsOnRelease && arguments.IsPrimaryButton();
    isPressed = selectsOnRelease = false;
    // With rows 1 to 3 selected, a press on 2 that is released without a drag leaves only 2. If
    // just one is selected, it needs no change.
    if (isSelecting && owner && owner->SelectedItems().Count() > 1) {
        owner->AddToSelection(*Ref<grids::TreeNode>(treeNode), false, true);
    }
    UpdateVisualState(true);
    ReleasePointerCaptures();
}

void TreeListBoxItem::OnPointerMoved(platform::PointerRoutedEventArgs& routed) {
    ContentControl::OnPointerMoved(routed);
    ui::InputPointerEventArgs arguments(routed);
    SetIsPointerOver(true);
    auto* owner = Owner();
    // A drag needs a row that is pressed and selected; a Control press that has just deselected it
    // starts none.
    if (!isPressed || isDragMoveChecked || !owner || !treeNode->IsSelected()) return;
    bool isTouch = arguments.DeviceKind() == ui::InputDeviceKind::Touch;
    if (!ui::InputPointerEventArgs::IsDragMove(owner->LastPressLocation(), arguments.GetPosition(owner), isTouch)) return;
    // Asked once for each press, even if the drag is refused.
    isDragMoveChecked = true;
    owner->RequestDragStartAsync(RefTo(this)).Forget();
}

void TreeListBoxItem::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerCaptureLost(arguments);
    isPressed = selectsOnRelease = false;
    // While the pointer is captured, moves outside the row also set isPointerOver, so the position
    // decides now.
    isPointerOver = ui::InputPointerEventArgs(arguments).IsPositionOver(this);
    UpdateVisualState(true);
}

void TreeListBoxItem::OnTapped(platform::TappedRoutedEventArgs& arguments) {
    ContentControl::OnTapped(arguments);
    if (ignoreNextTap || !treeNode || !treeNode->CanEdit()) return;
    // A slow second click on a text that can be edited.
    for (auto* element = arguments.OriginalSource().get(); element && element != this; element = element->VisualParent()) {
        if (!As<ui::EditableContentControl>(element)) continue;
        // Subscribed at the first need and kept, so that later taps do not add a second handler.
        if (!tapTimerTick.IsActive()) tapTimerTick = tapTimer.Tick().Subscribe([this](auto&, auto) { OnTapTimer(); });
        return tapTimer.Start();
    }
}

void TreeListBoxItem::OnTapTimer() {
    // One tick is enough. What can be edited may have changed while the timer ran, so the node is
    // asked again.
    tapTimer.Stop();
    if (treeNode && treeNode->CanEdit()) treeNode->SetIsEditing(true);
}

// --- Menu

void TreeListBoxItem::OnRightTapped(platform::TappedRoutedEventArgs& arguments) {
    ContentControl::OnRightTapped(arguments);
    if (arguments.Handled() || !treeNode) return;
    arguments.SetHandled(true);
    RequestMenu(arguments.GetPosition(this));
}

void TreeListBoxItem::RequestMenu(std::optional<Point> location) {
    bool isBackground = location && IsLocationOverBackground(*location);
    // Handlers may fill in the menu, cancel, or change the location, so the request is read again
    // after the event. Callers must have checked that there is a node.
    TreeListBoxItemMenuEventArgs request(treeNode->Item(), RefTo(this), location, isBackground);
    Owner()->RaiseItemMenuRequestedEvent(request);
    if (request.cancel || !request.menu) return;
    request.pointerLocation ? request.menu->ShowAt(*this, *request.pointerLocation) : request.menu->ShowAt(*this);
}

// --- Keys

bool TreeListBoxItem::IsTabEntry() const {
    // One row at a time is the entry, the one whose node ActiveTreeNode names.
    return treeNode && treeNode->Owner().ActiveTreeNode() == treeNode;
}

void TreeListBoxItem::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ContentControl::OnKeyDown(arguments);
    if (arguments.Handled() || !treeNode) return;
    if (treeNode->IsEditing()) {
        // They must not scroll the list away from under the editor.
        constexpr VirtualKey Kept[] = {VirtualKey::PageUp, VirtualKey::PageDown, VirtualKey::End,
                                       VirtualKey::Home,   VirtualKey::Up,       VirtualKey::Down};
        // The tree's own handling is skipped for all keys while the row is edited; those not in
        // the list pass on unhandled.
        if (std::ranges::find(Kept, arguments.Key()) != std::end(Kept)) arguments.SetHandled(true);
        return;
    }
    // Many keyboards have no key of its own for the menu.
    bool isShift = ui::Keyboard::ModifierKeys() == VirtualKeyModifiers::Shift;
    // The modifiers must be Shift alone, so Control, Shift and F10 together open no menu here.
    if (arguments.Key() == VirtualKey::Application || (arguments.Key() == VirtualKey::F10 && isShift)) {
        arguments.SetHandled(true);
        return RequestMenu(std::nullopt);
    }
    treeNode->Owner().ProcessKeyDown(arguments);
}

void TreeListBoxItem::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    Ref<grids::TreeNode> node = treeNode;
    auto* owner = Owner();
    if (owner) owner->SetActiveTreeNode(node);
    UpdateVisualState(true);
    bool isOwn = arguments.OriginalSource().get() == this;
    // Typing searches only while the row itself has the focus. With an editor in it focused, the
    // characters belong to that.
    if (auto* window = isOwn ? platform::CoreWindow::GetForCurrentThread() : nullptr) {
        characterReceived =
            window->CharacterReceived().Subscribe([this](auto&, platform::CharacterReceivedEventArgs& typed) {
                // Control characters, the space and 127, the delete character, start no search.
                if (typed.Handled() || typed.KeyCode() <= U' ' || typed.KeyCode() == 127 || !treeNode) return;
                typed.SetHandled(true);
                std::u16string text;
                base::AppendCodePoint(text, typed.KeyCode());
                Owner()->TextSearch().PerformTyping(text);
            });
    }
    // Tabbing in may select the row in every mode; other ways of getting the focus do so only in
    // Single mode.
    bool isPassing = ui::Keyboard::IsKeyDown(VirtualKey::Tab);
    bool isSelectedByFocus = owner && (owner->SelectionMode() == SelectionMode::Single || isPassing);
    if (!isSelectedByFocus || !node || node->IsSelected() || !node->IsSelectable()) return;
    // A press decides for itself.
    if (FocusState() == platform::FocusState::Pointer) return;
    // The program may have chosen an item that is still to come.
    if (isPassing && owner->SelectedItems().IsEmpty() && !owner->SelectedItem().IsNull()) return;
    // Whoever gives the focus back may remember a row that has given way to another one.
    bool isGivenBack = FocusState() == platform::FocusState::Programmatic && !owner->SelectedItems().IsEmpty();
    // If the focus can go to the selected item, this row is not selected in its place.
    if (isGivenBack && owner->FocusItem(owner->SelectedItem())) return;
    owner->AddToSelection(*node, false, true);
}

void TreeListBoxItem::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ContentControl::OnLostFocus(arguments);
    // Otherwise this row would go on taking characters typed in another one.
    characterReceived.End();
    UpdateVisualState(true);
}

// --- Drag and drop

TreeItemDropArea TreeListBoxItem::GetDropArea(Point location) const {
    double height = ActualHeight();
    if (location.x < 0 || location.x >= ActualWidth() || location.y < 0 || location.y >= height)
        return TreeItemDropArea::None;
    // With a height of 40, y from 0 to below 10 means Before, 10 to 30 On, and above 30 After.
    if (location.y < 0.25 * height) return TreeItemDropArea::Before;
    return location.y > 0.75 * height ? TreeItemDropArea::After : TreeItemDropArea::On;
}

void TreeListBoxItem::OnDragEnter(platform::DragEventArgs& arguments) {
    ContentControl::OnDragEnter(arguments);
    ShowDropArea(RefTo(&arguments));
}

void TreeListBoxItem::OnDragOver(platform::DragEventArgs& arguments) {
    ContentControl::OnDragOver(arguments);
    ShowDropArea(RefTo(&arguments));
}

void TreeListBoxItem::ShowDropArea(Ref<platform::DragEventArgs> arguments) {
    // Each drag event on the row outdates the questions before it. If question 4 is still open
    // when the drag leaves and the count becomes 5, its answer doesn't bring the indicator back.
    int version = ++dragVersion;
    auto* owner = Owner();
    if (arguments->Handled() || !owner) return SetValue(DropIndicatorAreaProperty(), TreeItemDropArea::None);
    // Keeps the list from answering the same event as if no row were there.
    arguments->SetHandled(true);
    // The lambda captures nothing, because its captures would be gone after the first wait while
    // the coroutine still ran. Parameters are kept in the coroutine's own frame.
    auto show = [](Ref<TreeListBoxItem> self, Ref<TreeListBox> tree, Ref<platform::DragEventArgs> over,
                   int asked) -> base::Task<> {
        auto question = tree->NotifyDragOverAsync(over, self, self->GetDropArea(over->GetPosition(self.get())));
        auto answer = co_await question;
        if (self->dragVersion == asked) self->SetValue(DropIndicatorAreaProperty(), answer);
    };
    show(RefTo(this), RefTo(owner), arguments, version).Forget();
}

void TreeListBoxItem::OnDragLeave(platform::DragEventArgs& arguments) {
    ContentControl::OnDragLeave(arguments);
    ++dragVersion;
    SetValue(DropIndicatorAreaProperty(), TreeItemDropArea::None);
    arguments.SetHandled(true);
}

void TreeListBoxItem::OnDrop(platform::DragEventArgs& arguments) {
    ContentControl::OnDrop(arguments);
    ++dragVersion;
    // The drop goes where the indicator last stood, which is the adapter's answer and not the
    // pointer's raw place. It must be read before it is reset.
    auto area = DropIndicatorArea();
    SetValue(DropIndicatorAreaProperty(), TreeItemDropArea::None);
    auto* owner = Owner();
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    if (owner) owner->NotifyDropAsync(RefTo(&arguments), RefTo(this), area).Forget();
}

}  // namespace veltramond::grids
