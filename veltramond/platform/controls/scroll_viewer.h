#pragma once

#include "veltramond/platform/elements/content_control.h"

#include <optional>

namespace veltramond::platform {

class ScrollBar;
class ScrollContentPresenter;

enum class ScrollBarVisibility { Disabled = 0, Auto = 1, Hidden = 2, Visible = 3 };
enum class ScrollMode { Disabled = 0, Enabled = 1, Auto = 2 };

/// Shows a part of something larger. All sizes and offsets are pixels, unless the content scrolls by itself (IScrollArea):
/// then the vertical ones count its rows. Template parts: "Viewport", "HorizontalScrollBar", "VerticalScrollBar".
class ScrollViewer : public ContentControl {
    CLASS(ScrollViewer, ContentControl)
public:
    READ_ONLY_PROPERTY(double, HorizontalOffset)
    READ_ONLY_PROPERTY(double, VerticalOffset)
    READ_ONLY_PROPERTY(double, ViewportWidth)
    READ_ONLY_PROPERTY(double, ViewportHeight)
    READ_ONLY_PROPERTY(double, ExtentWidth)
    READ_ONLY_PROPERTY(double, ExtentHeight)
    READ_ONLY_PROPERTY(double, ScrollableWidth)
    READ_ONLY_PROPERTY(double, ScrollableHeight)

    // Also for the controls whose templates hold a scroll viewer.
    ATTACHED_PROPERTY(ScrollBarVisibility, HorizontalScrollBarVisibility)
    ATTACHED_PROPERTY(ScrollBarVisibility, VerticalScrollBarVisibility)
    /// Disabled: people cannot scroll that way, code can.
    PROPERTY(ScrollMode, HorizontalScrollMode)
    PROPERTY(ScrollMode, VerticalScrollMode)

    /// Scrolls at once, as far as there is something to see. Answers whether anything changed.
    bool ChangeView(std::optional<double> horizontalOffset, std::optional<double> verticalOffset);
    /// How far the arrow keys scroll.
    Size LineSize() const;
    /// Scrolls as little as possible to show an element of the content, with some room around it.
    void BringIntoView(const UIElement& element, double margin = 0);
    /// Once for all changes of a turn, after its layout.
    Event<ScrollViewer&, std::nullptr_t>& ViewChanged() { return viewChanged; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;
    void OnPointerWheelChanged(PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(KeyRoutedEventArgs& arguments) override;
    void OnGotFocus(RoutedEventArgs& arguments) override;

private:
    /// In the template of a list, which takes the keys and speaks for itself.
    bool ShowsItems() const;
    static void OnBarVisibilityChanged(DependencyObject& object);
    /// A user's way to scroll, without the directions in which nobody may.
    Point AsAllowed(Point target) const;
    void OnArranged();
    /// Shows the bars that are needed; answers whether that changed any.
    bool UpdateBars();
    /// Hands the bar its numbers.
    void UpdateBar(ScrollBar& bar, double extent, double viewport, double offset);
    Point Offset() const { return {HorizontalOffset(), VerticalOffset()}; }
    Point Limited(Point offset) const;
    void ScrollTo(Point offset);
    void TellViewChanged();

    Ref<ScrollContentPresenter> presenter;
    Ref<ScrollBar> horizontalBar;
    Ref<ScrollBar> verticalBar;
    std::vector<Subscription> parts;
    bool willTell = false;
    Event<ScrollViewer&, std::nullptr_t> viewChanged;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::ScrollBarVisibility, u"ScrollBarVisibility", {u"Disabled", 0}, {u"Auto", 1},
            {u"Hidden", 2}, {u"Visible", 3})
ENUMERATION(veltramond::platform::ScrollMode, u"ScrollMode", {u"Disabled", 0}, {u"Enabled", 1}, {u"Auto", 2})
