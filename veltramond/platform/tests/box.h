#pragma once

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/control.h"

#include <functional>

namespace veltramond::platform {

/// An element for tests: it wants a fixed size, fills itself with a colour, and counts what is asked of it.
class Box : public FrameworkElement {
    CLASS(Box, FrameworkElement)
public:
    explicit Box(Size wish = {10, 10}, Color color = Colors::Gray) : wish(wish), color(color) {}

    Size wish;
    Color color;
    int measured = 0;
    int arranged = 0;
    int painted = 0;
    std::function<void()> onMeasure;
    std::function<void()> onArrange;

protected:
    Size MeasureOverride(Size) override {
        ++measured;
        if (onMeasure) onMeasure();
        return wish;
    }
    Size ArrangeOverride(Size finalSize) override {
        ++arranged;
        if (onArrange) onArrange();
        return finalSize;
    }
    void OnRender(DrawingSession& session) override {
        ++painted;
        session.FillRectangle(Rect({}, RenderSize()), color);
    }
    bool HitsOwnContent(Point) const override { return true; }
};

/// A control for tests that can take the focus and keys, and is hit in its whole box.
class KeyBox : public Control {
    CLASS(KeyBox, Control)
public:
    explicit KeyBox(Size wish = {10, 10}) : wish(wish) {}

    Size wish;

protected:
    Size MeasureOverride(Size) override { return wish; }
    bool HitsOwnContent(Point) const override { return true; }
};

}  // namespace veltramond::platform
