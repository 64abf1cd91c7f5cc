/*
 * Finds out which parts of a window look different and paints just those anew. Each walk goes down
 * from a root and carries a Surroundings, which turns an element's coordinates into those of the
 * window. CollectAreas gathers old and new places and takes the marks away; a painter made for a
 * set of areas then runs Clear first and Paint after it. Both sides share paintedArea: Paint
 * writes it, and a later CollectAreas reads it to cover what an element leaves behind.
 */
#include "veltramond/platform/elements/element_painter.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/windows/native_window.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace veltramond::platform {

/// Where a parent's coordinates lie in the window, and what can be seen there.
struct ElementPainter::Surroundings {
    double scale;  // pixels of the screen for each unit
    Matrix3x2 toWindow;
    Rect visible = {-1e9, -1e9, 2e9, 2e9};
    bool isCollected = false;  // an ancestor has moved, and its areas cover all below

    // The element's own matrix stands on the left, so its placement applies first and the parent's
    // after it. The clip is in the element's coordinates and therefore goes through the new
    // matrix, after the rounding.
    Surroundings Enter(const UIElement& element) const {
        Surroundings inside = *this;
        inside.toWindow = element.ToParent() * toWindow;
        if (element.UseLayoutRounding()) {
            // The offset snaps to whole pixels of the screen: at scale 1.5, 10.3 units are 15.45
            // pixels, which become 15, or 10 units.
            inside.toWindow.m31 = std::round(inside.toWindow.m31 * scale) / scale;
            inside.toWindow.m32 = std::round(inside.toWindow.m32 * scale) / scale;
        }
        if (auto clip = element.Clip()) {
            inside.visible = visible.Intersect(inside.toWindow.TransformBounds(clip->Bounds()));
        }
        return inside;
    }
    Rect AreaOf(const Rect& own) const {
        return own.IsEmpty() ? Rect::Empty : toWindow.TransformBounds(own).Intersect(visible);
    }
};

static double ScaleOf(const UIElement& element) {
    return element.View() ? element.View()->Window().Native().Scale() : 1;
}

bool ElementPainter::IsShown(const UIElement& element) {
    return element.isPlaced && element.Visibility() == Visibility::Visible;
}

/// The elements with a transform or a clip, of all windows. There are few of them.
static auto& PlacedByResources() {
    // The weak pointer tells whether the element still lives; the key alone could not, since a new
    // element may get the address of a dead one.
    static std::unordered_map<const UIElement*, std::weak_ptr<Object>> elements;
    return elements;
}

void ElementPainter::OnPlacingResourceChanged(UIElement& element) {
    if (element.RenderTransform() || element.Clip()) {
        PlacedByResources().insert_or_assign(&element, element.weak_from_this());
    } else {
        PlacedByResources().erase(&element);
    }
    element.OnPlacementChanged();
}

void ElementPainter::TellOfChangedResources(UIElement& root, DrawnResource::ChangeNumber since) {
    auto hasChanged = [&](const auto& resource) { return resource && resource->LastChange() > since; };
    // Tell passes over what is out of sight, yet a changed transform may be just what brings an
    // element into view, so these are asked directly. Entries of dead elements go on the same
    // walk.
    std::erase_if(PlacedByResources(), [&](const auto& entry) {
        auto alive = entry.second.lock();
        auto* element = static_cast<UIElement*>(alive.get());
        bool isHere = element && element->View() == root.View();
        if (isHere && (hasChanged(element->RenderTransform()) || hasChanged(element->Clip()))) element->OnPlacementChanged();
        return !element;
    });
    Tell(root, {ScaleOf(root)}, since);
}

