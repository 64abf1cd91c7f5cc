/*
 * Works out what a drop would fill and shows it as a shape over the dock host. FindPreview reads
 * targetResult: a side leads to one of the two static functions that compute bounds, no side to
 * the outline of the whole container, with a tab where it has tabs. The position is in coordinates
 * of the dock host, the geometry in those of the preview. ShowPreview then alternates between two
 * controls, so that one can close while the other opens.
 */
#include "veltramond/base/rounding.h"
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/ui/data/double_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

using platform::FrameworkElement;
using platform::Geometry;

DEFINE_PROPERTY(DockPreview, Geometry, nullptr)

/// In the coordinates of the dock host.
static Rect BoundsIn(const DockHost& dockHost, const FrameworkElement& element) {
    return ui::VisualTreeHelperExtended::TransformTo(element, dockHost).TransformBounds(Rect({}, element.RenderSize()));
}

static bool IsHorizontal(Side side) {
    return OrientationOf(side) == platform::Orientation::Horizontal;
}

// --- What a drop would fill

static constexpr Rect UnknownBounds{{}, DefaultDockedSize};

Rect DockGuidePanel::GetBoundsForDropOnDockHostSide(const DockHost& dockHost, Side side, const DockSize& dockSize) {
    // Without a content host there is nothing to measure, so the answer is the default size at the
    // origin.
    if (!dockHost.ContentHost()) return UnknownBounds;
    auto content = BoundsIn(dockHost, *dockHost.ContentHost());
    auto part = [](double room, double wanted, double least) {
        // Half the room limits what is wanted, the least size beats that half, and the room beats
        // both. In a room of 1000, a wanted 800 becomes 500, or 600 if that is the least; in a
        // room of 400 the same least gives 400.
        return std::min(room, std::max(least, std::min(room / 2, wanted)));
    };
    const auto& [wanted, least] = dockSize;
    double width = IsHorizontal(side) ? part(content.width, wanted.width, least.width) : content.width;
    double height = IsHorizontal(side) ? content.height : part(content.height, wanted.height, least.height);
    // At the right and bottom the part is measured back from the far edge, so that it ends with
    // the content.
    return {side == Side::Right ? content.Right() - width : content.x,
            side == Side::Bottom ? content.Bottom() - height : content.y, width, height};
}

namespace {

/// Lengths along the side's axis, from the start of the dock host.
struct Slot {
    double start;
    double length;
    double End() const { return start + length; }
};

Slot SlotOf(const Rect& bounds, Side side) {
    return IsHorizontal(side) ? Slot{bounds.x, bounds.width} : Slot{bounds.y, bounds.height};
}

/// Of the room that there is, half can be had.
double HalfOf(const FrameworkElement* element, Side side) {
    // A dock host without a workspace adds no room.
    if (!element) return 0;
    return std::floor((IsHorizontal(side) ? element->ActualWidth() : element->ActualHeight()) / 2);
}

}  // namespace

Rect DockGuidePanel::GetBoundsForDropOnNestedContainerSide(const DockHost& dockHost, const FrameworkElement& container,
                                                           Side side, const DockSize& dockSize) {
    auto bounds = BoundsIn(dockHost, container);
    auto own = SlotOf(bounds, side);
    auto* control = dynamic_cast<const platform::Control*>(&container);
    auto parent = control ? SplitContainer::GetParentSplitContainerData(*control) : std::nullopt;
    // In line means that the parent already splits along this axis, so the new part becomes its
    // neighbor in the row. Otherwise the container itself would be divided.
    bool isInLine = parent && parent->container->Orientation() == OrientationOf(side);
    double wanted = IsHorizontal(side) ? dockSize.wanted.width : dockSize.wanted.height;
    double least = IsHorizontal(side) ? dockSize.least.width : dockSize.least.height;
    double limit = HalfOf(isInLine ? parent->container.get() : &container, side);
    double room = HalfOf(&container, side) + (isInLine ? HalfOf(dockHost.Workspace().get(), side) : 0);
    // Take a container 300 wide in a horizontal row 1000 wide, with a workspace of 600. The limit
    // is 500 and the room 150 + 300 = 450, so a wanted 600 becomes 450. Not in line, limit and
    // room are both 150. The least size goes above all of these.
    double length = std::max(least, std::min({limit, room, wanted}));

    double start = IsLeading(side) ? own.start : own.End() - length;
    if (isInLine) {
        // The split container knows where its children end up, so its slot replaces both start and
        // length from above. The slot counts from the start of the split container, whose own
        // start in the dock host is added.
        auto slot = parent->container->FindSlotBeside(*parent->child, IsLeading(side), length);
        start = SlotOf(BoundsIn(dockHost, *parent->container), side).start + base::RoundHalfToEven(slot.start);
        length = slot.length;
    }
    // Across the axis the part is as long as the container.
    return IsHorizontal(side) ? Rect(start, bounds.y, length, bounds.height) : Rect(bounds.x, start, bounds.width, length);
}

// --- Its picture

