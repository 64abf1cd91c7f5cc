#pragma once

#include "veltramond/grids/columns/tree_list_view_column.h"
#include "veltramond/platform/controls/rows_panel.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/panel.h"

namespace veltramond::grids {

class TreeListViewColumnHeader;
class TreeListViewItem;
class TreeListViewItemCell;

/// A row of a tree list view: one cell beside the other, as wide as their columns. A hidden column has no cell.
class TreeListViewRowPanelBase : public platform::Panel {
    CLASS(TreeListViewRowPanelBase, platform::Panel)
public:
    TreeListView* Owner() const { return owner.lock().get(); }
    void SetOwner(const Ref<TreeListView>& value);
    /// Of the columns that can be seen.
    double TotalVisibleColumnWidth() const { return totalVisibleColumnWidth; }

    // What the list tells its rows
    void UpdateCells();
    virtual void OnColumnPropertyChanged(const TreeListViewColumn& column, const platform::DependencyProperty& property);

    /// Null for a hidden column.
    Ref<platform::Control> CellOf(const TreeListViewColumn& column) const;

protected:
    virtual Ref<platform::Control> CreateCellElement(const Ref<TreeListViewColumn>& column) = 0;
    /// The column's settings have changed.
    virtual void UpdateCell(platform::Control& element, const TreeListViewColumn& column) = 0;
    /// Headers do not stand in the scroll viewer, and follow it by themselves.
    virtual bool IsHeader() const { return false; }

    Size MeasureColumns(Size available);
    /// Answers where the columns end.
    double ArrangeColumns(Size finalSize);
    virtual void OnCellArranged(const TreeListViewColumn&, double /*x*/, double /*clip*/, double /*height*/) {}

    struct Cell {
        Ref<TreeListViewColumn> column;
        Ref<platform::Control> element;
    };
    /// In the order of the columns.
    const std::vector<Cell>& Cells() const { return cells; }

private:
    WeakRef<TreeListView> owner;
    std::vector<Cell> cells;
    double totalVisibleColumnWidth = 0;
};

/// The cells of one item, in the template of its row. May hold an expander, and a panel named "PART_IndentIndicator" that
/// lies below it.
class TreeListViewItemRowPanel : public TreeListViewRowPanelBase {
    CLASS(TreeListViewItemRowPanel, TreeListViewRowPanelBase)
public:
    /// That of all cells, unless they have their own.
    PROPERTY(Ref<platform::Brush>, Foreground)
    /// What the item is has changed, and with it what shows it in the column.
    void ChooseCellTemplateAgain(const TreeListViewColumn& column);
    void OnColumnPropertyChanged(const TreeListViewColumn& column, const platform::DependencyProperty& property) override;

protected:
    void OnConstructed() override;
    Ref<platform::Control> CreateCellElement(const Ref<TreeListViewColumn>& column) override;
    void UpdateCell(platform::Control& element, const TreeListViewColumn& column) override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnCellArranged(const TreeListViewColumn& column, double x, double clip, double height) override;

private:
    void FindParts();
    void UpdateAllCellElementContent();
    void FillCell(TreeListViewItemCell& cell, const TreeListViewColumn& column);
    /// How far the item's own cell is indented, with the expander.
    double Indent() const;

    Subscription dataContextChanged;
    Ref<platform::FrameworkElement> expander;
    Ref<platform::FrameworkElement> indentIndicator;
    bool isExpanderPlaced = false;
};

/// The headers of all columns. Behind the last one, a header named "PART_PaddingColumnHeader" fills the row. Dragging a
/// header moves its column.
class TreeListViewHeaderRowPanel : public TreeListViewRowPanelBase {
    CLASS(TreeListViewHeaderRowPanel, TreeListViewRowPanelBase)
public:
    // The pointer's place is relative to the panel; the offset is where it holds the header.
    void NotifyDragStarted(TreeListViewColumnHeader& header, double x, double offset);
    void NotifyDragMove(double x);
    void NotifyDragStopped(bool isCanceled);

protected:
    Ref<platform::Control> CreateCellElement(const Ref<TreeListViewColumn>& column) override;
    void UpdateCell(platform::Control& element, const TreeListViewColumn& column) override;
    bool IsHeader() const override { return true; }
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    Ref<TreeListViewColumnHeader> paddingHeader;
    Ref<TreeListViewColumnHeader> ghost;
    Ref<TreeListViewColumn> dragColumn;
    double dragOffset = 0;
    double dragX = 0;
    int dropColumnIndex = -1;  // where the column would stand; -1 where it stays
};

/// The rows below each other, all as wide as the columns together.
class TreeListViewRowsPanel : public platform::RowsPanel {
    CLASS(TreeListViewRowsPanel, platform::RowsPanel)
protected:
    Size MeasureOverride(Size available) override;
};

}  // namespace veltramond::grids
