#pragma once

#include "veltramond/platform/elements/panel.h"
#include "veltramond/taskboard/names.h"
#include "veltramond/ui/controls/oriented_element.h"

#include <optional>
#include <utility>

namespace veltramond::taskboard {

class TaskBoardItem;

/// What the two panels of a task board share: they stack their items along a direction, and let them glide from place to
/// place once the board is shown.
class TaskBoardPanel : public platform::Panel, public ui::IOrientedElement {
    CLASS(TaskBoardPanel, platform::Panel)
public:
    /// From where to where the items lie, along the panel.
    std::pair<double, double> GetDragOffsetRange() const { return {0, childrenMaxOffset}; }

protected:
    /// Asks an item for its size, and keeps its length. The ascent grows to what it needs.
    double MeasureItem(TaskBoardItem& item, platform::UIElement& element, Size available, double& ascent) const;
    Rect CreateRect(double offset, double extent, double ascent) const;
    /// Where the item begins and ends along the panel.
    std::pair<double, double> RangeOf(const TaskBoardItem& item) const;
    /// Whether a probe lies before the given fraction of an item; none when it does not lie on the item at all.
    std::optional<bool> IsBefore(double probe, const TaskBoardItem& item, double fraction) const;
    /// Gives an item its place. The one in the user's hand jumps there, and so does what nobody sees.
    void Place(TaskBoardItem& item, const Rect& place, bool isDragged) const;
    /// Finds out what can be seen, for the places that follow.
    void UpdateVisibleRange();

    /// Where the stack ended in the last arrangement.
    double childrenMaxOffset = 0;

private:
    std::pair<double, double> visibleRange;
};

}  // namespace veltramond::taskboard
