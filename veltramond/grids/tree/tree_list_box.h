#pragma once

#include "veltramond/base/temporarily.h"
#include "veltramond/grids/names.h"
#include "veltramond/grids/tree/text_searching.h"
#include "veltramond/grids/tree/tree_events.h"
#include "veltramond/grids/tree/tree_node.h"
#include "veltramond/grids/tree/tree_node_item_collection.h"
#include "veltramond/grids/tree/tree_node_navigator.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/platform/input/virtual_key.h"
#include "veltramond/ui/input/input_event_args.h"

#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace veltramond::platform {
class DataPackage;
class DragEventArgs;
class ScrollViewer;
enum class DataPackageOperation : uint32_t;
}  // namespace veltramond::platform

namespace veltramond::grids {

/// Shows a hierarchy of any objects as rows that open and close. What it must know about them, it asks its ItemAdapter:
///
///     auto files = Make<TreeListBox>();
///     files->SetItemAdapter(adapter);
///     files->SetRootItem(folder);
///
/// Template part: "PART_ScrollViewer", which counts rows.
class TreeListBox : public platform::ItemsControl {
    CLASS(TreeListBox, platform::ItemsControl)
public:
    /// The format under which adapters may offer items that are dragged.
    static constexpr std::u16string_view ItemDataFormat = u"TovraneSoftware.TreeListBox.Items";
    /// How deep a search opens up the tree by itself.
    static constexpr int DepthLimit = 100;

    // What it shows
    PROPERTY(Value, RootItem)
    /// Otherwise the rows begin with what is below the root item.
    PROPERTY(bool, IsRootItemVisible)
    PROPERTY(Ref<TreeListBoxItemAdapter>, ItemAdapter)
    PROPERTY(double, IndentIncrement)
    PROPERTY(double, TopLevelIndent)
    READ_ONLY_PROPERTY(bool, IsEmpty)
    PROPERTY(Value, EmptyContent)
    PROPERTY(Ref<platform::DataTemplate>, EmptyContentTemplate)
    /// Long lists of children are read only where somebody looks.
    PROPERTY(bool, IsDataVirtualizationEnabled)
    TreeNodeItemCollection& VisibleItems() const { return *visibleItems; }

    // Selection
    PROPERTY(platform::SelectionMode, SelectionMode)
    PROPERTY(TreeMultiSelectionKind, MultiSelectionKind)
    /// The last one selected. One that is set and not in the tree, or not yet, stays until it is or something else is
    /// selected.
    PROPERTY(Value, SelectedItem)
    TreeNodeItemCollection& SelectedItems() { return *selectedItems; }
    void SelectAll();
    void ClearSelection();
    /// All changes of the selection count as one as long as it lives.
    class SelectionBatch {
    public:
        explicit SelectionBatch(TreeListBox& owner);
        ~SelectionBatch() noexcept(false);
        SelectionBatch(const SelectionBatch&) = delete;

    private:
        Ref<TreeListBox> owner;
        int exceptions;
    };
    SelectionBatch CreateSelectionBatch() { return SelectionBatch(*this); }

    // Filter
    PROPERTY(Ref<ui::IDataFilter>, DataFilter)
    PROPERTY(bool, IsFilterActive)
    /// Opens what leads to an item that passes. Ending the filter brings the former state back.
    PROPERTY(bool, AutoExpandItemsOnFilter)

    // Drag and drop
    PROPERTY(bool, CanDragItems)
    PROPERTY(TreeMultiDragKind, MultiDragKind)

    // Items by themselves or by their full path. Answer whether there is such an item.
    PROPERTY(std::u16string, PathSeparator)
    std::optional<TreeNodeNavigator> GetItemNavigator(const Value& item);
    std::optional<std::u16string> GetFullPath(const Value& item);
    Value GetItemByFullPath(std::u16string_view fullPath);
    bool SelectItemByFullPath(std::u16string_view fullPath);
    bool FocusItemByFullPath(std::u16string_view fullPath);
    bool BringItemIntoViewByFullPath(std::u16string_view fullPath);
    bool FocusItem(const Value& item);
    bool BringItemIntoView(const Value& item);
    /// The item's children are asked for again.
    void InvalidateChildren(const Value& item);
    void ExpandAll() { ExpandNodes(nullptr, TreeExpansionKind::All, nullptr); }
    void CollapseAll() { CollapseNodes(nullptr, TreeExpansionKind::All, nullptr); }

