#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/editor/names.h"
#include "veltramond/editor/view/text_view_scroll_state.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/input/manipulation_events.h"

#include <optional>
#include <vector>

namespace veltramond::editor {

class EditorView;
class ITextViewLine;

/// Makes steps of a scroll bar longer while one of its buttons is held.
class ScrollAccelerationState {
public:
    /// The factor grows by 1 after each interval, up to the maximum.
    ScrollAccelerationState(platform::Orientation orientation, platform::ScrollEventType eventType,
                            std::chrono::milliseconds factorIncreaseInterval, int maxFactor);

    /// Whether another step belongs to the same press of the button. It counts as one of its steps then.
    bool IsContinuationOf(platform::Orientation newOrientation, platform::ScrollEventType newEventType);
    int Factor() const { return factor; }

private:
    using Time = base::Clock::Steady;

    platform::Orientation orientation;
    platform::ScrollEventType eventType;
    std::chrono::milliseconds factorIncreaseInterval;
    int maxFactor;
    int factor = 1;
    Time lastEvent;
    Time lastFactorChange;
};

/// Moves what a view shows, and keeps its scroll bars in step. Part of its view.
class EditorViewScroller {
public:
    /// This part of the width shows text when the view is scrolled to the end of the widest line.
    static constexpr double HorizontalScrollDisplayPercentage = 0.85;

    explicit EditorViewScroller(EditorView& view);
    EditorViewScroller(const EditorViewScroller&) = delete;

    /// Whether there is something out of view.
    bool HasMore(platform::Orientation orientation) const;
    void ScrollTo(const TextViewScrollState& state);
    /// Positive amounts lead right and down.
    void ScrollByPixels(double horizontalAmount, double verticalAmount);
    /// By rows as they stand on the screen. Scrolling down never ends above where it began.
    void ScrollVerticallyByLine(int lineDelta);
    /// Scrolls as little as possible, or so that the position is in the middle.
    void EnsureVisible(const text::TextPosition& position, bool center = false);
    /// Nearby it scrolls as little as possible; elsewhere the lines around the caret come along.
    void ScrollToCaret();

    // The bars themselves, for the panel that shows them. They become transparent where nothing scrolls.
    const Ref<platform::ScrollBar>& VerticalScrollBar() const { return verticalScrollBar; }
    const Ref<platform::ScrollBar>& HorizontalScrollBar() const { return horizontalScrollBar; }
    bool IsVerticalScrollBarVisible() const { return IsShown(*verticalScrollBar); }
    bool IsHorizontalScrollBarVisible() const { return IsShown(*horizontalScrollBar); }
    double HorizontalScrollMaximum() const { return horizontalScrollBar->Maximum(); }
    /// Lays out the view if needed, and fits the bars to it.
    void UpdateScrollBarProperties();

private:
    /// Keeps scrolling from causing itself: a change of a bar's value is no wish to scroll.
    class ScrollScope;

    static bool IsShown(const platform::ScrollBar& bar) { return bar.Opacity() > 0; }
    bool IsFarFromView(const text::TextPosition& position) const;
    void FollowTouch();
    void Show(platform::ScrollBar& bar, bool isVisible);
    void ScrollToCore(TextViewScrollState state);
    void UpdateHorizontalScrollBar();
    void UpdateVerticalScrollBar();
    bool IsWholeDocumentInView() const;
    bool IsCaretInView() const;
    double FindHorizontalAmount(const ITextViewLine& line, const text::TextPosition& position, const Rect& viewport) const;

    void OnVerticalScroll(const platform::ScrollEventArgs& arguments);
    void OnHorizontalScroll(const platform::ScrollEventArgs& arguments);
    void OnTouchMoved(platform::ManipulationDeltaRoutedEventArgs& arguments);
    int AccelerationFactor(platform::Orientation orientation, platform::ScrollEventType eventType);

    EditorView& view;
    Ref<platform::ScrollBar> verticalScrollBar;
    Ref<platform::ScrollBar> horizontalScrollBar;
    std::optional<ScrollAccelerationState> acceleration;
    bool isScrolling = false;
    double touchZoomLevel = 1;
    std::vector<Subscription> subscriptions;
};

}  // namespace veltramond::editor
