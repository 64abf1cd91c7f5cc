#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/control.h"

namespace veltramond::platform {
class DataTemplate;
}

namespace veltramond::microcharts {

/// Tells whether a value is higher than another one, lower, or the same. Visual states: Higher, Lower, Neutral.
class MicroTrendIndicator : public platform::Control {
    CLASS(MicroTrendIndicator, platform::Control)
public:
    using DependencyObject::SetValue;
    PROPERTY(double, Value)
    PROPERTY(double, OriginValue)
    // For the template
    PROPERTY(Ref<platform::DataTemplate>, HigherTemplate)
    PROPERTY(Ref<platform::DataTemplate>, LowerTemplate)
    PROPERTY(Ref<platform::DataTemplate>, NeutralTemplate)

protected:
    void OnApplyTemplate() override;

private:
    void UpdateVisualState();
};

}  // namespace veltramond::microcharts
