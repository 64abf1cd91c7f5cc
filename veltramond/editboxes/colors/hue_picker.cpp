/*
 * Lets the user pick a hue on a ring, and saturation, brightness or opacity by moving a thumb over
 * a surface. ThumbSurface does the shared work: a press or a drag becomes a place from 0 to 1 in
 * both directions and goes to Pick, while wheel and keys go to ProcessWheel and ProcessKey. The
 * derived controls turn these into property values, and the property change moves the thumb
 * through UpdateThumbPosition. The thumb thus follows the property, whoever sets it.
 */
#include "veltramond/editboxes/colors/hue_picker.h"

#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/editboxes/colors/color_surfaces.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/ui/controls/circular_thumb.h"
#include "veltramond/ui/controls/radial_slider.h"
#include "veltramond/ui/drawing/geometry_extensions.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;
using platform::VirtualKey;
using ui::InputAdapterEventKinds;

// --- Hue

DEFINE_PROPERTY(RadialHuePicker, Hue, 0.0, Affects::Nothing,
                [](RadialHuePicker& picker) { picker.hueChanged.Raise(picker, nullptr); })
DEFINE_PROPERTY(RadialHuePicker, Radius, 130.0, Affects::Nothing, &RadialHuePicker::UpdateSize)
DEFINE_READ_ONLY_PROPERTY(RadialHuePicker, SliderRadius, 110.0)

Ref<platform::AutomationPeer> RadialHuePicker::OnCreateAutomationPeer() {
    return Make<NamedControlAutomationPeer>(*this, platform::AutomationControlType::Custom);
}

void RadialHuePicker::OnConstructed() {
    ContentControl::OnConstructed();
    adapter = std::make_unique<ui::InputAdapter>(platform::RefOf(*this));
    pressed = adapter->PointerPressed().Subscribe([this](auto&, const auto& press) {
        // A press anywhere on the ring takes hold of the slider, not only one on its thumb.
        // Presses inside the ring are left to the content there.
        if (slider && IsInRing(press.GetPosition(this))) slider->StartDrag(press);
    });
    adapter->SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed);
}

void RadialHuePicker::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    hueRing = GetTemplateChild<HueRing>(u"PART_HueRing");
    slider = GetTemplateChild<ui::RadialSlider>(u"PART_Slider");
    // Has to follow the lookup of the ring, whose length goes into the slider's radius.
    UpdateSize();
}

// The slider runs along the middle of the ring: a radius of 130 and a ring length of 40 give a
// control 260 wide and a slider radius of 110. Until there is a template, the ring's default
// length is used. A negative radius counts as 0.
void RadialHuePicker::UpdateSize() {
    double radius = std::max(0.0, Radius());
    ChangeValue(WidthProperty(), 2 * radius);
    ChangeValue(HeightProperty(), 2 * radius);
    double length = hueRing ? std::max(0.0, hueRing->Length()) : HueRing::LengthProperty().DefaultValue().As<double>();
    SetValue(SliderRadiusProperty(), std::max(0.0, radius - length / 2));
}

bool RadialHuePicker::IsInRing(Point point) const {
    if (!hueRing) return false;
    Point center{RenderSize().width / 2, RenderSize().height / 2};
    auto isWithin = [&](double radius) { return ui::PointExtensions::IsWithinRadius(center, point, radius); };
    // Inside the outer circle but not inside the inner one: with 130 and 40, from about 90 to 130
    // away from the centre.
    return isWithin(Radius()) && !isWithin(std::max(0.0, Radius() - hueRing->Length()));
}

// --- Surfaces

Ref<platform::AutomationPeer> ThumbSurface::OnCreateAutomationPeer() {
    return Make<NamedControlAutomationPeer>(*this, platform::AutomationControlType::Custom);
}