/// The whole container without the rest of its tab strip.
static Ref<Geometry> CreateTabbedAttachGeometry(const Rect& bounds, Side tabSide, double tabAscent) {
    constexpr double leastBody = 5;
    bool isStacked = !IsHorizontal(tabSide);
    // With 5 or less left beside the tabs, a body would hardly be seen, so the outline is a plain
    // rectangle.
    if ((isStacked ? bounds.height : bounds.width) - tabAscent <= leastBody) {
        return Make<platform::RectangleGeometry>(bounds);
    }
    // The tab takes at most half its edge: 70 on an edge of 200, but 50 on one of 100.
    double tab = isStacked ? std::min(70.0, bounds.width / 2) : std::min(30.0, bounds.height / 2);
    double left = bounds.Left();
    double top = bounds.Top();
    double right = bounds.Right();
    double bottom = bounds.Bottom();
    std::vector<Point> points;
    // The points run clockwise from the top left corner, which is the start of the figure and not
    // listed. It belongs to the outline in all four cases because the tab sits at the start of its
    // edge.
    switch (tabSide) {
        case Side::Left:
            points = {
                {right, top}, {right, bottom}, {left + tabAscent, bottom}, {left + tabAscent, top + tab}, {left, top + tab}};
            break;
        case Side::Top:
            points = {
                {left + tab, top}, {left + tab, top + tabAscent}, {right, top + tabAscent}, {right, bottom}, {left, bottom}};
            break;
        case Side::Right:
            points = {{right, top},
                      {right, top + tab},
                      {right - tabAscent, top + tab},
                      {right - tabAscent, bottom},
                      {left, bottom}};
            break;
        case Side::Bottom:
            points = {{right, top},
                      {right, bottom - tabAscent},
                      {left + tab, bottom - tabAscent},
                      {left + tab, bottom},
                      {left, bottom}};
            break;
    }
    std::vector<platform::PathSegment> segments;
    for (auto point : points) segments.push_back(platform::LineSegment{point});
    auto geometry = Make<platform::PathGeometry>();
    geometry->AddFigure(Make<platform::PathFigure>(Point(left, top), std::move(segments), true));
    return geometry;
}

std::optional<DockGuidePanel::PreviewShape> DockGuidePanel::FindPreview() const {
    const auto& dockHost = *drag.targetDockHost;
    auto element = targetResult ? std::dynamic_pointer_cast<FrameworkElement>(targetResult->target) : nullptr;
    if (!element) return std::nullopt;
    // The line around it stays inside.
    double line = preview->BorderThickness().left;
    // A line is drawn half to each side of its path. With a line of 2 and bounds 100 wide, the
    // rectangle goes from 1 to 99 and the line covers 0 to 100. Bounds thinner than the line give
    // 0, not a negative size.
    auto inset = [line](const Rect& bounds) {
        return Rect(line / 2, line / 2, std::max(0.0, bounds.width - line), std::max(0.0, bounds.height - line));
    };
    auto tabs = std::dynamic_pointer_cast<ITabbedDockTarget>(targetResult->target);
    if (!targetResult->side) {
        auto bounds = BoundsIn(dockHost, *element);
        if (!tabs) return PreviewShape{bounds.Position(), Make<platform::RectangleGeometry>(inset(bounds))};
        constexpr double defaultTabAscent = 20;
        auto tabSide = tabs->TabStripPlacement();
        // Tabs at the left or right stand out by the width of their panel, the others by its
        // height. A panel without size gets the default below, so that a tab can still be seen.
        double ascent = IsHorizontal(tabSide) ? tabs->TabPanelSize().width : tabs->TabPanelSize().height;
        if (ui::DoubleExtensions::IsEffectivelyEqual(ascent, 0)) ascent = defaultTabAscent;
        return PreviewShape{bounds.Position(), CreateTabbedAttachGeometry(inset(bounds), tabSide, ascent)};
    }
    Rect bounds;
    if (element == drag.targetDockHost) {
        if (!dockHost.ContentHost()) return std::nullopt;
        bounds = GetBoundsForDropOnDockHostSide(dockHost, *targetResult->side, drag.dockSize);
    } else if (tabs || base::As<Workspace>(element) || dynamic_cast<IMdiHost*>(element.get())) {
        bounds = GetBoundsForDropOnNestedContainerSide(dockHost, *element, *targetResult->side, drag.dockSize);
    } else {
        return std::nullopt;
    }
    return PreviewShape{bounds.Position(), Make<platform::RectangleGeometry>(inset(bounds))};
}

/// The next one appears while the last one fades.
void DockGuidePanel::ShowPreview(const std::optional<PreviewShape>& shape) {
    if (isPreviewShown) {
        Animate(*preview, {.isClosing = true, .scales = true, .seconds = shape ? 0 : 0.1});
        // The closing control keeps its place and geometry, and the other one is free to be moved
        // and filled below. Without a shown preview there is nothing to close, and the same
        // control is used again.
        std::swap(preview, fadingPreview);
    }
    isPreviewShown = shape.has_value();
    if (!shape) return;
    platform::Canvas::SetLeft(*preview, shape->position.x);
    platform::Canvas::SetTop(*preview, shape->position.y);
    preview->SetGeometry(shape->geometry);
    Animate(*preview, {.scales = true});
}

}  // namespace veltramond::docking
