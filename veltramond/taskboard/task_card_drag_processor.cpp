/*
 * Carries one card from the press to the drop. A press only creates the processor and follows the
 * pointer; the drag begins when the pointer has moved far enough, and then a picture moves over
 * the board while the card itself is hidden. Moves and scroll steps take the same path: place the
 * picture, find the column and index below, feed the tilt and the scrolling. The lists stay
 * untouched until the end, when the board is freed first and the card is then moved, unless a
 * listener objects.
 */
#include "veltramond/taskboard/task_card_drag_processor.h"

#include "veltramond/base/log.h"
#include "veltramond/platform/controls/popup_frame.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/image.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_card_panel.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_panel.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::taskboard {

// A press that moves no further is a tap.
static constexpr double DragThreshold = 10;
// The card keeps its place, but is drawn where nobody sees it.
static constexpr double HiddenOffset = -20'000;

// --- Start

bool TaskCardDragProcessor::StartPossibleChildDrag(TaskCard& child, const ui::InputPointerButtonEventArgs& arguments) {
    // Everything a later drop relies on is checked here: a column with a panel on a board that
    // allows dragging, and a source that is a list, since others cannot be reordered.
    auto* column = child.OwnerColumn();
    auto* board = column ? column->OwnerBoard() : nullptr;
    if (!board || board->IsDragging() || !board->CanCardsDrag() || !column->CardPanel()) return false;
    auto source = column->ItemsSource().Object();
    if (source && !base::As<base::IList>(source)) return false;
    // Another finger may have pressed a card that it has not moved yet.
    if (auto* earlier = board->CardDragProcessor()) earlier->StopChildDrag();

    auto processor = Make<TaskCardDragProcessor>(*board, child, arguments);
    // The callbacks of the pointer hold a bare this, so the processor is handed to the board
    // before it begins to listen.
    board->SetCardDragProcessor(processor);
    processor->Follow(arguments);
    return true;
}

// Several members are computed from the source column, so it has to be declared before them. Until
// a target is found, the drop index is the card's own.
TaskCardDragProcessor::TaskCardDragProcessor(TaskBoard& ownerBoard, TaskCard& child,
                                             const ui::InputPointerButtonEventArgs& arguments)
    : ownerBoard(ownerBoard),
      draggedChild(std::static_pointer_cast<TaskCard>(child.shared_from_this())),
      sourceColumn(std::static_pointer_cast<TaskColumn>(child.OwnerColumn()->shared_from_this())),
      targetColumn(sourceColumn),
      targetColumnDropIndex(sourceColumn->IndexFromContainer(child)),
      dragStartLocation(arguments.GetPosition(sourceColumn->CardPanel().get())),
      dragChildRelativeStartLocation(arguments.GetPosition(&child)) {
    auto panel = sourceColumn->CardPanel();
    auto columnPanel = ownerBoard.ColumnPanel();
    // The outer viewer is that of the columns. A scroll step comes back as if the pointer had
    // moved, so that the target is looked up again.
    scrollManager = std::make_unique<TaskBoardDragScrollManager>(
        *panel, panel->Orientation(), columnPanel.get(),
        columnPanel ? columnPanel->Orientation() : platform::Orientation::Horizontal,
        [this](const ui::InputPointerEventArgs& last) { StartOrContinueChildDragIfApplicable(last); });
}

void TaskCardDragProcessor::Follow(const ui::InputPointerEventArgs& pressed) {
    pointer = std::make_unique<TaskBoardDragPointer>(
        ownerBoard, pressed, [this](const ui::InputPointerEventArgs& moved) { StartOrContinueChildDragIfApplicable(moved); },
        [this] { StopChildDrag(); });
}