void ThumbSurface::OnConstructed() {
    Control::OnConstructed();
    adapter = std::make_unique<ui::InputAdapter>(platform::RefOf(*this));
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this](auto&, const auto& press) {
        if (!thumb) return;
        // The drag has to start first, as ProcessThumbMove ignores a thumb that is not being
        // dragged. The thumb then jumps to the pointer at once.
        thumb->StartDrag(press);
        ProcessThumbMove(press);
    }));
    subscriptions.push_back(adapter->PointerWheelChanged().Subscribe([this](auto&, const auto& turn) {
        if (turn.IsHorizontal()) return;
        if (int notches = wheel.Add(turn.Delta())) ProcessWheel(notches);
        // Handled even if the turn gave no notch yet, so that small turns do not scroll what lies
        // around.
        turn.SetHandled(true);
    }));
    // The thumb's offset is in pixels and has to be worked out anew for each size.
    subscriptions.push_back(SizeChanged().Subscribe([this](auto&, const auto&) { UpdateThumbPosition(); }));
    adapter->SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed | InputAdapterEventKinds::PointerWheelChanged);
}

void ThumbSurface::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // Lets go of the old thumb before the new template's one is looked up; the subscriptions go
    // before the adapter they belong to.
    thumbSubscriptions.clear();
    thumbAdapter.reset();
    thumb = GetTemplateChild<ui::CircularThumb>(u"PART_Thumb");
    if (!thumb) return;
    thumbAdapter = std::make_unique<ui::InputAdapter>(thumb);
    thumbSubscriptions.push_back(thumbAdapter->KeyDown().Subscribe([this](auto&, const auto& key) {
        // Keys that the control does not use stay unhandled and can serve others.
        if (ProcessKey(key.Key())) key.SetHandled(true);
    }));
    thumbSubscriptions.push_back(
        thumbAdapter->PointerMoved().Subscribe([this](auto&, const auto& move) { ProcessThumbMove(move); }));
    thumbAdapter->SetAttachedEventKinds(InputAdapterEventKinds::KeyDown | InputAdapterEventKinds::PointerMoved);
    UpdateThumbPosition();
}

// Callers make sure that there is a thumb. A surface without a size is left out, as the position
// is divided by it. A pointer dragged beyond the edge counts as at the edge: x = 250 on a width of
// 200 gives 1.
void ThumbSurface::ProcessThumbMove(const ui::InputPointerEventArgs& arguments) {
    Size size = RenderSize();
    if (!thumb->IsDragging() || size.width <= 0 || size.height <= 0) return;
    Point point = arguments.GetPosition(this);
    Pick({std::clamp(point.x / size.width, 0.0, 1.0), std::clamp(point.y / size.height, 0.0, 1.0)});
}

void ThumbSurface::UpdateThumbPosition() {
    if (!thumb) return;
    auto transform = std::dynamic_pointer_cast<platform::TranslateTransform>(thumb->RenderTransform());
    // A translation that the thumb already has is used again; any other transform is replaced.
    if (!transform) thumb->SetRenderTransform(transform = Make<platform::TranslateTransform>());
    Size size = ui::FrameworkElementExtensions::GetCurrentSize(*this);
    Point place = ThumbPlace();
    // The offset counts from the centre, so the template has to centre the thumb. On a width of
    // 200, a place of 0.25 gives -50 and 0.5 gives 0.
    transform->SetX(size.width * (std::clamp(place.x, 0.0, 1.0) - 0.5));
    transform->SetY(size.height * (std::clamp(place.y, 0.0, 1.0) - 0.5));
}

// --- Saturation and brightness

DEFINE_PROPERTY(SaturationBrightnessPicker, Hue, 0.0)
DEFINE_PROPERTY(SaturationBrightnessPicker, Saturation, 1.0, Affects::Nothing,
                &SaturationBrightnessPicker::OnSaturationChanged)
DEFINE_PROPERTY(SaturationBrightnessPicker, Brightness, 1.0, Affects::Nothing,
                &SaturationBrightnessPicker::OnBrightnessChanged)

