/*
 * Derives the easing modes from one EaseIn curve by mirroring and halving it.
 */
#include "veltramond/platform/animation/easing.h"

#include <cmath>
#include <numbers>

namespace veltramond::platform {

DEFINE_PROPERTY(EasingFunctionBase, EasingMode, EasingMode::EaseOut)
DEFINE_PROPERTY(BackEase, Amplitude, 1.0)

double EasingFunctionBase::Ease(double time) const {
    switch (EasingMode()) {
        case EasingMode::EaseIn:
            return EaseIn(time);
        case EasingMode::EaseOut:
            return 1 - EaseIn(1 - time);
        case EasingMode::EaseInOut:
            break;
    }
    // With time * time as the curve, 0.25 gives 0.125 and 0.75 gives 0.875.
    return time < 0.5 ? EaseIn(time * 2) / 2 : 1 - EaseIn((1 - time) * 2) / 2;
}

double BackEase::EaseIn(double time) const {
    // The sine vanishes at both ends, leaving 0 and 1. At 0.25 with Amplitude 1 the result is
    // about -0.16: the drawing back.
    return time * time * time - time * Amplitude() * std::sin(std::numbers::pi * time);
}

}  // namespace veltramond::platform
