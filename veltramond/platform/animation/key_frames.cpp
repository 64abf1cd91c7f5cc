/*
 * Computes the value of an animation made of key frames. NaturalLength takes the latest frame time
 * as the length, and ValueAt scans the frames once for the neighbours of the given time, then
 * mixes their values with the easing of the frame ahead. Before the first frame the start value
 * takes the place of a reached one.
 */
#include "veltramond/platform/animation/key_frames.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(KeyFrame, KeyTime, {}, Affects::Nothing, &KeyFrame::OnKeyTimeChanged)
DEFINE_PROPERTY(KeyFrame, Value, nullptr)
DEFINE_PROPERTY(KeyFrame, EasingFunction, nullptr)
DEFINE_PROPERTY(KeyFrame, IsDiscrete, false)

void KeyFrame::OnKeyTimeChanged() {
    if (KeyTime().count() < 0) throw base::ArgumentOutOfRangeException(u"timeSpan");
}

TimeSpan KeyFrameAnimation::NaturalLength() const {
    TimeSpan last{};
    for (const auto& frame : keyFrames) last = std::max(last, frame->KeyTime());
    return last;
}

Value KeyFrameAnimation::ValueAt(TimeSpan time, const Value& start) const {
    // The frames may stand in any order: look for the last one reached, and the first one still ahead.
    const KeyFrame* reached = nullptr;
    const KeyFrame* ahead = nullptr;
    for (const auto& frame : keyFrames) {
        TimeSpan frameTime = frame->KeyTime();
        if (frameTime <= time) {
            // Of frames at one time, >= lets the later in the collection win.
            if (!reached || frameTime >= reached->KeyTime()) reached = frame.get();
        } else if (!ahead || frameTime < ahead->KeyTime()) {
            ahead = frame.get();
        }
    }

    Value from = reached ? reached->Value() : start;
    if (!ahead || ahead->IsDiscrete()) return from;
    TimeSpan begin = reached ? reached->KeyTime() : TimeSpan(0);
    // Never divides by zero, as ahead lies behind time. With frames at 1 s and 3 s, 2 s gives (2 -
    // 1) / (3 - 1) = 0.5.
    double progress = static_cast<double>((time - begin).count()) / static_cast<double>((ahead->KeyTime() - begin).count());
    if (auto easing = ahead->EasingFunction()) progress = easing->Ease(progress);
    return Interpolate(from, ahead->Value(), progress);
}

}  // namespace veltramond::platform
