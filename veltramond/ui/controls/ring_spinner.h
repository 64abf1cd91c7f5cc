/*
 * Declares a control that holds on to one ring from its template, sizes it during arrange and
 * turns a change of its flag into a change of visual state.
 */
#pragma once

#include "veltramond/platform/drawing/stroke_style.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

class RingSlice;

/// Turns while something takes time. Template part: "PART_RingSlice". Visual states: "Clockwise", "Stopped".
class RingSpinner : public platform::Control {
    CLASS(RingSpinner, platform::Control)
public:
    PROPERTY(bool, IsSpinning)
    PROPERTY(platform::PenLineCap, LineCap)
    READ_ONLY_PROPERTY(double, Radius)

protected:
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    // Allows transitions, unlike the first update after a template is applied.
    void OnIsSpinningChanged() { UpdateVisualState(true); }
    void UpdateVisualState(bool useTransitions);

    // Null until a template is applied, so it is checked before use.
    Ref<RingSlice> ringSlice;
};

}  // namespace veltramond::ui
