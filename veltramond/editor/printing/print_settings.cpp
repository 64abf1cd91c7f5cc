/*
 * Turns the text of a control into printed pages. Where a page starts is only known once the one
 * before is laid out, so pages are found in order and their starts kept in pageOffsets. A preview
 * divides as far as the page it shows and leaves the rest to idle time, while printing divides
 * everything first. New task options or a new snapshot make the starts worthless, and the division
 * begins again.
 */
#include "veltramond/editor/printing/print_settings.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/printing/printer_view_margin.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/drawing/canvas_device.h"
#include "veltramond/platform/printing/canvas_print_document.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <optional>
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
        subscriptions.push_back(PrintTaskOptionsChanged().Subscribe([this](auto&, const PrintTaskOptions& value) {
            options = value;
            // Another page size breaks the text elsewhere. Empty offsets also make DivideIntoPages
            // reset isDivided.
            pageOffsets.clear();
        }));
        subscriptions.push_back(Preview().Subscribe([this](auto&, const platform::CanvasPreviewEventArgs& arguments) {
            // Page numbers count from 1 and offsets from 0: page 3 has index 2, and needs three
            // known starts.
            int page = std::max(0, arguments.pageNumber - 1);
            DivideIntoPages([&] { return static_cast<int>(pageOffsets.size()) > page; });
            // The text may end before the page that was asked for.
            if (page < PageCount()) PrintPage(page, arguments.printTaskOptions, &arguments.drawingSession);
            if (!isDivided) DivideTheRest().Forget();
        }));
        subscriptions.push_back(Print().Subscribe([this](auto&, const platform::CanvasPrintEventArgs& arguments) {
            // Nothing is ever enough here, so the division runs to the end and each page is
            // printed with the final page count.
            DivideIntoPages([] { return false; });
            for (int page = 0; page < static_cast<int>(pageOffsets.size()); ++page) {
                auto session = arguments.createDrawingSession();
                PrintPage(page, arguments.printTaskOptions, &session);
            }
        }));
    }

