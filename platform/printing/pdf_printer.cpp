/*
 * Prints a document into a PDF held in memory. One painter stays active on the writer for the
 * whole file, and each drawing session gets a page device that leads back to that painter. The
 * bytes are read only after the painter has ended.
 */
#include "platform/printing/pdf_printer.h"

#include "platform/native/desktop.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>
#include <utility>

namespace veltramond::platform {
namespace {

constexpr int Dpi = 600;
constexpr double PixelsPerInch = 96;

/// The page that is being printed. A session of its own may begin and end on it, while one painter writes the whole file.
class Page final : public QPaintDevice {
public:
    Page(QPdfWriter& file, QPainter& painter) : file(file), painter(painter) {}

    QPaintEngine* paintEngine() const override { return painter.paintEngine(); }

protected:
    // QPainter asks for this when it begins on a device. The answer makes a session's painter draw
    // through the one already active, since the writer cannot have a second painter beside it.
    QPainter* sharedPainter() const override { return &painter; }
    int metric(PaintDeviceMetric metric) const override {
        switch (metric) {
            case PdmWidth:
                return file.width();
            case PdmHeight:
                return file.height();
            case PdmWidthMM:
                return file.widthMM();
            case PdmHeightMM:
                return file.heightMM();
            case PdmDpiX:
            case PdmDpiY:
            case PdmPhysicalDpiX:
            case PdmPhysicalDpiY:
                return Dpi;
            default:
                return QPaintDevice::metric(metric);
        }
    }

private:
    QPdfWriter& file;
    QPainter& painter;
};

}  // namespace

std::string PrintToPdf(CanvasPrintDocument& document, const PrintTaskOptions& options) {
    Desktop::Start();
    // This is 72 / 96 = 0.75, so a page of 816 by 1056 pixels becomes 612 by 792 points.
    constexpr double PointsPerPixel = 72 / PixelsPerInch;
    Size paper = options.GetPageDescription(1).pageSize;
    QBuffer content;
    content.open(QIODevice::WriteOnly);
    QPdfWriter file(&content);
    file.setResolution(Dpi);
    file.setPageSize(QPageSize(QSizeF(paper.width * PointsPerPixel, paper.height * PointsPerPixel), QPageSize::Point, {},
                               QPageSize::ExactMatch));
    file.setPageMargins({});

    QPainter painter(&file);
    Page page(file, painter);
    document.ChangeOptions(options);
    bool isFirst = true;
    document.PrintPages([&] {
        // Beginning the painter has already opened the first page, so newPage waits for the second
        // call; otherwise the file would start with a blank page.
        if (!std::exchange(isFirst, false)) file.newPage();
        // The scale is 600 / 96 = 6.25 dots of the file to a pixel.
        return DrawingSession(page, Dpi / PixelsPerInch);
    });
    // Ending the painter writes the rest of the PDF; before that the buffer holds an incomplete
    // file.
    painter.end();
    return content.data().toStdString();
}

}  // namespace veltramond::platform
