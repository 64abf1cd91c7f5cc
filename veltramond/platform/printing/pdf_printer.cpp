/*
 * Draws a document's pages into a PDF held in memory and returns its bytes. A single painter spans
 * the whole file, and each page gets a drawing session on it. PrintToPdf has the owner draw
 * everything in one Print event. PrintToPdfAsync asks for page after page through the Preview
 * event, gives the thread back between pieces, and starts a fresh file when the document reports a
 * change.
 */
#include "veltramond/platform/printing/pdf_printer.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/platform/windows/view_context.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>
#include <chrono>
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
    // A QPainter that begins on this device joins the file's painter, so ending a session does not
    // end the PDF.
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

/// Grows by one page after the other.
class PdfFile {
public:
    explicit PdfFile(const PrintTaskOptions& options) : file(Open(content)) {
        // 72 / 96 = 0.75 points for each pixel: paper 816 pixels wide becomes 612 points.
        constexpr double PointsPerPixel = 72 / PixelsPerInch;
        Size paper = options.GetPageDescription(1).pageSize;
        file.setResolution(Dpi);
        file.setPageSize(QPageSize(QSizeF(paper.width * PointsPerPixel, paper.height * PointsPerPixel), QPageSize::Point, {},
                                   QPageSize::ExactMatch));
        file.setPageMargins({});
        painter.begin(&file);
    }

    /// The session of the page before must have ended.
    DrawingSession BeginPage() {
        // The writer already has its first page when the painter begins; newPage there would leave
        // an empty sheet in front.
        if (!std::exchange(isFirst, false)) file.newPage();
        // 600 / 96 = 6.25 dots for each pixel, so 816 pixels cover 5100 dots.
        return DrawingSession(page, Dpi / PixelsPerInch);
    }
    std::string End() {
        // Ending the painter makes the writer finish the file, so the bytes can be read only
        // afterwards.
        painter.end();
        return content.data().toStdString();
    }

private:
    static QIODevice* Open(QBuffer& content) {
        content.open(QIODevice::WriteOnly);
        return &content;
    }

    // The order matters: the writer is built on the opened buffer, and destruction runs backwards,
    // so the painter goes before its device.
    QBuffer content;
    QPdfWriter file;
    QPainter painter;
    Page page{file, painter};
    bool isFirst = true;
};

}  // namespace

std::string PrintToPdf(CanvasPrintDocument& document, const PrintTaskOptions& options) {
    Desktop::Start();
    PdfFile file(options);
    document.ChangeOptions(options);
    document.PrintPages([&] { return file.BeginPage(); });
    return file.End();
}

base::Task<std::optional<std::string>> PrintToPdfAsync(Ref<CanvasPrintDocument> document, PrintTaskOptions options,
                                                       PrintProgress progress) {
    constexpr auto Piece = std::chrono::milliseconds(20);
    Desktop::Start();
    bool isChanged = false;
    auto listening = document->PreviewInvalidated().Subscribe([&isChanged](auto&, auto) { isChanged = true; });
    while (true) {
        document->ChangeOptions(options);
        {
            // Each page may say how many there are. Whoever shows the first one goes on to find the others.
            CanvasRenderTarget unseen({1, 1});
            auto session = unseen.CreateDrawingSession();
            document->DrawPreview(1, session);
        }
        while (!document->IsPageCountFinal()) {
            auto idle = ViewContext::Current()->Dispatcher().RunIdleAsync([] {});
            // Waiting for idle lets the dispatcher run the work that finds the remaining pages.
            co_await idle;
            if (!progress(0, document->PageCount())) co_return std::nullopt;
        }
        // Counting the pages has itself raised the event; only changes from here on spoil the
        // file.
        isChanged = false;
        PdfFile file(options);
        auto end = std::chrono::steady_clock::now() + Piece;
        for (int page = 1; page <= document->PageCount() && !isChanged; ++page) {
            {
                auto session = file.BeginPage();
                document->DrawPreview(page, session);
            }
            // Several quick pages share one piece; only when 20 ms are used up does the loop pause
            // and report.
            if (std::chrono::steady_clock::now() < end) continue;
            auto idle = ViewContext::Current()->Dispatcher().RunIdleAsync([] {});
            co_await idle;
            if (!progress(page, document->PageCount())) co_return std::nullopt;
            end = std::chrono::steady_clock::now() + Piece;
        }
        if (!isChanged) co_return file.End();
    }
}

}  // namespace veltramond::platform
