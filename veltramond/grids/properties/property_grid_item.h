#pragma once

#include "veltramond/grids/columns/row_panels.h"
#include "veltramond/grids/columns/tree_list_view_item.h"

namespace veltramond::grids {

class PropertyModelBase;

/// A row of a property grid. The Tab key goes into the value, Enter keeps what was edited there, Escape gives it up.
class PropertyGridItem : public TreeListViewItem {
    CLASS(PropertyGridItem, TreeListViewItem)
public:
    /// Null for a category.
    Ref<PropertyModelBase> Property() const;
    Ref<platform::Control> GetNameCellControl() const;
    Ref<platform::Control> GetValueCellControl() const;

    /// Below each row.
    PROPERTY(Ref<platform::Brush>, GridLineBrush)
    /// Beside the names, as far as they are indented.
    PROPERTY(Ref<platform::Brush>, IndentIndicatorBackground)

    // Answer whether there was anything to do.
    bool TryMoveFocusIntoValue(std::u16string text = {});
    virtual bool TryCommitPropertyValueEdit();
    virtual bool TryCancelPropertyValueEdit();

    /// For the grid: the row has another property now. When its type or editor changes, the cells choose their looks anew.
    void FollowLooks(PropertyModelBase& property);

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnPreviewKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnDoublePressed(const ui::InputPointerButtonEventArgs& arguments) override;

private:
    void OnLooksChanged(PropertyModelBase& property, std::u16string_view name);
    /// To the button behind an editor: the Tab key leaves the list otherwise.
    bool TryMoveFocusInsideValue();
    /// The element inside the row that has the focus, or null.
    Ref<platform::FrameworkElement> FocusedEditor() const;

    Subscription looksChanged;
    bool hasStandardValues = false;
    const Type* valueType = nullptr;
};

/// Also holds an element named "PART_Chrome", which lies behind the name.
class PropertyGridItemRowPanel : public TreeListViewItemRowPanel {
    CLASS(PropertyGridItemRowPanel, TreeListViewItemRowPanel)
protected:
    Size MeasureOverride(Size available) override;
    void OnCellArranged(const TreeListViewColumn& column, double x, double clip, double height) override;

private:
    Ref<platform::FrameworkElement> chrome;
};

/// What stands below the rows; its upper edge can be dragged.
class PropertyGridSummaryContentControl : public platform::ContentControl {
    CLASS(PropertyGridSummaryContentControl, platform::ContentControl)
public:
    PROPERTY(bool, IsResizable)
    PROPERTY(bool, CanAutoSize)
    /// As high as its content.
    void AutoSize();
};

class PropertyGridSummaryResizeGripper : public platform::Control {
    CLASS(PropertyGridSummaryResizeGripper, platform::Control)
protected:
    void OnConstructed() override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;
    void OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    std::optional<double> pressY;
    double startHeight = 0;
};

}  // namespace veltramond::grids
