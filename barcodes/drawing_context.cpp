#include "barcodes/drawing_context.h"

#include "platform/drawing/drawing_session.h"
#include "platform/elements/canvas.h"
#include "platform/elements/shapes.h"
#include "platform/elements/text_block.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace veltramond::barcodes {

/// All rectangles of a symbol that have one brush. Each is filled by itself: as one path they would take a hundred times as
/// long.
class SymbolShape : public platform::Shape {
    CLASS(SymbolShape, platform::Shape)
public:
    explicit SymbolShape(double module) : module(module) {}

    void Add(const Rect& rect) { rects.push_back(rect); }

protected:
    platform::CanvasGeometry Outline(Size size) const override {
        return platform::CanvasGeometry::Rectangle(Rect({}, size));
    }

    void OnRender(platform::DrawingSession& session) override {
        KeepWidthsEqual(session);
        for (const Rect& rect : rects) session.FillRectangle(rect, Fill());
    }

private:
    /// On the screen that the symbol was made for, a module covers whole pixels. On paper, and where the symbol is enlarged,
    /// it covers as many as fit.
    void KeepWidthsEqual(platform::DrawingSession& session) const {
        platform::Matrix3x2 place = session.Transform();
        if (place.m12 != 0 || place.m21 != 0 || place.m11 != place.m22 || place.m11 <= 0) return;
        double pixels = module * place.m11 * session.Scale();
        constexpr double RoundingError = 1e-6;
        double share = pixels < 1 ? 1 : std::floor(pixels + RoundingError) / pixels;
        auto start = [&](double begin, double length) {
            return std::round((begin + length * place.m11 * (1 - share) / 2) * session.Scale()) / session.Scale();
        };
        session.SetTransform(
            platform::Matrix3x2::Scale(place.m11 * share, place.m11 * share) *
            platform::Matrix3x2::Translation(start(place.m31, RenderSize().width), start(place.m32, RenderSize().height)));
    }

    std::vector<Rect> rects;
    double module;
};

DrawingContext::DrawingContext(platform::Canvas& canvas, Size size, double zoomLevel, double module)
    : canvas(canvas), size(size), zoomLevel(zoomLevel), module(module) {
    canvas.Children().Clear();
}

void DrawingContext::FillRectangle(const Ref<platform::Brush>& brush, const Rect& rect) {
    auto& shape = shapes[brush];
    if (!shape) {
        shape = Make<SymbolShape>(module * zoomLevel);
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
