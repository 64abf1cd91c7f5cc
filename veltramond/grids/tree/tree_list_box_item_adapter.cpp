/*
 * Answers a tree list's questions about an item by reading the matching binding on that item, and
 * falls back on a default where a flag has no binding. What the list changes goes back through the
 * same bindings, so the state of an item lives in the item and not here. The item and the list
 * come in with each call; only bindings, paths and defaults are kept between calls.
 */
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/grids/tree/binding_expression_helper.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/platform/input/drag_events.h"

#include <algorithm>

namespace veltramond::grids {
namespace {

using Helper = BindingExpressionHelper;

// The fallback stands in for a missing binding only: one that is set and reads false wins over a
// fallback of true.
bool Read(const TreeListBoxItemAdapter::BindingRef& binding, const Value& item, bool otherwise) {
    return binding ? Helper::GetBooleanBindingValue(binding, item) : otherwise;
}

}  // namespace

// The old derived name is dropped before the new binding is looked at, so that a null or longer
// one leaves nothing stale to follow. A path of IsOpen yields that name; Model.IsOpen has two
// steps and yields none, as does a single step with an index or an owner name. A path set by hand
// is not touched, and Resolved prefers it.
void TreeListBoxItemAdapter::Followed::SetBinding(BindingRef value) {
    if (binding == value) return;
    binding = std::move(value);
    pathFromBinding = std::nullopt;
    if (!binding) return;
    const auto& steps = binding->Path().Steps();
    // Changes further down the path are not told by the item.
    if (steps.size() == 1 && steps[0].index < 0 && steps[0].ownerName.empty()) pathFromBinding = steps[0].name;
}

// --- Questions

Value TreeListBoxItemAdapter::GetChildren(TreeListBox&, const Value& item) {
    return Helper::GetBindingValue(ChildrenBinding(), item);
}

// With a top level default of Never, depth 0 answers Never while depth 1 answers
// expandabilityDefault.
TreeItemExpandability TreeListBoxItemAdapter::GetExpandability(TreeListBox&, const Value&, int depth) {
    bool isTopLevel = depth <= 0;
    if (isTopLevel && topLevelExpandabilityDefault == TreeItemExpandability::Never) return TreeItemExpandability::Never;
    return expandabilityDefault;
}

// With an increment of 16 and a top level indent of 4, depth 2 gives 36. Depth -1 would give -12,
// which is raised to 0.
double TreeListBoxItemAdapter::GetIndentAmount(TreeListBox& ownerControl, const Value&, int depth) {
    return std::max(0.0, depth * ownerControl.IndentIncrement() + ownerControl.TopLevelIndent());
}

bool TreeListBoxItemAdapter::GetIsDraggable(TreeListBox&, const Value& item) {
    return Read(IsDraggableBinding(), item, true);
}

bool TreeListBoxItemAdapter::GetIsEditable(TreeListBox&, const Value& item) {
    return Read(IsEditableBinding(), item, isEditableDefault);
}

bool TreeListBoxItemAdapter::GetIsEditing(TreeListBox&, const Value& item) {
    return Read(IsEditingBinding(), item, false);
}

bool TreeListBoxItemAdapter::GetIsExpanded(TreeListBox&, const Value& item) {
    return Read(IsExpandedBinding(), item, isExpandedDefault);
}

bool TreeListBoxItemAdapter::GetIsLoading(TreeListBox&, const Value& item) {
    return Read(IsLoadingBinding(), item, false);
}

bool TreeListBoxItemAdapter::GetIsSelectable(TreeListBox&, const Value& item) {
    return Read(IsSelectableBinding(), item, true);
}

bool TreeListBoxItemAdapter::GetIsSelected(TreeListBox&, const Value& item) {
    return Read(IsSelectedBinding(), item, false);
}

std::optional<std::u16string> TreeListBoxItemAdapter::GetPath(TreeListBox&, const Value& item) {
    return Helper::GetBindingValue<std::optional<std::u16string>>(PathBinding(), item);
}

std::optional<std::u16string> TreeListBoxItemAdapter::GetSearchText(TreeListBox&, const Value& item) {
    return Helper::GetBindingValue<std::optional<std::u16string>>(SearchTextBinding(), item);
}

// Without a filter, or with one that is switched off, every item is included.
ui::DataFilterResult TreeListBoxItemAdapter::Filter(TreeListBox& ownerControl, const Value& item) {
    auto filter = ownerControl.DataFilter();
    return filter && filter->IsEnabled() ? filter->Filter(item, nullptr) : ui::DataFilterResult::Included;
}

Ref<ITreeItemVirtualPlaceholder> TreeListBoxItemAdapter::CreateVirtualPlaceholder(TreeListBox&, const Value&, int index) {
    return Make<TreeItemVirtualPlaceholder>(index);
}

// --- Changes

void TreeListBoxItemAdapter::SetIsEditing(TreeListBox&, const Value& item, bool value) {
    Helper::SetBindingValue(IsEditingBinding(), item, value);
}

// Without a binding the default stays as it is, so GetIsExpanded goes on answering
// isExpandedDefault whatever value came in here.
void TreeListBoxItemAdapter::SetIsExpanded(TreeListBox&, const Value& item, bool value) {
    Helper::SetBindingValue(IsExpandedBinding(), item, value);
}

void TreeListBoxItemAdapter::SetIsSelected(TreeListBox&, const Value& item, bool value) {
    Helper::SetBindingValue(IsSelectedBinding(), item, value);
}

// --- Drag and drop

base::Task<TreeItemDropArea> TreeListBoxItemAdapter::OnDragOverAsync(Ref<platform::DragEventArgs> arguments,
                                                                     Ref<TreeListBox>, Value, TreeItemDropArea) {
    // The event and the returned area are separate answers: an override that accepts a drop has to
    // give both.
    arguments->SetAcceptedOperation(platform::DataPackageOperation::None);
    co_return TreeItemDropArea::None;
}

base::Task<> TreeListBoxItemAdapter::OnDropAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBox>, Value,
                                                 TreeItemDropArea) {
    arguments->SetAcceptedOperation(platform::DataPackageOperation::None);
    co_return;
}

}  // namespace veltramond::grids
