/*
 * Shows the open documents as a tree and keeps its selection in step with the document the page
 * shows. A selection by the user runs the node's command, and a change on the page moves the
 * selection through UpdateSelectedItem. The isUpdating flag separates the two directions, so that
 * the second does not set off the first.
 */
#include "app/ui/side_bars/side_bar_explorer_view.h"

#include "app/ui/editor_page_view_model.h"
#include "app/ui/explorer/explorer_tree.h"
#include "app/ui/flyouts/flyout_new_document_view.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/controls/menu_flyout.h"

#include <algorithm>

namespace veltramond::app {

using base::As;

void SideBarExplorerView::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    // Handlers from an earlier template go first, before the early return, since they use
    // viewModel and tree, which are replaced here.
    subscriptions.clear();
    viewModel = As<SideBarExplorerViewModel>(DataContext().Object());
    tree = GetTemplateChild<ExplorerTree>(u"PART_Tree");
    if (!viewModel || !tree) return;
    auto& page = viewModel->Page();
    if (auto button = GetTemplateChild<platform::Button>(u"PART_NewButton")) {
        subscriptions.push_back(
            button->Click().Subscribe([this](auto& sender, auto) { FlyoutNewDocumentView::ShowBelow(sender, *viewModel); }));
    }
    if (auto button = GetTemplateChild<platform::Button>(u"PART_BrowseButton")) {
        button->SetCommand(viewModel->BrowseToOpenCommand());
    }
    if (auto button = GetTemplateChild<platform::Button>(u"PART_RecentButton")) {
        subscriptions.push_back(button->Click().Subscribe([this](auto& sender, auto) {
            auto menu = viewModel->GetRecentDocumentsMenu();
            menu->SetPlacement(platform::PlacementMode::Bottom);
            menu->ShowAt(sender);
        }));
    }
    tree->SetCommands(&viewModel->Application().Commands());
    tree->SetRootItem(viewModel->RootTreeNode());
    subscriptions.push_back(tree->SelectionChanged().Subscribe([this](auto&, auto&) { OnSelectionChanged(); }));
    subscriptions.push_back(tree->Tapped().Subscribe([this](auto&, auto& arguments) {
        // That selects nothing where the document is shown already.
        auto node = ExplorerTree::FindDocumentNode(arguments);
        if (node && node->Tag() == viewModel->Page().ShownDocument()) viewModel->Page().FocusEditor();
    }));
    subscriptions.push_back(tree->ItemDefaultActionExecuting().Subscribe([this](auto&, auto& arguments) {
        auto node = As<TreeNode>(arguments.item.Object());
        if (!node || !node->DefaultActionCommand()) return;
        // Cancels the tree's own action because the node's command takes its place. A node without
        // a command has returned above and keeps the tree's action.
        arguments.cancel = true;
        node->DefaultActionCommand()->Execute(arguments.item);
        viewModel->Page().FocusEditor();
    }));
    subscriptions.push_back(page.PropertyChanged().Subscribe([this](auto&, const auto& arguments) {
        // A renamed one has moved to another place in the list.
        if (arguments.propertyName.empty() || arguments.propertyName == u"DocumentName") UpdateSelectedItem();
    }));
    subscriptions.push_back(Loaded().Subscribe([this](auto&, auto) { UpdateSelectedItem(); }));
    UpdateSelectedItem();
}

// Searches exactly two levels, the categories under the root and the nodes in each, for the node
// whose tag is the shown document. The loops do not stop at a match, so of several the last one
// counts. Without a match the tree is given null.
void SideBarExplorerView::UpdateSelectedItem() {
    const auto& shown = viewModel->Page().ShownDocument();
    base::Ref<TreeNode> selected;
    for (const auto& category : *viewModel->RootTreeNode()->Children()) {
        for (const auto& node : *category->Children()) {
            if (shown && node->Tag() == shown) selected = node;
        }
    }
    // Holds the flag while the selection is set, so OnSelectionChanged ignores the event this
    // raises. Otherwise following the page would execute the document's command again.
    base::Temporarily updating(isUpdating, true);
    if (tree->SelectedItem().Object() != selected) tree->SetSelectedItem(selected);
}

void SideBarExplorerView::OnSelectionChanged() {
    // Nodes of another type, for which the cast gives null, can be selected without any command
    // being run.
    auto node = As<OpenDocumentTreeNode>(tree->SelectedItem().Object());
    if (isUpdating || !node) return;
    // Has to precede the command, so that the page knows of the keyboard choice when the document
    // is selected.
    if (tree->IsSelectingByKeys()) viewModel->Page().KeepKeysFrom(As<Document>(node->Tag()));
    node->DefaultActionCommand()->Execute(node);
}

// Tries the selected node first and falls back to the base class when the template has no tree
// yet, nothing is selected or the node does not take the focus.
bool SideBarExplorerView::FocusFirst() {
    // Without documents nothing is selected.
    base::Value selected = tree ? tree->SelectedItem() : base::Value();
    return (!selected.IsNull() && tree->FocusItem(selected)) || ViewUserControl::FocusFirst();
}

}  // namespace veltramond::app
