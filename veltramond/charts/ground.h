#pragma once

#include "veltramond/charts/names.h"

namespace veltramond::platform {
class Brush;
class DependencyProperty;
class FrameworkElement;
class Style;
}  // namespace veltramond::platform

namespace veltramond::charts {

/// What a chart stands on: the colour behind it, or that of the page. Labels, markers and slices have it at their edges, and
/// seem cut out.
Ref<platform::Brush> FindGround(const platform::FrameworkElement& chart);
/// Nobody tells when another colour lies behind a chart, but then it is painted anew.
bool IsOnGround(const platform::FrameworkElement& chart, const Ref<platform::Brush>& ground);

/// Gives the ground to an element whose style leaves it open.
void ShowGround(platform::FrameworkElement& element, const platform::DependencyProperty& property,
                const Ref<const platform::Style>& style, const Ref<platform::Brush>& ground);

}  // namespace veltramond::charts
