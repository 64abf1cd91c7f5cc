#pragma once

#include "veltramond/charts/names.h"

#include <vector>

namespace veltramond::platform {
class Panel;
class UIElement;
}  // namespace veltramond::platform

namespace veltramond::charts {

/// Puts what a chart is made of (series, axes, ranges) into its tree, where styles, data contexts and names reach it. The
/// panel takes no room, and holds nothing else.
void SetLogicalChildren(platform::Panel& panel, const std::vector<Ref<platform::UIElement>>& children);

}  // namespace veltramond::charts
