/*
 * Turns drags, keys and the wheel into a value that is shown as an angle on a ring. The input goes
 * through SetValue, which snaps and limits the number before it writes Value, while the thumb
 * stands at IntermediateValue. During a drag the two part: the thumb follows the pointer freely
 * and Value goes in steps, until the release animates the thumb to Value. The thumb comes from the
 * template, and without it dragging and keys do nothing.
 */
#include "veltramond/ui/controls/radial_slider.h"

#include "veltramond/base/rounding.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/controls/circular_thumb.h"
#include "veltramond/ui/data/double_extensions.h"
#include "veltramond/ui/drawing/geometry_extensions.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

namespace veltramond::ui {

using platform::Affects;

DEFINE_PROPERTY(RadialSlider, IntermediateValue, 0.0, Affects::Nothing, &RadialSlider::UpdateThumbPosition)
DEFINE_PROPERTY(RadialSlider, Radius, 100.0, Affects::Nothing, &RadialSlider::UpdateSize)
DEFINE_PROPERTY(RadialSlider, ThumbArrowAngle, 180.0)
DEFINE_PROPERTY(RadialSlider, ThumbBackground, nullptr)
DEFINE_PROPERTY(RadialSlider, ThumbPressedBackground, nullptr)
DEFINE_PROPERTY(RadialSlider, ThumbStyle, nullptr)

namespace {

class RadialSliderAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(RadialSliderAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit RadialSliderAutomationPeer(RadialSlider& owner)
        : FrameworkElementAutomationPeer(owner, platform::AutomationControlType::Slider) {}

protected:
    std::u16string GetLocalizedControlTypeCore() const override { return u"radial slider"; }
};

}  // namespace

Ref<platform::AutomationPeer> RadialSlider::OnCreateAutomationPeer() {
    return Make<RadialSliderAutomationPeer>(*this);
}

void RadialSlider::OnConstructed() {
    RangeBase::OnConstructed();
    adapter = std::make_unique<InputAdapter>(platform::RefOf(*this));
    wheelTurned = adapter->PointerWheelChanged().Subscribe([this](auto&, const auto& turn) { OnPointerWheelTurned(turn); });
    adapter->SetAttachedEventKinds(InputAdapterEventKinds::PointerWheelChanged);
}

void RadialSlider::OnApplyTemplate() {
    RangeBase::OnApplyTemplate();
    thumbSubscriptions.clear();
    thumbAdapter.reset();
    thumb = GetTemplateChild<CircularThumb>(u"PART_Thumb");
    if (thumb) {
        thumbAdapter = std::make_unique<InputAdapter>(thumb);
        // Setting the value it already has brings the thumb from the pointer's place to the step.
        // A lost capture ends a drag as well, so both events lead here.
        auto release = [this](auto&, const auto&) { SetValue(Value(), ValueUpdateKind::PointerReleased); };
        thumbSubscriptions.push_back(
            thumbAdapter->KeyDown().Subscribe([this](auto&, const auto& key) { OnThumbKeyDown(key); }));
        thumbSubscriptions.push_back(
            thumbAdapter->PointerMoved().Subscribe([this](auto&, const auto& move) { ProcessThumbMove(move); }));
        thumbSubscriptions.push_back(thumbAdapter->PointerReleased().Subscribe(release));
        thumbSubscriptions.push_back(thumbAdapter->PointerCaptureLost().Subscribe(release));
        using enum InputAdapterEventKinds;
        thumbAdapter->SetAttachedEventKinds(KeyDown | PointerReleased | PointerMoved | PointerCaptureLost);
    }
    UpdateSize();
    UpdateThumbPosition();
}

void RadialSlider::UpdateSize() {
    double thumbHeight = thumb ? FrameworkElementExtensions::GetCurrentSize(*thumb).height : 0;
    // A radius of 100 and a thumb 20 high make 220, so the centre of a thumb at the upper edge
    // runs on a circle of radius 100.
    double size = 2 * std::max(0.0, Radius()) + thumbHeight;
    ChangeValue(WidthProperty(), size);
    ChangeValue(HeightProperty(), size);
}

void RadialSlider::UpdateThumbPosition() {
    if (thumb) CircularThumb::Rotate(*thumb, *this, IntermediateValue());
}

// --- Values

void RadialSlider::OnValueChanged(double, double newValue) {
    if (canUpdateIntermediateValue) ChangeValue(IntermediateValueProperty(), newValue);
}

// Picks the nearer of two steps counted from Minimum. With Minimum 0 and a step of 15, 50 lies
// between 45 and 60 and gives 45; 37.5 is halfway between 30 and 45 and gives 45, as a tie goes to
// the step further from zero.
double RadialSlider::Snap(double value) const {
    double step = std::max(0.01, SmallChange());
    auto candidates = [&](double start) {
        double count = base::RoundHalfToEven((value - start) / step);
        return std::pair(count * step + start, (count + (value >= 0 ? 1 : -1)) * step + start);
    };
    auto [near, next] = candidates(Minimum());
    // With a minimum of huge magnitude, one step more is lost in the precision of a double and
    // both candidates are the same; the steps are then counted from the current value.
    if (near == next) std::tie(near, next) = candidates(Value());
    if (std::abs(near - value) < std::abs(next - value)) return near;
    return IsNormalized() && next >= 360 ? 0 : next;
}

void RadialSlider::SetValue(double value, ValueUpdateKind kind) {
    if (IsNormalized()) {
        value = DoubleExtensions::GetNormalizedDegreeAngle(value);
    } else if (std::isnan(value)) {
        value = 0;
    } else if (std::isinf(value)) {
        value = value < 0 ? Minimum() : Maximum();
    }
    // If the two ends cross, Minimum wins; std::clamp would be undefined then.
    auto limit = [this](double number) { return std::max(Minimum(), std::min(Maximum(), number)); };
    // The nearest step can lie outside: from 0 to 100 in steps of 15, 100 snaps to 105 and is
    // brought back.
    double snapped = limit(Snap(value));
    value = limit(value);

    bool isMoved = kind == ValueUpdateKind::PointerMoved;
    bool isReleased = kind == ValueUpdateKind::PointerReleased;
    if (isMoved) ChangeValue(IntermediateValueProperty(), value);
    // A thumb left at 355 whose value is 0 goes on to 360, which looks the same, instead of back
    // by 355 degrees.
    if (isReleased) MoveThumb(value, IsNormalized() && snapped == 0 && IntermediateValue() > 180);
    // Must come before the change of Value, whose callback reads the flag. Keys and the wheel
    // leave it true, so that the thumb goes along at once.
    base::Temporarily thumbStays(canUpdateIntermediateValue, !isMoved && !isReleased);
    ChangeValue(ValueProperty(), snapped);
}

void RadialSlider::MoveThumb(double value, bool isFullCircle) {
    FrameworkElementExtensions::AnimationSettings settings{.duration = 0.2};
    // On to the top, not back through the whole ring.
    if (isFullCircle) settings.endValue = 0;
    FrameworkElementExtensions::AnimateDoubleProperty(
        std::static_pointer_cast<platform::FrameworkElement>(shared_from_this()), u"IntermediateValue",
        isFullCircle ? 360 : value, settings);
}

// --- Input

void RadialSlider::StartDrag(const InputPointerEventArgs& arguments) {
    if (!thumb) return;
    // Has to come first, because ProcessThumbMove ignores a thumb that is not dragging.
    thumb->StartDrag(arguments);
    ProcessThumbMove(arguments);
}

void RadialSlider::ProcessThumbMove(const InputPointerEventArgs& arguments) {
    if (!thumb || !thumb->IsDragging()) return;
    Size size = FrameworkElementExtensions::GetCurrentSize(*this);
    double angle = PointExtensions::GetDegreeAngle({size.width / 2, size.height / 2}, arguments.GetPosition(this));
    double oldAngle = DoubleExtensions::GetNormalizedDegreeAngle(Value());
    double newAngle = DoubleExtensions::GetNormalizedDegreeAngle(angle);
    // Value may span several turns, so crossing the top has to change their number. From 710,
    // which is 350 in turn 1, a pointer at 10 gives 2 * 360 + 10 = 730; the plain difference would
    // give 370. Back from 370 to 350 it gives 0 * 360 + 350.
    double turns = std::floor(Value() / 360);
    double target = Value() + (newAngle - oldAngle);
    if (oldAngle >= 270 && newAngle <= 90) {
        target = (turns + 1) * 360 + newAngle;
    } else if (oldAngle <= 90 && newAngle >= 270) {
        target = (turns - 1) * 360 + newAngle;
    }
    SetValue(target, ValueUpdateKind::PointerMoved);
}

void RadialSlider::OnThumbKeyDown(const InputKeyEventArgs& arguments) {
    using platform::VirtualKey;
    using platform::VirtualKeyModifiers;
    auto modifiers = arguments.ModifierKeys();
    if (arguments.Handled() || (modifiers != VirtualKeyModifiers::None && modifiers != VirtualKeyModifiers::Shift)) return;
    double value = Value();
    // An end from which no step leads back is as good as none.
    auto goTo = [&](double end) { value = end - SmallChange() == end ? value : end; };
    switch (arguments.Key()) {
        case VirtualKey::PageUp:
            value += LargeChange();
            break;
        case VirtualKey::PageDown:
            value -= LargeChange();
            break;
        case VirtualKey::End:
            // With a Maximum of the largest double, taking a SmallChange of 1 off gives the same
            // number, so the value stays.
            goTo(Maximum());
            break;
        case VirtualKey::Home:
            goTo(Minimum());
            break;
        case VirtualKey::Left:
        case VirtualKey::Down:
        case VirtualKey::Subtract:
            value -= SmallChange();
            break;
        case VirtualKey::Up:
        case VirtualKey::Right:
        case VirtualKey::Add:
            value += SmallChange();
            break;
        default:
            return;
    }
    SetValue(value, ValueUpdateKind::Keyboard);
    arguments.SetHandled(true);
}

void RadialSlider::OnPointerWheelTurned(const InputPointerWheelEventArgs& arguments) {
    if (arguments.Handled() || arguments.IsHorizontal()) return;
    int notches = wheel.Add(arguments.Delta());
    if (notches != 0) SetValue(Value() + notches * LargeChange(), ValueUpdateKind::PointerWheelChanged);
    // Also for a turn that is not yet a whole notch, so that a scrolling parent does not take it.
    arguments.SetHandled(true);
}

}  // namespace veltramond::ui
