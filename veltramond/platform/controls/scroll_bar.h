#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/controls/scroll_track.h"

namespace veltramond::platform {

enum class ScrollEventType {
    SmallDecrement,
    SmallIncrement,
    LargeDecrement,
    LargeIncrement,
    ThumbPosition,
    ThumbTrack,
    First,
    Last,
    EndScroll,
};

struct ScrollEventArgs {
    ScrollEventType scrollEventType;
    double newValue;
};

/// Shows which part of something long is in view, and moves there. Template parts: "Track" and in it "SmallDecrease",
/// "LargeDecrease", "Thumb", "LargeIncrease", "SmallIncrease". Visual states: "Vertical", "Horizontal".
class ScrollBar : public Interactive<Control> {
    CLASS(ScrollBar, Control)
public:
    PROPERTY(platform::Orientation, Orientation)
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    PROPERTY(double, SmallChange)
    PROPERTY(double, LargeChange)
    /// Kept within the limits: one that lies outside becomes the nearest limit.
    PROPERTY(double, Value)
    using DependencyObject::SetValue;
    /// How much is in view, in the units of the value: the length of the thumb.
    PROPERTY(double, ViewportSize)

    /// Inside the set, with the new value.
    Event<ScrollBar&, double>& ValueChanged() { return valueChanged; }
    /// What the user does, after the value has changed. A value that code sets does not count.
    Event<ScrollBar&, const ScrollEventArgs&>& Scroll() { return scroll; }

protected:
    Ref<AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;
    void UpdateStates(bool useTransitions) override;

private:
    void OnOrientationChanged() { UpdateStates(true); }
    void Limit();
    void Step(double distance, ScrollEventType type);
    void MoveTo(double value, ScrollEventType type);

    Ref<ScrollTrack> track;
    double lastValue = 0;
    double valueBeforeDrag = 0;
    std::vector<Subscription> parts;
    Event<ScrollBar&, double> valueChanged;
    Event<ScrollBar&, const ScrollEventArgs&> scroll;
};

}  // namespace veltramond::platform