    // Keyboard
    READ_ONLY_PROPERTY(bool, IsKeyboardFocusWithin)
    void FocusFirstVisible(SelectionUpdateMode mode) { MoveFocus(&TreeNodeNavigator::GoToFirstVisible, mode); }
    void FocusLastVisible(SelectionUpdateMode mode) { MoveFocus(&TreeNodeNavigator::GoToLastVisible, mode); }
    void FocusNextVisible(SelectionUpdateMode mode) { MoveFocus(&TreeNodeNavigator::GoToNextVisible, mode); }
    void FocusPreviousVisible(SelectionUpdateMode mode) { MoveFocus(&TreeNodeNavigator::GoToPreviousVisible, mode); }
    void FocusPageUp(SelectionUpdateMode mode);
    void FocusPageDown(SelectionUpdateMode mode);
    void FocusParent() { MoveFocus(&TreeNodeNavigator::GoToParent, SelectionUpdateMode::Replace); }
    void ExpandOrFocusFirstChild();
    void ContractOrFocusParent();
    void StartEditing();

    // Events
    template <class Arguments>
    using ItemEvent = Event<TreeListBox&, Arguments&>;
    ItemEvent<TreeListBoxItemExpansionEventArgs>& ItemExpanding() { return itemExpanding; }
    ItemEvent<TreeListBoxItemExpansionEventArgs>& ItemExpanded() { return itemExpanded; }
    ItemEvent<TreeListBoxItemExpansionEventArgs>& ItemCollapsing() { return itemCollapsing; }
    ItemEvent<TreeListBoxItemExpansionEventArgs>& ItemCollapsed() { return itemCollapsed; }
    /// A double click or the Enter key. Unless somebody cancels it, the row's command runs, or the item opens or closes.
    ItemEvent<TreeListBoxItemEventArgs>& ItemDefaultActionExecuting() { return itemDefaultActionExecuting; }
    ItemEvent<TreeListBoxItemMenuEventArgs>& ItemMenuRequested() { return itemMenuRequested; }
    /// Cancelling it keeps the item from being selected.
    ItemEvent<TreeListBoxItemEventArgs>& ItemSelecting() { return itemSelecting; }
    Event<TreeListBox&, const platform::SelectionChangedEventArgs&>& SelectionChanged() { return selectionChanged; }
    Event<TreeListBox&, std::nullptr_t>& RootItemChanged() { return rootItemChanged; }
    Event<TreeListBox&, std::nullptr_t>& IsRootItemVisibleChanged() { return isRootItemVisibleChanged; }

    // For nodes, rows and peers
    void RaiseItemExpandingEvent(TreeListBoxItemExpansionEventArgs& arguments);
    void RaiseItemExpandedEvent(TreeListBoxItemExpansionEventArgs& arguments);
    void RaiseItemCollapsingEvent(TreeListBoxItemExpansionEventArgs& arguments);
    void RaiseItemCollapsedEvent(TreeListBoxItemExpansionEventArgs& arguments);
    void RaiseItemMenuRequestedEvent(TreeListBoxItemMenuEventArgs& arguments);

    /// The row that has or had the focus; the first node where there is none.
    Ref<TreeNode> ActiveTreeNode() const;
    void SetActiveTreeNode(const Ref<TreeNode>& value) { activeTreeNode = value; }
    /// Where a range of selected rows begins.
    Ref<TreeNode> SelectionAnchorTreeNode() const;
    const Ref<TreeNode>& OriginTreeNode() const { return originTreeNode; }
    /// With a search, items are found that nobody has looked at yet.
    Ref<TreeNode> GetTreeNode(const Value& item, bool canSearch);
    Ref<TreeNode> GetTreeNode(std::u16string_view fullPath);

    void AddToSelection(TreeNode& node, bool isAdditive, bool updateAnchor);
    void RemoveFromSelection(TreeNode& node);
    void SelectVisibleRange(TreeNode& fromTreeNode, TreeNode& toTreeNode);

    /// Answers whether the row has the focus now; otherwise it gets it when it is shown.
    bool FocusCore(TreeNode& treeNode, SelectionUpdateMode selectionUpdateMode);
    bool BringTreeNodeIntoView(TreeNode& node);
    void EnsureContainerVisible(TreeNode& node);
    void ExecuteDefaultAction(TreeNode& treeNode);
    /// The keys of the rows. An editor in a row keeps those that it writes with.
    virtual void ProcessKeyDown(platform::KeyRoutedEventArgs& arguments);
    grids::TextSearching& TextSearch() { return textSearch; }
    /// A row was pressed; answers whether that makes a double click.
    bool NotePress(const ui::InputPointerEventArgs& arguments);
    Point LastPressLocation() const { return lastPressLocation; }

