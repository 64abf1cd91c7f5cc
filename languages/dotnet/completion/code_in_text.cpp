/*
 * Builds a stand-alone document in which the unfinished code of an interpolated string is closed,
 * so that it can be read as code. CloseCodeInText checks that the caret is in a text part and that
 * the line ends in open code, then copies the line up to the caret and adds a brace and a quote.
 */
#include "languages/dotnet/completion/code_in_text.h"

#include "editor/view/corvanta.h"
#include "editor/view/selection/editor_view_selection.h"

namespace veltramond::languages::dotnet {

/// Whether a line ends in code that began with a brace. Two of them are one character of the text.
static bool EndsInCode(std::u16string_view line) {
    size_t brace = line.find_last_of(u"{}");
    if (brace == line.npos || line[brace] != u'{') return false;
    size_t before = line.find_last_not_of(u'{', brace);
    // Counts the braces of the run that ends at the last one; an odd count leaves one that opens
    // code. `{{{name` has 3 and ends in code, `{{name` has 2 and is text. A run at the start of
    // the line has nothing before it, and subtracting size_t(-1) wraps round to brace + 1.
    return (brace - (before == line.npos ? size_t(-1) : before)) % 2 == 1;
}

base::Ref<text::CodeDocument> CloseCodeInText(editor::EditorView& view, const CompletionTable& table) {
    const auto& snapshot = view.CurrentSnapshot();
    int32_t caret = view.Selection().EndOffset();
    auto reader = snapshot->GetReader(caret);
    auto token = reader.PeekTokenReverse();
    if (!token || table.contexts.kindOf(token->Id()) != CaretToken::TextPart) return nullptr;
    int32_t lineStart = reader.SnapshotLine().StartOffset();
    std::u16string line = snapshot->GetSubstring(lineStart, caret - lineStart, text::LineTerminator::Newline);
    if (!EndsInCode(line)) return nullptr;

    // Spaces take the place of the earlier text, which keeps the offsets equal to those of the
    // view. With a line start of 40, these are 39 spaces and a line break, so the copied line
    // still begins a line.
    std::u16string before(size_t(lineStart), u' ');
    if (!before.empty()) before.back() = u'\n';
    const auto& source = *view.Corvanta().Document();
    auto document = base::Make<text::CodeDocument>();
    document->SetFileName(source.ParseSourceKey());
    document->SetText(before + line + u"}\"");
    document->SetLanguage(table.getLexingLanguage());
    document->SetParseData(source.ParseData());
    return document;
}

}  // namespace veltramond::languages::dotnet