void ElementPainter::Tell(UIElement& element, const Surroundings& around, DrawnResource::ChangeNumber since) {
    if (!IsShown(element)) return;
    Surroundings inside;
    // A tree that reaches nowhere into the visible part is left out whole. An empty reach does not
    // end the walk, and a leaf is told without the test.
    if (!element.children.empty()) {
        inside = around.Enter(element);
        const Rect& reach = element.Reach();
        if (!reach.IsEmpty() && inside.AreaOf(reach).IsEmpty()) return;
    }
    element.FollowDrawnResources(since);
    for (const auto& child : element.children) Tell(*child, inside, since);
}

void ElementPainter::CollectAreas(UIElement& root, PaintAreas& areas) {
    Collect(root, {ScaleOf(root)}, areas);
}

void ElementPainter::Collect(UIElement& element, const Surroundings& around, PaintAreas& areas) {
    constexpr auto Look = UIElement::LookDirt;
    constexpr auto Place = UIElement::PlaceDirt;
    if (!element.IsDirty(Look) && !element.IsDirty(Place)) return;

    bool hasMoved = element.dirt & Place;
    bool looksDifferent = element.dirt & Look;
    // A single element may have painted elsewhere than it does now; below others, only a move says so.
    bool leavesOldArea = hasMoved || (looksDifferent && element.children.empty());
    if (leavesOldArea && !around.isCollected) areas.Add(element.paintedArea);
    element.dirt &= ~(Look | Place);
    // Also below one that is not shown: it moves when it appears, and all below with it.
    element.dirtBelow &= ~(Look | Place);
    if (!IsShown(element)) {
        element.paintedArea = Rect::Empty;
        return;
    }

    // A look that has grown beyond the remembered reach makes it stale: Paint tests against the
    // reach and could pass over the new part.
    if (looksDifferent && !element.Reach().Contains(element.RenderBounds())) element.ForgetReach();
    Surroundings inside = around.Enter(element);
    if (!around.isCollected) {
        if (hasMoved) {
            areas.Add(inside.AreaOf(element.Reach()));
        } else if (looksDifferent) {
            areas.Add(inside.AreaOf(element.RenderBounds()));
        }
    }
    // After a move those below add no areas of their own, but they are still visited so that their
    // marks are cleared.
    inside.isCollected |= hasMoved;
    for (const auto& child : element.children) Collect(*child, inside, areas);
}

ElementPainter::ElementPainter(DrawingSession& session, std::span<const Rect> givenAreas) : session(session) {
    // Whole pixels are painted anew, also where an area begins or ends within one.
    double scale = session.Scale();
    // At scale 1.5 an area from 1 to 3 covers pixels 1.5 to 4.5 and widens to 1 to 5, which is
    // about 0.67 to 3.33 units.
    for (const Rect& area : givenAreas) {
        Point start(std::floor(area.x * scale) / scale, std::floor(area.y * scale) / scale);
        Point end(std::ceil(area.Right() * scale) / scale, std::ceil(area.Bottom() * scale) / scale);
        areas.push_back({.bounds = {start.x, start.y, end.x - start.x, end.y - start.y}});
    }
}

bool ElementPainter::IsTouched(const Rect& area) const {
    return std::ranges::any_of(areas, [&](const Area& touched) { return Overlap(touched.bounds, area); });
}

void ElementPainter::Clear(Color color, std::span<const Ref<UIElement>> roots) {
    // The same roots have to be painted afterwards, in this order. A cover is lifted when
    // PaintContent reaches its element, and until then its area stays unpainted.
    for (const auto& root : roots) FindCovers(*root, {session.Scale()});
    LeaveOutHidden();
    for (const Area& area : areas) {
        if (!area.cover) session.FillRectangle(area.bounds, color);
    }
}

void ElementPainter::LeaveOutHidden() {
    std::vector<Rect> hidden;
    for (const Area& area : areas) {
        if (area.cover) hidden.push_back(area.bounds);
    }
    session.LeaveOut(hidden);
}

