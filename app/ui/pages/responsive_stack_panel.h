#pragma once

#include "veltramond/platform/elements/panel.h"

namespace veltramond::app {

/// Puts its children side by side, all equally wide, where there is room for that, else one below the other.
class ResponsiveStackPanel : public platform::Panel {
    CLASS(ResponsiveStackPanel, platform::Panel)
public:
    /// In more width than this, they stand side by side.
    PROPERTY(double, ThresholdWidth)
    /// Between two children, in either direction.
    PROPERTY(double, SpacerLength)

protected:
    platform::Size MeasureOverride(platform::Size available) override;
    platform::Size ArrangeOverride(platform::Size finalSize) override;

private:
    std::vector<base::Ref<platform::UIElement>> VisibleChildren() const;
    /// Of one child, when they stand side by side.
    double SlotWidth(double width, size_t count) const;
};

}  // namespace veltramond::app