private:
    /// Finds where the pages start, as far as that is not known for this text, until somebody has enough of them.
    template <class Predicate>
    void DivideIntoPages(Predicate isEnough) {
        const auto& snapshot = corvanta->Document()->CurrentSnapshot();
        auto former = std::exchange(dividedSnapshot, snapshot);
        if (former != snapshot) pageOffsets.clear();
        // The first division has no former snapshot, and so no outdated preview.
        if (former && former != snapshot) InvalidatePreview();
        if (pageOffsets.empty()) {
            // Even an empty text has one page.
            pageOffsets.push_back(0);
            isDivided = false;
        }
        while (!isDivided && !isEnough()) {
            // Lays out the last known page without drawing it, to learn where the next one starts.
            // The options must have arrived by now, through PrintTaskOptionsChanged.
            int32_t next = PrintPage(static_cast<int>(pageOffsets.size()) - 1, *options, nullptr);
            // A page that gets no further than its own start ends the division too, or the loop
            // would add the same offset forever. With a length of 4000, a next start of 1800 is
            // added, and one of 4000 is not.
            isDivided = next <= pageOffsets.back() || next >= snapshot->Length();
            if (!isDivided) pageOffsets.push_back(next);
        }
        int count = static_cast<int>(pageOffsets.size());
        isDivided ? SetPageCount(count) : SetIntermediatePageCount(count);
    }

    /// A preview shows the first page of a long text at once. The others are found whenever the user does nothing.
    base::Task<> DivideTheRest() {
        // The exchange lets one run go on at a time. Without a view context the flag stays as it
        // was.
        if (!platform::ViewContext::Current() || std::exchange(isDividing, true)) co_return;
        // Weak, so that waiting for idle time does not keep the document alive. It is held only
        // during each piece of work.
        base::WeakRef<EditorPrintDocument> self = WeakRefTo(this);
        while (true) {
            auto idle = platform::ViewContext::Current()->Dispatcher().RunIdleAsync([] {});
            co_await idle;
            auto keep = self.lock();
            if (!keep) co_return;
            constexpr auto Piece = std::chrono::milliseconds(10);
            auto end = std::chrono::steady_clock::now() + Piece;
            // The time is checked between pages, so a slow page is still finished. If the text has
            // changed meanwhile, this starts again from the first page.
            DivideIntoPages([end] { return std::chrono::steady_clock::now() >= end; });
            // Cleared at the end, so that a preview of a later text can start a new run.
            isDividing = !isDivided;
            if (isDivided) co_return;
        }
    }

    /// Without a session, the page is only laid out. Answers where the next one starts.
    int32_t PrintPage(int index, const PrintTaskOptions& options, platform::DrawingSession* session) {
        const auto& description = options.GetPageDescription(index + 1);
        const Size& page = description.pageSize;
        // What the printer cannot reach stays free on both sides.
        auto freeOnOneSide = [](double length, double reachable) {
            // MarginPercent counts for both sides together. On a length of 800 with 700 reachable,
            // max(100, 60) leaves 50 on each side; with 790 reachable, max(10, 60) leaves 30.
            return std::ceil(std::ceil(std::max(length - reachable, length * PrintSettings::MarginPercent)) / 2);
        };
        double left = freeOnOneSide(page.width, description.imageableRect.width);
        double top = freeOnOneSide(page.height, description.imageableRect.height);
        Rect area(0, 0, std::max(0.0, page.width - 2 * left), std::max(0.0, page.height - 2 * top));

        auto view = Make<PrinterView>(*corvanta, index + 1, settings->ResolveHighlightingStyleRegistry(*corvanta));
        // While the text is still being divided, this is only the number of pages found so far.
        view->SetPageCount(static_cast<int>(pageOffsets.size()));
        text::TextPosition start = view->OffsetToPosition(pageOffsets[index]);
        start.hasFarAffinity = true;
        view->SetScrollState({.verticalAnchorTextPosition = start, .canScrollPastDocumentEnd = true});
        corvanta->OnViewOpened(*view);
        view->Measure(area.Size());
        view->Arrange(area);

        if (session) {
            // Moves the page in by its free sides, on top of the transform that the session came
            // with, and puts that back afterwards.
            auto former = session->Transform();
            session->SetTransform(platform::Matrix3x2::Translation(left, top) * former);
            view->Canvas()->RenderOffscreen(*session, *platform::CanvasDevice::GetSharedDevice());
            session->SetTransform(former);
        }
        const auto& lines = view->VisibleViewLines();
        // Read before the view closes. A page without lines answers its own start, which
        // DivideIntoPages takes for the end.
        int32_t next =
            lines.Count() == 0 ? pageOffsets[index] : lines[lines.Count() - 1]->EndOffsetIncludingLineTerminator();
        view->Close();
        return next;
    }

    Ref<PrintSettings> settings;
    Ref<Corvanta> corvanta;
    std::optional<PrintTaskOptions> options;
    // Where each page starts, ascending, by page index. Valid only for dividedSnapshot and the
    // current options.
    std::vector<int32_t> pageOffsets;
    // Whether the last entry of pageOffsets is also the last page.
    bool isDivided = false;
    // Whether DivideTheRest is waiting or at work.
    bool isDividing = false;
    Ref<text::TextSnapshot> dividedSnapshot;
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
    // The document holds both settings and control, so they live at least as long as it does.
    // Changes to the settings still reach pages that are made later.
    return Make<EditorPrintDocument>(RefTo(this), std::static_pointer_cast<Corvanta>(platform::RefOf(corvanta)));
}

Ref<editor::HighlightingStyleRegistry> PrintSettings::ResolveHighlightingStyleRegistry(const Corvanta& corvanta) const {
    // Comes first, so grayscale wins even over a registry that is set here. Each call makes a new
    // one.
    if (!isSyntaxHighlightingEnabled) return MakeGrayscaleRegistry();
    return highlightingStyleRegistry ? highlightingStyleRegistry : corvanta.HighlightingStyleRegistryResolved();
}

}  // namespace veltramond::editor
