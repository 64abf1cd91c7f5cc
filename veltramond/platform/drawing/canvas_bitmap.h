#pragma once

#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/property_metadata.h"

#include <memory>
#include <span>
#include <string>

class QImage;

namespace veltramond::platform {

class DrawingSession;

/// A picture. It has as many pixels as its DPI ask for: 96 mean one per device-independent pixel.
class CanvasBitmap : public Object {
    CLASS(CanvasBitmap, Object)
public:
    /// The bytes of a PNG, GIF or JPEG file; null when they are none.
    static Ref<CanvasBitmap> Load(std::span<const std::byte> file);

    explicit CanvasBitmap(const QImage& image, double dpi = 96);
    ~CanvasBitmap() override;

    platform::Size Size() const;
    double Dpi() const { return dpi; }
    int PixelWidth() const;
    int PixelHeight() const;
    Color PixelAt(int x, int y) const;
    /// Writes a PNG file. False when that failed.
    bool Save(const std::string& path) const;

    const QImage& Image() const { return *image; }

protected:
    std::unique_ptr<QImage> image;

private:
    double dpi;
};

/// A picture that can be drawn on. It starts transparent.
class CanvasRenderTarget : public CanvasBitmap {
    CLASS(CanvasRenderTarget, CanvasBitmap)
public:
    CanvasRenderTarget(platform::Size size, double dpi = 96);

    /// What is drawn shows once the session has ended. With areas, drawing reaches only these.
    DrawingSession CreateDrawingSession(std::span<const Rect> areas = {});
};

}  // namespace veltramond::platform