static constexpr double SmallChange = 0.01;
// For the wheel and the Page keys; the arrow keys take the small one.
static constexpr double LargeChange = 0.05;

void SaturationBrightnessPicker::OnSaturationChanged() {
    UpdateThumbPosition();
    saturationChanged.Raise(*this, nullptr);
}

void SaturationBrightnessPicker::OnBrightnessChanged() {
    UpdateThumbPosition();
    brightnessChanged.Raise(*this, nullptr);
}

// Steps past the end stop there: 0.98 and a large step give 1.
void SaturationBrightnessPicker::PickSaturation(double value) {
    ChangeValue(SaturationProperty(), std::clamp(value, 0.0, 1.0));
}

void SaturationBrightnessPicker::PickBrightness(double value) {
    ChangeValue(BrightnessProperty(), std::clamp(value, 0.0, 1.0));
}

// Brightness is 1 at the top, where y is 0. The two values change one after the other, so a
// handler of brightnessChanged still sees the old saturation.
void SaturationBrightnessPicker::Pick(Point place) {
    PickBrightness(1 - place.y);
    PickSaturation(place.x);
}

void SaturationBrightnessPicker::ProcessWheel(int notches) {
    PickBrightness(Brightness() + notches * LargeChange);
}

// A used key returns true even if the value is at its end already and does not move.
bool SaturationBrightnessPicker::ProcessKey(VirtualKey key) {
    switch (key) {
        case VirtualKey::PageUp:
            PickBrightness(Brightness() + LargeChange);
            return true;
        case VirtualKey::PageDown:
            PickBrightness(Brightness() - LargeChange);
            return true;
        case VirtualKey::Up:
            PickBrightness(Brightness() + SmallChange);
            return true;
        case VirtualKey::Down:
            PickBrightness(Brightness() - SmallChange);
            return true;
        case VirtualKey::Left:
            PickSaturation(Saturation() - SmallChange);
            return true;
        case VirtualKey::Right:
            PickSaturation(Saturation() + SmallChange);
            return true;
        case VirtualKey::Home:
            // The top left corner: brightness 1 and saturation 0, which is white.
            Pick({0, 0});
            return true;
        case VirtualKey::End:
            // The bottom right corner: full saturation, but brightness 0, which is black.
            Pick({1, 1});
            return true;
        default:
            return false;
    }
}

// --- Opacity

DEFINE_PROPERTY(AlphaSlider, A, 255, Affects::Nothing, &AlphaSlider::UpdateThumbPosition)

void AlphaSlider::Pick(Point place) {
    // Only the horizontal place counts. Adding 0.5 before the cast rounds to the nearest number:
    // 0.5 gives 127.5 and becomes 128.
    ChangeValue(AProperty(), static_cast<int>(place.x * 255 + 0.5));
}

void AlphaSlider::ProcessWheel(int notches) {
    // Sixteen steps of 16 cover the whole range; the last one is cut off at 0 or 255.
    ChangeValue(AProperty(), std::clamp(A() + notches * 16, 0, 255));
}

bool AlphaSlider::ProcessKey(VirtualKey key) {
    bool isUp = key == VirtualKey::Right || key == VirtualKey::Up || key == VirtualKey::PageUp;
    bool isDown = key == VirtualKey::Left || key == VirtualKey::Down || key == VirtualKey::PageDown;
    bool isLarge = key == VirtualKey::PageUp || key == VirtualKey::PageDown;
    if (key == VirtualKey::Home || key == VirtualKey::End) {
        ChangeValue(AProperty(), key == VirtualKey::Home ? 0 : 255);
        return true;
    }
    // One step for an arrow key, 16 for a Page key: from 10, PageDown would reach -6 and stops at
    // 0.
    if (isUp || isDown) ChangeValue(AProperty(), std::clamp(A() + (isUp ? 1 : -1) * (isLarge ? 16 : 1), 0, 255));
    return isUp || isDown;
}

}  // namespace veltramond::editboxes
