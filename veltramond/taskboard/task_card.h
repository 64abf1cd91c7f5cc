#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/taskboard/task_board_item.h"

#include <memory>

namespace veltramond::taskboard {

class TaskBoardDragAnimationManager;
class TaskColumn;

/// One card of a task board. Visual states: "NotDragging" and "Dragging", and those of all interactive controls.
class TaskCard : public platform::Interactive<platform::ContentControl>, public TaskBoardItem {
    CLASS(TaskCard, platform::ContentControl)
public:
    TaskCard();
    ~TaskCard() override;

    // Where it stands while its panel moves it.
    PROPERTY(double, ArrangeXAnimated)
    PROPERTY(double, ArrangeYAnimated)
    PROPERTY(double, ArrangeWidthAnimated)
    PROPERTY(double, ArrangeHeightAnimated)
    READ_ONLY_PROPERTY(bool, IsDragging)

    /// The column that shows it as one of its items, or null.
    TaskColumn* OwnerColumn() const;

    // What a drag tells it. The image is what the user sees moving, the location where it is.
    void NotifyDragging(const Ref<platform::FrameworkElement>& image, Point location);
    void NotifyDropped();

protected:
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    const PlaceProperties& AnimatedProperties() const override;
    platform::FrameworkElement& Element() override { return *this; }

private:
    void OnIsDraggingChanged();

    std::unique_ptr<TaskBoardDragAnimationManager> animation;  // while it is dragged
};

}  // namespace veltramond::taskboard
