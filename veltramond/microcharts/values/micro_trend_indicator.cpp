/*
 * Compares a value with its origin and puts the control into the visual state for higher, lower or
 * the same. The comparison runs when either number changes and when a template is applied.
 */
#include "veltramond/microcharts/values/micro_trend_indicator.h"

#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/data/double_extensions.h"

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroTrendIndicator, Value, 0.0, Affects::Nothing, &MicroTrendIndicator::UpdateVisualState)
DEFINE_PROPERTY(MicroTrendIndicator, OriginValue, 0.0, Affects::Nothing, &MicroTrendIndicator::UpdateVisualState)
DEFINE_PROPERTY(MicroTrendIndicator, HigherTemplate, nullptr)
DEFINE_PROPERTY(MicroTrendIndicator, LowerTemplate, nullptr)
DEFINE_PROPERTY(MicroTrendIndicator, NeutralTemplate, nullptr)

void MicroTrendIndicator::OnApplyTemplate() {
    Control::OnApplyTemplate();
    UpdateVisualState();
}

void MicroTrendIndicator::UpdateVisualState() {
    // Near equality is tested first, so that a tiny rounding difference does not count as a trend.
    // Lower takes whatever is neither equal nor greater.
    bool isSame = ui::DoubleExtensions::IsEffectivelyEqual(Value(), OriginValue());
    const auto* state = isSame ? u"Neutral" : Value() > OriginValue() ? u"Higher" : u"Lower";
    platform::VisualStateManager::GoToState(*this, state, true);
}

}  // namespace veltramond::microcharts
