#pragma once

#include "veltramond/grids/columns/tree_list_view.h"
#include "veltramond/platform/elements/content_control.h"

#include <optional>

namespace veltramond::grids {

/// Padding fills the row behind the last column, and does nothing else.
enum class TreeListViewColumnHeaderRole { Normal = 0, Padding = 1 };

/// The header of a column. A click is told, a drag moves the column, the right button opens a menu.
///
/// Visual states: "Normal", "PointerOver", "Pressed", "Disabled"; "Unfocused", "Focused"; "Off", "Before", "After";
/// "Unsorted", "SortAscending", "SortDescending".
class TreeListViewColumnHeader : public platform::ContentControl {
    CLASS(TreeListViewColumnHeader, platform::ContentControl)
public:
    PROPERTY(TreeListViewColumnHeaderRole, Role)
    PROPERTY(std::optional<ColumnSortDirection>, SortDirection)
    PROPERTY(bool, IsResizeGripperEnabled)
    READ_ONLY_PROPERTY(TreeItemDropArea, DropIndicatorArea)
    READ_ONLY_PROPERTY(bool, IsPressed)
    READ_ONLY_PROPERTY(bool, IsDragging)

    /// Null for the padding.
    const Ref<TreeListViewColumn>& Column() const { return column; }
    void SetColumn(const Ref<TreeListViewColumn>& value) { column = value; }
    /// Takes over what the column says about its header.
    void ShowColumn(const TreeListViewColumn& shown);
    void SetDropIndicatorArea(TreeItemDropArea value) { SetValue(DropIndicatorAreaProperty(), value); }

protected:
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnPointerEntered(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;

private:
    void UpdateVisualState(bool useTransitions);
    void EndPress();
    void OpenMenu(Point location);
    TreeListView* List() const;

    Ref<TreeListViewColumn> column;
    bool isPointerOver = false;
    std::optional<Point> press;  // in the row of headers
    double pressOffset = 0;      // in this header
};

/// The edge of a header or cell by which its column is made wider or narrower. A double press on a header's edge fits the
/// column to what it shows.
class TreeListViewColumnResizeGripper : public platform::Control {
    CLASS(TreeListViewColumnResizeGripper, platform::Control)
protected:
    void OnConstructed() override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;

private:
    std::optional<TreeListView::Resizing> resizing;
    Ref<TreeListViewColumn> column;  // while it is being resized
    double pressX = 0;
    platform::TapCounter presses;
};

/// What one item shows in one column.
class TreeListViewItemCell : public platform::ContentControl {
    CLASS(TreeListViewItemCell, platform::ContentControl)
public:
    PROPERTY(bool, IsResizeGripperEnabled)
    /// Beyond the column's padding, where the tree is.
    double IndentAmount() const { return indentAmount; }
    void SetIndentAmount(double value) { indentAmount = value; }
    const Ref<TreeListViewColumn>& Column() const { return column; }
    void SetColumn(const Ref<TreeListViewColumn>& value) { column = value; }

private:
    Ref<TreeListViewColumn> column;
    double indentAmount = 0;
};

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::TreeListViewColumnHeaderRole, u"TreeListViewColumnHeaderRole", {u"Normal", 0},
            {u"Padding", 1})
