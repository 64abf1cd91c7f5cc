/*
 * Carries a drag between the rows and the item adapter: which selected items may go, what stands
 * for them in the data package, and what becomes of a drag or drop over the tree. Rows pass
 * themselves as the container; the list's own handlers pass none, and only for events that are not
 * handled yet. Both ways meet in NotifyDragOverAsync and NotifyDropAsync, which ask the adapter.
 * Opening a closed item and scrolling the rows share one clock, dragOverTime.
 */
#include "veltramond/base/log.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/grids/tree/tree_list_box_item_adapter.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/input/drag_events.h"

#include <algorithm>

namespace veltramond::grids {

using platform::DataPackageOperation;
using std::chrono::milliseconds;

DEFINE_PROPERTY(TreeListBox, CanDragItems, false)
DEFINE_PROPERTY(TreeListBox, MultiDragKind, TreeMultiDragKind::None)

// --- What is dragged

std::vector<Value> TreeListBox::GetDraggableItems() {
    // It is all or nothing: one item that is refused empties the answer, so a selection is never
    // dragged in part.
    if (!CanDragItems() || selectedItems->IsEmpty()) return {};
    auto adapter = ItemAdapter();
    auto active = ActiveTreeNode();
    // The others are measured against the active row if it is selected, or else the first one
    // selected. With SameDepth and a reference at depth 2, one node at depth 3 stops the whole
    // drag.
    const auto& reference = active && active->IsSelected() ? active : selectedItems->NodeAt(0);
    auto kind = MultiDragKind();
    if (selectedItems->Count() > 1 && kind == TreeMultiDragKind::None) return {};
    std::vector<Value> items;
    for (int i = 0; i < selectedItems->Count(); ++i) {
        const auto& node = selectedItems->NodeAt(i);
        bool isRefused = (adapter && !adapter->GetIsDraggable(*this, node->Item())) ||
                         (kind == TreeMultiDragKind::SameType && node->Item().Type() != reference->Item().Type()) ||
                         (kind == TreeMultiDragKind::SameDepth && node->Depth() != reference->Depth()) ||
                         (kind == TreeMultiDragKind::Siblings && node->ParentNode() != reference->ParentNode());
        if (isRefused) return {};
        items.push_back(node->Item());
    }
    return items;
}

bool TreeListBox::InitializeDataObject(platform::DataPackage& dataObject) {
    auto items = GetDraggableItems();
    auto adapter = ItemAdapter();
    if (items.empty() || !adapter) return false;
    try {
        adapter->InitializeDataObject(*this, dataObject, items);
    } catch (...) {
        // A failure in the adapter counts as nothing to drag: the row's DragStarting handler gets
        // false and cancels.
        base::Log(u"dragging items of a tree list", std::current_exception());
        return false;
    }
    auto formats = dataObject.GetView()->AvailableFormats();
    // Preferred DropEffect tells how to drop, not what, so a package with that format alone counts
    // as empty.
    return std::ranges::any_of(formats, [](const auto& format) { return format != u"Preferred DropEffect"; });
}

base::Task<DataPackageOperation> TreeListBox::RequestDragStartAsync(Ref<TreeListBoxItem> container) {
    if (!CanDragItems() || selectedItems->IsEmpty()) co_return DataPackageOperation::None;
    container->ReleasePointerCaptures();
    auto drag = container->StartDragAsync();
    co_return co_await drag;
}

// --- Where it is dragged

void TreeListBox::OnDragEnter(platform::DragEventArgs& arguments) {
    ItemsControl::OnDragEnter(arguments);
    TreeListBox::OnDragOver(arguments);
}

void TreeListBox::OnDragOver(platform::DragEventArgs& arguments) {
    ItemsControl::OnDragOver(arguments);
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    NotifyDragOverAsync(RefTo(&arguments), nullptr, TreeItemDropArea::None).Forget();
}

void TreeListBox::OnDragLeave(platform::DragEventArgs& arguments) {
    ItemsControl::OnDragLeave(arguments);
    isDraggedOver = false;
    arguments.SetHandled(true);
}

void TreeListBox::OnDrop(platform::DragEventArgs& arguments) {
    ItemsControl::OnDrop(arguments);
    if (arguments.Handled()) return;
    arguments.SetHandled(true);
    NotifyDropAsync(RefTo(&arguments), nullptr, TreeItemDropArea::None).Forget();
}

namespace {

/// Lets the drag go on, whatever has become of the answer.
class DeferralScope {
public:
    // Taken here and completed in the destructor, so that an early co_return or an exception from
    // the adapter completes it as well.
    explicit DeferralScope(platform::DragEventArgs& arguments) : deferral(arguments.GetDeferral()) {}
    DeferralScope(const DeferralScope&) = delete;
    ~DeferralScope() { deferral.Complete(); }

private:
    platform::Deferral deferral;
};

}  // namespace

base::Task<TreeItemDropArea> TreeListBox::NotifyDragOverAsync(Ref<platform::DragEventArgs> arguments,
                                                              Ref<TreeListBoxItem> container, TreeItemDropArea dropArea) {
    // The list must outlive the wait for the adapter, though nobody else may hold it by then.
    auto self = RefTo(this);
    DeferralScope deferral(*arguments);
    auto node = container ? container->TreeNode() : nullptr;
    auto answer = TreeItemDropArea::None;
    if (auto adapter = ItemAdapter()) {
        auto question = adapter->OnDragOverAsync(arguments, self, node ? node->Item() : Value(), dropArea);
        answer = co_await question;
    }
    // The node was read before the wait, so this concerns the one the adapter was asked about,
    // even if the row shows another by now.
    NotifyDragOverForPossibleExpandOrScroll(*arguments, node);
    co_return answer;
}

base::Task<> TreeListBox::NotifyDropAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBoxItem> container,
                                          TreeItemDropArea dropArea) {
    auto self = RefTo(this);
    DeferralScope deferral(*arguments);
    isDraggedOver = false;
    auto adapter = ItemAdapter();
    if (!adapter) co_return;
    auto node = container ? container->TreeNode() : nullptr;
    auto drop = adapter->OnDropAsync(arguments, self, node ? node->Item() : Value(), dropArea);
    co_await drop;
}