void ElementPainter::FindCovers(UIElement& element, const Surroundings& around) {
    if (!IsShown(element) || element.Opacity() < 1) return;
    Surroundings inside = around.Enter(element);
    if (!IsTouched(inside.AreaOf(element.Reach()))) return;
    // What is turned or cut to a shape leaves something of what lies below.
    bool isTurned = inside.toWindow.m12 != 0 || inside.toWindow.m21 != 0;
    auto clip = element.Clip();
    if (isTurned || (clip && !clip->Outline().AsRectangle())) return;
    const auto* canvas = dynamic_cast<const CanvasControl*>(&element);
    if (canvas && canvas->IsOpaque()) {
        Rect covered = inside.AreaOf(Rect({}, element.RenderSize()));
        for (Area& area : areas) {
            // An area must lie wholly within the canvas. The walk follows the order of painting,
            // so of several covers the last one stays, and those before it are hidden as well.
            if (covered.Contains(area.bounds)) area.cover = &element;
        }
    }
    for (auto* child : element.OrderedChildren()) FindCovers(*child, inside);
}

void ElementPainter::Paint(UIElement& root) {
    Paint(root, {session.Scale()});
}

Ref<CanvasBitmap> ElementPainter::TakePicture(UIElement& element) {
    Rect all({}, element.RenderSize());
    if (all.width <= 0 || all.height <= 0) return nullptr;
    double scale = ScaleOf(element);
    auto picture = Make<CanvasRenderTarget>(all.Size(), 96 * scale);
    auto session = picture->CreateDrawingSession();
    Draw(element, session);
    return picture;
}

void ElementPainter::Draw(UIElement& element, DrawingSession& session) {
    // Starting at PaintContent passes over the element's own visibility, transform, clip and
    // opacity, while those below keep theirs. Painting children changes the session's transform,
    // so it is put back at the end.
    const Matrix3x2 place = session.Transform();
    Rect all = place.TransformBounds(Rect({}, element.RenderSize()));
    ElementPainter painter(session, {&all, 1});
    painter.isPicture = true;
    painter.PaintContent(element, {session.Scale(), place});
    session.SetTransform(place);
}

void ElementPainter::Paint(UIElement& element, const Surroundings& around) {
    if (!IsShown(element)) return;
    Surroundings inside = around.Enter(element);
    Rect area = inside.AreaOf(element.Reach());
    if (!IsTouched(area)) return;
    // Remembered for the next CollectAreas. A picture leaves it alone, as the window still shows
    // the element where it was.
    if (!isPicture) element.paintedArea = area;

    session.SetTransform(inside.toWindow);

    double opacity = std::clamp(element.Opacity(), 0.0, 1.0);
    auto clip = element.Clip();
    if (opacity == 0) return;
    CanvasActiveLayer layer;
    if (clip) {
        layer = session.CreateLayer(opacity, clip->Outline());
    } else if (opacity < 1) {
        // No larger than the element: a thousand carets are a thousand layers.
        layer = session.CreateLayer(opacity, element.Reach().Inflate(1, 1));
    }
    PaintContent(element, inside);
}

void ElementPainter::PaintContent(UIElement& element, const Surroundings& inside) {
    // The canvas that hid these areas is about to paint, so they are opened again for it and for
    // all that follows.
    if (std::ranges::count(areas, &element, &Area::cover) > 0) {
        for (Area& area : areas) {
            if (area.cover == &element) area.cover = nullptr;
        }
        LeaveOutHidden();
    }
    Rect own = inside.AreaOf(element.RenderBounds());
    // Drawing is skipped where only hidden areas are touched. Children are visited all the same,
    // since one of them may be the cover or reach further than the element.
    bool isSeen = std::ranges::any_of(areas, [&](const Area& area) { return !area.cover && Overlap(area.bounds, own); });
    if (isSeen && !element.HasNoLayout()) element.Attempt(UIElement::LookDirt, [&] { element.OnRender(session); });
    for (auto* child : element.OrderedChildren()) Paint(*child, inside);
}

}  // namespace veltramond::platform
