#pragma once

#include "veltramond/taskboard/names.h"
#include "veltramond/taskboard/task_board_item.h"
#include "veltramond/ui/controls/headered_items_control.h"
#include "veltramond/ui/input/input_adapter.h"

#include <memory>

namespace veltramond::taskboard {

class TaskBoard;
class TaskBoardDragAnimationManager;
class TaskCard;
class TaskCardPanel;

/// One column of a task board: its items are cards. The user drags it by "PART_Gripper", a part of its template. Visual
/// states: "NotDragging" and "Dragging".
class TaskColumn : public ui::HeaderedItemsControl, public TaskBoardItem {
    CLASS(TaskColumn, ui::HeaderedItemsControl)
public:
    TaskColumn();
    ~TaskColumn() override;

    PROPERTY(platform::CornerRadius, CardCornerRadius)
    PROPERTY(double, CardSpacing)
    PROPERTY(Ref<platform::DataTemplate>, FooterTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, FooterTemplateSelector)
    READ_ONLY_PROPERTY(bool, HasFooter)
    READ_ONLY_PROPERTY(bool, IsDragging)
    /// How far it is tilted while it is dragged, in degrees. The template turns it.
    PROPERTY(double, RotationAngle)

    // Where it stands while its panel moves it.
    PROPERTY(double, ArrangeXAnimated)
    PROPERTY(double, ArrangeYAnimated)
    PROPERTY(double, ArrangeWidthAnimated)
    PROPERTY(double, ArrangeHeightAnimated)

    /// The board that shows it as one of its items, or null.
    TaskBoard* OwnerBoard() const;
    /// Null before the first layout.
    Ref<TaskCardPanel> CardPanel() const { return cardPanel.lock(); }
    void SetCardPanel(const Ref<TaskCardPanel>& value) { cardPanel = value; }
    /// The card that shows an item; null where there is none.
    Ref<TaskCard> GetCard(int index) const;
    void InvalidatePanelMeasure() const;

    /// While it holds, the column is an empty place of its own width: nothing is built that nobody sees yet.
    bool IsWaiting() const { return isWaiting; }
    /// Only before anything was built.
    void WaitIfNew();
    void StopWaiting();

    // What a drag tells it.
    void NotifyDragging(Point location);
    void NotifyDropped();

protected:
    void PrepareContent() override;
    void OnApplyTemplate() override;
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void ClearContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void OnItemsChanged(const ItemsChange& change) override;
    const PlaceProperties& AnimatedProperties() const override;
    platform::FrameworkElement& Element() override { return *this; }

private:
    void OnFooterChanged();
    void OnIsDraggingChanged() { UpdateVisualState(true); }
    void UpdateVisualState(bool useTransitions);
    void UpdateCardSortOrdersIfNotDragging();

    bool isNew = true;
    bool isWaiting = false;
    WeakRef<TaskCardPanel> cardPanel;
    std::unique_ptr<ui::InputAdapter> gripper;
    Subscription gripperPressed;
    std::unique_ptr<TaskBoardDragAnimationManager> animation;  // while it is dragged
};

}  // namespace veltramond::taskboard
