/*
 * Fits the rows to the filter. A change of the filter, or of whether it is active, requests a pass
 * through the dispatcher. In it ApplyFilter first has the nodes work out their state while the
 * rows are frozen; then UpdateAllTreeNodeVisibility collects the nodes to show, moves selection
 * and focus off rows that go, and has MergeRows tell the list of the differences.
 */
#include "veltramond/base/temporarily.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/windows/core_dispatcher.h"

namespace veltramond::grids {

using platform::Affects;

DEFINE_PROPERTY(TreeListBox, DataFilter, nullptr, Affects::Nothing, &TreeListBox::OnDataFilterChanged)
DEFINE_PROPERTY(TreeListBox, IsFilterActive, false, Affects::Nothing, &TreeListBox::OnIsFilterActiveChanged)
DEFINE_PROPERTY(TreeListBox, AutoExpandItemsOnFilter, false)

void TreeListBox::OnDataFilterChanged() {
    filterChanged.End();
    if (auto filter = DataFilter()) {
        filterChanged = filter->FilterChanged().Subscribe([this](auto&, auto) { RequestApplyFilter(); });
    }
    RequestApplyFilter();
}

void TreeListBox::OnIsFilterActiveChanged() {
    if (!IsFilterActive()) {
        // What is selected stays in sight when the former expansion comes back.
        for (int i = 0; i < selectedItems->Count(); ++i) {
            // Each ancestor is marked, since a single closed one would hide the item. It must be
            // done before the requested pass ends the filter.
            for (auto* ancestor : selectedItems->NodeAt(i)->GetAncestorNodes()) ancestor->SetIsExpandedAfterFiltering(true);
        }
    }
    RequestApplyFilter();
}

void TreeListBox::RequestApplyFilter() {
    // Several changes at once need one pass.
    int version = ++filterVersion;
    auto dispatcher = Dispatcher();
    dispatcher
        ->RunAsync(platform::CoreDispatcherPriority::High,
                   [version, weak = WeakRefTo(this)] {
                       // Of changes 5, 6 and 7 only the last still matches filterVersion and runs.
                       // The weak reference lets the list go while a pass is waiting.
                       auto self = weak.lock();
                       if (self && self->filterVersion == version) self->ApplyFilter();
                   })
        .Forget();
}

TreeNode::FilterPredicate TreeListBox::GetFilterPredicate() {
    auto adapter = ItemAdapter();
    if (!IsFilterActive() || !adapter) return nullptr;
    return [this, adapter](const Value& item) { return adapter->Filter(*this, item); };
}

void TreeListBox::ApplyFilter() {
    auto predicate = GetFilterPredicate();
    // Without a predicate a pass is still needed if the nodes are filtering, to bring back the
    // former state.
    if (!predicate && !originTreeNode->IsFiltering()) return;
    auto active = activeTreeNode.lock();
    ChangeSelection([&] {
        {
            // Items that open during this would otherwise add their rows one by one, before it is
            // known which of them pass.
            base::Temporarily frozen(areRowsFrozen, true);
            originTreeNode->UpdateFilterState(predicate, AutoExpandItemsOnFilter());
        }
        UpdateAllTreeNodeVisibility();
    });
    if (active && active->IsVisible()) BringTreeNodeIntoView(*active);
}

void TreeListBox::UpdateAllTreeNodeVisibility() {
    std::vector<Ref<TreeNode>> former;
    former.reserve(visibleItems->Count());
    for (int row = 0; row < visibleItems->Count(); ++row) {
        former.push_back(visibleItems->NodeAt(row));
        former.back()->SetIsVisible(false);
    }
    std::vector<Ref<TreeNode>> shown;
    try {
        if (originTreeNode->PassesFilter()) {
            for (const auto& node : std::vector(originTreeNode->ChildNodes())) CollectShownNodes(node, shown);
        }
    } catch (...) {
        // Some item would not say what is below it: the rows stay as they are.
        for (const auto& node : shown) node->SetIsVisible(false);
        // In this order, since nodes in both lists must end up visible.
        for (const auto& node : former) node->SetIsVisible(true);
        throw;
    }
    if (shown == former) return;

    ChangeSelection([&] {
        bool hadFocus = IsKeyboardFocusWithin();
        bool hadSelection = !selectedItems->IsEmpty();
        auto active = SelectionAnchorTreeNode();
        std::vector<Ref<TreeNode>> hidden;
        for (const auto& node : former) {
            if (!node->IsVisible() && node->IsSelected()) hidden.push_back(node);
        }
        if (!hidden.empty()) Deselect(hidden);
        MergeRows(shown);

        if (active && !active->IsVisible()) {
            // Selection and focus move to the nearest ancestor still shown; if there is none,
            // nothing stays selected.
            auto* above = active->GetFirstVisibleAncestorNode();
            active = above ? above->shared_from_this() : nullptr;
        }
        if (!active) return Deselect(SelectedNodes());
        activeTreeNode = active;
        if (hadSelection) AddToSelection(*active, false, true);
        if (hadFocus) RefocusLater(active, nullptr);
    });
}

void TreeListBox::MergeRows(const std::vector<Ref<TreeNode>>& shown) {
    // Rows that stay keep their order, so that both lists can be read side by side. Many changes are told as a new list.
    constexpr int MostRuns = 100;
    struct Run {
        int row;  // in the list as it will be
        int removed = 0;
        std::vector<Ref<TreeNode>> added;
    };
    // From A B C D to A C X D there are two runs: at 1 remove B, at 2 add X.
    std::vector<Run> runs;
    for (const auto& node : shown) node->SetIsMarked(true);
    size_t next = 0;
    int row = 0;
    bool fits = true;
    while (fits && (row < visibleItems->Count() || next < shown.size())) {
        // Runs are applied from the top, so everything above one is already in its final order,
        // and an index into the new list holds for both its removals and its additions.
        Run run{.row = static_cast<int>(next)};
        while (row < visibleItems->Count() && !visibleItems->NodeAt(row)->IsMarked()) ++row, ++run.removed;
        while (next < shown.size() && (row >= visibleItems->Count() || shown[next] != visibleItems->NodeAt(row))) {
            run.added.push_back(shown[next++]);
        }
        if (run.removed > 0 || !run.added.empty()) runs.push_back(std::move(run));
        // Either both lists have ended or neither. Otherwise rows have changed their order: from A
        // B to B A, B is added before A, and then the old B is left with nothing to match.
        fits = static_cast<int>(runs.size()) <= MostRuns && (row < visibleItems->Count()) == (next < shown.size());
        while (fits && row < visibleItems->Count() && next < shown.size() && shown[next] == visibleItems->NodeAt(row)) {
            ++row;
            ++next;
        }
    }
    // Cleared on either way out, since the next merge takes a mark to mean that a row stays.
    for (const auto& node : shown) node->SetIsMarked(false);
    if (!fits) return visibleItems->ReplaceNodes(shown);
    for (const auto& run : runs) {
        visibleItems->RemoveNodes(run.row, run.removed);
        visibleItems->InsertNodes(run.row, run.added);
    }
}

}  // namespace veltramond::grids
