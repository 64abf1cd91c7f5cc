/*
 * Prints the text of a Corvanta by laying out one short-lived view for each page. Where a page
 * ends is known only after its layout, so pages are found in order, each starting where the last
 * visible line of the one before ended. Preview and printing both divide the text first and share
 * the resulting offsets, which are dropped when the print options or the text change.
 * PrintSettings creates the document and decides which highlighting styles its pages use.
 */
#include "editor/printing/print_settings.h"

#include "editor/highlighting/display_item_classification_types.h"
#include "editor/highlighting/highlighting_style_registry.h"
#include "editor/printing/printer_view.h"
#include "editor/printing/printer_view_margin.h"
#include "editor/view/corvanta.h"
#include "editor/view/text_view_canvas.h"
#include "platform/drawing/canvas_device.h"
#include "platform/printing/canvas_print_document.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {
namespace {

using platform::PrintTaskOptions;

/// Divides the text into pages, and draws them. Each page is a view that lives as long as its drawing takes.
class EditorPrintDocument final : public platform::CanvasPrintDocument {
    CLASS(EditorPrintDocument, platform::CanvasPrintDocument)
public:
    EditorPrintDocument(Ref<PrintSettings> settings, Ref<Corvanta> corvanta)
        : settings(std::move(settings)), corvanta(std::move(corvanta)) {}

protected:
    void OnConstructed() override {
        CanvasPrintDocument::OnConstructed();
        // New options can change the page size, so the old offsets no longer hold. The next
        // preview or print divides the text again.
        subscriptions.push_back(PrintTaskOptionsChanged().Subscribe([this](auto&, auto&) { pageOffsets.clear(); }));
        subscriptions.push_back(Preview().Subscribe([this](auto&, const platform::CanvasPreviewEventArgs& arguments) {
            DivideIntoPages(arguments.printTaskOptions);
            // Page numbers count from one and offsets from zero. A number of zero also leads to
            // the first page.
            int page = std::max(0, arguments.pageNumber - 1);
            if (page < PageCount()) PrintPage(page, arguments.printTaskOptions, &arguments.drawingSession);
        }));
        subscriptions.push_back(Print().Subscribe([this](auto&, const platform::CanvasPrintEventArgs& arguments) {
            DivideIntoPages(arguments.printTaskOptions);
            for (int page = 0; page < static_cast<int>(pageOffsets.size()); ++page) {
                auto session = arguments.createDrawingSession();
                PrintPage(page, arguments.printTaskOptions, &session);
            }
        }));
    }

private:
    /// Finds where each page starts, unless that is known for this text.
    void DivideIntoPages(const PrintTaskOptions& options) {
        const auto& snapshot = corvanta->Document()->CurrentSnapshot();
        if (std::exchange(dividedSnapshot, snapshot) != snapshot) pageOffsets.clear();
        if (!pageOffsets.empty()) return;
        int32_t next = 0;
        // The body runs at least once, so an empty text still gets a page. If 5000 characters
        // break at 2100 and 4300, the offsets are 0, 2100 and 4300. A page that makes no progress
        // also ends the loop, which would otherwise never stop.
        do {
            pageOffsets.push_back(next);
            SetIntermediatePageCount(static_cast<int>(pageOffsets.size()));
            next = PrintPage(static_cast<int>(pageOffsets.size()) - 1, options, nullptr);
        } while (next > pageOffsets.back() && next < snapshot->Length());
        SetPageCount(static_cast<int>(pageOffsets.size()));
    }

