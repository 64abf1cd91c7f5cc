#pragma once

#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/taskboard/names.h"

#include <array>

namespace veltramond::taskboard {

/// A column or a card as its panel sees it. It glides to its place: four numbers are animated, and each change arranges it
/// where they say.
class TaskBoardItem {
public:
    virtual ~TaskBoardItem() = default;

    /// Where it stands at this moment.
    Rect GetArrangeRectAnimated();
    /// Where it belongs.
    const Rect& ArrangeRect() const { return arrangeRect; }
    void SetArrangeRect(const Rect& value, bool glides);

    /// Its length along the panel, from the last measure.
    double Extent() const { return extent; }
    void SetExtent(double value) { extent = value; }
    /// Its place in the visual order. Kept while something is dragged.
    int DragSortOrder() const { return dragSortOrder; }
    void SetDragSortOrder(int value) { dragSortOrder = value; }

protected:
    /// For x, y, width and height.
    using PlaceProperties = std::array<const platform::DependencyProperty*, 4>;
    virtual const PlaceProperties& AnimatedProperties() const = 0;
    virtual platform::FrameworkElement& Element() = 0;

    /// The callback of the four properties.
    void OnArrangeAnimatedChanged();

private:
    void ArrangeAt(const Rect& place);

    Rect arrangeRect;
    Rect lastPlace;
    double extent = 0;
    int dragSortOrder = 0;
    bool isPlacing = false;
};

}  // namespace veltramond::taskboard
