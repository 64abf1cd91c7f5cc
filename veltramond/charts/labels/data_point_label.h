#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/elements/control.h"

#include <string>

namespace veltramond::charts {

/// The text at one data point.
class DataPointLabel : public platform::Control {
    CLASS(DataPointLabel, platform::Control)
public:
    PROPERTY(std::u16string, Text)
    /// The colour of the series, for templates that want it.
    PROPERTY(Ref<platform::Brush>, SeriesDefaultBrush)
};

}  // namespace veltramond::charts
