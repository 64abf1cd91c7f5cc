#pragma once

#include "veltramond/platform/controls/scroll_area.h"
#include "veltramond/platform/elements/content_presenter.h"

namespace veltramond::platform {

/// The viewport of a scroll viewer: shows a part of its content, and cuts the rest.
class ScrollContentPresenter : public ContentPresenter {
    CLASS(ScrollContentPresenter, ContentPresenter)
public:
    void SetCanScroll(bool horizontally, bool vertically);

    Point Offset() const { return offset; }
    void SetOffset(Point value);

    /// Everything there is, and what is in view, in the units in which the content scrolls.
    Size Extent() const;
    Size Viewport() const;
    bool ScrollsByItself() const { return Area() != nullptr; }
    /// Whether the last measure found more content than room, if there were some more of that.
    bool OverflowsHorizontally(double more = 0) const { return extent.width > offered.width + more; }
    bool OverflowsVertically(double more = 0) const;

    /// After each arrange.
    Event<ScrollContentPresenter&, std::nullptr_t>& Arranged() { return arranged; }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    IScrollArea* Area() const;

    bool canScrollHorizontally = false;
    bool canScrollVertically = true;
    Point offset;
    Size offered;
    Size extent;
    Size viewport;
    Event<ScrollContentPresenter&, std::nullptr_t> arranged;
};

}  // namespace veltramond::platform
