/*
 * Lays out an editor view in two nested panels. The outer one works in the view's own units and
 * places the canvas, the fixed margins, the scroll bars with their trays, corner block and
 * splitter, and the selection grippers. What is left goes to the inner panel, which divides it by
 * the zoom level and shares it between the text area and the margins that zoom with it. Both
 * panels go through the view's one list of margins, forwards to measure and backwards to arrange.
 * Arranging reads the desired sizes, so measuring has to come first.
 */
#include "veltramond/editor/view/editor_view_content_hosts.h"

#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection_gripper.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/properties/binding.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace veltramond::editor {

using platform::ScrollBarVisibility;
using platform::Visibility;

// Cuts each side on its own. A side without a bound (infinity) leaves the wanted length as it is.
static Size Limit(Size size, Size most) {
    return {std::min(size.width, most.width), std::min(size.height, most.height)};
}

// Margins

Rect MarginArrangement::Take(const EditorViewMargin& margin) {
    // A hidden margin gets an empty rectangle and takes nothing, so the next one moves into its
    // place.
    if (margin.Visibility() != Visibility::Visible) return {};
    using enum EditorViewMarginPlacement;
    Size size = margin.DesiredSize();
    // Read before the margin's own size is added to what is taken, so the rectangle begins at the
    // edge that earlier margins left.
    Rect rest = Rest();
    switch (margin.Placement()) {
        case ScrollableLeft:
        case FixedLeft:
            taken.left += size.width;
            return {rest.x, rest.y, size.width, rest.height};
        case ScrollableTop:
        case FixedTop:
            taken.top += size.height;
            return {rest.x, rest.y, rest.width, size.height};
        case ScrollableRight:
        // At the right and the bottom the margin's own size is added first, and the place is then
        // counted back from the far edge. In bounds of 100 by 50, a bottom margin 10 high gets y
        // 40 and the full width. A right margin 20 wide then gets x 80 and height 40, and a second
        // one 5 wide gets x 75.
        case FixedRight:
            taken.right += size.width;
            return {bounds.Right() - taken.right, rest.y, size.width, rest.height};
        // Both bottom placements come here.
        default:
            taken.bottom += size.height;
            return {rest.x, bounds.Bottom() - taken.bottom, rest.width, size.height};
    }
}

Rect MarginArrangement::Rest() const {
    // Never negative: margins that together want more than the bounds leave a length of 0.
    return {bounds.x + taken.left, bounds.y + taken.top, std::max(0.0, bounds.width - taken.Horizontal()),
            std::max(0.0, bounds.height - taken.Vertical())};
}

/// Measures the margins of one host. Answers the room that they take from the one that there is.
static Size MeasureMargins(const EditorView& view, Size available, bool areFixed) {
    Size taken;
    for (const auto& margin : view.Margins()) {
        // Each host passes over the margins of the other, so a margin is measured by one host, in
        // that host's units.
        if (IsFixed(margin->Placement()) != areFixed || margin->Visibility() != Visibility::Visible) continue;
        margin->Measure({std::max(0.0, available.width - taken.width), std::max(0.0, available.height - taken.height)});
        // Rests on the numbers of the enumeration: even placements are at the sides and use up
        // width, odd ones use up height. A new placement must keep to this, or its size is taken
        // from the wrong direction.
        bool isBeside = static_cast<int>(margin->Placement()) % 2 == 0;
        (isBeside ? taken.width : taken.height) += isBeside ? margin->DesiredSize().width : margin->DesiredSize().height;
    }
    return taken;
}

/// From the outer edge inwards. Answers what is left for the text.
static Rect ArrangeMargins(const EditorView& view, const Rect& bounds, bool areFixed) {
    MarginArrangement arrangement(bounds);
    // The list goes from the text outwards, so it is read backwards. Margins above and below stand
    // last in it and are therefore placed first: they span the whole width, corners included, and
    // those at the sides fit between them.
    for (const auto& margin : std::views::reverse(view.Margins())) {
        if (IsFixed(margin->Placement()) == areFixed) margin->Arrange(arrangement.Take(*margin));
    }
    return arrangement.Rest();
}

