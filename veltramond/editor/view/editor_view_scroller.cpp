/*
 * Moves a view over its document and keeps its two scroll bars in step with it. Moves of the bars,
 * of fingers or of the caret become a changed copy of the view's scroll state, which reaches the
 * view through ScrollTo. In the other direction the view asks for an update, and the bars take
 * their range and value from the lines as laid out. ScrollTo drops calls that come while a scroll
 * is under way. The vertical place is a text position with an offset in pixels, the horizontal one
 * a plain amount.
 */
#include "veltramond/editor/view/editor_view_scroller.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/editor_view_content_hosts.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/platform/windows/core_dispatcher.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

using platform::Orientation;
using platform::ScrollBar;
using platform::ScrollBarVisibility;
using platform::ScrollEventType;

// Acceleration

ScrollAccelerationState::ScrollAccelerationState(Orientation orientation, ScrollEventType eventType,
                                                 std::chrono::milliseconds factorIncreaseInterval, int maxFactor)
    : orientation(orientation),
      eventType(eventType),
      factorIncreaseInterval(
          std::clamp(factorIncreaseInterval, std::chrono::milliseconds(250), std::chrono::milliseconds(10000))),
      maxFactor(std::clamp(maxFactor, 1, 10)),
      lastEvent(base::Clock::Current().SteadyNow()),
      lastFactorChange(lastEvent) {}

// Answers whether an event belongs to the running series, and if so counts it in. Another
// direction, another kind of event or a pause of more than 250 ms ends the series and leaves the
// state untouched, and the caller begins a new one. With an interval of 500 ms and an event each
// 100 ms, the factor first rises at 600 ms, as exactly 500 is not enough.
bool ScrollAccelerationState::IsContinuationOf(Orientation newOrientation, ScrollEventType newEventType) {
    constexpr std::chrono::milliseconds LongestPause(250);
    Time now = base::Clock::Current().SteadyNow();
    if (newOrientation != orientation || newEventType != eventType || now - lastEvent > LongestPause) return false;
    lastEvent = now;
    if (now - lastFactorChange > factorIncreaseInterval) {
        lastFactorChange = now;
        factor = std::min(maxFactor, factor + 1);
    }
    return true;
}

// Scrolling

class EditorViewScroller::ScrollScope {
public:
    // Whether this is the outermost scope is read before the body sets the flag.
    explicit ScrollScope(EditorViewScroller& scroller) : scroller(scroller), isOutermost(!scroller.isScrolling) {
        scroller.isScrolling = true;
    }
    ~ScrollScope() {
        // An inner scope leaves the flag alone. Otherwise its end would let further scrolls in
        // while the outer one is still running.
        if (isOutermost) scroller.isScrolling = false;
    }
    ScrollScope(const ScrollScope&) = delete;
    explicit operator bool() const { return isOutermost; }

private:
    EditorViewScroller& scroller;
    bool isOutermost;
};

static Ref<ScrollBar> MakeScrollBar(Orientation orientation, double smallChange, double largeChange) {
    auto bar = Make<ScrollBar>();
    bar->SetOrientation(orientation);
    bar->SetSmallChange(smallChange);
    bar->SetLargeChange(largeChange);
    return bar;
}

EditorViewScroller::EditorViewScroller(EditorView& view)
    : view(view),
      verticalScrollBar(MakeScrollBar(Orientation::Vertical, 1, 3)),
      horizontalScrollBar(MakeScrollBar(Orientation::Horizontal, 10, 100)) {
    subscriptions.push_back(
        verticalScrollBar->Scroll().Subscribe([this](ScrollBar&, const auto& arguments) { OnVerticalScroll(arguments); }));
    subscriptions.push_back(horizontalScrollBar->Scroll().Subscribe(
        [this](ScrollBar&, const auto& arguments) { OnHorizontalScroll(arguments); }));
    subscriptions.push_back(
        view.ScrollBarUpdateRequested().Subscribe([this](auto&, auto&) { UpdateScrollBarProperties(); }));
    FollowTouch();
}

bool EditorViewScroller::HasMore(Orientation orientation) const {
    // Vertically the bar's maximum is no guide: with word wrap it is the length of the document,
    // even if all of it is in view.
    return orientation == Orientation::Vertical ? view.Corvanta().IsMultiLine() && !IsWholeDocumentInView()
                                                : horizontalScrollBar->Maximum() > 0;
}

