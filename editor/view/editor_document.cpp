/*
 * Supplies the text for a replacement without its trailing whitespace if that trim mode is set,
 * and no text of its own otherwise.
 */
#include "editor/view/editor_document.h"

#include "text/model/string_helper.h"

namespace veltramond::editor {

std::optional<std::u16string> EditorDocument::GetTextReplacementInsertText(const text::TextChangeOperation& operation) {
    if (!Has(whitespaceTrimModes, editor::WhitespaceTrimModes::TrailingOnTextReplacement)) return std::nullopt;
    std::u16string text = operation.InsertedText();
    text::StringHelper::TrimTrailingWhitespace(text);
    return text;
}

}  // namespace veltramond::editor
