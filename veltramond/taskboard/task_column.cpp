/*
 * Shows its items as cards and reports its own drags to the user. A press on the gripper goes to
 * TaskColumnDragProcessor, which calls back through NotifyDragging and NotifyDropped; these run
 * the tilt animation and switch the visual state by way of IsDragging. A new column can be told to
 * wait, which holds back its content until StopWaiting. The column also numbers its cards when one
 * is added, but leaves the numbers alone while a card is dragged.
 */
#include "veltramond/taskboard/task_column.h"

#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_board_drag_animation_manager.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_card_drag_processor.h"
#include "veltramond/taskboard/task_card_panel.h"
#include "veltramond/taskboard/task_column_drag_processor.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

namespace veltramond::taskboard {

using platform::Affects;

// The corner radius needs no callback, since PrepareContainerForItemOverride binds the cards to
// it. CardSpacing matters to the panel alone, so its callback measures the panel and not the
// column.
DEFINE_PROPERTY(TaskColumn, CardCornerRadius, platform::CornerRadius(TaskBoard::DefaultCardCornerRadius))
DEFINE_PROPERTY(TaskColumn, CardSpacing, TaskBoard::DefaultCardSpacing, Affects::Nothing,
                &TaskColumn::InvalidatePanelMeasure)
DEFINE_PROPERTY(TaskColumn, FooterTemplate, nullptr, Affects::Nothing, &TaskColumn::OnFooterChanged)
DEFINE_PROPERTY(TaskColumn, FooterTemplateSelector, nullptr, Affects::Nothing, &TaskColumn::OnFooterChanged)
DEFINE_READ_ONLY_PROPERTY(TaskColumn, HasFooter, false)
DEFINE_READ_ONLY_PROPERTY(TaskColumn, IsDragging, false, Affects::Nothing, &TaskColumn::OnIsDraggingChanged)
DEFINE_PROPERTY(TaskColumn, RotationAngle, 0.0)
DEFINE_PROPERTY(TaskColumn, ArrangeXAnimated, 0.0, Affects::Nothing, &TaskColumn::OnArrangeAnimatedChanged)
DEFINE_PROPERTY(TaskColumn, ArrangeYAnimated, 0.0, Affects::Nothing, &TaskColumn::OnArrangeAnimatedChanged)
DEFINE_PROPERTY(TaskColumn, ArrangeWidthAnimated, 0.0, Affects::Nothing, &TaskColumn::OnArrangeAnimatedChanged)
DEFINE_PROPERTY(TaskColumn, ArrangeHeightAnimated, 0.0, Affects::Nothing, &TaskColumn::OnArrangeAnimatedChanged)

TaskColumn::TaskColumn() = default;
// Defined here because the header only declares TaskBoardDragAnimationManager, and the unique_ptr
// needs the whole type to delete it.
TaskColumn::~TaskColumn() = default;

const TaskBoardItem::PlaceProperties& TaskColumn::AnimatedProperties() const {
    // One table serves all columns, as it points to the properties and not to the values of one
    // column.
    static const PlaceProperties properties = {&ArrangeXAnimatedProperty(), &ArrangeYAnimatedProperty(),
                                               &ArrangeWidthAnimatedProperty(), &ArrangeHeightAnimatedProperty()};
    return properties;
}

TaskBoard* TaskColumn::OwnerBoard() const {
    return base::As<TaskBoard>(ItemsControlFromItemContainer(*this));
}

void TaskColumn::WaitIfNew() {
    // Once content was prepared or waiting was stopped, isNew is false and this call can no longer
    // make the column wait.
    isWaiting = isNew;
}

void TaskColumn::StopWaiting() {
    isNew = false;
    // A new measure is asked for only if the column did wait, so a second call costs nothing.
    if (std::exchange(isWaiting, false)) InvalidateMeasure();
}

void TaskColumn::PrepareContent() {
    // Leaves isNew set, so a column that waits may be told to wait again.
    if (isWaiting) return;
    isNew = false;
    HeaderedItemsControl::PrepareContent();
}

void TaskColumn::OnApplyTemplate() {
    HeaderedItemsControl::OnApplyTemplate();
    // A template can be applied more than once. The old subscription goes before the adapter it
    // came from, and a template without the part leaves the column without a gripper.
    gripperPressed = {};
    gripper = nullptr;
    if (auto part = GetTemplateChild<platform::FrameworkElement>(u"PART_Gripper")) {
        gripper = std::make_unique<ui::InputAdapter>(part);
        gripperPressed = gripper->PointerPressed().Subscribe(
            [this](platform::UIElement&, const ui::InputPointerButtonEventArgs& pressed) {
                if (!pressed.IsPrimaryButton()) return;
                // The press counts as handled only if a drag processor took it.
                pressed.SetHandled(TaskColumnDragProcessor::StartPossibleChildDrag(*this, pressed));
            });
        // The press is enough here, because the drag processor follows the pointer by itself from
        // then on.
        gripper->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed);
    }
    UpdateVisualState(false);
}

