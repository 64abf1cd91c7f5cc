#pragma once

#include "veltramond/platform/elements/border.h"

namespace veltramond::platform {

class ScaleTransform;

/// Shows its child as large as it fits, with its own proportions.
class Viewbox : public FrameworkElement {
    CLASS(Viewbox, FrameworkElement)
public:
    PROPERTY(Ref<UIElement>, Child)

protected:
    void OnConstructed() override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void OnChildChanged();
    /// How much larger than it wants to be the child is shown.
    double ScaleFor(Size room) const;

    Ref<Border> scaled;
    Ref<ScaleTransform> transform;
};

}  // namespace veltramond::platform