// All of the view

static bool TakesRoom(const platform::UIElement& element) {
    return element.Visibility() == Visibility::Visible;
}

// The scroll bars belong to the scroller and are only shown here, so the view must have its
// scroller before it makes this host.
EditorViewFixedContentHost::EditorViewFixedContentHost(EditorView& view)
    : view(view),
      horizontalScrollBar(view.Scroller().HorizontalScrollBar()),
      verticalScrollBar(view.Scroller().VerticalScrollBar()) {}

void EditorViewFixedContentHost::OnConstructed() {
    Panel::OnConstructed();
    // The order of the children matters: InitializeMargins counts on the canvas and the scrollable
    // host being the first two.
    Children().Add(view.Canvas());
    Children().Add(platform::RefOf(view.ScrollableContentHost()));
    scrollBarBlock = Make<ScrollBarBlock>();
    Children().Add(scrollBarBlock);

    const platform::DependencyProperty* templates[] = {
        &Corvanta::ScrollBarTrayLeftTemplateProperty(), &Corvanta::ScrollBarTrayTopTemplateProperty(),
        &Corvanta::ScrollBarTrayRightTemplateProperty(), &Corvanta::ScrollBarTrayBottomTemplateProperty()};
    // The side is the index into both arrays, so the templates must stand in the order of the side
    // values: left, top, right, bottom.
    for (int side : {Left, Top, Right, Bottom}) {
        auto tray = Make<ScrollBarTray>();
        bool isInRow = side == Left || side == Right;
        tray->SetOrientation(isInRow ? platform::Orientation::Horizontal : platform::Orientation::Vertical);
        // Bound rather than copied, so that a template set on the control later still reaches the
        // tray.
        tray->SetBinding(platform::ContentControl::ContentTemplateProperty(),
                         Make<platform::Binding>(platform::Binding::Settings{.path = *templates[side],
                                                                             .source = view.Corvanta().shared_from_this()}));
        Children().Add(tray);
        scrollBarTrays[side] = std::move(tray);
    }

    horizontalSplitter = Make<ScrollBarSplitter>();
    Children().Add(horizontalSplitter);
    Children().Add(horizontalScrollBar);
    Children().Add(verticalScrollBar);

    selectionStartGripper = Make<EditorViewSelectionGripper>(false);
    selectionEndGripper = Make<EditorViewSelectionGripper>(true);
    for (const auto& gripper : {selectionStartGripper, selectionEndGripper}) {
        // Hidden until something shows them. The high index keeps them over siblings that have the
        // default one, whatever the order of the children.
        gripper->SetVisibility(Visibility::Collapsed);
        platform::Canvas::SetZIndex(*gripper, 1000);
        Children().Add(gripper);
    }
    SetIsHorizontalSplitterVisible(view.CanSplitHorizontally());
    UpdateScrollBarVisibility();
}

// Puts the fixed margins right after the canvas and the scrollable host, in the order of the list,
// and so before the scroll bars and grippers. It does not take out former ones: RemoveMargins has
// to run before the margins are made anew.
void EditorViewFixedContentHost::InitializeMargins() {
    constexpr int PlaceBehindText = 2;
    int place = PlaceBehindText;
    for (const auto& margin : view.Margins()) {
        if (IsFixed(margin->Placement())) Children().Insert(place++, margin);
    }
}

void EditorViewFixedContentHost::RemoveMargins() {
    // Finds the margins through the view's list, so it must run while the list still holds the old
    // ones.
    for (const auto& margin : view.Margins()) Children().Remove(*margin);
}

