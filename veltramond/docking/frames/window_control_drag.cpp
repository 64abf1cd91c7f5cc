/*
 * Moves and resizes a window by pointer. A press is hit-tested against bands along the edges and
 * starts a resize, or the title bar calls DragMove; both record the starting pointer, place and
 * size once the pointer is captured. Each pointer move then computes new bounds from that start,
 * passes them through GetAdjustedBounds and writes them with SetBounds, until EndDrag stores the
 * result and raises the final event. IsMoving marks a move, a drag operation other than None marks
 * a resize, and the two exclude each other. KeepTogether is the adjustment for windows sharing a
 * container: it snaps edges and keeps part of the window inside.
 */
#include "veltramond/base/rounding.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/standard_mdi_window_control.h"
#include "veltramond/docking/frames/window_control.h"
#include "veltramond/docking/logic/magnetism_helper.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

using enum ResizeOperation;

// Shared by the hit test and RenderBounds. The two have to agree, since the zones lie partly
// outside the control's own size.
static constexpr double ResizeReach = 16;

// --- What a resize moves

static bool MovesLeft(ResizeOperation operation) {
    // A corner moves two edges: NorthWest answers true here and in MovesTop. No operation moves
    // opposite edges together.
    return operation == West || operation == NorthWest || operation == SouthWest;
}
static bool MovesRight(ResizeOperation operation) {
    return operation == East || operation == NorthEast || operation == SouthEast;
}
static bool MovesTop(ResizeOperation operation) {
    return operation == North || operation == NorthWest || operation == NorthEast;
}
static bool MovesBottom(ResizeOperation operation) {
    return operation == South || operation == SouthWest || operation == SouthEast;
}

/// Bands along the edges, which reach far outside. Their ends turn two edges at once.
ResizeOperation WindowControl::HitTestResizeOperation(Point point) const {
    if (WindowState() != docking::WindowState::Normal || ResizeMode() != docking::ResizeMode::CanResize) return None;
    constexpr double longCorner = 8;
    double width = ActualWidth();
    double height = ActualHeight();
    auto border = BorderThickness();
    // Start included, end excluded: at a width of 300, x may run from -16 up to but not including
    // 316.
    auto isWithin = [](double value, double start, double end) { return start <= value && value < end; };
    if (!isWithin(point.x, -ResizeReach, width + ResizeReach) || !isWithin(point.y, -ResizeReach, height + ResizeReach))
        return None;
    // Corners reach 8 beyond the border along each edge, which makes them easier to hit. A side of
    // 40 or less gets no such extension, so that its middle still resizes a single edge.
    double cornerWidth = width > 40 ? longCorner : 0;
    double cornerHeight = height > 40 ? longCorner : 0;

    // No outer limit is needed, as the range check above has dropped points too far away. A point
    // left of the window therefore counts as west.
    bool isWest = point.x < border.left;
    bool isEast = point.x >= width - border.right;
    if (isWest || isEast) {
        // Example with a border of 4 and a height of 200: at x = 2, y = 11 gives NorthWest, y = 12
        // gives West, and y = 188 gives SouthWest.
        if (point.y < border.top + cornerHeight) return isWest ? NorthWest : NorthEast;
        if (point.y >= height - border.bottom - cornerHeight) return isWest ? SouthWest : SouthEast;
        return isWest ? West : East;
    }
    bool isNorth = point.y < border.top;
    bool isSouth = point.y >= height - border.bottom;
    // Inside all four borders lies the content, where a press activates the window instead of
    // resizing it.
    if (!isNorth && !isSouth) return None;
    if (point.x < border.left + cornerWidth) return isNorth ? NorthWest : SouthWest;
    if (point.x >= width - border.right - cornerWidth) return isNorth ? NorthEast : SouthEast;
    return isNorth ? North : South;
}

Rect WindowControl::RenderBounds() const {
    // Grows by the reach on each side: a size of 300 by 200 becomes 332 by 232, starting at (-16,
    // -16).
    return Rect({}, RenderSize()).Inflate(ResizeReach, ResizeReach);
}

static Ref<const platform::CoreCursor> CursorFor(ResizeOperation operation) {
    switch (operation) {
        case North:
        case South:
            return ui::Cursors::SizeNS();
        case West:
        case East:
            return ui::Cursors::SizeWE();
        case NorthWest:
        case SouthEast:
            return ui::Cursors::SizeNWSE();
        case NorthEast:
        case SouthWest:
            return ui::Cursors::SizeNESW();
        default:
            // Null makes OnPointerMovedOver clear the cursor property, so no resize cursor lingers
            // after the pointer leaves the bands.
            return nullptr;
    }
}

// --- The pointer

