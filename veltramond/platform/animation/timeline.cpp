/*
 * Supplies the arithmetic of time and value that animations share. Fold maps the time since the
 * delay to a place within one forward run; ValueBetween turns such a place into eased progress,
 * and Interpolate turns progress into a number or a colour. Nothing here keeps state between
 * calls, so a value depends only on the arguments and the properties.
 */
#include "veltramond/platform/animation/timeline.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

DEFINE_PROPERTY(Timeline, BeginTime, {})
DEFINE_PROPERTY(Timeline, Duration, {})
DEFINE_PROPERTY(Timeline, FillBehavior, FillBehavior::HoldEnd)
DEFINE_PROPERTY(Timeline, AutoReverse, false)
DEFINE_PROPERTY(Timeline, RepeatForever, false)

DEFINE_PROPERTY(DoubleAnimation, From, {})
DEFINE_PROPERTY(DoubleAnimation, To, {})
DEFINE_PROPERTY(DoubleAnimation, EasingFunction, nullptr)

DEFINE_PROPERTY(ColorAnimation, From, {})
DEFINE_PROPERTY(ColorAnimation, To, {})
DEFINE_PROPERTY(ColorAnimation, EasingFunction, nullptr)

TimeSpan Timeline::Fold(TimeSpan elapsed) const {
    TimeSpan length = Length();
    TimeSpan total = TotalLength();
    // The check of total keeps the remainder from dividing by zero.
    if (RepeatForever() && total.count() > 0) elapsed %= total;
    elapsed = std::clamp(elapsed, TimeSpan(0), total);
    // The way back mirrors the way forward: with a length of 2 s and a total of 4 s, 3 s gives 4 -
    // 3 = 1 s.
    return elapsed > length ? total - elapsed : elapsed;
}

Value Animation::Interpolate(const Value& from, const Value& to, double progress) {
    if (progress >= 1) return to;
    const auto* fromNumber = from.TryGet<double>();
    const auto* toNumber = to.TryGet<double>();
    if (fromNumber && toNumber) return *fromNumber + (*toNumber - *fromNumber) * progress;

    const auto* fromColor = from.TryGet<Color>();
    const auto* toColor = to.TryGet<Color>();
    if (!fromColor || !toColor) return from;
    auto mix = [&](uint8_t first, uint8_t last) {
        // Easing may yield progress below 0: from 10 to 200 at -0.1 gives -9, which without the
        // clamp would wrap to 247.
        return static_cast<uint8_t>(std::clamp(std::lround(first + (last - first) * progress), 0L, 255L));
    };
    return Color{mix(fromColor->a, toColor->a), mix(fromColor->r, toColor->r), mix(fromColor->g, toColor->g),
                 mix(fromColor->b, toColor->b)};
}

/// What both kinds of simple animation do.
template <class Kind>
static Value ValueBetween(const Kind& animation, TimeSpan time, const Value& start) {
    double length = static_cast<double>(animation.Length().count());
    // A length of 0 counts as arrived, which also avoids a division by zero.
    double progress = length > 0 ? static_cast<double>(time.count()) / length : 1;
    if (auto easing = animation.EasingFunction()) progress = easing->Ease(progress);
    Value from = animation.From() ? Value(*animation.From()) : start;
    Value to = animation.To() ? Value(*animation.To()) : start;
    // An easing that swings beyond the end has not arrived there.
    if (time < animation.Length() && progress >= 1) progress = std::nextafter(progress, 0);
    return Animation::Interpolate(from, to, progress);
}

Value DoubleAnimation::ValueAt(TimeSpan time, const Value& start) const {
    return ValueBetween(*this, time, start);
}

Value ColorAnimation::ValueAt(TimeSpan time, const Value& start) const {
    return ValueBetween(*this, time, start);
}

}  // namespace veltramond::platform