// Decides whether a bar may appear at all, not whether it is showing now, which the scroller
// answers. Auto counts as allowed, so layout keeps the bar's column even while there is nothing to
// scroll. A control with a single line has no bars.
void EditorViewFixedContentHost::UpdateScrollBarVisibility() {
    const Corvanta& corvanta = view.Corvanta();
    auto allow = [&](platform::ScrollBar& bar, ScrollBarVisibility visibility) {
        bool isAllowed = corvanta.IsMultiLine() &&
                         (visibility == ScrollBarVisibility::Auto || visibility == ScrollBarVisibility::Visible);
        bar.SetVisibility(isAllowed ? Visibility::Visible : Visibility::Collapsed);
    };
    // Wrapped lines leave nothing to scroll sideways, so word wrap overrules the control's own
    // setting.
    allow(*horizontalScrollBar,
          corvanta.IsWordWrapEnabled() ? ScrollBarVisibility::Hidden : corvanta.HorizontalScrollBarVisibility());
    allow(*verticalScrollBar, corvanta.VerticalScrollBarVisibility());
}

double EditorViewFixedContentHost::VerticalScrollColumnWidth() const {
    return verticalScrollBar->ActualWidth();
}

bool EditorViewFixedContentHost::IsHorizontalSplitterVisible() const {
    return TakesRoom(*horizontalSplitter);
}

void EditorViewFixedContentHost::SetIsHorizontalSplitterVisible(bool value) {
    horizontalSplitter->SetVisibility(value ? Visibility::Visible : Visibility::Collapsed);
}

// The room to keep at the right, whether or not the bar is showing now. Trays can hold it open
// without a bar. With a bar, the widest part decides: a bar of 16, a splitter of 14 and a block of
// 17 give 17.
double EditorViewFixedContentHost::DesiredVerticalScrollColumnWidth() const {
    double width = 0;
    for (int side : {Top, Bottom}) {
        Size tray = scrollBarTrays[side]->DesiredSize();
        // A tray without height has nothing in it, and its width must not open a column.
        if (tray.height > 0) width = std::max(width, tray.width);
    }
    if (!TakesRoom(*verticalScrollBar)) return width;
    return std::max({width, verticalScrollBar->DesiredSize().width, horizontalSplitter->DesiredSize().width,
                     scrollBarBlock->DesiredSize().width});
}

// The height of the bottom row that stays when the horizontal bar is not showing, because the
// trays in it still need their place. It is 0 when both are empty.
double EditorViewFixedContentHost::TrayRowHeight() const {
    double height = 0;
    for (int side : {Left, Right}) {
        Size tray = scrollBarTrays[side]->DesiredSize();
        if (tray.width > 0) height = std::max(height, tray.height);
    }
    return height;
}

double EditorViewFixedContentHost::DesiredHorizontalScrollRowHeight() const {
    double height = TrayRowHeight();
    if (!TakesRoom(*horizontalScrollBar)) return height;
    return std::max({height, horizontalScrollBar->DesiredSize().height, scrollBarBlock->DesiredSize().height});
}

Size EditorViewFixedContentHost::MeasureOverride(Size available) {
    constexpr double LeastScrollBarLength = 20;
    // The canvas lies under everything, margins and bars too, so it is offered the whole size.
    view.Canvas()->Measure(available);
    Size margins = MeasureMargins(view, available, true);
    Size rest(std::max(0.0, available.width - margins.width), std::max(0.0, available.height - margins.height));
    for (const auto& child : Children()) {
        // Canvas and margins have been measured above. To measure them again with the rest would
        // replace their desired sizes with ones for the wrong room.
        bool isMeasured = child == view.Canvas() || base::As<EditorViewMargin>(child);
        if (!isMeasured) child->Measure(rest);
    }

    // Can be read only now, since both come from the desired sizes that the loop has just set.
    double column = DesiredVerticalScrollColumnWidth();
    double row = DesiredHorizontalScrollRowHeight();
    // Empty unless the view asks for the room of its whole text. The least bar lengths then keep
    // the view from shrinking to nothing: with margins 30 wide, a column of 16 and a horizontal
    // bar, it asks for 30 + 16 + 20 = 66, cut to what is available.
    Size content = view.ScrollableContentHost().DesiredSize();
    double rowWidth = TakesRoom(*horizontalScrollBar) ? LeastScrollBarLength : 0;
    double columnHeight = TakesRoom(*verticalScrollBar) ? LeastScrollBarLength : 0;
    return Limit({margins.width + column + std::max(content.width, rowWidth),
                  margins.height + row + std::max(content.height, columnHeight)},
                 available);
}

