/*
 * Switches a template between two visual states and fits the template's ring into the space inside
 * the padding. The ring is looked up when the template is applied, and arrange sizes it from then
 * on; without a ring, layout still works and that step is skipped.
 */
#include "veltramond/ui/controls/ring_spinner.h"

#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/controls/ring_slice.h"

#include <algorithm>
#include <cmath>

namespace veltramond::ui {

using platform::Affects;

DEFINE_PROPERTY(RingSpinner, IsSpinning, false, Affects::Nothing, &RingSpinner::OnIsSpinningChanged)
DEFINE_PROPERTY(RingSpinner, LineCap, platform::PenLineCap::Round)
DEFINE_READ_ONLY_PROPERTY(RingSpinner, Radius, 8.0)

void RingSpinner::OnApplyTemplate() {
    Control::OnApplyTemplate();
    ringSlice = GetTemplateChild<RingSlice>(u"PART_RingSlice");
    // A rotate transform from the template is kept; anything else is replaced by a new one.
    if (ringSlice && !base::As<platform::RotateTransform>(ringSlice->RenderTransform().get())) {
        ringSlice->SetRenderTransform(Make<platform::RotateTransform>());
    }
    // A fresh template goes straight to the state that IsSpinning asks for, without a transition.
    UpdateVisualState(false);
}

void RingSpinner::UpdateVisualState(bool useTransitions) {
    platform::VisualStateManager::GoToState(*this, IsSpinning() ? u"Clockwise" : u"Stopped", useTransitions);
}

Size RingSpinner::MeasureOverride(Size available) {
    Control::MeasureOverride(available);
    constexpr double Otherwise = 16;
    // A finite width decides, whatever the height: 30 by 20 asks for 30 by 30.
    double side = std::isfinite(available.width)    ? available.width
                  : std::isfinite(available.height) ? available.height
                                                    : Otherwise;
    return {side, side};
}

Size RingSpinner::ArrangeOverride(Size finalSize) {
    Control::ArrangeOverride(finalSize);
    if (ringSlice) {
        Size room = Padding().Inside(finalSize);
        // The shorter side counts: room of 40 by 30 gives a radius of 15.
        ringSlice->SetRadius(std::min(room.width, room.height) / 2);
    }
    return finalSize;
}

}  // namespace veltramond::ui