bool TaskCardDragProcessor::TryStart(const ui::InputPointerEventArgs& arguments) {
    Point moved = arguments.GetPosition(sourceColumn->CardPanel().get()) - dragStartLocation;
    // One direction is enough: 11 across and 0 down starts a drag, 10 and 10 does not.
    if (std::abs(moved.x) <= DragThreshold && std::abs(moved.y) <= DragThreshold) return false;
    int index = sourceColumn->IndexFromContainer(*draggedChild);
    TaskCardEventArgs dragging{{}, draggedChild, sourceColumn, index, sourceColumn, index};
    ownerBoard.CardDragging().Raise(ownerBoard, dragging);
    if (dragging.cancel) StopChildDrag();
    // Empty after a cancel, but also when a listener has ended the drag in some other way.
    if (!draggedChild) return false;
    CreateDragAdornment(arguments);
    isDragging = true;
    return true;
}

// The picture and the grip are taken while the card still stands in its place; only then is it
// moved out of sight.
void TaskCardDragProcessor::CreateDragAdornment(const ui::InputPointerEventArgs& arguments) {
    Size size = draggedChildSize = draggedChild->RenderSize();
    auto image = Make<platform::Image>();
    if (auto picture = platform::ElementPainter::TakePicture(*draggedChild)) {
        image->SetSource(Make<platform::BitmapImage>(picture));
    }
    auto shadow = Make<platform::PopupFrame>();
    shadow->SetCornerRadius(draggedChild->CornerRadius());
    auto adornment = Make<platform::Grid>();
    adornment->SetWidth(size.width);
    adornment->SetHeight(size.height);
    // The animation of the card turns this transform, so it must be there before the first step is
    // reported.
    adornment->SetRenderTransform(Make<platform::RotateTransform>());
    adornment->SetRenderTransformOrigin(TaskBoardDragPointer::GetGrip(arguments, *draggedChild));
    // The shadow goes in first and so lies beneath the picture.
    adornment->Children().Add(shadow);
    adornment->Children().Add(image);
    dragAdornment = adornment;
    if (const auto& canvas = ownerBoard.AdornmentCanvas()) canvas->Children().Add(adornment);

    auto hidden = Make<platform::TranslateTransform>();
    hidden->SetX(HiddenOffset);
    // Above what somebody has set or bound there, which counts again afterwards.
    hiding = platform::DependencyObject::NewOverlayWriter();
    draggedChild->BeginOverlay(platform::UIElement::RenderTransformProperty(), hiding);
    draggedChild->SetOverlay(platform::UIElement::RenderTransformProperty(), hidden, hiding);
    if (auto panel = sourceColumn->CardPanel()) panel->InvalidateMeasure();
}

// --- Move

void TaskCardDragProcessor::StartOrContinueChildDragIfApplicable(const ui::InputPointerEventArgs& arguments) {
    if (!draggedChild || (!isDragging && !TryStart(arguments))) return;
    if (const auto& canvas = ownerBoard.AdornmentCanvas()) {
        // Keeps the point that was pressed under the pointer: with a press at 20, 10 in the card
        // and the pointer at 300, 200, the picture goes to 280, 190.
        Point place = arguments.GetPosition(canvas.get()) - dragChildRelativeStartLocation;
        platform::Canvas::SetLeft(*dragAdornment, place.x);
        platform::Canvas::SetTop(*dragAdornment, place.y);
    }
    // Comes before the scroll manager hears of the move: a change of column resets that one, and
    // it would forget the location just given.
    CheckForTarget(arguments);
    if (!draggedChild) return;  // a listener has ended it
    draggedChild->NotifyDragging(dragAdornment, arguments.GetPosition(&ownerBoard));
    scrollManager->NotifyMove(arguments);
}

Ref<TaskColumn> TaskCardDragProcessor::FindColumnBelow(const ui::InputPointerEventArgs& arguments) const {
    // The present target is asked first, so it keeps the card where columns overlap.
    if (arguments.IsPositionOver(targetColumn.get())) return targetColumn;
    for (int i = 0; i < ownerBoard.Items().Count(); ++i) {
        auto column = base::As<TaskColumn>(ownerBoard.ContainerFromIndex(i));
        if (column && column->CardPanel() && arguments.IsPositionOver(column.get())) return column;
    }
    return nullptr;
}

