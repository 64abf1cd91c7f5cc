/*
 * Connects a card with its panel, which moves it, and with a drag, which tilts its image. A press
 * that nobody has handled is offered to the drag processor. That one reports back with every step
 * and at the end, and the card keeps its dragging state and the tilt in line with it.
 */
#include "veltramond/taskboard/task_card.h"

#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_board_drag_animation_manager.h"
#include "veltramond/taskboard/task_card_drag_processor.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/ui/input/input_event_args.h"

namespace veltramond::taskboard {

using platform::Affects;

// The callback arranges the card itself, so the properties need not ask for any layout.
DEFINE_PROPERTY(TaskCard, ArrangeXAnimated, 0.0, Affects::Nothing, &TaskCard::OnArrangeAnimatedChanged)
DEFINE_PROPERTY(TaskCard, ArrangeYAnimated, 0.0, Affects::Nothing, &TaskCard::OnArrangeAnimatedChanged)
DEFINE_PROPERTY(TaskCard, ArrangeWidthAnimated, 0.0, Affects::Nothing, &TaskCard::OnArrangeAnimatedChanged)
DEFINE_PROPERTY(TaskCard, ArrangeHeightAnimated, 0.0, Affects::Nothing, &TaskCard::OnArrangeAnimatedChanged)
DEFINE_READ_ONLY_PROPERTY(TaskCard, IsDragging, false, Affects::Nothing, &TaskCard::OnIsDraggingChanged)

TaskCard::TaskCard() = default;
// Defined here, where the animation manager is a complete type; the header only declares it, and
// the unique pointer needs more to delete it.
TaskCard::~TaskCard() = default;

// The order is fixed: the base class reads and writes them by index as x, y, width and height.
const TaskBoardItem::PlaceProperties& TaskCard::AnimatedProperties() const {
    static const PlaceProperties properties = {&ArrangeXAnimatedProperty(), &ArrangeYAnimatedProperty(),
                                               &ArrangeWidthAnimatedProperty(), &ArrangeHeightAnimatedProperty()};
    return properties;
}

TaskColumn* TaskCard::OwnerColumn() const {
    return base::As<TaskColumn>(platform::ItemsControl::ItemsControlFromItemContainer(*this));
}

void TaskCard::OnPointerPressed(platform::PointerRoutedEventArgs& pressed) {
    Interactive::OnPointerPressed(pressed);
    ui::InputPointerButtonEventArgs arguments(pressed);
    // The base class has had its turn above and may have taken the press for itself.
    if (pressed.Handled() || !arguments.IsPrimaryButton()) return;
    pressed.SetHandled(TaskCardDragProcessor::StartPossibleChildDrag(*this, arguments));
}

void TaskCard::OnIsDraggingChanged() {
    platform::VisualStateManager::GoToState(*this, IsDragging() ? u"Dragging" : u"NotDragging", true);
}

// Comes with every step of a drag. The first one with an angle other than zero makes the animation
// manager. The path starts at the image, whose render transform must therefore be a rotation.
void TaskCard::NotifyDragging(const Ref<platform::FrameworkElement>& image, Point location) {
    auto* column = OwnerColumn();
    auto* board = column ? column->OwnerBoard() : nullptr;
    double angle = board ? board->CardDragRotationAngle() : 0;
    if (!animation && angle != 0) {
        animation = std::make_unique<TaskBoardDragAnimationManager>(
            image, u"(UIElement.RenderTransform).(RotateTransform.Angle)", angle);
    }
    if (animation) animation->NotifyMove(location);
    SetValue(IsDraggingProperty(), true);
}

void TaskCard::NotifyDropped() {
    // The member is emptied first, so the next drag makes a new manager for its own image. After a
    // mere tap there is none.
    if (auto ended = std::exchange(animation, nullptr)) ended->NotifyComplete();
    SetValue(IsDraggingProperty(), false);
}

}  // namespace veltramond::taskboard
