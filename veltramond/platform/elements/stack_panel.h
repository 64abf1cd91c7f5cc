#pragma once

#include "veltramond/platform/elements/panel.h"

namespace veltramond::platform {

enum class Orientation { Vertical = 0, Horizontal = 1 };

/// Puts its children in one row or column, each as long as it wants.
class StackPanel : public Panel {
    CLASS(StackPanel, Panel)
public:
    PROPERTY(platform::Orientation, Orientation)
    PROPERTY(double, Spacing)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::Orientation, u"Orientation", {u"Vertical", 0}, {u"Horizontal", 1})