void TreeListBox::NotifyDragOverForPossibleExpandOrScroll(platform::DragEventArgs& arguments, const Ref<TreeNode>& node) {
    constexpr milliseconds DragExpandDelay(1000);
    constexpr milliseconds DragScrollDelay(50);
    constexpr double DragScrollThreshold = 14;
    auto now = base::Clock::Current().SteadyNow();
    if (!isDraggedOver || dragOverTreeNode.lock() != node) {
        isDraggedOver = true;
        dragOverTreeNode = node;
        dragOverTime = now;
        return;
    }
    if (node && now - dragOverTime > DragExpandDelay && !node->IsExpanded()) {
        auto adapter = ItemAdapter();
        // A refusal restarts the clock too, so the adapter is asked again only after more than
        // another second.
        bool isRefused = adapter && adapter->OnDragHover(arguments, *this, node->Item()) == TreeItemExpandability::Never;
        if (!isRefused) node->Expand();
        dragOverTime = now;
    }
    // Without the scroll bar below the rows.
    const auto& rows = ItemsPanelRoot();
    double height = scrollViewer && rows ? rows->ActualHeight() : 0;
    if (height <= 2 * DragScrollThreshold || now - dragOverTime <= DragScrollDelay) return;
    auto view = GetRowsInView();
    double y = arguments.GetPosition(rows.get()).y;
    // With a height of 300, y below 14 asks for the row above the view and y above 286 for the one
    // below it. At the first or last row the target lies outside the list and nothing moves.
    int target = -1;
    if (y < DragScrollThreshold) target = view.first - 1;
    if (y > height - DragScrollThreshold) target = view.last + 1;
    if (target < 0 || target >= visibleItems->Count()) return;
    BringTreeNodeIntoView(*Ref<TreeNode>(visibleItems->NodeAt(target)));
    // Each scroll also puts off the opening of the node under the pointer.
    dragOverTime = now;
}

}  // namespace veltramond::grids
