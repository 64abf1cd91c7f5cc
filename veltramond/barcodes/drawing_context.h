#pragma once

#include "veltramond/barcodes/names.h"

#include <map>

namespace veltramond::platform {
class Brush;
class Canvas;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::barcodes {

class SymbolShape;

/// Draws one symbol into a canvas, which it empties first. Places and lengths are those of zoom 1.
class DrawingContext {
public:
    /// The size is that of the whole symbol as it is drawn. All lengths across the symbol come from that of its modules,
    /// which cover whole pixels at the scale.
    DrawingContext(platform::Canvas& canvas, Size size, double zoomLevel, double module, double scale);

    void FillRectangle(const Ref<platform::Brush>& brush, const Rect& rect);
    void DrawText(const Ref<platform::TextBlock>& textBlock, Point position);

private:
    platform::Canvas& canvas;
    Size size;
    double zoomLevel;
    double module;
    double scale;
    std::map<Ref<platform::Brush>, Ref<SymbolShape>> shapes;
};

}  // namespace veltramond::barcodes
