/*
 * Draws fold buttons and region lines beside the text and folds or unfolds regions on a press.
 * Pointer moves are resolved to one region, whose snapshot range is the state the rest shares:
 * DrawLine marks the margin with it, and DrawHighlight fills a band behind the text. Input never
 * paints by itself; it changes state and, for the highlight, asks the view to render again. The
 * subscription to region changes belongs to one document, so FollowDocument replaces it whenever
 * the control shows another.
 */
#include "veltramond/editor/view/margins/editor_outlining_margin.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/adornments/span_geometry.h"
#include "veltramond/editor/view/automation/editor_automation_peers.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/custom_cursors.h"
#include "veltramond/editor/view/hit_test_result.h"
#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/platform/windows/control_thread.h"
#include "veltramond/ui/input/cursor_behavior.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

EditorOutliningMargin::EditorOutliningMargin(EditorView& view)
    : EditorViewMargin(view, EditorViewMarginKeys::Outlining, EditorViewMarginPlacement::ScrollableLeft) {}

/// Others may keep the margin longer than its view lives.
EditorOutliningMargin::~EditorOutliningMargin() {
    // The base class keeps a bare reference to the view, which dangles once the view is gone, so
    // View() must not be used here. Locking the weak pointer tells whether the view still lives
    // and holds it until the adornment is removed.
    auto view = owner.lock();
    if (!view) return;
    view->GetAdornmentLayer(AdornmentLayerDefinitions::Highlight())
        ->RemoveAdornment(AdornmentChangeReason::ManagerClosed, highlight);
}

Ref<platform::AutomationPeer> EditorOutliningMargin::OnCreateAutomationPeer() {
    return Make<EditorOutliningMarginAutomationPeer>(*this);
}

void EditorOutliningMargin::OnConstructed() {
    EditorViewMargin::OnConstructed();
    ui::CursorBehavior::SetCursor(*this, CustomCursors::ReverseArrow());
    owner = std::static_pointer_cast<TextView>(View().shared_from_this());
    // The drawing callback captures a bare this, so the adornment must not outlast the margin; the
    // destructor removes it.
    highlight = View()
                    .GetAdornmentLayer(AdornmentLayerDefinitions::Highlight())
                    ->AddAdornment(
                        AdornmentChangeReason::Other,
                        [this](TextViewDrawContext& context, const Adornment&) { DrawHighlight(context); }, Rect());

    input = std::make_unique<ui::InputAdapter>(RefTo(this));
    events.push_back(input->PointerPressed().Subscribe([this](auto&, const auto& arguments) { OnPressed(arguments); }));
    events.push_back(input->PointerMoved().Subscribe([this](auto&, const auto& arguments) { OnMoved(arguments); }));
    events.push_back(input->PointerExited().Subscribe([this](auto&, auto&) { SetHighlightSnapshotRange({}); }));
    input->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed | ui::InputAdapterEventKinds::PointerMoved |
                                 ui::InputAdapterEventKinds::PointerExited);
    events.push_back(View().Corvanta().DocumentChanged().Subscribe([this](auto&, auto&) { FollowDocument(); }));
    // The event above only tells of later changes, so the document already shown is followed by
    // hand.
    FollowDocument();
}

void EditorOutliningMargin::FollowDocument() {
    // The range refers to a snapshot of the former document and must be gone before DrawHighlight
    // translates it to a snapshot of the new one.
    highlightSnapshotRange.reset();
    // Parsers tell of regions on their own thread, also while the view and its control are being destroyed: there, neither
    // is touched.
    regionsChanged = Outlining()->RegionsChanged().Subscribe([this, thread = View().Corvanta().Thread()](auto&, auto&) {
        // The thread was captured on subscribing, so this callback need not reach it through
        // View(). The owner is locked again inside, because the view may have gone by the time the
        // inner call runs.
        thread->Invoke(weak_from_this(), [this] {
            if (auto view = owner.lock()) view->InvalidateRender();
        });
    });
}

const Ref<OutliningManager>& EditorOutliningMargin::Outlining() const {
    return View().Corvanta().Document()->OutliningManager();
}

