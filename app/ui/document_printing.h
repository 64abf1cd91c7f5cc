#pragma once

#include "app/core/application_view_model.h"

namespace veltramond::editor {
class Corvanta;
}

namespace veltramond::app {

/// Shows the pages of the document that is in the editor, and prints them as the user chooses: on a printer, or into a PDF
/// file. Both outlive the task.
base::Task<> PrintAsync(ApplicationViewModel& application, editor::Corvanta& editor, base::Ref<Document> document);

/// Hands the selected text, or the whole document, on to other programs: as text and with its colours, by the clipboard or
/// by mail.
base::Task<> ShareAsync(ApplicationViewModel& application, editor::Corvanta& editor, base::Ref<Document> document);

}  // namespace veltramond::app
