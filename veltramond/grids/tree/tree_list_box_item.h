#pragma once

#include "veltramond/grids/names.h"
#include "veltramond/grids/tree/tree_types.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/ui/input/input_event_args.h"

namespace veltramond::grids {

/// The button that opens and closes an item.
class TreeItemExpansionToggleButton : public platform::ToggleButton {
    CLASS(TreeItemExpansionToggleButton, platform::ToggleButton)
};

/// What a row shows: a background is as high as the row, and what has none stands in the middle, unless it says where.
class TreeItemContentPresenter : public platform::ContentPresenter {
    CLASS(TreeItemContentPresenter, platform::ContentPresenter)
protected:
    Size MeasureOverride(Size available) override;
};

/// A row of a tree list. It shows the state of its node, and hands to it what somebody does with the row.
/// Visual states: "Normal", "PointerOver", "Pressed", "Selected", "SelectedUnfocused", "SelectedPointerOver",
/// "SelectedUnfocusedPointerOver", "SelectedPressed", "Disabled"; "Unfocused", "PointerFocused", "Focused"; "Off",
/// "Before", "On", "After".
class TreeListBoxItem : public platform::ContentControl {
    CLASS(TreeListBoxItem, platform::ContentControl)
public:
    PROPERTY(bool, IsExpandable)
    PROPERTY(bool, IsExpanded)
    PROPERTY(bool, IsSelectable)
    PROPERTY(bool, IsSelected)
    PROPERTY(double, IndentAmount)
    READ_ONLY_PROPERTY(TreeItemDropArea, DropIndicatorArea)
    /// Runs in place of opening the item.
    PROPERTY(Ref<platform::ICommand>, DefaultActionCommand)
    PROPERTY(Ref<const platform::Style>, ToggleExpansionButtonStyle)

    // For the tree list
    const Ref<grids::TreeNode>& TreeNode() const { return treeNode; }
    void SetTreeNode(const Ref<grids::TreeNode>& value);
    TreeListBox* Owner() const;
    void UpdateIndentAmount();
    void UpdateVisualState(bool useTransitions);
    TreeItemDropArea GetDropArea(Point location) const;
    bool IsTabEntry() const override;

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnPointerEntered(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;
    void OnTapped(platform::TappedRoutedEventArgs& arguments) override;
    void OnRightTapped(platform::TappedRoutedEventArgs& arguments) override;
    void OnDragEnter(platform::DragEventArgs& arguments) override;
    void OnDragOver(platform::DragEventArgs& arguments) override;
    void OnDragLeave(platform::DragEventArgs& arguments) override;
    void OnDrop(platform::DragEventArgs& arguments) override;

    /// Whether a menu asked for there is one for the background.
    virtual bool IsLocationOverBackground(Point) const { return false; }
    /// Two presses of the first button.
    virtual void OnDoublePressed(const ui::InputPointerButtonEventArgs& arguments);
    virtual void OnIndentAmountChanged() {}

private:
    void OnIsExpandedChanged();
    void OnIsSelectedChanged();
    void ShowStates() { UpdateVisualState(true); }

    /// Answers whether the press has changed the selection.
    bool SelectByPress(const ui::InputPointerButtonEventArgs& arguments);
    void SetIsPointerOver(bool value);
    void OnTapTimer();
    void RequestMenu(std::optional<Point> location);
    void ShowDropArea(Ref<platform::DragEventArgs> arguments);

    Ref<grids::TreeNode> treeNode;
    Subscription dragStarting;
    Subscription characterReceived;
    bool isPointerOver = false;
    bool isPressed = false;
    bool selectsOnRelease = false;
    bool isDragMoveChecked = false;
    bool ignoreNextTap = false;
    platform::DispatcherTimer tapTimer{std::chrono::milliseconds(750)};
    Subscription tapTimerTick;
    int dragVersion = 0;  // answers to older events come too late
};

}  // namespace veltramond::grids
