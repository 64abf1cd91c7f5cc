/*
 * Measures content with unlimited room where it may scroll, then arranges it shifted by the offset
 * and clipped to the viewport. Content with an IScrollArea scrolls vertically by itself: it gets
 * the real height and the offset, and its own units replace pixels in the vertical extent and
 * viewport. Measuring sets the extent, arranging the viewport, and Arranged is raised once both
 * are known.
 */
#include "veltramond/platform/controls/scroll_content_presenter.h"

#include "veltramond/platform/controls/items_presenter.h"
#include "veltramond/platform/drawing/geometry.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

IScrollArea* ScrollContentPresenter::Area() const {
    // The content itself, or the panel in an items presenter.
    const auto& shown = VisualChildren();
    if (shown.empty()) return nullptr;
    if (auto* area = As<IScrollArea>(shown.front().get())) return area;
    const auto& inner = shown.front()->VisualChildren();
    return inner.empty() ? nullptr : As<IScrollArea>(inner.front().get());
}

void ScrollContentPresenter::SetCanScroll(bool horizontally, bool vertically) {
    if (canScrollHorizontally == horizontally && canScrollVertically == vertically) return;
    canScrollHorizontally = horizontally;
    canScrollVertically = vertically;
    InvalidateMeasure();
}

void ScrollContentPresenter::SetOffset(Point value) {
    if (std::exchange(offset, value) == value) return;
    if (auto* area = Area()) area->SetScrollOffset(value.y);
    InvalidateArrange();
}

Size ScrollContentPresenter::Extent() const {
    const auto* area = Area();
    // Only the height is in the area's units; the width stays in pixels.
    return area ? Size(extent.width, area->ScrollExtent()) : extent;
}

Size ScrollContentPresenter::Viewport() const {
    const auto* area = Area();
    return area ? Size(viewport.width, area->ScrollViewport()) : viewport;
}

bool ScrollContentPresenter::OverflowsVertically(double more) const {
    const auto* area = Area();
    // Without an offered height the division below would be by zero.
    if (!area || offered.height <= 0) return extent.height > offered.height + more;
    // Scales the units in view by the added height: with 10 rows in 200 pixels, 20 more make room
    // for 11.
    return area->ScrollExtent() > area->ScrollViewport() * (offered.height + more) / offered.height;
}

Size ScrollContentPresenter::MeasureOverride(Size available) {
    offered = available;
    // Only the panel knows whether the items scroll by themselves.
    auto items = VisualChildren().empty() ? nullptr : As<ItemsPresenter>(VisualChildren().front());
    // Has to come before the measure, since ScrollsByItself looks for the area among the visual
    // children.
    if (items) items->ShowPanel();
    extent = ContentPresenter::MeasureOverride({canScrollHorizontally ? Infinity : available.width,
                                                canScrollVertically && !ScrollsByItself() ? Infinity : available.height});
    return {std::min(extent.width, available.width), std::min(extent.height, available.height)};
}

Size ScrollContentPresenter::ArrangeOverride(Size finalSize) {
    // The clip is replaced only when the size changes or none is set.
    if (viewport != finalSize || !Clip()) SetClip(Make<RectangleGeometry>(Rect({}, finalSize)));
    viewport = finalSize;
    if (!VisualChildren().empty()) {
        bool isOwnArea = ScrollsByItself();
        // An area has already applied the vertical offset, so shifting it here would scroll twice.
        // Content smaller than the viewport is stretched to fill it.
        VisualChildren().front()->Arrange({-offset.x, isOwnArea ? 0 : -offset.y, std::max(finalSize.width, extent.width),
                                           isOwnArea ? finalSize.height : std::max(finalSize.height, extent.height)});
    }
    arranged.Raise(*this, nullptr);
    return finalSize;
}

}  // namespace veltramond::platform
