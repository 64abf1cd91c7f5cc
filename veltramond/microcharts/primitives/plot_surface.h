#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/panel.h"

#include <typeinfo>
#include <vector>

namespace veltramond::microcharts {

/// Puts the shapes of one plot on a panel, in layers. The next plot uses them again: most of them only take another form.
class PlotSurface {
public:
    /// Null before there is a template.
    const Ref<platform::Panel>& Panel() const { return panel; }
    void SetPanel(Ref<platform::Panel> value);
    /// In whole pixels.
    Size RoomSize() const;

    /// One plot. At its end, the shapes that it did not need any more are gone.
    class Drawing {
    public:
        explicit Drawing(PlotSurface& surface) : surface(surface) { surface.usedCount = 0; }
        ~Drawing() { surface.RemoveRest(); }
        Drawing(const Drawing&) = delete;

    private:
        PlotSurface& surface;
    };

    /// A PlotPath or PlotBars. Higher layers lie above lower ones, and later shapes above earlier ones.
    template <class Shape>
    Shape& Add(const Ref<const platform::Style>& style, int layer) {
        return static_cast<Shape&>(Place(Find(typeid(Shape), &MakeElement<Shape>), style, layer));
    }
    /// With its middle on the pixel, but never beyond the edge.
    void AddMarker(Point pixel, const Ref<const platform::Style>& style, int layer);
    /// For elements that a plot puts on the panel itself.
    void MoveTo(platform::FrameworkElement& element, Point topLeft);

private:
    using Maker = Ref<platform::FrameworkElement> (*)();
    template <class Element>
    static Ref<platform::FrameworkElement> MakeElement() {
        return Make<Element>();
    }

    platform::FrameworkElement& Find(const std::type_info& type, Maker make);
    platform::FrameworkElement& Place(platform::FrameworkElement& element, const Ref<const platform::Style>& style,
                                      int layer);
    void RemoveRest();

    Ref<platform::Panel> panel;
    std::vector<Ref<platform::FrameworkElement>> shapes;  // first those of this plot, then those left from the last one
    size_t usedCount = 0;
};

}  // namespace veltramond::microcharts