void EditorViewScroller::ScrollTo(const TextViewScrollState& state) {
    // A scroll asked for during another one, such as by something that reacts to it, is dropped
    // and not made up for later.
    if (ScrollScope scope(*this); scope) ScrollToCore(state);
}

void EditorViewScroller::ScrollToCore(TextViewScrollState state) {
    // Only the lower limit is held here. An upper one is up to the callers, as in ScrollByPixels.
    state.horizontalAmount = std::max(0.0, state.horizontalAmount);
    view.SetScrollState(state);
    if (view.IsActive()) view.Corvanta().CaretManager().RestartBlinkingIfActive();
}

void EditorViewScroller::ScrollByPixels(double horizontalAmount, double verticalAmount) {
    TextViewScrollState state = view.ScrollState();
    // Sideways, nothing is left to see beyond the end of the bar.
    double most = std::max(state.horizontalAmount, HorizontalScrollMaximum());
    // An amount already beyond the maximum may stay but not grow: at 500 with a maximum of 400, a
    // move by 10 stays at 500 and one by -10 gives 490.
    state.horizontalAmount = std::min(state.horizontalAmount + horizontalAmount, most);
    state.verticalAmountOffset += verticalAmount;
    state.canScrollPastDocumentEnd = view.Corvanta().CanScrollPastDocumentEnd();
    ScrollTo(state);
}

void EditorViewScroller::ScrollVerticallyByLine(int lineDelta) {
    text::TextPosition firstVisible = view.VisibleViewLines().FirstVisiblePosition();
    // The whole state is kept, so that a move down that ends up showing an earlier position can be
    // taken back below.
    const TextViewScrollState former = view.ScrollState();
    TextViewScrollState state = former;
    state.canScrollPastDocumentEnd = lineDelta <= 0 && view.Corvanta().CanScrollPastDocumentEnd();
    // Only the anchor moves. Its placement and pixel offset stay, so a partly scrolled line stays
    // partly scrolled.
    state.verticalAnchorTextPosition =
        view.PositionFinder().GetPositionForLineDelta(former.verticalAnchorTextPosition, lineDelta);
    ScrollTo(state);

    // At its end, the document may want to go back down.
    if (lineDelta > 0 && view.VisibleViewLines().FirstVisiblePosition() < firstVisible) ScrollTo(former);
}

void EditorViewScroller::ScrollToCaret() {
    text::TextPosition caret = view.Selection().CaretPosition();
    EnsureVisible(caret, IsFarFromView(caret));
}

bool EditorViewScroller::IsFarFromView(const text::TextPosition& position) const {
    constexpr int32_t FarLines = 5;
    const auto& lines = view.VisibleViewLines();
    return !lines.IsEmpty() && (position.line < lines[0]->StartPosition().line - FarLines ||
                                position.line > lines[lines.Count() - 1]->EndPosition().line + FarLines);
}

void EditorViewScroller::EnsureVisible(const text::TextPosition& position, bool center) {
    using enum TextViewVerticalAnchorPlacement;
    // Turned into the text area's coordinates, in which the bounds of lines and characters are
    // given.
    Rect viewport = view.TransformToTextArea(view.TextAreaViewportBounds());
    // A view without any size has nothing to fit the position into.
    if (viewport.width == 0 && viewport.height == 0) return;

    auto line = view.GetViewLine(position);
    Rect text = line->TextBounds();
    // The line is cut, but its text is not: only the space around the text is out of view, and
    // that is not worth a scroll.
    bool areOnlyGapsCut = line->Visibility() == TextViewLineVisibility::PartiallyVisible && text.Top() >= viewport.Top() &&
                          text.Bottom() <= viewport.Bottom();
    TextViewScrollState state = view.ScrollState();
    if (line->Visibility() != TextViewLineVisibility::FullyVisible && !areOnlyGapsCut) {
        // Judged against the anchor: a position before it comes in at the top, a later one at the
        // bottom, so the view does not move further than it has to.
        bool isAbove = position <= state.verticalAnchorTextPosition;
        state.verticalAnchorTextPosition = position;
        state.verticalAnchorPlacement = center ? TextCenter : isAbove ? TextTop : TextBottom;
        state.verticalAmountOffset = 0;
    }
    // Wrapped text fits the width, so there is nothing to look for sideways.
    if (viewport.width > 0 && !view.Corvanta().IsWordWrapEnabled()) {
        state.horizontalAmount = FindHorizontalAmount(*line, position, viewport);
    }
    // Compared before the flag below is set, so that the flag by itself does not cause a scroll.
    if (state == view.ScrollState()) return;
    // The last lines stay at the bottom rather than in the middle above nothing.
    state.canScrollPastDocumentEnd = !center && view.Corvanta().CanScrollPastDocumentEnd();
    ScrollTo(state);
}

