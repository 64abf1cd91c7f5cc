/*
 * Finds the indent of a JSON line by walking backward from an offset. GetIndentAmount stops at a
 * sibling that begins its line and takes its indent, or at the opening bracket around the place
 * and adds one level. A closing bracket passes by the siblings, since it belongs under the line of
 * its partner. NotifyDocumentTextChanged has lines indented anew when a bracket is typed at their
 * start.
 */
#include "veltramond/languages/web/json/json_indent_provider.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/shared/reindent_line.h"
#include "veltramond/languages/web/javascript/code_services.h"
#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/text/lexing/structure/backward_steps.h"
#include "veltramond/text/lexing/structure/token_kinds.h"
#include "veltramond/text/model/text_snapshot_reader.h"

namespace veltramond::languages::json {

using TokenId = javascript::JavaScriptTokenId;

static const text::TokenKinds Kinds({TokenId::Whitespace, TokenId::CommentSingleLine, TokenId::CommentMultiLine},
                                    {{TokenId::OpenCurlyBrace, TokenId::CloseCurlyBrace},
                                     {TokenId::OpenSquareBrace, TokenId::CloseSquareBrace}});

JsonIndentProvider::JsonIndentProvider() : DelimiterIndentProvider(javascript::GetIndentSettings()) {}

int32_t JsonIndentProvider::GetIndentAmount(const text::TextSnapshotOffset& snapshotOffset, int32_t defaultAmount) {
    const auto& snapshot = snapshotOffset.Snapshot();
    if (!snapshot) return defaultAmount;
    text::TextSnapshotReader reader(snapshot, snapshotOffset.Offset());
    reader.Options().primaryScanDirection = text::TextScanDirection::Backward;
    auto first = reader.Token();
    // True only if the offset cuts a token in two. Within a string or comment the default stays;
    // within white space the walk starts from its beginning.
    bool isInside = first && first->StartOffset() < snapshotOffset.Offset();
    if (isInside && first->Id() != TokenId::Whitespace) return defaultAmount;
    bool isClosing = first && Kinds.IsClosing(first->Id());
    if (isInside) reader.GoToCurrentTokenStart();

    auto lines = snapshot->Lines();
    // Who breaks a line before a bracket, behind a comma, goes on in front of it.
    int32_t offset = snapshotOffset.Offset();
    bool canGoOn = lines[lines.IndexOf(offset)].FirstNonWhitespaceCharacterOffset() < offset;
    text::BackwardSteps steps(reader, Kinds, FarthestIndentSource);
    // Of an item's line, for a bracket whose partner is too far away.
    int32_t itemAmount = -1;
    // A closing bracket right before the place may begin its line and so be a sibling itself. Its
    // indent is noted before the walk starts, in case the walk finds nothing nearer.
    if (auto last = steps.Peek(); last && Kinds.IsClosing(last->id)) {
        auto line = lines[lines.IndexOf(last->startOffset)];
        if (line.FirstNonWhitespaceCharacterOffset() == last->startOffset) itemAmount = line.IndentAmount();
    }
    while (auto step = steps.Next()) {
        auto line = lines[lines.IndexOf(step->startOffset)];
        // With a tab size of 4 and the opening bracket on a line indented by 4, an item gets 8 and
        // the closing bracket 4.
        if (Kinds.IsOpening(step->id)) return line.IndentAmount() + (isClosing ? 0 : snapshot->TabSize());
        if (step->id == TokenId::Comma && canGoOn) isClosing = false;
        // Only the nearest step may be that comma; one farther back just parts two siblings.
        canGoOn = false;
        // A sibling that begins its line, and not just the value of one.
        if (line.FirstNonWhitespaceCharacterOffset() != step->startOffset) continue;
        // Behind a colon stands the value of a name on an earlier line, whose indent says nothing
        // about the siblings.
        auto before = steps.Peek();
        if (before && before->id == TokenId::Colon) continue;
        itemAmount = line.IndentAmount();
        if (!isClosing) return itemAmount;
    }
    // The walk gave up before the partner, so its indent is guessed as one level less than an
    // item's: 8 - 4 = 4. The -1 of an item never found fails the comparison.
    bool isFarAway = isClosing && steps.IsBeyondLimit() && itemAmount >= snapshot->TabSize();
    return isFarAway ? itemAmount - snapshot->TabSize() : defaultAmount;
}

void JsonIndentProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                   editor::EditorSnapshotChangedEventArgs& arguments) {
    const auto& snapshot = arguments.newSnapshot;
    auto lines = snapshot->Lines();
    auto places = FindTypedSigns(corvanta, arguments, u"{}[]");
    // Keeps a bracket only if it is the first sign of its line. Behind four spaces at the start of
    // the text it has offset 4 and end 5, and 4 + 1 = 5 stays.
    std::erase_if(places,
                  [&](int32_t end) { return lines[lines.IndexOf(end)].FirstNonWhitespaceCharacterOffset() + 1 != end; });
    ReindentLines(*this, snapshot, places);
}

}  // namespace veltramond::languages::json