    // Dragging
    std::vector<Value> GetDraggableItems();
    /// Answers whether there is anything to drag.
    bool InitializeDataObject(platform::DataPackage& dataObject);
    base::Task<platform::DataPackageOperation> RequestDragStartAsync(Ref<TreeListBoxItem> container);
    base::Task<TreeItemDropArea> NotifyDragOverAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBoxItem> container,
                                                     TreeItemDropArea dropArea);
    base::Task<> NotifyDropAsync(Ref<platform::DragEventArgs> arguments, Ref<TreeListBoxItem> container,
                                 TreeItemDropArea dropArea);

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnDragEnter(platform::DragEventArgs& arguments) override;
    void OnDragOver(platform::DragEventArgs& arguments) override;
    void OnDragLeave(platform::DragEventArgs& arguments) override;
    void OnDrop(platform::DragEventArgs& arguments) override;

    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;

    virtual void OnItemExpanding(TreeListBoxItemExpansionEventArgs&) {}
    virtual void OnItemExpanded(TreeListBoxItemExpansionEventArgs&) {}
    virtual void OnItemCollapsing(TreeListBoxItemExpansionEventArgs&) {}
    virtual void OnItemCollapsed(TreeListBoxItemExpansionEventArgs&) {}
    virtual void OnItemDefaultActionExecuting(TreeListBoxItemEventArgs&) {}
    virtual void OnItemMenuRequested(TreeListBoxItemMenuEventArgs&) {}
    virtual void OnItemSelecting(TreeListBoxItemEventArgs&) {}
    virtual void OnSelectionChanged(const platform::SelectionChangedEventArgs&) {}
    virtual void OnRootItemChanged() {}
    virtual void OnIsRootItemVisibleChanged() {}
    virtual void OnScrollViewerScrollChanged() {}

    const Ref<platform::ScrollViewer>& ScrollViewer() const { return scrollViewer; }
    /// The realized rows, from the top.
    std::vector<Ref<TreeListBoxItem>> Rows() const;

private:
    friend class TreeNode;

    // Nodes and their rows
    void OnRootItemPropertyChanged();
    void OnIsRootItemVisiblePropertyChanged();
    void ResetItemsSource();
    /// What is selected there stays so. Only what was open above it is read for that.
    void ShowRootAgain();
    void FillOrigin();
    void OnVisibleItemsChanged(const base::CollectionChangedEventArgs& change);
    /// Rows that come or go above the view do not move what is in it.
    void KeepRowsInPlace();
    Ref<TreeNode> CreateTreeNode(TreeNode& parentTreeNode, const Value& item,
                                 TreeNode::PendingExpansions* pendingExpansions);
    void RememberTreeNode(TreeNode& node);
    void ForgetTreeNode(TreeNode& node, const Value& item);
    /// One of those that have the item, if there is any; the others follow it.
    TreeNode* FirstOfItem(const Value& item) const;
    void OnItemResolved(TreeNode& node, const Value& placeholder);
    /// Shows the node and what is open below it.
    void CollectShownNodes(const Ref<TreeNode>& node, std::vector<Ref<TreeNode>>& shown);
    void InsertTreeNodes(int row, const std::vector<Ref<TreeNode>>& nodes);
    void InsertChildTreeNodes(TreeNode& node);
    void HideChildTreeNodes(TreeNode& node);
    /// Neighbours that their parent has let go.
    void DestroyTreeNodes(std::vector<Ref<TreeNode>> nodes, bool canRefocus);
    void MoveTreeNodes(TreeNode& node);
    struct Rowspan {
        int first = 0;
        int count = 0;
    };
    Rowspan RowsOf(const std::vector<Ref<TreeNode>>& siblings) const;
    void RemoveRows(Rowspan rows, bool canRefocus);
    bool ExpandNodes(TreeNode* start, TreeExpansionKind kind, const Value& sourceItem);
    bool CollapseNodes(TreeNode* start, TreeExpansionKind kind, const Value& sourceItem);
    void UpdateIndents();

    // Filter
    void OnDataFilterChanged();
    void OnIsFilterActiveChanged();
    void RequestApplyFilter();
    void ApplyFilter();
    void UpdateAllTreeNodeVisibility();
    void MergeRows(const std::vector<Ref<TreeNode>>& shown);
    TreeNode::FilterPredicate GetFilterPredicate();

