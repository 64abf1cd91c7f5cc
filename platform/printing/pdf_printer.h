#pragma once

#include "platform/printing/canvas_print_document.h"

#include <string>

namespace veltramond::platform {

/// Prints the whole document, and answers with the bytes of a PDF file.
std::string PrintToPdf(CanvasPrintDocument& document, const PrintTaskOptions& options);

}  // namespace veltramond::platform
