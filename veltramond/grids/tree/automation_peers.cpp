/*
 * Presents the tree list and its rows to assistive programs through automation peers. The peer of
 * the list answers for the selection as a whole; the peer of a row passes requests to expand or
 * select on to the row or to the list that owns its node. The peers keep no copy of that state and
 * read it from their owner on each call, while watched row properties are tied to the matching
 * automation properties.
 */
#include "veltramond/grids/tree/automation_peers.h"

#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"

namespace veltramond::grids {

using platform::AutomationControlType;
using platform::AutomationPeer;
using platform::AutomationProperty;

TreeListBoxAutomationPeer::TreeListBoxAutomationPeer(TreeListBox& owner, std::u16string controlType)
    : ItemsControlAutomationPeer(owner, AutomationControlType::Tree), controlType(std::move(controlType)) {}

// Every mode but Single counts as multiple.
bool TreeListBoxAutomationPeer::CanSelectMultiple() const {
    return static_cast<TreeListBox&>(*Owner()).SelectionMode() != platform::SelectionMode::Single;
}

std::vector<Ref<AutomationPeer>> TreeListBoxAutomationPeer::GetSelection() const {
    auto& selected = static_cast<TreeListBox&>(*Owner()).SelectedItems();
    std::vector<Ref<AutomationPeer>> peers;
    for (int i = 0; i < selected.Count(); ++i) {
        // A selected node that is scrolled away or hidden may have no row, and so no peer to give.
        // The result can therefore be shorter than the selection.
        if (auto row = selected.NodeAt(i)->Container()) peers.push_back(row->GetOrCreateAutomationPeer());
    }
    return peers;
}

TreeListBoxItemAutomationPeer::TreeListBoxItemAutomationPeer(TreeListBoxItem& owner, std::u16string controlType)
    : LabelAutomationPeer(owner, AutomationControlType::TreeItem), controlType(std::move(controlType)) {}

void TreeListBoxItemAutomationPeer::OnConstructed() {
    LabelAutomationPeer::OnConstructed();
    // Ties the row's selected and expanded state to what automation reports, so changes made with
    // mouse or keys are covered as well.
    Watch(TreeListBoxItem::IsSelectedProperty(), AutomationProperty::IsSelected);
    Watch(TreeListBoxItem::IsExpandedProperty(), AutomationProperty::ExpandCollapseState);
}

TreeListBoxItem& TreeListBoxItemAutomationPeer::Row() const {
    return static_cast<TreeListBoxItem&>(*Owner());
}

void TreeListBoxItemAutomationPeer::Expand() {
    // Rows that cannot be expanded ignore the request without an error, as does Collapse.
    if (Row().IsExpandable()) Row().ChangeValue(TreeListBoxItem::IsExpandedProperty(), true);
}

void TreeListBoxItemAutomationPeer::Collapse() {
    if (Row().IsExpandable()) Row().ChangeValue(TreeListBoxItem::IsExpandedProperty(), false);
}

platform::ExpandCollapseState TreeListBoxItemAutomationPeer::ExpandCollapseState() const {
    return Row().IsExpanded() ? platform::ExpandCollapseState::Expanded : platform::ExpandCollapseState::Collapsed;
}

bool TreeListBoxItemAutomationPeer::IsSelected() const {
    return Row().IsSelected();
}

void TreeListBoxItemAutomationPeer::Select() {
    // Differs from AddToSelection in the second argument alone: false selects this row in place of
    // the others, true keeps them. A row without a node is left as it is.
    if (auto node = Row().TreeNode()) node->Owner().AddToSelection(*node, false, true);
}

void TreeListBoxItemAutomationPeer::AddToSelection() {
    if (auto node = Row().TreeNode()) node->Owner().AddToSelection(*node, true, true);
}

void TreeListBoxItemAutomationPeer::RemoveFromSelection() {
    if (auto node = Row().TreeNode()) node->Owner().RemoveFromSelection(*node);
}

Ref<AutomationPeer> TreeListBoxItemAutomationPeer::SelectionContainer() const {
    // A row that belongs to no list has no container to name and gives null.
    auto* owner = Row().Owner();
    return owner ? owner->GetOrCreateAutomationPeer() : nullptr;
}

}  // namespace veltramond::grids
