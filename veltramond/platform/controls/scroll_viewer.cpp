/*
 * Shows part of a larger content and keeps the offset properties, the two bars and the presenter
 * in step. Measuring decides which bars are there; each arrangement of the presenter then
 * publishes the sizes and limits the offset to the new range. Bars, wheel, keys, focus and calls
 * from code all end in ScrollTo, which writes the offset everywhere and schedules one event. The
 * scroll modes hold back bars, wheel and keys, but neither ChangeView itself nor BringIntoView.
 * Until a template has supplied a presenter, there is nothing to scroll.
 */
#include "veltramond/platform/controls/scroll_viewer.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/controls/items_presenter.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/scroll_content_presenter.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>

namespace veltramond::platform {

// What an arrow of a scroll bar and a notch of the wheel move, in pixels and in rows.
static constexpr double LineLength = 16;
static constexpr double LinesPerNotch = 3;

// OnArranged writes the sizes and ScrollTo the offsets. Limited reads the scrollable sizes, so
// they have to be up to date before an offset is set.
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, HorizontalOffset, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, VerticalOffset, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, ViewportWidth, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, ViewportHeight, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, ExtentWidth, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, ExtentHeight, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, ScrollableWidth, 0.0)
DEFINE_READ_ONLY_PROPERTY(ScrollViewer, ScrollableHeight, 0.0)
DEFINE_ATTACHED_PROPERTY(ScrollViewer, HorizontalScrollBarVisibility, ScrollBarVisibility::Disabled, Affects::Nothing,
                         &ScrollViewer::OnBarVisibilityChanged)
DEFINE_ATTACHED_PROPERTY(ScrollViewer, VerticalScrollBarVisibility, ScrollBarVisibility::Auto, Affects::Nothing,
                         &ScrollViewer::OnBarVisibilityChanged)
DEFINE_PROPERTY(ScrollViewer, HorizontalScrollMode, ScrollMode::Auto)
DEFINE_PROPERTY(ScrollViewer, VerticalScrollMode, ScrollMode::Auto)

void ScrollViewer::OnBarVisibilityChanged(DependencyObject& object) {
    // The property is attached and may sit on some other control, which has no bars of its own to
    // measure again.
    if (auto* viewer = As<ScrollViewer>(&object)) viewer->InvalidateMeasure();
}

void ScrollViewer::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    parts.clear();
    presenter = GetTemplateChild<ScrollContentPresenter>(u"Viewport");
    horizontalBar = GetTemplateChild<ScrollBar>(u"HorizontalScrollBar");
    verticalBar = GetTemplateChild<ScrollBar>(u"VerticalScrollBar");
    if (presenter) {
        // The offset outlives the template, so a new presenter has to start from it.
        presenter->SetOffset(Offset());
        parts.push_back(presenter->Arranged().Subscribe([this](auto&, auto) { OnArranged(); }));
    }
    if (horizontalBar) {
        parts.push_back(horizontalBar->Scroll().Subscribe([this](auto&, const ScrollEventArgs& scroll) {
            // ScrollTo leaves the bar alone when the offset stays the same, for example in a
            // disabled direction. The line after it therefore puts the bar back to the true
            // offset.
            ScrollTo(AsAllowed({scroll.newValue, VerticalOffset()}));
            horizontalBar->SetValue(HorizontalOffset());
        }));
    }
    if (verticalBar) {
        parts.push_back(verticalBar->Scroll().Subscribe([this](auto&, const ScrollEventArgs& scroll) {
            ScrollTo(AsAllowed({HorizontalOffset(), scroll.newValue}));
            verticalBar->SetValue(VerticalOffset());
        }));
    }
}

// --- Layout

Size ScrollViewer::MeasureOverride(Size available) {
    if (presenter) {
        // Has to come before the content is measured. Hidden still lets the content scroll, only
        // without a bar; Disabled alone rules a direction out.
        presenter->SetCanScroll(GetHorizontalScrollBarVisibility(*this) != ScrollBarVisibility::Disabled,
                                GetVerticalScrollBarVisibility(*this) != ScrollBarVisibility::Disabled);
    }
    // Measures with the bars as they are, then again while UpdateBars reports a change, at most
    // three times in all. The limit also ends the loop if the bars would go on changing.
    Size size = ContentControl::MeasureOverride(available);
    // A bar that appears takes room, and then the other one may be needed too.
    for (int round = 0; round < 2 && UpdateBars(); ++round) size = ContentControl::MeasureOverride(available);
    return size;
}