void WindowControl::OnPointerMovedOver(const ui::InputPointerEventArgs& arguments) {
    bool isResizing = drag.operation != None;
    // A running resize keeps the operation it began with. At a size limit the pointer can leave
    // the edge, and a new hit test would then change the cursor.
    auto operation = isResizing ? drag.operation : HitTestResizeOperation(arguments.GetPosition(this));
    if (auto cursor = IsMoving() ? nullptr : CursorFor(operation)) {
        ui::CursorBehavior::SetCursor(*this, cursor);
    } else {
        ClearValue(ui::CursorBehavior::CursorProperty());
    }
    if (IsMoving()) {
        MoveStep(arguments);
    } else if (isResizing) {
        ResizeStep(arguments);
    }
}

void WindowControl::OnPointerPressedOver(const ui::InputPointerButtonEventArgs& arguments) {
    auto operation = HitTestResizeOperation(arguments.GetPosition(this));
    if (operation != None) {
        // An edge press goes to the resize without calling Activate here.
        StartDragResize(arguments, operation);
    } else if (!IsActive()) {
        Activate();
    }
    arguments.SetHandled(true);
}

void WindowControl::StartDragResize(const ui::InputPointerEventArgs& sourceEventArgs, ResizeOperation operation) {
    ui::CancelableEventArgs resizing;
    OnDragResizing(resizing);
    dragResizing.Raise(*this, resizing);
    if (resizing.cancel) return;
    sourceEventArgs.SetHandled(true);
    // Nothing is recorded before the capture succeeds. Without capture the release might go
    // elsewhere, and the window would keep following the pointer.
    if (!adapter->CapturePointer(sourceEventArgs)) return;
    drag = {operation, PointerLocation(sourceEventArgs, true), {Left(), Top()}, Bounds().Size()};
    SetValue(IsResizingProperty(), true);
}

void WindowControl::DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs) {
    // Asked first: if somebody else takes the move, neither DragMoving is raised nor the pointer
    // captured here.
    if (ShouldDragMoveWithExternalLogic(sourceEventArgs)) return;
    ui::CancelableEventArgs moving;
    OnDragMoving(moving);
    dragMoving.Raise(*this, moving);
    if (moving.cancel) return;
    sourceEventArgs.SetHandled(true);
    if (!adapter->CapturePointer(sourceEventArgs)) return;
    // The operation stays None, so only IsMoving tells that this drag is running.
    drag = {None, PointerLocation(sourceEventArgs, false), {Left(), Top()}, Bounds().Size()};
    SetValue(IsMovingProperty(), true);
}

void WindowControl::EndDrag() {
    if (!IsMoving() && drag.operation == None) return;
    // Needs the final bounds, and only a normal window has bounds worth returning to. A minimized
    // window that was dragged keeps its earlier RestoredBounds.
    if (WindowState() == docking::WindowState::Normal) ChangeValue(RestoredBoundsProperty(), Bounds());
    bool wasMoving = IsMoving();
    // State is cleared before the capture is released. The release can bring PointerCaptureLost,
    // which calls EndDrag again; that call has to find no drag, or the final event would come
    // twice. For the same reason wasMoving is read beforehand.
    drag = {};
    SetValue(IsMovingProperty(), false);
    SetValue(IsResizingProperty(), false);
    adapter->ReleasePointerCaptures();
    if (wasMoving) {
        OnDragMoved();
        dragMoved.Raise(*this, nullptr);
    } else {
        OnDragResized();
        dragResized.Raise(*this, nullptr);
    }
}

platform::FrameworkElement* WindowControl::DragParent() const {
    auto* panel = dynamic_cast<platform::Panel*>(VisualParent());
    auto* viewer = panel ? platform::VisualTreeHelper::GetAncestor<platform::ScrollViewer>(*panel) : nullptr;
    // In a standard MDI host the scroll viewer is the fixed frame of reference, so scrolling the
    // panel does not shift the measured pointer. Elsewhere the panel itself serves. Null when the
    // visual parent is no panel.
    if (viewer && dynamic_cast<StandardMdiItemsControl*>(viewer->VisualParent())) return viewer;
    return panel;
}

/// Within the parent, and off its scroll bars.
Point WindowControl::PointerLocation(const ui::InputPointerEventArgs& arguments, bool isResizing) const {
    auto* parent = DragParent();
    // With no parent each location is the origin, so a drag measures no travel.
    if (!parent) return {};
    Size room = parent->RenderSize();
    if (dynamic_cast<platform::ScrollViewer*>(parent)) {
        using platform::ScrollViewer;
        // Space is left free on an axis unless its scroll bar is disabled. In a viewer 800 wide
        // with horizontal scrolling, x ends at 779 for a move and at 796 for a resize.
        double margin = isResizing ? 3 : 20;
        using enum platform::ScrollBarVisibility;
        bool scrollsAcross = ScrollViewer::GetHorizontalScrollBarVisibility(*parent) != Disabled;
        bool scrollsDown = ScrollViewer::GetVerticalScrollBarVisibility(*parent) != Disabled;
        room = {room.width - (scrollsAcross ? margin : 0), room.height - (scrollsDown ? margin : 0)};
    }
    auto position = arguments.GetPosition(parent);
    // The outer max wins, so a parent without room gives 0 rather than a negative coordinate.
    return {std::max(0.0, std::min(room.width - 1, position.x)), std::max(0.0, std::min(room.height - 1, position.y))};
}

