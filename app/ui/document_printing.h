#pragma once

#include "app/core/application_view_model.h"

namespace veltramond::editor {
class Corvanta;
}

namespace veltramond::app {

/// Prints the document that the editor shows, as the options say: on the printer, or into a PDF file that the user names.
/// Both outlive the task.
base::Task<> PrintAsync(ApplicationViewModel& application, editor::Corvanta& editor, base::Ref<Document> document);

}  // namespace veltramond::app