/// How far the text has to lie to the left for the character to be in view.
double EditorViewScroller::FindHorizontalAmount(const ITextViewLine& line, const text::TextPosition& position,
                                                const Rect& viewport) const {
    constexpr double CaretPeekWidth = 1;
    constexpr double ChunkPercentage = 1 - HorizontalScrollDisplayPercentage;
    using base::RoundHalfAwayFromZero;
    double amount = view.ScrollState().horizontalAmount;
    Rect character = line.GetCharacterBounds(position).rect;
    bool isMultiLine = view.Corvanta().IsMultiLine();
    bool showsMore = isMultiLine && !view.IsViewLineMeasureEnabledResolved();
    // An extra stretch that is scrolled along, so that the next few characters do not each need a
    // scroll of their own. A single line goes without it.
    double chunk = showsMore ? viewport.width * ChunkPercentage : 0;

    bool isLeft = character.Left() < viewport.Left();
    if (character.Right() > viewport.Right()) {
        // With 100 scrolled away, a viewport from 100 to 500 and no extra stretch, a character at
        // 520 adds 520 - 500 + 1 = 21. The viewport then ends at 521, and just the character's
        // left edge, where the caret stands, peeks in.
        amount += RoundHalfAwayFromZero(character.Left() - viewport.Right() + std::max(chunk, CaretPeekWidth));
    } else if (isLeft) {
        // From an amount of 100, a character at 60 gives 60. An extra stretch of 80 would lead
        // below 0, so the amount stops there.
        amount = RoundHalfAwayFromZero(std::max(0.0, amount - (viewport.Left() - character.Left()) - chunk));
    }
    if (isMultiLine) return amount;

    // A single line fills its control as far as it can.
    double lineWidth = line.Bounds().width;
    bool isNearStart = isLeft && amount < viewport.width * ChunkPercentage;
    // If the line fits, or the move left ends close to its start, the text is shown from the
    // beginning.
    if (viewport.width >= lineWidth || isNearStart) return 0;
    return amount - std::max(0.0, viewport.width - std::max(0.0, lineWidth - amount) - 1);
}

// The bars as the user moves them

int EditorViewScroller::AccelerationFactor(Orientation orientation, ScrollEventType eventType) {
    // The question itself counts the event into the series, so it may be asked just once for each
    // event. The settings are read when a series begins, and a change of them does not touch a
    // running one.
    if (!acceleration || !acceleration->IsContinuationOf(orientation, eventType)) {
        auto interval =
            std::chrono::duration_cast<std::chrono::milliseconds>(view.Corvanta().ScrollBarAccelerationInterval());
        acceleration.emplace(orientation, eventType, interval, view.Corvanta().ScrollBarAccelerationMaximum());
    }
    return acceleration->Factor();
}

void EditorViewScroller::OnVerticalScroll(const platform::ScrollEventArgs& arguments) {
    // A height of at least 1 makes the arrows move the text even when the view reports a line
    // height of 0.
    double lineHeight = std::max(1.0, view.DefaultLineHeight());
    double page = std::max(0.0, view.TextAreaSize().height - lineHeight);
    ScrollEventType type = arguments.scrollEventType;
    switch (type) {
        case ScrollEventType::SmallDecrement:
            return ScrollByPixels(0, -lineHeight * AccelerationFactor(Orientation::Vertical, type));
        case ScrollEventType::SmallIncrement:
            return ScrollByPixels(0, lineHeight * AccelerationFactor(Orientation::Vertical, type));
        case ScrollEventType::LargeDecrement:
            return ScrollByPixels(0, -page);
        case ScrollEventType::LargeIncrement:
            return ScrollByPixels(0, page);
        default:
            break;
    }

    // What remains, such as dragging the thumb, is taken as a place and not as a step.
    int32_t value = base::ToInt32(arguments.newValue);
    TextViewScrollState state = view.ScrollState();
    bool isOffset = view.Corvanta().IsWordWrapEnabled();
    // Reads the value in the unit that UpdateVerticalScrollBar gave the bar: characters with word
    // wrap, lines without. A character offset is moved back to the start of its row, so that the
    // anchor does not lie in the middle of one.
    state.verticalAnchorTextPosition = isOffset ? view.GetViewLine(value)->StartPosition() : text::TextPosition{value, 0};
    state.verticalAnchorPlacement = TextViewVerticalAnchorPlacement::Top;
    state.verticalAmountOffset = 0;
    state.canScrollPastDocumentEnd = view.Corvanta().CanScrollPastDocumentEnd();
    ScrollTo(state);
}

