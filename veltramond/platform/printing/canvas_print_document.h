#pragma once

#include "veltramond/platform/drawing/drawing_session.h"

#include <functional>
#include <optional>

namespace veltramond::platform {

/// One page, in device-independent pixels from its top left corner.
struct PrintPageDescription {
    Size pageSize;
    /// What the printer can reach.
    Rect imageableRect;
};

/// What the user has chosen for one print.
class PrintTaskOptions {
public:
    explicit PrintTaskOptions(const PrintPageDescription& page) : page(page) {}

    /// Pages count from 1. All are alike, as long as there is one kind of paper.
    const PrintPageDescription& GetPageDescription(int /*pageNumber*/) const { return page; }

private:
    PrintPageDescription page;
};

struct CanvasPreviewEventArgs {
    int pageNumber;
    const PrintTaskOptions& printTaskOptions;
    DrawingSession& drawingSession;
};

struct CanvasPrintEventArgs {
    const PrintTaskOptions& printTaskOptions;
    /// Begins the next page. The session of the one before must have ended.
    std::function<DrawingSession()> createDrawingSession;
};

/// Something to print. Its owner listens, and draws the pages that are asked for; a preview or a printer asks.
class CanvasPrintDocument : public Object {
    CLASS(CanvasPrintDocument, Object)
public:
    // For the owner
    /// The pages have to be divided anew.
    Event<CanvasPrintDocument&, const PrintTaskOptions&>& PrintTaskOptionsChanged() { return optionsChanged; }
    /// Draws one page, and sees to it that the number of all pages becomes known.
    Event<CanvasPrintDocument&, const CanvasPreviewEventArgs&>& Preview() { return preview; }
    /// Draws all pages, one after the other.
    Event<CanvasPrintDocument&, const CanvasPrintEventArgs&>& Print() { return print; }
    /// How many pages there are so far.
    void SetIntermediatePageCount(int value) { SetPageCount(value, false); }
    void SetPageCount(int value) { SetPageCount(value, true); }
    void InvalidatePreview() { previewInvalidated.Raise(*this, nullptr); }

    // For a preview or a printer. Options come first.
    void ChangeOptions(const PrintTaskOptions& value);
    void DrawPreview(int pageNumber, DrawingSession& session);
    void PrintPages(std::function<DrawingSession()> createDrawingSession);
    int PageCount() const { return pageCount; }
    bool IsPageCountFinal() const { return isPageCountFinal; }
    /// The pages, or their number, have changed.
    Event<CanvasPrintDocument&, std::nullptr_t>& PreviewInvalidated() { return previewInvalidated; }

private:
    void SetPageCount(int value, bool isFinal);
    const PrintTaskOptions& Options() const;

    std::optional<PrintTaskOptions> options;
    int pageCount = 0;
    bool isPageCountFinal = false;
    Event<CanvasPrintDocument&, const PrintTaskOptions&> optionsChanged;
    Event<CanvasPrintDocument&, const CanvasPreviewEventArgs&> preview;
    Event<CanvasPrintDocument&, const CanvasPrintEventArgs&> print;
    Event<CanvasPrintDocument&, std::nullptr_t> previewInvalidated;
};

}  // namespace veltramond::platform