void TaskCardDragProcessor::CheckForTarget(const ui::InputPointerEventArgs& arguments) {
    auto column = FindColumnBelow(arguments);
    auto panel = column ? column->CardPanel() : nullptr;
    // Outside all columns the last target stays, and a drop goes there.
    if (!panel) return;
    // Where the dragged card would begin along the panel, not where the pointer is.
    double offset = panel->GetLocationExtent(arguments.GetPosition(panel.get()) - dragChildRelativeStartLocation);
    // The panel is told of a gap only if it is the one that holds it at present; -1 stands for
    // none.
    int gap = column == targetColumn ? targetColumnDropIndex : -1;
    auto index = panel->GetTargetIndex(*draggedChild, offset, gap);
    // A place is remembered even if a listener refuses it, so the question is not repeated until
    // another one is found.
    if (!index || (column == lastTargetColumn && *index == lastTargetIndex)) return;

    lastTargetColumn = column;
    lastTargetIndex = *index;
    int sourceIndex = sourceColumn->IndexFromContainer(*draggedChild);
    TaskCardEventArgs dragOver{{}, draggedChild, sourceColumn, sourceIndex, column, *index};
    ownerBoard.CardDragOver().Raise(ownerBoard, dragOver);
    // After a refusal the former target remains in force.
    if (!dragOver.cancel && draggedChild) SetTarget(column, *index);
}

void TaskCardDragProcessor::SetTarget(const Ref<TaskColumn>& column, int index) {
    if (column != targetColumn) {
        // Both columns are measured anew, the old one before the member changes, because the room
        // for the card moves from one to the other.
        targetColumn->InvalidatePanelMeasure();
        column->InvalidatePanelMeasure();
        targetColumn = column;
        scrollManager->NotifyPanelChange(*column->CardPanel());
    }
    targetColumnDropIndex = index;
    if (auto panel = column->CardPanel()) panel->InvalidateArrange();
}

// --- End

void TaskCardDragProcessor::StopChildDrag() {
    // Emptied at the very start, so that a second call, such as a lost capture after a release, or
    // one from a listener, returns at once.
    auto card = std::exchange(draggedChild, nullptr);
    if (!card) return;
    // The board may hold the last reference and gives it up below, while the members are still
    // needed after that.
    auto keepAlive = RefTo(this);
    bool wasDragging = std::exchange(isDragging, false);
    scrollManager->Stop();
    card->NotifyDropped();
    // The overlay exists only once a drag has begun; a tap has none to end.
    if (wasDragging) card->EndOverlay(platform::UIElement::RenderTransformProperty(), hiding);

    // From here on the board is free for the next drag, whatever the listeners do.
    pointer->Stop();
    if (const auto& canvas = ownerBoard.AdornmentCanvas()) canvas->Children().Clear();
    dragAdornment = nullptr;
    // Only its own entry is removed, not that of another processor.
    if (ownerBoard.CardDragProcessor() == this) ownerBoard.SetCardDragProcessor(nullptr);

    // No drag ever began, so this counts as a tap. No place is involved, hence both indices are
    // -1.
    if (!wasDragging) {
        TaskCardEventArgs tapped{{}, card, sourceColumn, -1, sourceColumn, -1};
        ownerBoard.CardTapped().Raise(ownerBoard, tapped);
        return;
    }
    // Even if the drop is refused, the room kept for the card has to close.
    sourceColumn->InvalidatePanelMeasure();
    targetColumn->InvalidatePanelMeasure();
    if (auto shown = CommitChildReorder(card)) ui::FrameworkElementExtensions::BringIntoView(shown);
}

bool TaskCardDragProcessor::CanDrop(const Ref<TaskCard>& card, int sourceIndex, int targetIndex, bool isSamePlace) {
    TaskCardEventArgs dropped{{isSamePlace}, card, sourceColumn, sourceIndex, targetColumn, targetIndex};
    // Still asked before any list is changed. The check below guards the source index, which the
    // caller goes on using after this.
    ownerBoard.CardDropped().Raise(ownerBoard, dropped);
    // A listener may have moved the card itself.
    return !dropped.cancel && sourceColumn->IndexFromContainer(*card) == sourceIndex;
}

