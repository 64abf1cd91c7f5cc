#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/ui/input/input_adapter.h"
#include "veltramond/ui/input/wheel_notches.h"

#include <memory>
#include <vector>

namespace veltramond::ui {
class CircularThumb;
class RadialSlider;
}  // namespace veltramond::ui

namespace veltramond::editboxes {

class HueRing;

/// A ring to pick a hue from, in degrees, around its content. Template parts: "PART_HueRing", "PART_Slider".
class RadialHuePicker : public platform::ContentControl {
    CLASS(RadialHuePicker, platform::ContentControl)
public:
    PROPERTY(double, Hue)
    PROPERTY(double, Radius)
    /// Runs along the middle of the ring.
    READ_ONLY_PROPERTY(double, SliderRadius)

    Event<RadialHuePicker&, std::nullptr_t>& HueChanged() { return hueChanged; }

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;

private:
    void UpdateSize();
    bool IsInRing(Point point) const;

    std::unique_ptr<ui::InputAdapter> adapter;
    Subscription pressed;
    Ref<HueRing> hueRing;
    Ref<ui::RadialSlider> slider;
    Event<RadialHuePicker&, std::nullptr_t> hueChanged;
};

/// A surface with a thumb that goes where somebody presses, and follows the pointer from there. Template part: "PART_Thumb",
/// in the middle.
class ThumbSurface : public platform::Control {
    CLASS(ThumbSurface, platform::Control)
protected:
    /// Where the thumb stands, in parts of the surface.
    virtual Point ThumbPlace() const = 0;
    virtual void Pick(Point place) = 0;
    virtual void ProcessWheel(int notches) = 0;
    /// Answers whether the key is used.
    virtual bool ProcessKey(platform::VirtualKey key) = 0;
    void UpdateThumbPosition();

    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;

private:
    void ProcessThumbMove(const ui::InputPointerEventArgs& arguments);

    std::unique_ptr<ui::InputAdapter> adapter;
    ui::WheelNotches wheel;
    std::unique_ptr<ui::InputAdapter> thumbAdapter;
    std::vector<Subscription> subscriptions;
    std::vector<Subscription> thumbSubscriptions;
    Ref<ui::CircularThumb> thumb;
};

/// Picks from the colours of one hue: the saturation grows to the right and the brightness to the top, both from 0 to 1.
class SaturationBrightnessPicker : public ThumbSurface {
    CLASS(SaturationBrightnessPicker, ThumbSurface)
public:
    PROPERTY(double, Hue)
    PROPERTY(double, Saturation)
    PROPERTY(double, Brightness)

    Event<SaturationBrightnessPicker&, std::nullptr_t>& SaturationChanged() { return saturationChanged; }
    Event<SaturationBrightnessPicker&, std::nullptr_t>& BrightnessChanged() { return brightnessChanged; }

protected:
    Point ThumbPlace() const override { return {Saturation(), 1 - Brightness()}; }
    void Pick(Point place) override;
    void ProcessWheel(int notches) override;
    bool ProcessKey(platform::VirtualKey key) override;

private:
    void OnSaturationChanged();
    void OnBrightnessChanged();
    void PickSaturation(double value);
    void PickBrightness(double value);

    Event<SaturationBrightnessPicker&, std::nullptr_t> saturationChanged, brightnessChanged;
};

/// Picks an opacity from 0 to 255, on a background that shows them.
class AlphaSlider : public ThumbSurface {
    CLASS(AlphaSlider, ThumbSurface)
public:
    PROPERTY(int, A)

protected:
    Point ThumbPlace() const override { return {A() / 255.0, 0.5}; }
    void Pick(Point place) override;
    void ProcessWheel(int notches) override;
    bool ProcessKey(platform::VirtualKey key) override;
};

}  // namespace veltramond::editboxes
