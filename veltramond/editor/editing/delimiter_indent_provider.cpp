/*
 * Turns an Enter typed between two paired brackets into a change that opens an indented line
 * between them. The handler sees the change before it is applied: it tests it against the text as
 * it stands, applies a change of its own to the same snapshot, and cancels the typed one only if
 * that worked. A pair is first picked by its characters and the settings, then by its tokens, for
 * which subclasses can replace the two checks.
 */
#include "veltramond/editor/editing/delimiter_indent_provider.h"

#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/indent_provider.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <algorithm>

namespace veltramond::editor {

void DelimiterIndentProvider::NotifyDocumentTextChanging(Corvanta& corvanta, EditorSnapshotChangingEventArgs& arguments) {
    // Indent already changes the text, so it has to be the last test. Its change is of type
    // AutoIndent and would fail the test for Enter, so it cannot set this off again.
    bool isDone =
        arguments.IsTypedIn(corvanta) && IsEnterBetweenDelimiters(*arguments.textChange) && Indent(*arguments.textChange);
    arguments.cancel |= isDone;
}

bool DelimiterIndentProvider::IsEnterBetweenDelimiters(const text::TextChange& change) const {
    if (change.Type() != text::TextChangeTypes::Enter || change.Operations().size() != 1) return false;
    const auto& operation = change.Operations()[0];
    const auto& snapshot = change.Snapshot();
    int32_t offset = operation.StartOffset();
    std::u16string inserted = operation.InsertedText();
    // The Enter may bring its indentation along: a line feed with four blanks passes, one with a
    // letter behind it does not.
    bool isNewLine = !operation.HasDeletion() && inserted.starts_with(u'\n') && base::Trim(inserted).empty();
    // At either end of the text one neighbour is missing, and the reads below would leave the
    // snapshot.
    if (!isNewLine || offset == 0 || offset == snapshot->Length()) return false;

    char16_t start = (*snapshot)[offset - 1];
    char16_t end = (*snapshot)[offset];
    bool areBraces = (settings.canAutoIndentCurlyBraces && start == u'{' && end == u'}') ||
                     (settings.canAutoIndentSquareBraces && start == u'[' && end == u']') ||
                     (settings.canAutoIndentParentheses && start == u'(' && end == u')');
    if (!areBraces) return false;
    text::TextSnapshotReader reader(snapshot, offset);
    // A longer token means that the bracket is only a part of something, such as a comment. No
    // token at all is accepted here and left to the checks by id.
    auto isAlone = [](const std::optional<text::Token>& token) { return !token || token->Length() == 1; };
    auto endToken = reader.Token();
    auto startToken = reader.PeekTokenReverse();
    return isAlone(startToken) && isAlone(endToken) && IsValidStartDelimiter(startToken, start) &&
           IsValidEndDelimiter(endToken, end);
}

bool DelimiterIndentProvider::Indent(const text::TextChange& enter) const {
    const auto& operation = enter.Operations()[0];
    auto lines = enter.Snapshot()->Lines();
    auto line = lines[lines.IndexOf(operation.StartOffset())];
    int32_t tabSize = enter.Snapshot()->TabSize();
    // What follows the line feed is the indentation that Enter would have given. With 4 of it, a
    // tab size of 4 and a closing level of 0, the line between gets 8 and the closing bracket 4.
    int32_t amount = text::StringHelper::GetIndentAmount(operation.InsertedText().substr(1), tabSize);
    auto newLine = [&](int32_t level) {
        return u'\n' + editor::GetIndentTextLike(line, amount + std::max(0, level) * tabSize);
    };
    std::u16string lineBetween = newLine(1);
    auto change = enter.Snapshot()->CreateTextChange(text::TextChangeTypes::AutoIndent,
                                                     {.checkReadOnly = true, .source = enter.Source()});
    change->SetPreSelectionPositionRanges(enter.PreSelectionPositionRanges());
    change->InsertText(operation.StartOffset(), lineBetween + newLine(settings.closeDelimiterIndentLevel));
    // The caret goes to the end of the line between, ahead of the second line feed.
    text::TextRange caret(operation.StartOffset() + static_cast<int32_t>(lineBetween.size()));
    return change->Apply({&caret, 1}, 0, std::nullopt);
}

// Without an id anything passes, even a missing token; with one, a missing token fails.
static bool IsToken(const std::optional<text::Token>& token, const std::optional<int32_t>& id) {
    return !id || (token && token->Id() == *id);
}

bool DelimiterIndentProvider::IsValidStartDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const {
    return IsToken(token, delimiter == u'{'   ? settings.openCurlyBraceTokenId
                          : delimiter == u'(' ? settings.openParenthesisTokenId
                                              : settings.openSquareBraceTokenId);
}

bool DelimiterIndentProvider::IsValidEndDelimiter(const std::optional<text::Token>& token, char16_t delimiter) const {
    return IsToken(token, delimiter == u'}'   ? settings.closeCurlyBraceTokenId
                          : delimiter == u')' ? settings.closeParenthesisTokenId
                                              : settings.closeSquareBraceTokenId);
}

}  // namespace veltramond::editor