void TaskColumn::OnFooterChanged() {
    SetValue(HasFooterProperty(), FooterTemplate() || FooterTemplateSelector());
}

void TaskColumn::UpdateVisualState(bool useTransitions) {
    platform::VisualStateManager::GoToState(*this, IsDragging() ? u"Dragging" : u"NotDragging", useTransitions);
}

void TaskColumn::InvalidatePanelMeasure() const {
    if (auto panel = CardPanel()) panel->InvalidateMeasure();
}

// --- Cards

bool TaskColumn::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<TaskCard>(item.Object()) != nullptr;
}

Ref<platform::UIElement> TaskColumn::GetContainerForItemOverride() const {
    return Make<TaskCard>();
}

void TaskColumn::PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) {
    HeaderedItemsControl::PrepareContainerForItemOverride(container, item);
    auto* card = base::As<TaskCard>(&container);
    if (!card) return;
    TaskBoard::ApplyContainerStyle(*this, *card, item);
    ui::FrameworkElementExtensions::BindToProperty(*card, CornerRadiusProperty(), RefTo(this), CardCornerRadiusProperty());
}

void TaskColumn::ClearContainerForItemOverride(platform::UIElement& container, const Value& item) {
    HeaderedItemsControl::ClearContainerForItemOverride(container, item);
    // Takes back the binding made in PrepareContainerForItemOverride, so a released card no longer
    // follows this column.
    if (base::As<TaskCard>(&container)) container.ClearValue(CornerRadiusProperty());
}

Ref<TaskCard> TaskColumn::GetCard(int index) const {
    if (index < 0 || index >= Items().Count()) return nullptr;
    // An item that is itself a card is found without asking for its container.
    if (auto card = base::As<TaskCard>(Items()[index].Object())) return card;
    return base::As<TaskCard>(ContainerFromIndex(index));
}

void TaskColumn::OnItemsChanged(const ItemsChange& change) {
    HeaderedItemsControl::OnItemsChanged(change);
    // Cards that are there before the column is loaded do not scroll into view. Of several cards
    // added at once, only the first is brought into view.
    if (change.action != base::CollectionChange::Add || !IsLoaded()) return;
    UpdateCardSortOrdersIfNotDragging();
    if (auto card = GetCard(change.newStartingIndex)) ui::FrameworkElementExtensions::BringIntoView(card);
}

void TaskColumn::UpdateCardSortOrdersIfNotDragging() {
    auto* board = OwnerBoard();
    // The panel compares these orders with the drop index during a drag, so new numbers would
    // shift the sides of the gap.
    if (board && board->CardDragProcessor() && board->CardDragProcessor()->IsDragging()) return;
    for (int order = 0; const auto& entry : Containers().Entries()) {
        if (auto* card = base::As<TaskCard>(entry.container.get())) card->SetDragSortOrder(order++);
    }
}

// --- Dragging

void TaskColumn::NotifyDragging(Point location) {
    auto* board = OwnerBoard();
    double angle = board ? board->ColumnDragRotationAngle() : 0;
    // Made at the first move and kept for the whole drag; an angle of 0 means no animation at all.
    if (!animation && angle != 0) {
        animation = std::make_unique<TaskBoardDragAnimationManager>(RefTo(this), u"RotationAngle", angle);
    }
    if (animation) animation->NotifyMove(location);
    SetValue(IsDraggingProperty(), true);
}

void TaskColumn::NotifyDropped() {
    // Also called after a press that never became a drag, when there is no animation to complete.
    // Emptying the field first lets the next drag make its own.
    if (auto ended = std::exchange(animation, nullptr)) ended->NotifyComplete();
    SetValue(IsDraggingProperty(), false);
}

}  // namespace veltramond::taskboard