void EditorViewScroller::OnHorizontalScroll(const platform::ScrollEventArgs& arguments) {
    TextViewScrollState state = view.ScrollState();
    // The bar has already applied its own small or large step, so its value is taken for each kind
    // of event. The fraction is cut off: 12.7 becomes 12.
    state.horizontalAmount = std::trunc(arguments.newValue);
    state.canScrollPastDocumentEnd = view.Corvanta().CanScrollPastDocumentEnd();
    ScrollTo(state);
}

// Fingers on the text

void EditorViewScroller::FollowTouch() {
    using platform::UIElement;
    subscriptions.push_back(
        view.ManipulationStarting().Subscribe([this](UIElement&, platform::ManipulationRoutedEventArgs& arguments) {
            // Each gesture begins at the control's present level, whatever an earlier gesture had
            // gathered.
            touchZoomLevel = view.Corvanta().ZoomLevel();
            arguments.SetHandled(true);
        }));
    subscriptions.push_back(view.ManipulationDelta().Subscribe(
        [this](UIElement&, platform::ManipulationDeltaRoutedEventArgs& arguments) { OnTouchMoved(arguments); }));
    subscriptions.push_back(view.ManipulationInertiaStarting().Subscribe(
        [](UIElement&, platform::ManipulationInertiaStartingRoutedEventArgs& arguments) {
            arguments.desiredDeceleration = 0.00192;
            arguments.SetHandled(true);
        }));
}

void EditorViewScroller::OnTouchMoved(platform::ManipulationDeltaRoutedEventArgs& arguments) {
    if (arguments.Handled()) return;
    const auto& [translation, scale] = arguments.Delta();
    // The text goes along with the finger, so the amounts are negated: a finger that moves down
    // scrolls up. They are also divided by the zoom, so that 30 on the screen at a level of 2 move
    // the text by 15.
    ScrollByPixels(-translation.x / view.ZoomLevel(), -translation.y / view.ZoomLevel());
    // Gathered apart from the control's level, which is coerced. Small steps thus add up, as 1.1
    // twice gives 1.21, instead of being coerced one by one.
    touchZoomLevel *= scale;
    editor::Corvanta& control = view.Corvanta();
    if (scale != 1 && Has(control.ZoomModesAllowed(), ZoomModes::Touch)) {
        control.ChangeValue(Corvanta::ZoomLevelProperty(), control.CoerceZoomLevel(touchZoomLevel, true));
    }
    arguments.SetHandled(true);
}

// The bars as they follow the view

void EditorViewScroller::Show(ScrollBar& bar, bool isVisible) {
    // Without a change no new layout is asked for, so the updates that find the bar as it should
    // be cost little.
    if (IsShown(bar) == isVisible) return;
    // A hidden bar is made transparent and deaf to the pointer rather than collapsed.
    bar.SetIsHitTestVisible(isVisible);
    bar.SetOpacity(isVisible ? 1 : 0);
    view.FixedContentHost().InvalidateArrange();
}

void EditorViewScroller::UpdateScrollBarProperties() {
    // Called for its effect and not for its result: the lines have to be laid out before their
    // widths and counts are read below.
    view.VisibleViewLines();
    UpdateHorizontalScrollBar();
    UpdateVerticalScrollBar();
}