Ref<TaskCard> TaskCardDragProcessor::CommitChildReorder(const Ref<TaskCard>& card) {
    int sourceIndex = sourceColumn->IndexFromContainer(*card);
    if (sourceIndex < 0) return nullptr;  // somebody has taken it away
    if (targetColumn != sourceColumn) return CommitColumnChange(card, sourceIndex);

    int last = sourceColumn->Items().Count() - 1;
    // The drop index counts the card itself, which is taken out first. From 1, a drop at 4 ends at
    // 3, and one at 1 or 2 leaves the card where it is.
    int index = targetColumnDropIndex > sourceIndex ? targetColumnDropIndex - 1 : targetColumnDropIndex;
    index = std::clamp(index, 0, last);
    if (!CanDrop(card, sourceIndex, index, index == sourceIndex)) return card;
    // A listener may have removed other cards meanwhile, so the end of the list is looked up
    // again.
    index = std::min(index, sourceColumn->Items().Count() - 1);
    // With a source, the change goes to that list and not to the items that show it.
    if (auto list = base::As<base::IList>(sourceColumn->ItemsSource().Object())) {
        list->Move(sourceIndex, index);
    } else {
        sourceColumn->Items().Move(sourceIndex, index);
    }
    return card;
}

// Takes the item out of one column and puts it into another; if the new one does not keep it, it
// goes back. Returns the card that now shows the item, which may be a new one.
Ref<TaskCard> TaskCardDragProcessor::CommitColumnChange(const Ref<TaskCard>& card, int sourceIndex) {
    // A column that shows a list takes only from lists: another one's cards are no items for it, nor the other way round.
    auto source = sourceColumn->ItemsSource().Object();
    auto target = targetColumn->ItemsSource().Object();
    if (!source != !target || (target && !base::As<base::IList>(target))) return card;

    // Worked out anew at each call, as the count may change in between. With 3 cards, an index of
    // 5 becomes 3, which appends.
    auto place = [&] { return std::clamp(targetColumnDropIndex, 0, targetColumn->Items().Count()); };
    if (!CanDrop(card, sourceIndex, place())) return card;
    // Fetched before the removal, after which the index belongs to another item.
    Value item = sourceColumn->Items()[sourceIndex];
    auto insert = [&](TaskColumn& column, int index) {
        if (auto list = base::As<base::IList>(column.ItemsSource().Object())) {
            list->InsertValue(index, item);
        } else {
            column.Items().Insert(index, item);
        }
    };
    if (auto list = base::As<base::IList>(sourceColumn->ItemsSource().Object())) {
        list->RemoveAt(sourceIndex);
    } else {
        sourceColumn->Items().RemoveAt(sourceIndex);
    }
    // The column may have an equal one already.
    auto count = [&] { return std::ranges::count(targetColumn->Items(), item); };
    auto formerCount = count();
    int index = place();
    Ref<TaskColumn> holder = targetColumn;
    try {
        insert(*targetColumn, index);
    } catch (...) {
        base::Log(u"The column does not take the card", std::current_exception());
    }
    // The count decides, not the exception: a list may ignore an item silently, or throw after
    // taking it. If an equal one was there, the count must go from 1 to 2.
    if (count() <= formerCount) {
        holder = sourceColumn;
        // The source may have become shorter since, so the old index is capped at its end.
        index = std::min(sourceIndex, sourceColumn->Items().Count());
        insert(*sourceColumn, index);
    }
    // A list may put the item elsewhere, for instance if it sorts. Then the card is looked up by
    // the item instead of the index.
    bool isThere = index < holder->Items().Count() && holder->Items()[index] == item;
    return base::As<TaskCard>(isThere ? holder->ContainerFromIndex(index) : holder->ContainerFromItem(item));
}

}  // namespace veltramond::taskboard
