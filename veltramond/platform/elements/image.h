/*
 * Declares an element that takes its size from its source and draws it there.
 */
#pragma once

#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

class ImageSource;

/// Shows a picture in its own size.
class Image : public FrameworkElement {
    CLASS(Image, FrameworkElement)
public:
    PROPERTY(Ref<ImageSource>, Source)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(DrawingSession& session) override;
    // Every point within the render bounds counts, whatever the picture shows there.
    bool HitsOwnContent(Point) const override { return true; }
};

}  // namespace veltramond::platform
