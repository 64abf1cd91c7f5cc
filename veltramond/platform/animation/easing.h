#pragma once

#include "veltramond/platform/properties/property.h"

namespace veltramond::platform {

enum class EasingMode { EaseOut = 0, EaseIn = 1, EaseInOut = 2 };

/// Bends the even course of time.
class EasingFunctionBase : public DependencyObject {
    CLASS(EasingFunctionBase, DependencyObject)
public:
    PROPERTY(platform::EasingMode, EasingMode)

    /// From 0 to 1, for a time from 0 to 1.
    double Ease(double time) const;

protected:
    /// The course that eases in; the others are made of it.
    virtual double EaseIn(double time) const = 0;
};

class QuadraticEase : public EasingFunctionBase {
    CLASS(QuadraticEase, EasingFunctionBase)
protected:
    double EaseIn(double time) const override { return time * time; }
};

/// Draws back before it starts.
class BackEase : public EasingFunctionBase {
    CLASS(BackEase, EasingFunctionBase)
public:
    PROPERTY(double, Amplitude)

protected:
    double EaseIn(double time) const override;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::EasingMode, u"EasingMode", {u"EaseOut", 0}, {u"EaseIn", 1}, {u"EaseInOut", 2})