void EditorOutliningMargin::UpdateVisibility() {
    bool isVisible = View().Corvanta().IsOutliningMarginVisible();
    SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

// The pointer

void EditorOutliningMargin::SetHighlightSnapshotRange(std::optional<text::TextSnapshotRange> value) {
    // Moving about within one region yields the same range again and again; returning here spares
    // a render for each move.
    if (highlightSnapshotRange == value) return;
    highlightSnapshotRange = std::move(value);
    View().InvalidateRender();
}

void EditorOutliningMargin::OnMoved(const ui::InputPointerEventArgs& arguments) {
    Corvanta& corvanta = View().Corvanta();
    auto line = HitTestResult(corvanta, arguments.GetPosition(&corvanta)).ViewLine();
    // With no line under the pointer, or highlighting switched off, the node stays empty and the
    // call below clears an earlier highlight.
    auto node = line && corvanta.IsCollapsibleRegionHighlightingEnabled() ? GetHighlightNode(*line) : std::nullopt;
    SetHighlightSnapshotRange(node ? std::optional(node->SnapshotRange()) : std::nullopt);
}

// A region that starts on the line wins; otherwise the expanded region around the line's start is
// taken. If the first region starting here is collapsed the answer is nothing, even when an
// expanded one encloses the line.
std::optional<OutliningNode> EditorOutliningMargin::GetHighlightNode(const ITextViewLine& viewLine) const {
    auto range = viewLine.SnapshotRangeIncludingLineTerminator();
    auto starting = Outlining()->GetStartingNodes(range);
    if (!starting.empty()) return starting.front().IsCollapsed() ? std::nullopt : std::optional(starting.front());
    if (Outlining()->GetOutliningState(range) == OutliningState::None) return std::nullopt;
    auto node = Outlining()->RootNode().FindNodeRecursive(viewLine.StartOffset());
    while (node && node->IsCollapsed()) node = node->ParentNode();
    // The loop has climbed past collapsed regions: from a collapsed one inside an expanded one it
    // arrives at the expanded one. The root is refused, so a double tap cannot fold it.
    return node && !node->IsRoot() ? node : std::nullopt;
}

Rect EditorOutliningMargin::GetButtonBounds(const Rect& rect) {
    // A width of 14 and a height of 16 give min(12, 16) = 12, made odd as 11; the offsets 1.5 and
    // 2.5 round to 2 and 3. The least size, 5, is odd already, so the step below never goes under
    // it. In a strip narrower than 5 the square sticks out.
    int size = std::max(5, static_cast<int>(std::min(rect.width - 2, rect.height)));
    if (size % 2 == 0) --size;
    return {rect.x + base::RoundHalfAwayFromZero((rect.width - size) / 2),
            rect.y + base::RoundHalfAwayFromZero((rect.height - size) / 2), static_cast<double>(size),
            static_cast<double>(size)};
}

void EditorOutliningMargin::OnPressed(const ui::InputPointerButtonEventArgs& arguments) {
    if (!arguments.IsPrimaryButton()) return;
    // Counted before the hit test, so primary presses that lead to nothing count as well.
    bool isDoubleTap = presses.Add(arguments.WrappedEventArgs(), this) > 1;
    Corvanta& corvanta = View().Corvanta();
    HitTestResult hit(corvanta, arguments.GetPosition(&corvanta));
    auto line = hit.ViewLine();
    // The hit test covers the whole control and may name another view, whose lines are not this
    // margin's to fold.
    if (!line || hit.View().get() != &View()) return;

    Rect text = line->TextBounds();
    if (text.IsEmpty()) return;  // below the text
    // These must be the same bounds that DrawLine gives its square, here relative to the margin,
    // or presses would miss the drawn button.
    if (GetButtonBounds({Padding().left, text.y, ActualWidth() - Padding().Horizontal(), text.height})
            .Contains(arguments.GetPosition(this))) {
        // A press in the square is handled even where no region starts. A double tap there still
        // goes on to fold the surrounding region.
        arguments.SetHandled(true);
        if (ToggleNodes(*line)) {
            // Counting starts afresh, so a quick next press that lands beside the button is not
            // taken for a double tap.
            presses = {};
            return;
        }
    }
    if (!isDoubleTap) return;
    if (auto node = GetHighlightNode(*line)) node->SetIsCollapsed(true);
}

bool EditorOutliningMargin::ToggleNodes(const ITextViewLine& viewLine) {
    OutliningManager::Batch batch(*Outlining());
    auto nodes = Outlining()->GetStartingNodes(viewLine.SnapshotRangeIncludingLineTerminator());
    // What is folded inside a region that opens now stays folded.
    std::optional<text::TextSnapshotRange> expanded;
    for (const OutliningNode& node : nodes) {
        if (!node.IsCollapsed()) continue;
        auto range = node.SnapshotRange();
        // Only the region opened last is compared, which counts on outer regions coming before
        // inner ones. With collapsed regions at 10–50 and 20–30 the first opens and the second
        // ends the loop; with 10–20 and 25–40 both open.
        if (expanded && expanded->Contains(range)) break;
        node.SetIsCollapsed(false);
        expanded = range;
    }
    // Folding happens only when nothing was unfolded, so a line with both kinds of region opens
    // first and folds at the next press.
    if (!expanded) {
        for (const OutliningNode& node : nodes) Outlining()->CollapseNodesStartingOnLine(node);
    }
    return !nodes.empty();
}

// Drawing

void EditorOutliningMargin::Draw(TextViewDrawContext& context) {
    if (const auto& background = context.GetBrush(DisplayBrush::OutliningMarginBackground))
        context.FillRectangle(context.Bounds(), background);
    for (const auto& line : context.ViewLines()) DrawLine(context, *line);
}

void EditorOutliningMargin::DrawLine(TextViewDrawContext& context, const ITextViewLine& viewLine) const {
    using State = OutliningState;
    const State state = Outlining()->GetOutliningState(viewLine.SnapshotRangeIncludingLineTerminator());
    if (state == State::None) return;

    const Rect& margin = context.Bounds();
    const Rect bounds(margin.x + Padding().left, margin.y, margin.width - Padding().Horizontal(), margin.height);
    const Rect text = viewLine.TextBounds();
    const Rect whole = viewLine.Bounds();
    const Rect square = GetButtonBounds({bounds.x, bounds.y + text.y, bounds.width, text.height});
    const Rect edge(bounds.x, bounds.y + whole.y, bounds.width, whole.height);
    // The odd width gives the rule a true middle: a square 11 wide has it at offset 5, with five
    // pixels on both sides.
    const double rule = square.x + std::trunc(square.width / 2);
    const bool hasButton = Has(state, State::HasCollapsedNode | State::HasExpandedNodeStart);
    // Two pixels are the least that help: one for the rule and one left free beside the square.
    const bool hasRoomAbove = square.Top() - edge.Top() >= 2;
    const bool hasRoomBelow = edge.Bottom() - square.Bottom() >= 2;

    auto fill = [&](DisplayBrush brush, const Rect& rect) {
        if (const auto& found = context.GetBrush(brush)) context.FillRectangle(rect, found);
    };
    // Both ends belong to the stroke.
    auto stroke = [&](DisplayBrush brush, Point start, Point end) {
        // A stroke from y 10 to y 14 is thus five pixels high, and a vertical one, whose ends
        // share their x, is one pixel wide.
        fill(brush, {start.x, start.y, end.x - start.x + 1, end.y - start.y + 1});
    };
    constexpr auto Rule = DisplayBrush::OutliningMarginVerticalRuleForeground;
    constexpr auto Sign = DisplayBrush::OutliningMarginSquareForeground;

    bool isHighlighted = edge.height > 0 && highlightSnapshotRange &&
                         highlightSnapshotRange->TextRange().OverlapsWith(viewLine.TextRangeIncludingLineTerminator());
    if (isHighlighted) {
        constexpr auto Highlight = DisplayBrush::CollapsibleRegionForeground;
        if (!hasButton) fill(Highlight, edge);
        if (hasButton && hasRoomAbove) fill(Highlight, {edge.x, edge.y, edge.width, square.y - 1 - edge.y});
        if (hasButton && hasRoomBelow)
            fill(Highlight, {edge.x, square.Bottom() + 1, edge.width, edge.Bottom() - square.Bottom() - 1});
    }

    if (hasButton) {
        bool isCollapsed = Has(state, State::HasCollapsedNode);
        if (isCollapsed) fill(DisplayBrush::OutliningMarginSquareBackground, square);
        context.DrawRectangle(square, context.GetPen(Rule, 1));
        // The sign keeps two pixels from the square's sides. At width 7 it is three pixels long;
        // at width 5 only a dot would remain, so it is left out.
        if (square.width > 5) {
            double middle = square.y + std::trunc(square.height / 2);
            stroke(Sign, {square.x + 2, middle}, {square.Right() - 3, middle});
            if (isCollapsed) stroke(Sign, {rule, square.y + 2}, {rule, square.Bottom() - 3});
        }
        if (!Has(state, State::IsTopLevel) && hasRoomAbove) stroke(Rule, {rule, edge.Top()}, {rule, square.y - 2});
        if (Has(state, State::IsOpen | State::HasExpandedNodeEnd) && hasRoomBelow)
            stroke(Rule, {rule, square.Bottom() + 1}, {rule, edge.Bottom() - 1});
    } else if (!Has(state, State::IsTopLevel)) {
        stroke(Rule, {rule, edge.Top()}, {rule, edge.Bottom() - 1});
    }
    // The tick at a region's end lies on the last pixel row of the line, where the vertical rule
    // stops too, so the two form a corner.
    if (Has(state, State::HasExpandedNodeEnd) && edge.width >= 3)
        stroke(Rule, {rule, edge.Bottom() - 1}, {edge.Right() - 2, edge.Bottom() - 1});
}

/// Behind the text of the region.
void EditorOutliningMargin::DrawHighlight(TextViewDrawContext& context) const {
    const auto& brush = context.GetBrush(DisplayBrush::CollapsibleRegionBackground);
    // UpdateVisibility does not clear the range, so a margin hidden in the meantime may still hold
    // one.
    if (!highlightSnapshotRange || Visibility() != platform::Visibility::Visible || !brush) return;
    // The text may have been edited since the pointer moved, so the range is carried over to the
    // current snapshot first.
    auto range = highlightSnapshotRange->TranslateTo(View().CurrentSnapshot(), text::TextRangeTrackingModes::Default);
    auto band = SpanGeometry::GetIntersectingLineBounds(View(), range.TextRange());
    if (!band) return;
    const Rect& area = context.TextAreaBounds();
    context.FillRectangle({area.x, area.y + band->y, area.width, band->height}, brush);
}

}  // namespace veltramond::editor
