/*
 * Keeps the shapes of a plot on a panel and hands them out again for the next. The first usedCount
 * shapes belong to the current plot; Find takes one from the rest or makes a new one, and Place
 * resets its look. When a Drawing ends, RemoveRest discards what was not taken. Shapes can be
 * added only while there is a panel.
 */
#include "veltramond/microcharts/primitives/plot_surface.h"

#include "veltramond/microcharts/primitives/micro_chart_canvas.h"
#include "veltramond/microcharts/primitives/micro_chart_marker.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/markup/style.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

void PlotSurface::SetPanel(Ref<platform::Panel> value) {
    // With none in use, RemoveRest takes all shapes off the old panel, so it has to run before the
    // panel is replaced.
    usedCount = 0;
    RemoveRest();
    panel = std::move(value);
}

Size PlotSurface::RoomSize() const {
    if (!panel) return {};
    Size size = panel->RenderSize();
    return {std::floor(size.width), std::floor(size.height)};
}

platform::FrameworkElement& PlotSurface::Find(const std::type_info& type, Maker make) {
    // Compares exact types, as Add casts to the type it asked for.
    auto isFree = [&](const auto& shape) { return typeid(*shape) == type; };
    auto place = std::find_if(shapes.begin() + usedCount, shapes.end(), isFree);
    if (place == shapes.end()) {
        auto element = make();
        panel->Children().Add(element);
        place = shapes.insert(place, std::move(element));
    }
    // Moves the shape to the end of the used part, where the raised count then covers it.
    std::iter_swap(shapes.begin() + usedCount, place);
    return *shapes[usedCount++];
}

platform::FrameworkElement& PlotSurface::Place(platform::FrameworkElement& element, const Ref<const platform::Style>& style,
                                               int layer) {
    constexpr int MaximumCount = 1'000'000;
    // Find has already counted this shape: the fifth one in layer 2 gets 2,000,005. Layers stay
    // apart up to a million shapes.
    platform::Canvas::SetZIndex(element, layer * MaximumCount + static_cast<int>(usedCount));
    element.SetStyle(style);
    // What the last plot set beside its style.
    using platform::Shape;
    // Values set on the element itself would win over the new style.
    for (const auto* property : {&Shape::FillProperty(), &Shape::StrokeProperty(), &Shape::StrokeThicknessProperty()}) {
        element.ClearValue(*property);
    }
    return element;
}

void PlotSurface::AddMarker(Point pixel, const Ref<const platform::Style>& style, int layer) {
    auto& marker = Place(Find(typeid(MicroChartMarker), &MakeElement<MicroChartMarker>), style, layer);
    Size room = RoomSize();
    marker.SetMaxWidth(room.width);
    marker.SetMaxHeight(room.height);
    auto startOf = [](double middle, double length, double end) {
        // An automatic width is NaN and counts as 0. With a length of 5 and an end of 99, a middle
        // of 50 starts at 48, one of 99 at 94, and one of 0 at 0.
        length = std::isnan(length) ? 0 : std::min(length, end);
        return std::max(0.0, std::min(std::ceil(middle - length / 2), std::floor(end - length)));
    };
    MoveTo(marker, {startOf(pixel.x, marker.Width(), room.width), startOf(pixel.y, marker.Height(), room.height)});
}

void PlotSurface::MoveTo(platform::FrameworkElement& element, Point topLeft) {
    if (dynamic_cast<MicroChartCanvas*>(panel.get())) {
        element.SetHorizontalAlignment(platform::HorizontalAlignment::Left);
        element.SetVerticalAlignment(platform::VerticalAlignment::Top);
        MicroChartCanvas::SetX(element, topLeft.x);
        MicroChartCanvas::SetY(element, topLeft.y);
    } else {
        platform::Canvas::SetLeft(element, topLeft.x);
        platform::Canvas::SetTop(element, topLeft.y);
    }
}

void PlotSurface::RemoveRest() {
    while (shapes.size() > usedCount) {
        panel->Children().Remove(*shapes.back());
        shapes.pop_back();
    }
}

}  // namespace veltramond::microcharts
