/*
 * Connects the explorer's nodes to a tree list control and turns what the user does on a row into
 * document commands. The control asks the adapter for children, expansion, indent and text, and
 * the style selector for the look of a row. The close button, the middle mouse button and the row
 * menu use the commands given to the tree, which are null until SetCommands is called, so each of
 * these paths checks for them first.
 */
#include "app/ui/explorer/explorer_tree.h"

#include "app/core/commands/document_commands.h"
#include "app/ui/flyouts/document_menu.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::app {

using base::As;
using base::Value;
using grids::TreeListBox;

// --- Adapter

DefaultTreeListBoxItemAdapter::DefaultTreeListBoxItemAdapter() {
    // Both names are plain text that the compiler cannot check, so they have to follow the nodes'
    // properties when those are renamed.
    SetChildrenPath(u"Children");
    SetIsExpandedPath(u"IsExpanded");
}

Value DefaultTreeListBoxItemAdapter::GetChildren(TreeListBox&, const Value& item) {
    auto node = As<TreeNode>(item.Object());
    return node ? Value(node->Children()) : Value();
}

double DefaultTreeListBoxItemAdapter::GetIndentAmount(TreeListBox& owner, const Value&, int depth) {
    // Depths 0 and 1 both stand at the top level's indent. With a top level indent of 5 and an
    // increment of 10, depth 3 gives 5 + 10 * 2 = 25. A negative sum becomes 0.
    return std::max(0.0, owner.TopLevelIndent() + owner.IndentIncrement() * std::max(0, depth - 1));
}

bool DefaultTreeListBoxItemAdapter::GetIsSelectable(TreeListBox&, const Value& item) {
    return As<OpenDocumentTreeNode>(item.Object()) != nullptr;
}

bool DefaultTreeListBoxItemAdapter::GetIsExpanded(TreeListBox&, const Value& item) {
    auto node = As<TreeNode>(item.Object());
    return node && node->IsExpanded();
}

void DefaultTreeListBoxItemAdapter::SetIsExpanded(TreeListBox&, const Value& item, bool value) {
    if (auto node = As<TreeNode>(item.Object())) node->SetIsExpanded(value);
}

std::optional<std::u16string> DefaultTreeListBoxItemAdapter::GetPath(TreeListBox&, const Value& item) {
    auto node = As<TreeNode>(item.Object());
    return node ? std::optional(node->Name()) : std::nullopt;
}

std::optional<std::u16string> DefaultTreeListBoxItemAdapter::GetSearchText(TreeListBox& owner, const Value& item) {
    return GetPath(owner, item);
}

// --- Rows

TreeNodeStyleSelector::StyleRef TreeNodeStyleSelector::SelectStyle(const Value& item, platform::DependencyObject&) {
    // The first kind that fits wins, so a kind derived from another one has to be asked for before
    // it.
    auto node = item.Object();
    if (As<CategoryTreeNode>(node)) return styles.CategoryStyle;
    if (As<FolderTreeNode>(node)) return styles.FolderStyle;
    if (As<FileTreeNode>(node)) return styles.FileStyle;
    if (As<InfoTreeNode>(node)) return styles.InfoStyle;
    if (As<OpenDocumentTreeNode>(node)) return styles.OpenDocumentStyle;
    return styles.DefaultStyle;
}

void TreeNodeCloseButton::OnClick() {
    Button::OnClick();
    // The tree is looked up at each click, so a button outside of an ExplorerTree closes nothing.
    auto* tree = ui::VisualTreeHelperExtended::GetAncestor<ExplorerTree>(*this);
    if (tree && tree->Commands()) tree->Commands()->Close->Execute(DataContext());
}

// --- Tree

void ExplorerTree::OnConstructed() {
    TreeListBox::OnConstructed();
    SetItemAdapter(base::Make<DefaultTreeListBoxItemAdapter>());
}

void ExplorerTree::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    TreeListBox::PrepareContainerForItemOverride(container, item);
    auto node = As<OpenDocumentTreeNode>(item.Object());
    // A container may have shown a document before; without clearing, its row would keep that
    // document's spoken name.
    if (!node) return container.ClearValue(platform::AutomationProperties::NameProperty());
    container.SetBinding(platform::AutomationProperties::NameProperty(),
                         base::Make<platform::Binding>(
                             platform::Binding::Settings{.path = platform::PropertyPath(u"SpokenName"), .source = node}));
}

void ExplorerTree::ProcessKeyDown(platform::KeyRoutedEventArgs& arguments) {
    // Selection changes raised within the base call see IsSelectingByKeys() as true; the flag goes
    // back when the scope ends.
    base::Temporarily byKeys(isSelectingByKeys, true);
    TreeListBox::ProcessKeyDown(arguments);
}

base::Ref<OpenDocumentTreeNode> ExplorerTree::FindDocumentNode(const platform::RoutedEventArgs& arguments) {
    auto source = As<platform::UIElement>(arguments.OriginalSource());
    // The source may be an element deep inside the row, so the search goes upwards to the row
    // itself.
    auto* row = source ? ui::VisualTreeHelperExtended::GetAncestor<grids::TreeListBoxItem>(*source) : nullptr;
    return row ? As<OpenDocumentTreeNode>(row->Content().Object()) : nullptr;
}

void ExplorerTree::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    TreeListBox::OnPointerReleased(arguments);
    using platform::PointerUpdateKind;
    bool isMiddle = arguments.GetCurrentPoint(this).properties.pointerUpdateKind == PointerUpdateKind::MiddleButtonReleased;
    auto node = isMiddle ? FindDocumentNode(arguments) : nullptr;
    if (!node || !commands) return;
    // Only a release that closes a document counts as handled; the others go on as usual.
    arguments.SetHandled(true);
    commands->Close->Execute(node->Tag());
}

void ExplorerTree::OnItemMenuRequested(grids::TreeListBoxItemMenuEventArgs& arguments) {
    auto node = As<OpenDocumentTreeNode>(arguments.item.Object());
    if (node && commands) arguments.menu = MakeDocumentMenu(*commands, node->Tag());
}

}  // namespace veltramond::app
