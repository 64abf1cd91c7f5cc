#pragma once

#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/animation/easing.h"
#include "veltramond/platform/drawing/color.h"

#include <optional>

namespace veltramond::platform {

enum class FillBehavior { HoldEnd = 0, Stop = 1 };

/// Something that goes on for a time.
class Timeline : public DependencyObject {
    CLASS(Timeline, DependencyObject)
public:
    PROPERTY(TimeSpan, BeginTime)
    /// Automatic: as long as the content takes, or a second.
    PROPERTY(platform::Duration, Duration)
    /// Whether the last value stays when the time is over.
    PROPERTY(platform::FillBehavior, FillBehavior)
    PROPERTY(bool, AutoReverse)
    PROPERTY(bool, RepeatForever)

    /// One run forward.
    TimeSpan Length() const { return Duration().HasTimeSpan() ? Duration().TimeSpan() : NaturalLength(); }
    /// From the beginning to the end, without the delay. Not for what repeats for ever.
    TimeSpan TotalLength() const { return AutoReverse() ? 2 * Length() : Length(); }
    /// The place within one run, some time after the delay.
    TimeSpan Fold(TimeSpan elapsed) const;

protected:
    virtual TimeSpan NaturalLength() const { return std::chrono::seconds(1); }
};

/// A timeline that has a value for each moment, which a storyboard gives to a property.
class Animation : public Timeline {
    CLASS(Animation, Timeline)
public:
    /// The start is the value in force when the animation begins.
    virtual Value ValueAt(TimeSpan time, const Value& start) const = 0;

    /// Between two numbers or colours; of anything else the first, until the end is reached.
    static Value Interpolate(const Value& from, const Value& to, double progress);

private:
    friend class Storyboard;
    WeakRef<Object> target;
};

/// From one number to another: without From, from the value in force.
class DoubleAnimation : public Animation {
    CLASS(DoubleAnimation, Animation)
public:
    PROPERTY(std::optional<double>, From)
    PROPERTY(std::optional<double>, To)
    PROPERTY(Ref<EasingFunctionBase>, EasingFunction)

    Value ValueAt(TimeSpan time, const Value& start) const override;
};

/// The same for all four channels of a colour.
class ColorAnimation : public Animation {
    CLASS(ColorAnimation, Animation)
public:
    PROPERTY(std::optional<Color>, From)
    PROPERTY(std::optional<Color>, To)
    PROPERTY(Ref<EasingFunctionBase>, EasingFunction)

    Value ValueAt(TimeSpan time, const Value& start) const override;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::FillBehavior, u"FillBehavior", {u"HoldEnd", 0}, {u"Stop", 1})