bool ScrollViewer::UpdateBars() {
    if (!presenter) return false;
    auto update = [](const Ref<ScrollBar>& bar, ScrollBarVisibility asked, bool isNeeded) {
        if (!bar) return false;
        bool isVisible = asked == ScrollBarVisibility::Visible || (asked == ScrollBarVisibility::Auto && isNeeded);
        auto visibility = isVisible ? Visibility::Visible : Visibility::Collapsed;
        // Answering false for a bar that stays as it was is what ends the rounds in
        // MeasureOverride.
        if (bar->Visibility() == visibility) return false;
        bar->SetVisibility(visibility);
        return true;
    };
    auto vertical = GetVerticalScrollBarVisibility(*this);
    auto horizontal = GetHorizontalScrollBarVisibility(*this);
    // All that is too long may be so because of the room that an automatic bar takes.
    auto taken = [](const Ref<ScrollBar>& bar, ScrollBarVisibility asked) {
        // Only an automatic bar can give its room back. One that was asked to be visible takes it
        // in any case.
        bool isThere = bar && asked == ScrollBarVisibility::Auto && bar->Visibility() == Visibility::Visible;
        return isThere ? bar->DesiredSize() : Size();
    };
    // Two automatic bars could keep each other alive, each needed only because of the other's
    // room. So this asks first whether the content would still be too long without them. If it
    // would fit in both directions, both bars go.
    bool isNeeded = presenter->OverflowsVertically(taken(horizontalBar, horizontal).height) ||
                    presenter->OverflowsHorizontally(taken(verticalBar, vertical).width);
    bool hasChanged = update(verticalBar, vertical, isNeeded && presenter->OverflowsVertically());
    // The call stands before the ||, so a change of the vertical bar does not skip the horizontal
    // one.
    return update(horizontalBar, horizontal, isNeeded && presenter->OverflowsHorizontally()) || hasChanged;
}

void ScrollViewer::OnArranged() {
    Size extent = presenter->Extent();
    Size viewport = presenter->Viewport();
    // An extent of 300 in a viewport of 500 gives 0 and not -200. Limited relies on that, as
    // std::clamp needs an upper bound that is not below the lower one.
    Size scrollable(std::max(0.0, extent.width - viewport.width), std::max(0.0, extent.height - viewport.height));
    SetValue(ExtentWidthProperty(), extent.width);
    SetValue(ExtentHeightProperty(), extent.height);
    SetValue(ViewportWidthProperty(), viewport.width);
    SetValue(ViewportHeightProperty(), viewport.height);
    SetValue(ScrollableWidthProperty(), scrollable.width);
    SetValue(ScrollableHeightProperty(), scrollable.height);
    UpdateBars();
    // The range may have shrunk: an offset of 400 goes back to 250 when only 250 are left. This
    // has to follow the new scrollable sizes.
    ScrollTo(Offset());
    // Done even if ScrollTo changed nothing, since the range of the bar may be new while the
    // offset is not.
    if (horizontalBar) UpdateBar(*horizontalBar, extent.width, viewport.width, HorizontalOffset());
    if (verticalBar) UpdateBar(*verticalBar, extent.height, viewport.height, VerticalOffset());
}

void ScrollViewer::UpdateBar(ScrollBar& bar, double extent, double viewport, double offset) {
    // The range goes before the value, so that the offset already lies within it when it is set.
    bar.SetMaximum(std::max(0.0, extent - viewport));
    bar.SetViewportSize(viewport);
    bar.SetLargeChange(std::max(1.0, viewport));
    // The line sizes differ between the directions when the content counts rows, so the bar has to
    // be told apart.
    bar.SetSmallChange(&bar == verticalBar.get() ? LineSize().height : LineSize().width);
    bar.SetValue(offset);
}

// --- Scrolling

Size ScrollViewer::LineSize() const {
    return {LineLength, presenter && presenter->ScrollsByItself() ? 1 : LineLength};
}

Point ScrollViewer::Limited(Point offset) const {
    return {std::clamp(offset.x, 0.0, ScrollableWidth()), std::clamp(offset.y, 0.0, ScrollableHeight())};
}

void ScrollViewer::ScrollTo(Point offset) {
    offset = Limited(offset);
    // Ending here keeps repeated calls, such as the one after each arrangement, from raising the
    // event.
    if (offset == Offset()) return;
    SetValue(HorizontalOffsetProperty(), offset.x);
    SetValue(VerticalOffsetProperty(), offset.y);
    // Wheel, keys and code move the offset without the bars, which have to follow.
    if (horizontalBar) horizontalBar->SetValue(offset.x);
    if (verticalBar) verticalBar->SetValue(offset.y);
    presenter->SetOffset(offset);
    TellViewChanged();
}

void ScrollViewer::TellViewChanged() {
    // While a notification is waiting, further ones are dropped: ten scrolls in one turn raise the
    // event once.
    if (willTell || !View()) return;
    willTell = true;
    Dispatcher()
        ->RunAsync(
            CoreDispatcherPriority::Low,
            [this] {
                // Cleared before the event, so that a handler that scrolls is told of its own
                // change as well.
                willTell = false;
                viewChanged.Raise(*this, nullptr);
            },
            RefTo(this))
        .Forget();
}

bool ScrollViewer::ChangeView(std::optional<double> horizontalOffset, std::optional<double> verticalOffset) {
    UpdateLayout();  // what was added since the last layout counts
    // Read after the layout, which may itself have limited the offset; the answer then covers only
    // this call. Asking for 900 when already at the end of a range of 250 answers false.
    Point former = Offset();
    if (presenter) ScrollTo({horizontalOffset.value_or(former.x), verticalOffset.value_or(former.y)});
    return Offset() != former;
}