    // Selection
    void OnSelectedItemChanged();
    void OnSelectionModeChanged();
    /// The property tells of it when the change is complete.
    void NoteSelectedItem(const Value& item);
    void UpdateSelectedItem();
    void SelectAwaitedItem(bool canSearch);
    /// A page that shows something else sets the root item and the selected one, in any order. From then on, no whole disk
    /// is read for an item that it doesn't have.
    void EndSearchLater();
    void SyncSelectedItems();
    /// Items that have come back with new nodes, as in a list that was sorted.
    void SelectAgain(const std::vector<Ref<TreeNode>>& former);
    bool CanSelect(TreeNode& node, bool useActiveTreeNode);
    void Deselect(const std::vector<Ref<TreeNode>>& nodes);
    void SelectNodes(const std::vector<Ref<TreeNode>>& nodes);
    /// By nodes that know that they are selected.
    void ReplaceSelection(std::vector<Ref<TreeNode>> nodes, std::vector<Ref<TreeNode>> former);
    std::vector<Ref<TreeNode>> SelectedNodes() const;
    void UpdateSelectedTreeNodeVisualStyles();
    /// Each node tells before it changes: what there was is known only of those.
    void NoteSelectionChange(TreeNode& node);
    void EndSelection();
    void TidySelection();
    void TellSelectionChanged(const std::vector<Ref<TreeNode>>& changed);
    template <class Change>
    void ChangeSelection(const Change& change);
    /// Asks or tells others in the middle of a change. What they throw is thrown on when all is in its place.
    template <class Call>
    void CallOut(const Call& call);

    // Focus
    using Move = bool (TreeNodeNavigator::*)();
    void MoveFocus(Move move, SelectionUpdateMode mode);
    bool TryFocusPendingFocusTreeNode(TreeNode& node);
    bool IsKeyOfEditor(platform::VirtualKey key) const;
    void RefocusLater(const Ref<TreeNode>& node, const Value& formerItem);
    struct RowsInView {
        int first = 0;
        int last = -1;
        int perPage = 0;
    };
    RowsInView GetRowsInView() const;
    void NotifyDragOverForPossibleExpandOrScroll(platform::DragEventArgs& arguments, const Ref<TreeNode>& node);

    Ref<TreeNode> originTreeNode;
    std::unordered_map<Value, TreeNode*> itemToTreeNodeMapping;  // to the first that has the item
    Ref<TreeNodeItemCollection> visibleItems = Make<TreeNodeItemCollection>();
    Subscription visibleItemsChanged;
    OpenedItems openedItems;
    bool areRowsFrozen = false;     // while a filter decides about them
    bool isFilterOnItsWay = false;  // to nodes that are made now
    Ref<platform::ScrollViewer> scrollViewer;
    Subscription viewChanged;
    int rowsMoved = 0;  // above the view, since it was last put right

    Ref<TreeNodeItemCollection> selectedItems = Make<TreeNodeItemCollection>(true);
    std::vector<Ref<TreeNode>> selectionChanges;  // in the outermost change
    int selectionLevel = 0;
    std::exception_ptr thrown;          // meanwhile
    bool isSelectionUnordered = false;  // rows came or moved that were selected already
    int changeLevel = 0;                // as selectionLevel, without the batches of others
    Value lastSelected;                 // what SelectedItem tells, or is about to
    bool isSelectedItemAwaited = false;
    bool isSearchDue = false;  // through the next tree, for what the program has just chosen
    WeakRef<TreeNode> selectionAnchor;

    WeakRef<TreeNode> activeTreeNode;
    WeakRef<TreeNode> pendingFocusTreeNode;
    platform::FocusState focusState = platform::FocusState::Programmatic;  // how rows get the focus now
    grids::TextSearching textSearch{*this};
    platform::TapCounter presses;
    Point lastPressLocation;

    Subscription filterChanged;
    int filterVersion = 0;

    WeakRef<TreeNode> dragOverTreeNode;
    bool isDraggedOver = false;
    base::Clock::Steady dragOverTime;

    ItemEvent<TreeListBoxItemExpansionEventArgs> itemExpanding, itemExpanded, itemCollapsing, itemCollapsed;
    ItemEvent<TreeListBoxItemEventArgs> itemDefaultActionExecuting, itemSelecting;
    ItemEvent<TreeListBoxItemMenuEventArgs> itemMenuRequested;
    Event<TreeListBox&, const platform::SelectionChangedEventArgs&> selectionChanged;
    Event<TreeListBox&, std::nullptr_t> rootItemChanged, isRootItemVisibleChanged;
};

template <class Change>
void TreeListBox::ChangeSelection(const Change& change) {
    SelectionBatch batch(*this);
    {
        base::Temporarily inside(changeLevel, changeLevel + 1);
        change();
    }
    if (changeLevel == 0) CallOut([this] { UpdateSelectedItem(); });
}

template <class Call>
void TreeListBox::CallOut(const Call& call) {
    try {
        call();
    } catch (...) {
        if (selectionLevel == 0) throw;
        if (!thrown) thrown = std::current_exception();
    }
}

}  // namespace veltramond::grids
