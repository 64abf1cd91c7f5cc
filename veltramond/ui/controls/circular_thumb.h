#pragma once

#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/input/input_adapter.h"
#include "veltramond/ui/names.h"

#include <memory>

namespace veltramond::ui {

/// The round grip of a radial slider. Template part: "PART_Arrow", which points to ArrowAngle.
class CircularThumb : public platform::Interactive<platform::Control> {
    CLASS(CircularThumb, platform::Control)
public:
    PROPERTY(double, ArrowAngle)
    PROPERTY(Ref<platform::Brush>, PressedBackground)
    READ_ONLY_PROPERTY(bool, IsDragging)

    /// From now on the thumb hears all of the pointer, as if it had been pressed itself.
    void StartDrag(const InputPointerEventArgs& arguments);

    /// Turns an element that stands at the top of a round control about that control's centre.
    static void Rotate(platform::UIElement& element, const platform::FrameworkElement& control, double angle);

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    std::u16string CommonState() const override;

private:
    void UpdateArrowPosition();
    void SetIsDragging(bool value);

    std::unique_ptr<InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
    Ref<platform::UIElement> arrow;
};

}  // namespace veltramond::ui
