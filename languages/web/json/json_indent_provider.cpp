/*
 * Finds the indent of a JSON line by reading tokens backward from an offset until a sibling that
 * begins its line or the bracket around it is met. Blocks that are already closed are jumped over
 * by GoToOpening, so their contents never count. The search ends at FarthestIndentSource
 * characters, and then the default amount is answered. Typing a bracket as the first sign of a
 * line starts the same search through ReindentLine.
 */
#include "languages/web/json/json_indent_provider.h"

#include "editor/view/corvanta.h"
#include "languages/shared/reindent_line.h"
#include "languages/web/javascript/code_services.h"
#include "languages/web/javascript/token_ids.h"
#include "text/model/text_snapshot_reader.h"

namespace veltramond::languages::json {

using TokenId = javascript::JavaScriptTokenId;

// Needs each opening id to be one less than its closing id. The depth starts at 1 for the closing
// bracket just read, and brackets of the other kind are not counted. False means that the limit or
// the start of the text came first.
static bool GoToOpening(text::TextSnapshotReader& reader, int32_t closingId, int32_t farthest) {
    int32_t depth = 1;
    bool isFound = reader.GoToPreviousToken([&](const text::Token& token) {
        depth += token.Id() == closingId ? 1 : token.Id() == closingId - 1 ? -1 : 0;
        return depth == 0 || token.StartOffset() < farthest;
    });
    return isFound && depth == 0;
}

JsonIndentProvider::JsonIndentProvider() : DelimiterIndentProvider(javascript::GetIndentSettings()) {}

int32_t JsonIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto first = reader.Token();
    bool isInside = first && first->StartOffset() < snapshotOffset.Offset();
    // Within a text or a comment the default holds; only blanks may be split, and then reading
    // goes on from their start.
    if (isInside && first->Id() != TokenId::Whitespace) return defaultAmount;
    bool isClosing = first && (first->Id() == TokenId::CloseCurlyBrace || first->Id() == TokenId::CloseSquareBrace);
    if (isInside) reader.GoToCurrentTokenStart();

    auto lines = snapshot->Lines();
    int32_t farthest = reader.Offset() - FarthestIndentSource;
    // Who breaks a line before a bracket, behind a comma, goes on in front of it.
    int32_t offset = snapshotOffset.Offset();
    bool canGoOn = lines[lines.IndexOf(offset)].FirstNonWhitespaceCharacterOffset() < offset;
    while (auto token = reader.ReadTokenReverse()) {
        if (token->StartOffset() < farthest) return defaultAmount;
        auto line = lines[lines.IndexOf(token->StartOffset())];
        switch (token->Id()) {
            case TokenId::Whitespace:
            case TokenId::CommentSingleLine:
            case TokenId::CommentMultiLine:
                continue;
            case TokenId::OpenCurlyBrace:
            case TokenId::OpenSquareBrace:
                // A closing bracket lines up with the line of its opening one, everything else
                // goes one tab size deeper: with 4 for that line and a tab size of 4, an item gets
                // 8.
                return line.IndentAmount() + (isClosing ? 0 : snapshot->TabSize());
            case TokenId::CloseCurlyBrace:
            case TokenId::CloseSquareBrace:
                if (!GoToOpening(reader, token->Id(), farthest)) return defaultAmount;
                line = lines[lines.IndexOf(reader.Offset())];
                break;
            case TokenId::Comma:
                // Only the nearest token that is no blank or comment can do this, as canGoOn is
                // cleared below. In [1,] with the break before the bracket, the new line is
                // indented like an item.
                if (canGoOn) isClosing = false;
                break;
        }
        canGoOn = false;
        // A sibling that begins its line.
        if (!isClosing && line.FirstNonWhitespaceCharacterOffset() == reader.Offset()) return line.IndentAmount();
    }
    return defaultAmount;
}

void JsonIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                   editor::EditorSnapshotChangedEventArgs& arguments) {
    auto typed = arguments.TypedText();
    bool isBracket = typed && typed->size() == 1 && std::u16string_view(u"{}[]").find((*typed)[0]) != typed->npos;
    if (!isBracket || corvanta.Document()->IsReadOnly()) return;

    const auto& snapshot = arguments.newSnapshot;
    int32_t end = arguments.textChange->Operations()[0].InsertionEndOffset();
    auto lines = snapshot->Lines();
    // The bracket must be the first sign of its line: after blanks at 20 to 23 it stands at 24,
    // and the insertion ends at 25.
    bool isFirst = lines[lines.IndexOf(end)].FirstNonWhitespaceCharacterOffset() + 1 == end;
    if (isFirst) ReindentLine(*this, corvanta, snapshot, end);
}

}  // namespace veltramond::languages::json
