/*
 * Turns focus changes and key presses into moves of one active node, with selection and scrolling
 * following it. OnKeyDown hands what the base class left unhandled to ProcessKeyDown, which leaves
 * editor keys alone, derives a selection mode from the modifiers and starts a move, an expansion
 * or a selection change. Moves end in FocusCore, which updates the selection, records the node as
 * active and pending, scrolls to it and then tries to focus its row. If that fails, the node stays
 * pending for a later TryFocusPendingFocusTreeNode.
 */
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/platform/controls/button_base.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/input/event_route.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::grids {

using platform::Affects;
using platform::SelectionMode;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

// A change runs UpdateSelectedTreeNodeVisualStyles, so selected rows refresh their look when focus
// enters or leaves the list.
DEFINE_READ_ONLY_PROPERTY(TreeListBox, IsKeyboardFocusWithin, false, Affects::Nothing,
                          &TreeListBox::UpdateSelectedTreeNodeVisualStyles)

// --- Focus

Ref<TreeNode> TreeListBox::ActiveTreeNode() const {
    // The active node is held weakly. One that has gone or been disposed of is replaced by the
    // first top node, which may itself be hidden; with no top node the result is null.
    auto active = activeTreeNode.lock();
    if (active && !active->IsDisposed()) return active;
    const auto& nodes = originTreeNode->ChildNodes();
    return nodes.empty() ? nullptr : nodes.front();
}

void TreeListBox::OnGotFocus(platform::RoutedEventArgs& arguments) {
    ItemsControl::OnGotFocus(arguments);
    SetValue(IsKeyboardFocusWithinProperty(), true);
    // The list takes the keys for its rows.
    auto active = ActiveTreeNode();
    // Only focus that lands on the list itself is passed on to a row. Focus on something inside a
    // row stays where it is.
    if (arguments.OriginalSource().get() != this || !active) return;
    // A hidden active node gives way to the first row. FocusCore would expand its ancestors, and
    // merely entering the list must not open branches.
    if (!active->IsVisible() && !visibleItems->IsEmpty()) active = visibleItems->NodeAt(0);
    if (active->IsVisible()) FocusCore(*active, SelectionUpdateMode::None);
}

void TreeListBox::OnLostFocus(platform::RoutedEventArgs& arguments) {
    ItemsControl::OnLostFocus(arguments);
    // Moving from one row to another raises this event too, so the value falls only when nothing
    // inside the list has the focus.
    if (!ui::VisualTreeHelperExtended::IsFocusWithin(*this)) SetValue(IsKeyboardFocusWithinProperty(), false);
}

// False may still mean that the node became active and waits for its row; only true says that the
// row took the focus.
bool TreeListBox::FocusCore(TreeNode& treeNode, SelectionUpdateMode selectionUpdateMode) {
    // Keeps the node alive while selection handlers run, since they may take it out of the tree.
    auto node = treeNode.shared_from_this();
    if (treeNode.IsOrigin()) return false;
    if (!node->IsVisible()) node->ExpandToRoot();
    // The selection changes before activeTreeNode does, because a missing anchor falls back to the
    // active node. With row 3 active and row 4 the target, Extend then selects 3 to 4; the other
    // way round it would select row 4 alone.
    if (selectionUpdateMode == SelectionUpdateMode::Replace) AddToSelection(*node, false, true);
    if (selectionUpdateMode == SelectionUpdateMode::Extend) {
        if (auto anchor = SelectionAnchorTreeNode()) SelectVisibleRange(*anchor, *node);
    }
    activeTreeNode = node;
    // Has to be set before the attempt below, which turns down a node that isn't the pending one.
    pendingFocusTreeNode = node;
    BringTreeNodeIntoView(*node);
    return TryFocusPendingFocusTreeNode(*node);
}

bool TreeListBox::TryFocusPendingFocusTreeNode(TreeNode& node) {
    // A row of an earlier target can't take the focus once another node is pending. After a failed
    // attempt the node remains pending.
    auto row = pendingFocusTreeNode.lock().get() == &node ? node.Container() : nullptr;
    if (!row || !row->Focus(focusState)) return false;
    pendingFocusTreeNode.reset();
    return true;
}

// Tries the node that now holds formerItem, then the given node, then the active one, and takes
// the list itself if none is visible. List and node are captured weakly, so the queued call keeps
// neither alive.
void TreeListBox::RefocusLater(const Ref<TreeNode>& node, const Value& formerItem) {
    // Rows that come back are there when the caller is done.
    auto focus = [weak = WeakRefTo(this), target = WeakRef<TreeNode>(node), formerItem] {
        auto self = weak.lock();
        // Focus that has found its way back into the list by then is left alone.
        if (!self || self->IsKeyboardFocusWithin()) return;
        auto found = formerItem.IsNull() ? nullptr : self->GetTreeNode(formerItem, false);
        if (!found || !found->IsVisible()) found = target.lock();
        if (!found || !found->IsVisible()) found = self->ActiveTreeNode();
        if (found && found->IsVisible()) {
            self->FocusCore(*found, SelectionUpdateMode::None);
        } else {
            self->Focus(platform::FocusState::Programmatic);
        }
    };
    Dispatcher()->RunAsync(platform::CoreDispatcherPriority::High, focus).Forget();
}

void TreeListBox::MoveFocus(Move move, SelectionUpdateMode mode) {
    auto active = ActiveTreeNode();
    if (!active) return;
    // The move is a pointer to a navigator method, run from the active node. It must leave the
    // navigator on a node, as the result is dereferenced; FocusCore turns down the origin.
    TreeNodeNavigator navigator(active);
    (navigator.*move)();
    FocusCore(*Ref<TreeNode>(navigator.CurrentNode()), mode);
}

// --- Scrolling

TreeListBox::RowsInView TreeListBox::GetRowsInView() const {
    // Offset and viewport height count rows, not pixels. Offset 10 and height 5.7 in 100 rows give
    // first 10, last 14 and 5 per page, leaving out the row that is cut off.
    int count = visibleItems->Count();
    if (!scrollViewer || count == 0) return {};
    // With 0 per page, PageDown would step back from row 7 to row 6; with at least 1 it stays at
    // 7.
    int perPage = std::max(1, static_cast<int>(scrollViewer->ViewportHeight()));
    int first = std::clamp(static_cast<int>(scrollViewer->VerticalOffset()), 0, count - 1);
    return {first, std::clamp(first + perPage - 1, first, count - 1), perPage};
}

bool TreeListBox::BringTreeNodeIntoView(TreeNode& node) {
    if (!node.IsVisible()) node.ExpandToRoot();
    if (!scrollViewer || !View()) return false;
    // Rows and scroll bars are those of the last layout.
    KeepRowsInPlace();
    // Expanding may just have added rows, so the layout has to run before the row index is
    // compared with the viewport.
    UpdateLayout();
    int row = node.VisibleItemsIndex();
    auto view = GetRowsInView();
    if (row < 0 || view.last < 0) return false;
    if (row < view.first) scrollViewer->ChangeView(std::nullopt, row);
    // The row becomes the last one in view: row 20 with 5 per page scrolls to offset 16, which
    // shows 16 to 20.
    if (row > view.last) scrollViewer->ChangeView(std::nullopt, std::max(0, row - view.perPage + 1));
    // After scrolling, a second layout lets callers such as FocusCore ask for the row's container
    // at once.
    if (row < view.first || row > view.last) UpdateLayout();
    return true;
}

void TreeListBox::EnsureContainerVisible(TreeNode& node) {
    BringTreeNodeIntoView(node);
}

void TreeListBox::FocusPageUp(SelectionUpdateMode mode) {
    auto active = ActiveTreeNode();
    int row = active ? active->VisibleItemsIndex() : -1;
    if (!scrollViewer || row < 0) return;
    auto view = GetRowsInView();
    // The first press goes to the edge of the view, the next one a page further with one row in
    // common. With rows 10 to 14 in view, row 12 goes to 10, and row 10 goes to 6.
    bool isBelowFirst = row > view.first && row <= view.last;
    int target = isBelowFirst ? view.first : std::max(0, row - view.perPage + 1);
    FocusCore(*Ref<TreeNode>(visibleItems->NodeAt(target)), mode);
}

void TreeListBox::FocusPageDown(SelectionUpdateMode mode) {
    auto active = ActiveTreeNode();
    int row = active ? active->VisibleItemsIndex() : -1;
    if (!scrollViewer || row < 0) return;
    auto view = GetRowsInView();
    // Mirrors FocusPageUp: with rows 10 to 14 in view, row 12 goes to 14, and row 14 goes to 18 or
    // to the last row if that comes sooner.
    bool isAboveLast = row >= view.first && row < view.last;
    int target = isAboveLast ? view.last : std::min(visibleItems->Count() - 1, row + view.perPage - 1);
    FocusCore(*Ref<TreeNode>(visibleItems->NodeAt(target)), mode);
}

// --- Input

bool TreeListBox::NotePress(const ui::InputPointerEventArgs& arguments) {
    lastPressLocation = arguments.GetPosition(this);
    bool isDouble = presses.Add(arguments.WrappedEventArgs(), this) > 1;
    // A third press begins anew.
    if (isDouble) presses.Clear();
    return isDouble;
}

void TreeListBox::ExpandOrFocusFirstChild() {
    auto active = ActiveTreeNode();
    if (!active) return;
    if (active->IsExpanded()) {
        // The first one that is shown: a filter may hide others.
        const auto& nodes = active->ChildNodes();
        auto first = std::ranges::find_if(nodes, [](const auto& node) { return node->IsVisible(); });
        // If the filter hides all the children, the focus stays where it is.
        if (first != nodes.end()) FocusCore(*Ref<TreeNode>(*first), SelectionUpdateMode::Replace);
    } else {
        active->Expand();
    }
}

void TreeListBox::ContractOrFocusParent() {
    auto active = ActiveTreeNode();
    if (!active) return;
    if (active->IsExpanded()) {
        // An expanded node without children shows no difference when collapsed, so the same press
        // goes on to the parent. The answer is taken before the collapse can affect it.
        bool hadChildren = active->HasChildNodes(false);
        active->Collapse();
        if (hadChildren) return;
    }
    FocusParent();
}

void TreeListBox::StartEditing() {
    auto active = ActiveTreeNode();
    if (!active || !active->CanEdit()) return;
    // A node out of view may have no container, so it is scrolled in before editing starts.
    BringTreeNodeIntoView(*active);
    active->SetIsEditing(true);
}

void TreeListBox::ExecuteDefaultAction(TreeNode& treeNode) {
    auto node = treeNode.shared_from_this();
    TreeListBoxItemEventArgs arguments(node->Item(), node->Container());
    // The overridable method runs before the event handlers, and both share the arguments, so
    // either can cancel.
    OnItemDefaultActionExecuting(arguments);
    itemDefaultActionExecuting.Raise(*this, arguments);
    if (arguments.cancel || node->IsDisposed()) return;
    // Asked for again, since the handlers may have changed which row shows the node.
    auto row = node->Container();
    if (auto command = row ? row->DefaultActionCommand() : nullptr) {
        // A row with a command doesn't toggle its expansion, even when the command can't run.
        if (command->CanExecute(node->Item())) command->Execute(node->Item());
    } else {
        node->ToggleExpansion();
    }
}

void TreeListBox::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    ItemsControl::OnKeyDown(arguments);
    if (!arguments.Handled()) ProcessKeyDown(arguments);
}