Size EditorViewFixedContentHost::ArrangeOverride(Size finalSize) {
    Rect bounds({}, finalSize);
    view.Canvas()->Arrange(bounds);
    Rect content = ArrangeMargins(view, bounds, true);
    ArrangeScrollBars(content);

    // Text below a bar could not be read, nor a caret be seen there. A bar at the side leaves its room behind, so that lines
    // do not wrap anew; one at the bottom gives it to the last line.
    double row = view.Scroller().IsHorizontalScrollBarVisible() ? DesiredHorizontalScrollRowHeight() : TrayRowHeight();
    // With content of 400 by 300, a column and a row of 16 and empty trays, the text's host gets
    // 384 by 300, and 384 by 284 once the horizontal bar shows. The width is 384 in both cases.
    scrollableContentHostBounds = {content.x, content.y, std::max(0.0, content.width - DesiredVerticalScrollColumnWidth()),
                                   std::max(0.0, content.height - row)};
    view.ScrollableContentHost().Arrange(scrollableContentHostBounds);
    for (const auto& gripper : {selectionStartGripper, selectionEndGripper}) {
        // A gripper is placed by its own location, in this panel's coordinates and regardless of
        // margins and bars. A new location takes effect with the next arranging.
        gripper->Arrange({gripper->Location(), gripper->DesiredSize()});
    }
    return finalSize;
}

// Works with two sets of sizes. The column and the row say where the bars stand, even while they
// do not show; the shown ones are 0 for a bar that is not showing, so that the other bar may run
// on into the corner.
void EditorViewFixedContentHost::ArrangeScrollBars(const Rect& content) {
    constexpr double LeastHeightWithSplitter = 60;
    double column = std::min(content.width, DesiredVerticalScrollColumnWidth());
    double row = std::min(content.height, DesiredHorizontalScrollRowHeight());
    double shownColumn = view.Scroller().IsVerticalScrollBarVisible() ? column : 0;
    double shownRow = view.Scroller().IsHorizontalScrollBarVisible() ? row : 0;
    double left = content.Right() - column;
    double top = content.Bottom() - row;
    // The block fills the corner where both bars end. With one bar or none there is no such
    // corner, and it shrinks to nothing.
    scrollBarBlock->Arrange(shownColumn > 0 && shownRow > 0 ? Rect(left, top, column, row)
                                                            : Rect(content.Right(), content.Bottom(), 0, 0));

    // In a low view the splitter gives its height to the scroll bar, though it stays visible as a
    // property.
    bool hasSplitter = IsHorizontalSplitterVisible() && content.height >= LeastHeightWithSplitter;
    double splitterHeight = hasSplitter ? horizontalSplitter->DesiredSize().height : 0;
    horizontalSplitter->Arrange({left, content.y, column, splitterHeight});

    // The trays stand at the ends, and each bar fills what is left between them.
    double rowWidth = std::max(0.0, content.width - shownColumn);
    // If there is too little room, the left tray goes first, then the right one, and the bar gets
    // what remains, down to 0. In a row of 384 with trays of 50 and 30, the bar begins at 50 and
    // is 304 wide, and the right tray begins at 354.
    double leftTray = std::min(rowWidth, scrollBarTrays[Left]->DesiredSize().width);
    double rightTray = std::min(rowWidth - leftTray, scrollBarTrays[Right]->DesiredSize().width);
    scrollBarTrays[Left]->Arrange({content.x, top, leftTray, row});
    scrollBarTrays[Right]->Arrange({content.x + rowWidth - rightTray, top, rightTray, row});
    horizontalScrollBar->Arrange({content.x + leftTray, top, rowWidth - leftTray - rightTray, row});

    double columnTop = content.y + splitterHeight;
    // The column begins below the splitter and ends above the row if that one shows: a height of
    // 300 with a splitter of 8 and a row of 16 leaves 276 for the trays and the bar.
    double columnHeight = std::max(0.0, content.height - splitterHeight - shownRow);
    double topTray = std::min(columnHeight, scrollBarTrays[Top]->DesiredSize().height);
    double bottomTray = std::min(columnHeight - topTray, scrollBarTrays[Bottom]->DesiredSize().height);
    scrollBarTrays[Top]->Arrange({left, columnTop, column, topTray});
    scrollBarTrays[Bottom]->Arrange({left, columnTop + columnHeight - bottomTray, column, bottomTray});
    verticalScrollBar->Arrange({left, columnTop + topTray, column, columnHeight - topTray - bottomTray});
}