    /// Without a session, the page is only laid out. Answers where the next one starts.
    int32_t PrintPage(int index, const PrintTaskOptions& options, platform::DrawingSession* session) {
        const auto& description = options.GetPageDescription(index + 1);
        const Size& page = description.pageSize;
        // What the printer cannot reach stays free on both sides.
        auto freeOnOneSide = [](double length, double reachable) {
            // Takes the larger of the unreachable part and the minimum margin, and rounds up so
            // that half of it is never too small. A larger part of 51 gives 25.5, and so 26 on
            // each side.
            return std::ceil(std::ceil(std::max(length - reachable, length * PrintSettings::MarginPercent)) / 2);
        };
        double left = freeOnOneSide(page.width, description.imageableRect.width);
        double top = freeOnOneSide(page.height, description.imageableRect.height);
        Rect area(0, 0, std::max(0.0, page.width - 2 * left), std::max(0.0, page.height - 2 * top));

        auto view = Make<PrinterView>(*corvanta, index + 1, settings->ResolveHighlightingStyleRegistry(*corvanta));
        // While the text is being divided this is the number of pages found so far. It is the full
        // count only when the page is drawn afterwards.
        view->SetPageCount(static_cast<int>(pageOffsets.size()));
        text::TextPosition start = view->OffsetToPosition(pageOffsets[index]);
        // In a wrapped line, one offset can be both the end of a view line and the start of the
        // next. The far side is meant here, so a page does not repeat the last line of the one
        // before.
        start.hasFarAffinity = true;
        // Scrolling past the end lets a short last page start at its own first line, instead of
        // being pulled back to fill the page with lines already printed.
        view->SetScrollState({.verticalAnchorTextPosition = start, .canScrollPastDocumentEnd = true});
        corvanta->OnViewOpened(*view);
        // The visible lines read below depend on this layout, so it is done even when nothing is
        // drawn.
        view->Measure(area.Size());
        view->Arrange(area);

        if (session) {
            // The session belongs to the caller, so its transform is put back after the page has
            // been moved inside the margins.
            auto former = session->Transform();
            session->SetTransform(platform::Matrix3x2::Translation(left, top) * former);
            view->Canvas()->RenderOffscreen(*session, *platform::CanvasDevice::GetSharedDevice());
            session->SetTransform(former);
        }
        const auto& lines = view->VisibleViewLines();
        // Without any lines the page answers its own start, which DivideIntoPages takes as the
        // sign to stop.
        int32_t next =
            lines.Count() == 0 ? pageOffsets[index] : lines[lines.Count() - 1]->EndOffsetIncludingLineTerminator();
        view->Close();
        return next;
    }

    Ref<PrintSettings> settings;
    Ref<Corvanta> corvanta;
    std::vector<int32_t> pageOffsets;
    Ref<text::TextSnapshot> dividedSnapshot;
    // The handlers capture a plain this, so their subscriptions are kept with the document they
    // call.
    std::vector<Subscription> subscriptions;
};

Ref<HighlightingStyleRegistry> MakeGrayscaleRegistry() {
    using Items = DisplayItemClassificationTypes;
    auto registry = Make<HighlightingStyleRegistry>();
    const Color gray = Color::FromArgb(0xFF808080);
    registry->Register(Items::PlainText(), Make<HighlightingStyle>(Color::FromArgb(0xFF000000)));
    registry->Register(Items::LineNumbers(), Make<HighlightingStyle>(gray));
    registry->Register(Items::VisibleWhitespace(), Make<HighlightingStyle>(gray));
    return registry;
}

}  // namespace

PrintSettings::PrintSettings() : viewMarginFactories{Make<DefaultPrinterViewMarginFactory>()} {}
PrintSettings::~PrintSettings() = default;

Ref<platform::CanvasPrintDocument> PrintSettings::CreatePrintDocument(Corvanta& corvanta) {
    // The document holds references to both the settings and the Corvanta, so they outlive the
    // caller while printing goes on.
    return Make<EditorPrintDocument>(RefTo(this), std::static_pointer_cast<Corvanta>(platform::RefOf(corvanta)));
}

Ref<editor::HighlightingStyleRegistry> PrintSettings::ResolveHighlightingStyleRegistry(const Corvanta& corvanta) const {
    // Switching highlighting off wins even over a registry set on these settings. That registry in
    // turn comes before the Corvanta's own.
    if (!isSyntaxHighlightingEnabled) return MakeGrayscaleRegistry();
    return highlightingStyleRegistry ? highlightingStyleRegistry : corvanta.HighlightingStyleRegistryResolved();
}

}  // namespace veltramond::editor