bool TreeListBox::IsKeyOfEditor(VirtualKey key) const {
    auto focused = platform::FocusManager::GetFocusedElement();
    // Buttons have no use for them.
    if (!focused || As<TreeListBoxItem>(focused) || As<platform::ButtonBase>(focused)) return false;
    // What an editor has opened belongs to it.
    auto way = platform::EventRoute::OfKeys(*focused).Elements();
    auto row = std::ranges::find_if(way, [](const auto& element) { return As<TreeListBoxItem>(element) != nullptr; });
    // Focus outside the rows belongs to no cell editor, so the list may use the key.
    if (row == way.end()) return false;
    const auto& node = static_cast<TreeListBoxItem&>(**row).TreeNode();
    if (node && node->IsEditing()) return true;
    // Without editing mode, a focused element in a row keeps the keys that write, erase or
    // confirm, while arrows and paging remain with the list. A is among them so that Control+A
    // there doesn't select all rows.
    constexpr VirtualKey Written[] = {VirtualKey::Back,     VirtualKey::Space,  VirtualKey::Multiply, VirtualKey::Add,
                                      VirtualKey::Subtract, VirtualKey::Divide, VirtualKey::Enter,    VirtualKey::A};
    return std::ranges::find(Written, key) != std::end(Written);
}

