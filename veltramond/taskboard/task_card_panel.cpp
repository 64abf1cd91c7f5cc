/*
 * Lays a column's cards one after another and works out where a dragged card would land among
 * them. Each layout pass asks the board's drag processor afresh, leaves the dragged card out of
 * the row and keeps a gap of its size at the drop index. Arranging also records childrenMaxOffset,
 * which the search for a target index reads, so that search relies on the last arrange.
 */
#include "veltramond/taskboard/task_card_panel.h"

#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_card_drag_processor.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>

namespace veltramond::taskboard {

using platform::Visibility;

DEFINE_PROPERTY(TaskCardPanel, Orientation, platform::Orientation::Vertical, platform::Affects::Measure)

/// What the card in the user's hand means for this panel.
struct TaskCardPanel::Drag {
    TaskCard* card = nullptr;
    Size size;
    // Stays -1 while the target is another column; no child index equals it, so no gap opens
    // although card is set.
    int dropIndex = -1;  // of the gap, if it is here
};

void TaskCardPanel::EnsureOwnerBound() {
    if (owner.expired()) {
        if (auto* found = ui::VisualTreeHelperExtended::GetAncestor<TaskColumn>(*this)) owner = RefTo(found);
    }
    if (auto column = owner.lock()) column->SetCardPanel(RefTo(this));
}

double TaskCardPanel::ChildSpacing() const {
    auto column = owner.lock();
    return column ? column->CardSpacing() : TaskBoard::DefaultCardSpacing;
}

TaskCardPanel::Drag TaskCardPanel::FindDrag() const {
    auto column = owner.lock();
    auto* board = column ? column->OwnerBoard() : nullptr;
    const auto* processor = board ? board->CardDragProcessor() : nullptr;
    if (!processor || !processor->IsDragging()) return {};
    bool isHere = processor->TargetColumn() == column.get();
    return {processor->DraggedChild(), processor->DraggedChildSize(), isHere ? processor->TargetColumnDropIndex() : -1};
}

// --- Layout

Size TaskCardPanel::MeasureOverride(Size available) {
    EnsureOwnerBound();
    Drag drag = FindDrag();
    double spacing = ChildSpacing();
    double total = 0;
    double ascent = 0;
    for (const auto& child : VisualChildren()) {
        auto* card = base::As<TaskCard>(child.get());
        if (!card || card == drag.card || card->Visibility() == Visibility::Collapsed) continue;
        total += MeasureItem(*card, *card, available, ascent) + spacing;
    }
    if (drag.dropIndex >= 0) total += GetSizeExtent(drag.size) + spacing;
    // Every item added a spacing after it, so the last one comes off: cards of 40 and 60 with
    // spacing 10 give 50 + 70 - 10 = 110. An empty column would give -10, hence the 0.
    return CreateSize(std::max(0.0, total - spacing), ascent);
}

Size TaskCardPanel::ArrangeOverride(Size finalSize) {
    UpdateVisibleRange();
    Drag drag = FindDrag();
    double spacing = ChildSpacing();
    double ascent = std::floor(GetSizeAscent(finalSize));
    double offset = 0;
    std::optional<double> gap;
    auto openGap = [&] {
        gap = offset;
        offset += GetSizeExtent(drag.size) + spacing;
    };
    int index = 0;
    for (const auto& child : std::vector(VisualChildren())) {
        auto* card = base::As<TaskCard>(child.get());
        if (!card) continue;
        // Orders stand still during a drag, because GetIsOverChild compares them with the drop
        // index to tell on which side of the gap a card lies.
        if (!drag.card) card->SetDragSortOrder(index);
        // The index counts the dragged card and collapsed cards too, as GetTargetIndex does, so
        // both mean the same child.
        if (index++ == drag.dropIndex) openGap();
        if (card == drag.card) continue;
        Place(*card, CreateRect(offset, card->Extent(), ascent), false);
        if (card->Visibility() != Visibility::Collapsed) offset += card->Extent() + spacing;
    }
    // For a drop after the last card the gap starts at the end and does not add to
    // childrenMaxOffset.
    if (index == drag.dropIndex) gap = offset;
    childrenMaxOffset = offset;

    // It appears in the gap when it is let go.
    if (gap) {
        Place(*drag.card, CreateRect(*gap, GetSizeExtent(drag.size), GetSizeAscent(drag.size)), true);
    } else if (drag.card && drag.card->VisualParent() == this) {
        Place(*drag.card, drag.card->ArrangeRect(), true);
    }
    return finalSize;
}

// --- Dragging

std::optional<bool> TaskCardPanel::GetIsOverChild(const TaskCard& draggedCard, const TaskCard& child, double offset,
                                                  int currentDropIndex) const {
    auto clamp = [&](double probe) { return std::clamp(probe, 0.0, childrenMaxOffset); };
    // The probe is the edge that faces the child. With offset 100 and extent 50, a card from
    // another column is probed at its middle, 125, a child after the gap at 150, and a child
    // before it at 100.
    double extent = GetSizeExtent(draggedCard.RenderSize());
    if (currentDropIndex < 0) return IsBefore(clamp(offset + extent / 2), child, 0.5);
    if (currentDropIndex <= child.DragSortOrder()) return IsBefore(clamp(offset + extent), child, 0.6);
    return IsBefore(clamp(offset), child, 0.4);
}

std::optional<int> TaskCardPanel::GetTargetIndex(const TaskCard& draggedCard, double offset, int currentDropIndex) const {
    int index = 0;
    bool hasOthers = false;
    for (const auto& child : VisualChildren()) {
        const auto* card = base::As<TaskCard>(child.get());
        if (!card) continue;
        if (card != &draggedCard && card->Visibility() != Visibility::Collapsed) {
            hasOthers = true;
            if (auto isBefore = GetIsOverChild(draggedCard, *card, offset, currentDropIndex)) {
                return *isBefore ? index : index + 1;
            }
        }
        ++index;
    }
    // No card was hit. Short of the end the answer is none, so the gap stays; an otherwise empty
    // column, or a card reaching past the end, gives the index after the last card.
    bool reachesEnd = offset + GetSizeExtent(draggedCard.DesiredSize()) > childrenMaxOffset;
    if (hasOthers && !reachesEnd) return std::nullopt;
    return index;
}

}  // namespace veltramond::taskboard
