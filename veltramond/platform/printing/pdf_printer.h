#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/printing/canvas_print_document.h"

#include <functional>
#include <optional>
#include <string>

namespace veltramond::platform {

/// Prints the whole document, and answers with the bytes of a PDF file.
std::string PrintToPdf(CanvasPrintDocument& document, const PrintTaskOptions& options);

/// Told how far a print is: the page that was drawn last, 0 before the first one, and how many are known. Answers whether to
/// go on.
using PrintProgress = std::function<bool(int page, int pageCount)>;

/// The same in small pieces, between which windows go on. If the pages change meanwhile, it begins anew. Answers nothing
/// when it was told to stop.
base::Task<std::optional<std::string>> PrintToPdfAsync(Ref<CanvasPrintDocument> document, PrintTaskOptions options,
                                                       PrintProgress progress);

}  // namespace veltramond::platform