void EditorViewScroller::UpdateHorizontalScrollBar() {
    ScrollBar& bar = *horizontalScrollBar;
    double width = view.TextAreaSize().width;
    double amount = view.ScrollState().horizontalAmount;
    bool isWrapping = view.Corvanta().IsWordWrapEnabled();
    double shownOfWidest = std::trunc(width * HorizontalScrollDisplayPercentage);
    // Includes the present amount, so that the bar reaches at least to where the view already is.
    // With a widest known line of 1000 and 300 of the width counted, the maximum is 700.
    double most = isWrapping ? 0 : std::max({0.0, amount, view.ViewLineManager().KnownMaxWidth() - shownOfWidest});
    double step = std::max(1.0, view.DefaultCharacterWidth());
    // The maximum is set before the value, so that the new value falls into the new range.
    bar.SetMaximum(most);
    bar.SetValue(amount);
    bar.SetSmallChange(step);
    // A page keeps two characters of the former one in sight: a width of 400 with characters 8
    // wide moves by 384.
    bar.SetLargeChange(std::max(3.0, width - 2 * step));
    bar.SetViewportSize(width);
    bool isAutomatic = view.Corvanta().HorizontalScrollBarVisibility() == ScrollBarVisibility::Auto;
    bool isVisible = !isWrapping && (!isAutomatic || most > 0);
    // Has to be found out before Show, which changes what IsShown answers.
    bool coversCaret = isVisible && !IsShown(bar) && IsCaretInView();
    Show(bar, isVisible);
    // The action captures a reference to the view, so that the view still exists when the action
    // runs later.
    if (coversCaret) {
        // It takes the room of the last line, as soon as everything has its place.
        view.Dispatcher()
            ->RunAsync(
                platform::CoreDispatcherPriority::Low, [this, keepView = platform::RefOf(view)] { ScrollToCaret(); },
                view.Corvanta().shared_from_this())
            .Forget();
    }
}

// Looks at the lines only: a caret that is scrolled away sideways still counts as in view.
bool EditorViewScroller::IsCaretInView() const {
    const auto& lines = view.VisibleViewLines();
    const text::TextPosition& caret = view.Selection().CaretPosition();
    return !lines.IsEmpty() && caret >= lines[0]->StartPosition() && caret <= lines[lines.Count() - 1]->MaxPosition();
}

void EditorViewScroller::UpdateVerticalScrollBar() {
    ScrollBar& bar = *verticalScrollBar;
    Size area = view.TextAreaSize();
    const text::TextPosition& anchor = view.ScrollState().verticalAnchorTextPosition;
    if (view.Corvanta().IsWordWrapEnabled()) {
        // Nobody knows how many rows there are. Characters are as good a measure, with so many square pixels for each.
        constexpr double PixelsPerCharacter = 300;
        double length = view.CurrentSnapshot()->Length();
        // An area of 600 by 400 has 240000 square pixels, which makes a page of 800 characters. A
        // document of 500 characters limits it to 500, and an empty one still gets 1.
        double page = std::max(1.0, std::min(length, std::trunc(area.width * area.height / PixelsPerCharacter)));
        bar.SetMaximum(length);
        bar.SetLargeChange(page);
        bar.SetViewportSize(page);
        // The value is an offset here, in the same unit as the maximum, and OnVerticalScroll reads
        // it back as one.
        bar.SetValue(view.PositionToOffset(anchor));
    } else {
        double rows = area.height / view.DefaultLineHeight();
        bool canLeaveEnd = view.Corvanta().CanScrollPastDocumentEnd();
        // Decides what the lowest place of the bar shows. With 100 lines of which 30 fit, the bar
        // ends at 70 and the last line stands at the bottom. If the end may be left, it goes on to
        // 99 and the last line stands at the top.
        int lastPage = canLeaveEnd ? 1 : view.VisibleViewLines().FullyVisibleCount();
        bar.SetMaximum(std::max(0, view.CurrentSnapshot()->Lines().Count() - lastPage));
        bar.SetLargeChange(std::max(1.0, rows - 1));
        bar.SetViewportSize(std::max(1.0, rows));
        bar.SetValue(anchor.line);
    }
    bool isAutomatic = view.Corvanta().VerticalScrollBarVisibility() == ScrollBarVisibility::Auto;
    Show(bar, !isAutomatic || !IsWholeDocumentInView());
}

bool EditorViewScroller::IsWholeDocumentInView() const {
    const auto& lines = view.VisibleViewLines();
    // Without lines the answer is no, so an automatic vertical bar is shown in that case.
    if (lines.IsEmpty()) return false;
    const auto& first = lines[0];
    const auto& last = lines[lines.Count() - 1];
    // It is not enough that the first and last lines are among the visible ones, as either may be
    // cut off. The first has to begin at 0 or below, and the last has to end within the height.
    return first->IsFirstLine() && first->Bounds().Top() >= 0 && last->IsLastLine() &&
           last->Bounds().Bottom() <= view.TextAreaSize().height;
}

}  // namespace veltramond::editor