void TreeListBox::ProcessKeyDown(platform::KeyRoutedEventArgs& arguments) {
    if (arguments.Handled() || IsKeyOfEditor(arguments.Key())) return;
    // Rows focused during this call receive the Keyboard state through
    // TryFocusPendingFocusTreeNode.
    base::Temporarily byKeys(focusState, platform::FocusState::Keyboard);
    auto modifiers = ui::Keyboard::ModifierKeys();
    // Control must be the only modifier. Control+Shift therefore extends in Extended mode and
    // replaces in the others.
    bool isControl = modifiers == VirtualKeyModifiers::Control;
    bool isExtending = Has(modifiers, VirtualKeyModifiers::Shift) && SelectionMode() == SelectionMode::Extended;
    auto mode = isControl     ? SelectionUpdateMode::None
                : isExtending ? SelectionUpdateMode::Extend
                              : SelectionUpdateMode::Replace;
    auto active = ActiveTreeNode();
    bool isHandled = true;
    switch (arguments.Key()) {
        case VirtualKey::Enter:
            if (active) ExecuteDefaultAction(*active);
            break;
        case VirtualKey::PageUp:
            FocusPageUp(mode);
            break;
        case VirtualKey::PageDown:
            FocusPageDown(mode);
            break;
        case VirtualKey::Home:
            FocusFirstVisible(mode);
            break;
        case VirtualKey::End:
            FocusLastVisible(mode);
            break;
        case VirtualKey::Up:
            FocusPreviousVisible(mode);
            break;
        case VirtualKey::Down:
            FocusNextVisible(mode);
            break;
        case VirtualKey::Add:
            if (active) active->Expand();
            break;
        case VirtualKey::Subtract:
            if (active) active->Collapse();
            break;
        case VirtualKey::Multiply:
            // Control, or the lack of an active node, widens the command to the whole tree. The
            // cast gives both branches the type void.
            isControl || !active ? ExpandAll() : static_cast<void>(active->ExpandAll());
            break;
        case VirtualKey::Divide:
            isControl || !active ? CollapseAll() : static_cast<void>(active->CollapseAll());
            break;
        case VirtualKey::Space:
            isHandled = active != nullptr;
            if (!active) break;
            // The order matters: during a text search a space belongs to the typed text, even with
            // Shift. The anchor needs no null check, as it falls back to the active node.
            if (isControl) {
                active->IsSelected() ? RemoveFromSelection(*active) : AddToSelection(*active, true, true);
            } else if (textSearch.IsActive()) {
                textSearch.PerformTyping(u" ");
            } else if (isExtending) {
                SelectVisibleRange(*SelectionAnchorTreeNode(), *active);
            } else {
                AddToSelection(*active, false, true);
            }
            break;
        case VirtualKey::A:
            isHandled = isControl && SelectionMode() != SelectionMode::Single;
            if (isHandled) SelectAll();
            break;
        case VirtualKey::Back:
            isHandled = !isControl;
            if (isControl) break;
            textSearch.IsActive() ? textSearch.PerformBackspace() : FocusParent();
            break;
        case VirtualKey::Left:
            // With Control the key stays unhandled and can travel on.
            isHandled = !isControl;
            if (!isControl) ContractOrFocusParent();
            break;
        case VirtualKey::Right:
            isHandled = !isControl;
            if (!isControl) ExpandOrFocusFirstChild();
            break;
        case VirtualKey::F2:
            if (modifiers == VirtualKeyModifiers::None) StartEditing();
            // F2 goes on unhandled even when editing has started.
            isHandled = false;
            break;
        default:
            isHandled = false;
    }
    if (isHandled) arguments.SetHandled(true);
}

}  // namespace veltramond::grids
