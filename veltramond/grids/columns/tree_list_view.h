#pragma once

#include "veltramond/grids/columns/tree_list_view_column.h"
#include "veltramond/grids/tree/tree_list_box.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::grids {

class TreeListViewHeaderRowPanel;
class TreeListViewRowPanelBase;

/// A tree list whose rows are split into columns, under a row of headers:
///
///     auto size = Make<TreeListViewColumn>();
///     size->SetHeader(u"Size");
///     size->SetDisplayMemberBinding(Make<Binding>(Binding::Settings{.path = u"Size"}));
///     view->Columns().Add(size);
class TreeListView : public TreeListBox {
    CLASS(TreeListView, TreeListBox)
public:
    ~TreeListView() override;

    platform::OwnedCollection<TreeListViewColumn>& Columns() { return columns; }
    const platform::OwnedCollection<TreeListViewColumn>& Columns() const { return columns; }
    void MoveColumn(int oldIndex, int newIndex);
    /// The column with the expanders; it keeps them when it moves.
    PROPERTY(int, ExpansionColumnIndex)
    /// So many columns stay in sight while the others scroll sideways.
    PROPERTY(int, FrozenColumnCount)
    double FrozenColumnsWidth() const;

    PROPERTY(bool, AreColumnHeadersVisible)
    READ_ONLY_PROPERTY(double, ColumnHeaderHeight)
    PROPERTY(bool, IsDefaultColumnHeaderContextMenuEnabled)

    // What users may do, unless a column says otherwise
    PROPERTY(bool, CanColumnsReorder)
    PROPERTY(bool, CanColumnsResize)
    PROPERTY(bool, CanColumnsToggleVisibility)
    /// All but those that share what the others leave.
    void SizeAllColumnsToFit();
    const Ref<ui::DelegateCommand>& SizeAllColumnsToFitCommand() const { return sizeAllColumnsToFitCommand; }

    ItemEvent<TreeListViewColumnEventArgs>& ColumnHeaderTapped() { return columnHeaderTapped; }
    ItemEvent<TreeListViewColumnMenuEventArgs>& ColumnHeaderMenuRequested() { return columnHeaderMenuRequested; }
    ItemEvent<TreeListViewColumnEventArgs>& ColumnIsVisibleChanged() { return columnIsVisibleChanged; }
    ItemEvent<TreeListViewColumnEventArgs>& ColumnReordered() { return columnReordered; }
    /// Once for all widths that a layout has changed.
    Event<TreeListView&, std::nullptr_t>& ColumnsResized() { return columnsResized; }

    // For columns, rows and headers
    void OnColumnPropertyChanged(TreeListViewColumn& column, const platform::DependencyProperty& property);
    TreeListViewColumn* GetNextVisibleStarColumn(const TreeListViewColumn& column) const;
    void UpdateColumnIsResizeGripperEnabled();
    /// Deals out what the other columns leave of a row.
    void UpdateStarWidths(double available);
    double HorizontalOffset() const;
    double TotalColumnWidth() const;
    /// Columns or what they show want other widths.
    void LayOutRowsAgain();
    void SetHeaderRow(TreeListViewHeaderRowPanel& panel);
    void UpdateColumnHeaderHeight(double arrangedHeight);
    void RaiseColumnHeaderTappedEvent(const Ref<TreeListViewColumn>& column);
    void RequestColumnHeaderContextMenu(TreeListViewColumnMenuEventArgs& arguments);
    /// What the pointer does at the right edge of a column.
    struct Resizing {
        double width = 0;
        double starSum = 0;
    };
    Resizing BeginResizing(const TreeListViewColumn& column) const;
    void Resize(TreeListViewColumn& column, const Resizing& start, double distance);

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Size ArrangeOverride(Size finalSize) override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

    virtual void OnColumnHeaderTapped(TreeListViewColumnEventArgs&) {}
    virtual void OnColumnHeaderMenuRequested(TreeListViewColumnMenuEventArgs&) {}
    virtual void OnColumnIsVisibleChanged(TreeListViewColumnEventArgs&) {}
    virtual void OnColumnReordered(TreeListViewColumnEventArgs&) {}
    virtual void OnColumnsResized() {}

private:
    void OnColumnsChanged();
    void OnExpansionColumnIndexChanged();
    void UpdateColumnIsFrozenFlags();
    void OnAreColumnHeadersVisibleChanged() { UpdateColumnHeaderHeight(arrangedHeaderHeight); }
    Ref<platform::MenuFlyout> CreateColumnHeaderContextMenu(TreeListViewColumn* column) const;
    void TellResized();
    /// Of the header and of all rows that exist.
    std::vector<TreeListViewRowPanelBase*> RowPanels() const;

    platform::OwnedCollection<TreeListViewColumn> columns{[this] { OnColumnsChanged(); }};
    std::vector<Ref<TreeListViewColumn>> knownColumns;
    bool isMovingColumn = false;
    WeakRef<TreeListViewHeaderRowPanel> headerRow;
    double arrangedHeaderHeight = 0;
    double rowWidth = 0;  // what there is to see of a row
    bool willTellResized = false;
    std::vector<Subscription> watched;
    Ref<ui::DelegateCommand> sizeAllColumnsToFitCommand;

    ItemEvent<TreeListViewColumnEventArgs> columnHeaderTapped, columnIsVisibleChanged, columnReordered;
    ItemEvent<TreeListViewColumnMenuEventArgs> columnHeaderMenuRequested;
    Event<TreeListView&, std::nullptr_t> columnsResized;
};

}  // namespace veltramond::grids
