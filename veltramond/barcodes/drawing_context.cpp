#include "veltramond/barcodes/drawing_context.h"

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/text_block.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace veltramond::barcodes {

/// All rectangles of a symbol that have one brush.
class SymbolShape : public platform::Shape {
    CLASS(SymbolShape, platform::Shape)
public:
    SymbolShape(double module, double scale) : module(module), scale(scale) {}

    void Add(const Rect& rect) { rects.push_back(rect); }

protected:
    platform::CanvasGeometry Outline(Size size) const override {
        return platform::CanvasGeometry::Rectangle(Rect({}, size));
    }

    void OnRender(platform::DrawingSession& session) override {
        bool areOnPixels = KeepWidthsEqual(session);
        // Filled one by one, which is a hundred times as fast. Where edges are smoothed, a light seam would show between
        // neighbours: in turned symbols, and on paper, since nobody knows the pixels of the one who looks at a file.
        if (areOnPixels && session.Scale() == scale) {
            for (const Rect& rect : rects) session.FillRectangle(rect, Fill());
            return;
        }
        platform::CanvasPathBuilder outline;
        outline.SetFillRule(platform::FillRule::Nonzero);
        for (const Rect& rect : rects) outline.AddGeometry(platform::CanvasGeometry::Rectangle(rect));
        session.FillGeometry(outline.Build(), {}, Fill());
    }

private:
    /// On the screen that the symbol was made for, a module covers whole pixels. On paper, and where the symbol is enlarged,
    /// it covers as many as fit. So it does after quarter turns; others have no pixels to keep to. Answers whether all edges
    /// lie between pixels now.
    bool KeepWidthsEqual(platform::DrawingSession& session) const {
        constexpr double RoundingError = 1e-6;
        platform::Matrix3x2 place = session.Transform();
        double zoom = std::hypot(place.m11, place.m12);
        platform::Matrix3x2 turn;
        for (auto part :
             {&platform::Matrix3x2::m11, &platform::Matrix3x2::m12, &platform::Matrix3x2::m21, &platform::Matrix3x2::m22}) {
            turn.*part = std::round(place.*part / zoom);
            if (!(std::abs(place.*part / zoom - turn.*part) < RoundingError)) return false;
        }

        double pixels = module * zoom * session.Scale();
        if (pixels >= 1) zoom *= std::floor(pixels + RoundingError) / pixels;
        // The middle stays where it is, as far as whole pixels allow.
        Point middle(RenderSize().width / 2, RenderSize().height / 2);
        platform::Matrix3x2 next = platform::Matrix3x2::Scale(zoom, zoom) * turn;
        Point way = place.Transform(middle) - next.Transform(middle);
        next.m31 = std::round(way.x * session.Scale()) / session.Scale();
        next.m32 = std::round(way.y * session.Scale()) / session.Scale();
        session.SetTransform(next);
        return pixels >= 1;
    }

    std::vector<Rect> rects;
    double module;
    double scale;  // of the screen that it was made for
};

DrawingContext::DrawingContext(platform::Canvas& canvas, Size size, double zoomLevel, double module, double scale)
    : canvas(canvas), size(size), zoomLevel(zoomLevel), module(module), scale(scale) {
    canvas.Children().Clear();
}

void DrawingContext::FillRectangle(const Ref<platform::Brush>& brush, const Rect& rect) {
    auto& shape = shapes[brush];
    if (!shape) {
        shape = Make<SymbolShape>(module * zoomLevel, scale);
        shape->SetFill(brush);
        shape->SetWidth(size.width);
        shape->SetHeight(size.height);
        canvas.Children().Add(shape);
    }
    shape->Add({rect.x * zoomLevel, rect.y * zoomLevel, rect.width * zoomLevel, rect.height * zoomLevel});
}

void DrawingContext::DrawText(const Ref<platform::TextBlock>& textBlock, Point position) {
    platform::Canvas::SetLeft(*textBlock, position.x * zoomLevel);
    platform::Canvas::SetTop(*textBlock, position.y * zoomLevel);
    canvas.Children().Add(textBlock);
}

}  // namespace veltramond::barcodes
