/*
 * Measures and paints a grid of squares with a quiet zone around it. Derived classes pass the grid
 * to SetGridData, which also invalidates the symbol. Measuring and painting take the side of a
 * square from Cell and the zoom from DrawnZoom, and must go on sharing them so that the drawing
 * fits the measured size.
 */
#include "veltramond/barcodes/qr/grid2d_bar_code_symbology.h"

#include "veltramond/barcodes/drawing_context.h"
#include "veltramond/platform/drawing/brush.h"

#include <algorithm>

namespace veltramond::barcodes {

DEFINE_PROPERTY(Grid2DBarCodeSymbology, CellSize, 5, Affects::Measure)
DEFINE_PROPERTY(Grid2DBarCodeSymbology, QuietZoneThickness, {}, Affects::Measure)

void Grid2DBarCodeSymbology::SetGridData(std::optional<ModuleGrid> value) {
    gridData = std::move(value);
    InvalidateSymbol();
}

Size Grid2DBarCodeSymbology::MeasureDesiredSize(Size) const {
    if (!gridData) return {};
    double zoom = DrawnZoom(Cell());
    auto quietZone = QuietZoneThickness();
    // A negative quiet zone may shrink the symbol, but not below nothing.
    return {std::max(0.0, gridData->Columns() * Cell() + quietZone.Horizontal()) * zoom,
            std::max(0.0, gridData->Rows() * Cell() + quietZone.Vertical()) * zoom};
}

void Grid2DBarCodeSymbology::Render(platform::Canvas& canvas, const Rect& bounds) const {
    double cell = Cell();
    double zoom = DrawnZoom(cell);
    DrawingContext context(canvas, bounds.Size(), zoom, cell, DeviceScale());
    if (auto background = Background()) {
        // The bounds are in zoomed units, as MeasureDesiredSize returns them, while the context
        // takes lengths of zoom 1.
        context.FillRectangle(background, {bounds.x, bounds.y, bounds.width / zoom, bounds.height / zoom});
    }
    if (!gridData) return;

    Ref<platform::Brush> foreground = Foreground();
    if (!foreground) foreground = Make<platform::SolidColorBrush>(platform::Colors::Black);
    Point start(bounds.x + QuietZoneThickness().left, bounds.y + QuietZoneThickness().top);
    for (int y = 0; y < gridData->Rows(); ++y) {
        for (int x = 0; x < gridData->Columns(); ++x) {
            // Dark neighbours in a row become one rectangle: squares 2, 3 and 4 give one that is
            // three cells wide. The inner loop stops at a light square or the end of the row, so
            // the outer step skips nothing dark.
            int runStart = x;
            while (x < gridData->Columns() && gridData->IsDark(x, y)) ++x;
            if (x == runStart) continue;
            context.FillRectangle(foreground, {start.x + runStart * cell, start.y + y * cell, (x - runStart) * cell, cell});
        }
    }
}

}  // namespace veltramond::barcodes
