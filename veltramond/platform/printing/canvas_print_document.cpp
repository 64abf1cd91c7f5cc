/*
 * Turns the calls of a preview or printer into events that the owner answers by drawing, and keeps
 * the options and page count between them.
 */
#include "veltramond/platform/printing/canvas_print_document.h"

#include "veltramond/base/errors.h"

namespace veltramond::platform {

void CanvasPrintDocument::SetPageCount(int value, bool isFinal) {
    // An owner may report the same count with every page it draws; returning here keeps that from
    // invalidating the preview each time.
    if (pageCount == value && isPageCountFinal == isFinal) return;
    pageCount = value;
    isPageCountFinal = isFinal;
    InvalidatePreview();
}

void CanvasPrintDocument::ChangeOptions(const PrintTaskOptions& value) {
    options = value;
    optionsChanged.Raise(*this, Options());
}

const PrintTaskOptions& CanvasPrintDocument::Options() const {
    if (!options) throw base::InvalidOperationException(u"A page needs its paper first.");
    return *options;
}

void CanvasPrintDocument::DrawPreview(int pageNumber, DrawingSession& session) {
    preview.Raise(*this, {pageNumber, Options(), session});
}

void CanvasPrintDocument::PrintPages(std::function<DrawingSession()> createDrawingSession) {
    print.Raise(*this, {Options(), std::move(createDrawingSession)});
}

}  // namespace veltramond::platform