void WindowControl::MoveStep(const ui::InputPointerEventArgs& arguments) {
    // Counted from the start of the drag, not from the last step, so snapping does not add up.
    // Window at (50, 40), pointer from (100, 60) to (130, 50): the wanted place is (80, 30).
    auto position = drag.windowStart + PointerLocation(arguments, false) - drag.pointerStart;
    SetBounds(GetAdjustedBounds({position, drag.size}, None));
}

/// From the size at the start; the opposite edge stays.
void WindowControl::ResizeStep(const ui::InputPointerEventArgs& arguments) {
    auto operation = drag.operation;
    auto travel = PointerLocation(arguments, true) - drag.pointerStart;
    // Pulling the left edge outwards makes travel negative and the window wider. Start x = 50,
    // width 300, travel -20: the width becomes 320 and x becomes 30, so the right edge stays at
    // 350.
    double width = drag.size.width + (MovesRight(operation) ? travel.x : MovesLeft(operation) ? -travel.x : 0);
    double height = drag.size.height + (MovesBottom(operation) ? travel.y : MovesTop(operation) ? -travel.y : 0);
    width = std::max(MinWidth(), std::min(MaxWidth(), width));
    height = std::max(MinHeight(), std::min(MaxHeight(), height));
    // Uses the width after limiting. With MinWidth 100 and the left edge pulled 250 inwards, 50 is
    // raised to 100 and x stops at 250, the right edge still at 350.
    double x = drag.windowStart.x + (MovesLeft(operation) ? drag.size.width - width : 0);
    double y = drag.windowStart.y + (MovesTop(operation) ? drag.size.height - height : 0);
    auto adjusted = GetAdjustedBounds({x, y, width, height}, operation);
    // Nobody pulls an edge beyond the limits.
    if (adjusted.width < MinWidth() || adjusted.width > MaxWidth()) adjusted = {x, adjusted.y, width, adjusted.height};
    // Each axis falls back by itself to the values before the adjustment, so a refused height does
    // not undo a snapped width.
    if (adjusted.height < MinHeight() || adjusted.height > MaxHeight()) adjusted = {adjusted.x, y, adjusted.width, height};
    SetBounds(adjusted);
}

// --- Among others

Rect WindowControl::GetAdjustedBounds(const Rect& bounds, ResizeOperation) const {
    return bounds;
}

Rect WindowControl::KeepTogether(const DockSite& dockSite, const std::vector<const IBoundsProvider*>& windows,
                                 const Rect& container, const Rect& bounds, ResizeOperation operation) const {
    MagnetismHelper::Settings settings{dockSite.MagnetismGapDistance(), dockSite.MagnetismSnapDistance()};
    // Written as a negation so that NaN ends here too. Without a snap distance the bounds return
    // untouched, and the limits of the container below are skipped as well.
    if (!(settings.snapDistance > 0)) return bounds;
    auto result = bounds;
    if (operation == None) {
        result = MagnetismHelper::GetMagneticMoveLocation(settings, windows, *this, bounds);
    } else {
        auto snapped = [&](double edge, Side side) {
            // Snapped edges land on whole coordinates, with halves going to the even neighbour:
            // 10.5 gives 10, 11.5 gives 12. Edges that the resize does not move keep their exact
            // value.
            return base::RoundHalfToEven(
                MagnetismHelper::GetMagneticResizeLocation(settings, windows, *this, bounds, edge, side));
        };
        double left = MovesLeft(operation) ? snapped(bounds.Left(), Side::Left) : bounds.Left();
        double right = MovesRight(operation) ? snapped(bounds.Right(), Side::Right) : bounds.Right();
        double top = MovesTop(operation) ? snapped(bounds.Top(), Side::Top) : bounds.Top();
        double bottom = MovesBottom(operation) ? snapped(bounds.Bottom(), Side::Bottom) : bounds.Bottom();
        result = {left, top, right - left, bottom - top};
    }
    // A container without a size, such as one not laid out yet, sets no limits.
    if (container.width <= 0 || container.height <= 0) return result;
    constexpr double visibleWidth = 100;
    constexpr double visibleHeight = 40;
    // At least 100 of the width stays inside when the window is that wide. In a container from 0
    // to 800, a window 300 wide may have x from -200 to 700.
    result.x = std::max(container.x - result.width + visibleWidth, std::min(container.Right() - visibleWidth, result.x));
    // The top edge may not rise above the container, and 40 remain visible at the bottom: for a
    // height of 600, y runs from 0 to 560. In a container lower than 40 the outer max wins and y
    // stays at its top.
    result.y = std::max(container.y, std::min(container.Bottom() - visibleHeight, result.y));
    return result;
}

}  // namespace veltramond::docking
