/*
 * Sets up the managers that belong to a document, announces a new outlining mode, and trims
 * trailing whitespace from replacement text if that mode is on.
 */
#include "veltramond/editor/view/editor_document.h"

#include "veltramond/editor/marks/indicator_manager.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/text/model/string_helper.h"

namespace veltramond::editor {

EditorDocument::EditorDocument() = default;
// Defined here because unique_ptr needs the complete IndicatorManager to delete it.
EditorDocument::~EditorDocument() = default;

void EditorDocument::OnConstructed() {
    CodeDocument::OnConstructed();
    outliningManager = Make<editor::OutliningManager>(RefTo(this));
    indicatorManager = std::make_unique<editor::IndicatorManager>(*this);
}

void EditorDocument::SetOutliningMode(editor::OutliningMode value) {
    if (value == outliningMode) return;
    // Stored before the manager is told, so that it finds the new mode if it asks the document.
    outliningMode = value;
    outliningManager->UpdateActiveMode();
    OnPropertyChanged(u"OutliningMode");
}

std::optional<std::u16string> EditorDocument::GetTextReplacementInsertText(const text::TextChangeOperation& operation) {
    // An empty optional means no substitute text, which differs from an empty string left after
    // trimming.
    if (!Has(whitespaceTrimModes, editor::WhitespaceTrimModes::TrailingOnTextReplacement)) return std::nullopt;
    std::u16string text = operation.InsertedText();
    text::StringHelper::TrimTrailingWhitespace(text);
    return text;
}

}  // namespace veltramond::editor