void ScrollViewer::BringIntoView(const UIElement& element, double margin) {
    UpdateLayout();  // a viewer further in may just have moved the element
    // Content that scrolls by itself counts rows vertically, while the bounds below are pixels.
    if (!presenter || presenter->ScrollsByItself()) return;
    Rect around = Rect({}, element.RenderSize()).Inflate(margin, margin);
    // Relative to the presenter, 0 is the start of the visible part, so the result is a distance
    // to add to the offset.
    Rect bounds = element.TransformToVisual(presenter.get()).TransformBounds(around);
    auto distance = [](double start, double end, double room) {
        // In a room of 100, an element from -20 to 30 gives -20, one from 80 to 130 gives 30, and
        // one from 20 to 60 gives 0. One from 40 to 190 does not fit and gives 40, so that its
        // start is shown.
        if (start < 0 || end - start > room) return start;
        return std::max(0.0, end - room);
    };
    ScrollTo(Offset() + Point{distance(bounds.Left(), bounds.Right(), ViewportWidth()),
                              distance(bounds.Top(), bounds.Bottom(), ViewportHeight())});
}

Point ScrollViewer::AsAllowed(Point target) const {
    return {HorizontalScrollMode() == ScrollMode::Disabled ? HorizontalOffset() : target.x,
            VerticalScrollMode() == ScrollMode::Disabled ? VerticalOffset() : target.y};
}

void ScrollViewer::OnPointerWheelChanged(PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerWheelChanged(arguments);
    if (arguments.Handled() || !presenter) return;
    auto wheel = arguments.GetCurrentPoint(this).properties;
    // A notch is a delta of 120; finer wheels send parts of it. One notch makes 1 * 3 * 16 = 48
    // pixels, or 3 rows.
    double notches = wheel.mouseWheelDelta / 120.0;
    bool isHorizontal = wheel.isHorizontalMouseWheel || Has(arguments.KeyModifiers(), VirtualKeyModifiers::Shift);
    auto mode = isHorizontal ? HorizontalScrollMode() : VerticalScrollMode();
    // Left unhandled, the event can still serve a viewer further out. At the end of a range that
    // is not empty it counts as handled all the same, unlike a key.
    if (mode == ScrollMode::Disabled || (isHorizontal ? ScrollableWidth() : ScrollableHeight()) == 0) return;
    arguments.SetHandled(true);
    if (isHorizontal) {
        // A positive delta of the ordinary wheel means up, and with Shift it means left, hence the
        // minus. A horizontal wheel already counts to the right.
        double direction = wheel.isHorizontalMouseWheel ? 1 : -1;
        ScrollTo(Offset() + Point{direction * notches * LinesPerNotch * LineSize().width, 0});
    } else {
        ScrollTo(Offset() - Point{0, notches * LinesPerNotch * LineSize().height});
    }
}

void ScrollViewer::OnKeyDown(KeyRoutedEventArgs& arguments) {
    ContentControl::OnKeyDown(arguments);
    if (arguments.Handled() || !View() || ShowsItems()) return;
    // Combinations with a modifier key are left to others.
    if (View()->CoreWindow().KeyModifiers() != VirtualKeyModifiers::None) return;
    Point target = Offset();
    switch (arguments.Key()) {
        case VirtualKey::Up:
            target.y -= LineSize().height;
            break;
        case VirtualKey::Down:
            target.y += LineSize().height;
            break;
        case VirtualKey::Left:
            target.x -= LineSize().width;
            break;
        case VirtualKey::Right:
            target.x += LineSize().width;
            break;
        case VirtualKey::PageUp:
            // A target may lie outside the range here, as ChangeView limits it.
            target.y -= ViewportHeight();
            break;
        case VirtualKey::PageDown:
            target.y += ViewportHeight();
            break;
        case VirtualKey::Home:
            target.y = 0;
            break;
        case VirtualKey::End:
            target.y = ScrollableHeight();
            break;
        default:
            return;
    }
    // Applied once for all the keys: in a disabled direction the target falls back to the present
    // offset, so ChangeView answers false and the key stays unhandled.
    target = AsAllowed(target);
    // At the end, a viewer further out may go on.
    arguments.SetHandled(ChangeView(target.x, target.y));
}

void ScrollViewer::OnGotFocus(RoutedEventArgs& arguments) {
    ContentControl::OnGotFocus(arguments);
    constexpr double FocusRing = 4;
    auto focused = arguments.OriginalSource();
    // Focus that came by pointer or from code does not scroll, so the content stays put under a
    // click.
    if (focused && focused.get() != this && focused->FocusState() == FocusState::Keyboard)
        BringIntoView(*focused, FocusRing);
}

bool ScrollViewer::ShowsItems() const {
    return As<ItemsPresenter>(Content().Object()) != nullptr;
}

Ref<AutomationPeer> ScrollViewer::OnCreateAutomationPeer() {
    return ShowsItems() ? nullptr : Make<ScrollViewerAutomationPeer>(*this);
}

}  // namespace veltramond::platform
