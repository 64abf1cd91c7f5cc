#pragma once

#include "veltramond/ui/controls/range_base.h"
#include "veltramond/ui/input/input_adapter.h"
#include "veltramond/ui/input/wheel_notches.h"

#include <memory>

namespace veltramond::ui {

class CircularThumb;

/// A ring with a thumb that is dragged around its centre. Over the range from 0 to 360 the value is an angle and begins anew
/// at the top; over any other, each way across the top counts a whole turn. Template part: "PART_Thumb".
///
/// A dragged thumb follows the pointer (IntermediateValue) while Value goes in steps of SmallChange; when it is released, it
/// moves on to the step.
class RadialSlider : public RangeBase {
    CLASS(RadialSlider, RangeBase)
public:
    using RangeBase::SetValue;
    PROPERTY(double, IntermediateValue)
    PROPERTY(double, Radius)
    PROPERTY(double, ThumbArrowAngle)
    PROPERTY(Ref<platform::Brush>, ThumbBackground)
    PROPERTY(Ref<platform::Brush>, ThumbPressedBackground)
    PROPERTY(Ref<const platform::Style>, ThumbStyle)

    /// Where a new value comes from.
    enum class ValueUpdateKind {
        Keyboard = 0,
        PointerMoved = 1,
        PointerReleased = 2,
        PointerWheelChanged = 3,
        Programmatic = 4,
    };
    /// Takes the nearest step within the range.
    void SetValue(double value, ValueUpdateKind kind);
    /// Lets the thumb jump to the pointer and follow it.
    void StartDrag(const InputPointerEventArgs& arguments);

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnValueChanged(double oldValue, double newValue) override;

    /// False while the thumb is somewhere between two steps.
    bool CanUpdateIntermediateValue() const { return canUpdateIntermediateValue; }

private:
    bool IsNormalized() const { return Minimum() == 0 && Maximum() == 360; }
    /// The nearest step, counted from the minimum; the one further from 0 in the middle between two.
    double Snap(double value) const;
    void MoveThumb(double value, bool isFullCircle);
    void ProcessThumbMove(const InputPointerEventArgs& arguments);
    void OnThumbKeyDown(const InputKeyEventArgs& arguments);
    void OnPointerWheelTurned(const InputPointerWheelEventArgs& arguments);
    void UpdateSize();
    void UpdateThumbPosition();

    std::unique_ptr<InputAdapter> adapter;
    std::unique_ptr<InputAdapter> thumbAdapter;
    Subscription wheelTurned;
    WheelNotches wheel;
    std::vector<Subscription> thumbSubscriptions;
    Ref<CircularThumb> thumb;
    bool canUpdateIntermediateValue = true;
};

}  // namespace veltramond::ui
