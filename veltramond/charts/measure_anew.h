#pragma once

#include "veltramond/platform/elements/ui_element.h"

namespace veltramond::charts {

/// The size that an element wants now. Measure alone would answer as before where only something deep inside has changed;
/// another offer than the last one reaches all the way down.
inline platform::Size MeasureAnew(platform::UIElement& element,
                                  platform::Size available = {platform::Infinity, platform::Infinity}) {
    constexpr double Ample = 1e6;
    element.Measure({Ample, Ample});
    element.Measure(available);
    return element.DesiredSize();
}

}  // namespace veltramond::charts
