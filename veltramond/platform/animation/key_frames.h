#pragma once

#include "veltramond/platform/animation/timeline.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::platform {

/// A value that an animation reaches at a time.
class KeyFrame : public DependencyObject {
    CLASS(KeyFrame, DependencyObject)
public:
    /// A negative one is an ArgumentOutOfRangeException.
    PROPERTY(TimeSpan, KeyTime)
    PROPERTY(platform::Value, Value)
    using DependencyObject::SetValue;
    PROPERTY(Ref<EasingFunctionBase>, EasingFunction)
    /// Jumps to the value when its time has come, in place of going there evenly.
    PROPERTY(bool, IsDiscrete)

private:
    void OnKeyTimeChanged();
};

/// Goes from frame to frame. Of two frames at one time the later one stands.
class KeyFrameAnimation : public Animation {
    CLASS(KeyFrameAnimation, Animation)
public:
    OwnedCollection<KeyFrame>& KeyFrames() { return keyFrames; }

    Value ValueAt(TimeSpan time, const Value& start) const override;

protected:
    TimeSpan NaturalLength() const override;

private:
    OwnedCollection<KeyFrame> keyFrames{[] {}};
};

}  // namespace veltramond::platform
