/*
 * Puts one child into the visual tree, with no field of its own for it, and takes its look from
 * properties. Layout and painting read these anew on each pass, so nothing has to be kept in step.
 */
#pragma once

#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

class Brush;

/// Draws a frame and a ground around one element.
class Border : public FrameworkElement {
    CLASS(Border, FrameworkElement)
public:
    Ref<UIElement> Child() const;
    // Null takes the present child out and leaves none.
    void SetChild(Ref<UIElement> child);

    PROPERTY(Ref<Brush>, Background)
    PROPERTY(Ref<Brush>, BorderBrush)
    PROPERTY(Thickness, BorderThickness)
    PROPERTY(platform::CornerRadius, CornerRadius)
    PROPERTY(Thickness, Padding)

protected:
    bool IsParentOfChildren() const override { return true; }
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(DrawingSession& session) override;
    bool HitsOwnContent(Point) const override;
};

}  // namespace veltramond::platform