// What zooms

void EditorViewScrollableContentHost::OnConstructed() {
    Panel::OnConstructed();
    RefreshChildren();
}

// Brings the children in line with the view's margins and can be called again at any time, as it
// clears out the former margins itself. The text area stays in the tree throughout.
void EditorViewScrollableContentHost::RefreshChildren() {
    // Backwards, so that a removal does not shift the children still to be looked at.
    for (int i = Children().Count() - 1; i >= 0; --i) {
        if (Children()[i] != view.TextArea()) Children().RemoveAt(i);
    }
    if (Children().Count() == 0) Children().Add(view.TextArea());
    for (const auto& margin : view.Margins()) {
        if (!IsFixed(margin->Placement())) Children().Add(margin);
    }
}

void EditorViewScrollableContentHost::InvalidateTextAreaArrange() {
    view.TextArea()->InvalidateArrange();
}

Size EditorViewScrollableContentHost::MeasureOverride(Size available) {
    double zoom = view.ZoomLevel();
    // The children know nothing of the zoom. At a zoom of 2, a room of 800 by 600 is offered to
    // them as 400 by 300, and the zoom level must not be 0.
    Size unzoomed(available.width / zoom, available.height / zoom);
    Size margins = MeasureMargins(view, unzoomed, false);
    view.TextArea()->Measure(
        {std::max(0.0, unzoomed.width - margins.width), std::max(0.0, unzoomed.height - margins.height)});
    // The text area has been measured all the same, as it is arranged later in whatever room the
    // outer host gives.
    if (!view.IsViewLineMeasureEnabledResolved()) return {};
    Size text = view.TextArea()->DesiredSize();
    // Back in zoomed units and rounded up, so that no fraction of a line or column is cut off:
    // margins of 40 and text of 200.3 at a zoom of 2 give 480.6, and so 481.
    return Limit({std::ceil((margins.width + text.width) * zoom), std::ceil((margins.height + text.height) * zoom)},
                 available);
}

Size EditorViewScrollableContentHost::ArrangeOverride(Size finalSize) {
    double zoom = view.ZoomLevel();
    Rect textArea = ArrangeMargins(view, {0, 0, finalSize.width / zoom, finalSize.height / zoom}, false);
    Rect formerBounds = textAreaViewportBounds;
    // Kept in two scales: the size in the text's own units, the bounds in zoomed ones within this
    // host. At a zoom of 2, a final size of 800 by 600 with a left margin of 40 gives a size of
    // 360 by 300 and bounds at 80, 0 of 720 by 600. Both are set before the text area is arranged,
    // so that anything asking during that step gets the new values.
    textAreaSize = textArea.Size();
    textAreaViewportBounds = {textArea.x * zoom, textArea.y * zoom, textArea.width * zoom, textArea.height * zoom};
    // A change of zoom or margins can move the text area without a change of the final size, so
    // the bounds themselves are compared.
    if (textAreaViewportBounds != formerBounds) view.InvalidateRender();
    view.TextArea()->Arrange(textArea);
    return finalSize;
}

}  // namespace veltramond::editor
