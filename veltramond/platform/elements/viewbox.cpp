/*
 * Shows a child at its own proportions by painting it through a scale. The child sits in an inner
 * border that is measured without limits, so its desired size is its natural one. Measure and
 * arrange each derive the scale from that size.
 */
#include "veltramond/platform/elements/viewbox.h"

#include "veltramond/platform/elements/transform.h"

#include <algorithm>
#include <cmath>

namespace veltramond::platform {

DEFINE_PROPERTY(Viewbox, Child, nullptr, Affects::Measure, &Viewbox::OnChildChanged)

void Viewbox::OnConstructed() {
    FrameworkElement::OnConstructed();
    scaled = Make<Border>();
    transform = Make<ScaleTransform>();
    scaled->SetRenderTransform(transform);
    InsertVisualChild(0, scaled);
}

void Viewbox::OnChildChanged() {
    scaled->SetChild(Child());
}

double Viewbox::ScaleFor(Size room) const {
    Size child = scaled->DesiredSize();
    if (child.width <= 0 || child.height <= 0) return 1;
    double scale = std::min(room.width / child.width, room.height / child.height);
    // Unlimited room both ways gives infinity, so the child keeps its natural size.
    return std::isfinite(scale) ? scale : 1;
}

Size Viewbox::MeasureOverride(Size available) {
    scaled->Measure({Infinity, Infinity});
    double scale = ScaleFor(available);
    return {scaled->DesiredSize().width * scale, scaled->DesiredSize().height * scale};
}

Size Viewbox::ArrangeOverride(Size finalSize) {
    double scale = ScaleFor(finalSize);
    Size child = scaled->DesiredSize();
    transform->SetScaleX(scale);
    transform->SetScaleY(scale);
    // The slot stays unscaled, since the transform enlarges it: a 50 by 50 child in 200 by 100
    // gets scale 2 and offset 50, 0.
    scaled->Arrange({(finalSize.width - child.width * scale) / 2, (finalSize.height - child.height * scale) / 2, child.width,
                     child.height});
    return finalSize;
}

}  // namespace veltramond::platform
