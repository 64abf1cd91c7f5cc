/*
 * Formats JSON from its tokens alone, without a syntax tree, so that a text with mistakes can be
 * formatted, too. The layout steps from token to token, keeps the depth of nesting, and decides
 * from the two neighbours what belongs between them. The formatter turns each decision into an
 * edit of the white space there, if the place may be edited, and applies all edits together at the
 * end.
 */
#include "veltramond/languages/web/json/json_text_formatter.h"

#include "veltramond/languages/shared/white_space_edits.h"
#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/languages/web/json/json_lexer.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>
#include <optional>

namespace veltramond::languages::json {
namespace {

using TokenId = javascript::JavaScriptTokenId;
using text::TextRange;

/// What should stand between two tokens: nothing, a blank, or a new line with an indentation.
struct Gap {
    // Unchanged is the default, so a pair that no rule covers keeps its white space. The level
    // counts for a new line only.
    enum Kind { Unchanged, Nothing, Blank, NewLine } kind = Unchanged;
    int32_t indentLevel = 0;
};

/// Walks over the tokens of a text and says what should stand between them.
class Layout {
public:
    Layout(const text::TextSnapshot& snapshot, bool isOpeningBraceOnNewLine)
        : reader(snapshot.GetBufferReader()),
          characters(reader),
          coordinator(reader, base::Make<JsonLexer>()),
          isOpeningBraceOnNewLine(isOpeningBraceOnNewLine) {}

    /// Goes on to the next token, which is Next(); false behind the end.
    bool Advance() {
        // The end of the text is itself a step, so that white space before it can be removed. Only
        // the call after that returns false.
        if (next.kind == Kind::End) return false;
        previous = next;
        text::Token token = coordinator.GetNextToken();
        // Without white space the range is empty and lies at the token's start, where a blank or
        // new line can be put in.
        space = TextRange(token.StartOffset());
        if (token.Id() == TokenId::Whitespace) {
            space = token.TextRange();
            hasNewLine = token.EndPosition().line > token.StartPosition().line;
            token = coordinator.GetNextToken();
        } else {
            hasNewLine = false;
        }
        next = {KindOf(token), token.Id(), token.TextRange()};
        // A closing bracket lowers the level before its gap is found, an opening one raises it
        // afterwards, so both stand as deep as the line they belong to. In {"a":[1]} the name gets
        // level 1, the number 2, "]" 1 and "}" 0. Surplus closing brackets leave the level at 0.
        if (IsClosing(next.id)) level = std::max(0, level - 1);
        gap = FindGap();
        if (IsOpening(next.id)) ++level;
        return true;
    }

    /// The white space before the next token, and what should be there.
    const TextRange& Space() const { return space; }
    const Gap& NextGap() const { return gap; }
    int32_t NextOffset() const { return next.range.startOffset; }
    /// Of the next token, if it is a comment.
    std::optional<TextRange> CommentRange() const {
        return next.kind == Kind::Comment ? std::optional(next.range) : std::nullopt;
    }

private:
    // Other is for what the layout does not understand, such as bare words and texts without a
    // closing quote. The gaps beside it stay as they are, except at the start and end of the text.
    enum class Kind { Start, End, Bracket, Separator, Value, Comment, Other };
    struct Part {
        Kind kind = Kind::Start;
        int32_t id = TokenId::Invalid;
        TextRange range;
    };

    Kind KindOf(const text::Token& token) {
        if (token.Id() == TokenId::DocumentEnd) return Kind::End;
        if (IsOpening(token.Id()) || IsClosing(token.Id())) return Kind::Bracket;
        if (TokenId::IsCommentClassificationType(token.Id())) return Kind::Comment;
        switch (token.Id()) {
            case TokenId::Comma:
            case TokenId::Colon:
                return Kind::Separator;
            case TokenId::LiteralReal:
            case TokenId::KeywordFalse:
            case TokenId::KeywordNull:
            case TokenId::KeywordTrue:
                return Kind::Value;
            case TokenId::LiteralDoubleQuoteString:
            case TokenId::LiteralSingleQuoteString:
            case TokenId::JsonPropertyNameDoubleQuoteString:
                return IsClosed(token) ? Kind::Value : Kind::Other;
        }
        return Kind::Other;
    }

    /// Only its line ends a text without a closing quote.
    bool IsClosed(const text::Token& token) {
        characters.SetOffset(token.StartOffset());
        char16_t quote = characters.Peek();
        characters.SetOffset(token.EndOffset());
        // A lone quote would otherwise be its own closing quote.
        if (token.Length() < 2 || characters.ReadReverse() != quote) return false;
        // Each backslash before the last quote turns the answer round. One escapes the quote, so
        // the text is open; two are an escaped backslash, and the quote closes.
        bool isClosed = true;
        while (characters.Offset() > token.StartOffset() && characters.ReadReverse() == u'\\') isClosed = !isClosed;
        return isClosed;
    }

    // The first rule that fits decides, so their order matters: unreadable parts and comments come
    // before the rules for brackets and signs.
    Gap FindGap() const {
        Gap newLine{Gap::NewLine, level};
        if (previous.kind == Kind::Start || next.kind == Kind::End) return {Gap::Nothing};
        if (previous.kind == Kind::Other || next.kind == Kind::Other) return {};
        // A line comment ends with its line, so a new line beside a comment is kept and merely
        // indented anew. A comment on the same line stays there.
        if (previous.kind == Kind::Comment || next.kind == Kind::Comment) return hasNewLine ? newLine : Gap();
        if (IsClosing(next.id)) return IsOpening(previous.id) ? Gap{Gap::Nothing} : newLine;
        if (next.kind == Kind::Separator) return {Gap::Nothing};
        if (previous.id == TokenId::Comma || IsOpening(previous.id)) return newLine;
        // Two values without a comma, as in 1 2, keep what is between them. Joined, they would
        // become 12.
        if (previous.id != TokenId::Colon) return {};
        return isOpeningBraceOnNewLine && IsOpening(next.id) ? newLine : Gap{Gap::Blank};
    }

    text::StringTreeWalker reader;
    // A second walker over the same text, so that looking for quotes does not move the one the
    // lexer reads from.
    text::StringTreeWalker characters;
    text::MergableLexerCoordinator coordinator;
    bool isOpeningBraceOnNewLine;
    Part previous, next;
    TextRange space;
    bool hasNewLine = false;
    Gap gap;
    int32_t level = 0;
};

}  // namespace

void JsonTextFormatter::Format(const base::Ref<text::TextSnapshot>& snapshot,
                               const text::ITextPositionRangeCollection& selection, text::TextFormatMode mode) const {
    WhiteSpaceEdits edits(snapshot, selection, mode);
    if (!snapshot->Document()) return;
    Layout layout(*snapshot, IsOpeningBraceOnNewLine());
    while (!edits.IsDone() && layout.Advance()) {
        const Gap& gap = layout.NextGap();
        // Tokens outside the places to edit are still walked over, because the level depends on
        // all brackets before them.
        if (edits.CanEditBefore(layout.NextOffset()) && gap.kind != Gap::Unchanged)
            edits.Replace(layout.Space(), gap.kind == Gap::NewLine ? edits.NewLine(gap.indentLevel)
                                          : gap.kind == Gap::Blank ? u" "
                                                                   : u"");
        if (auto comment = layout.CommentRange()) edits.MoveWithLine(*comment);
    }
    edits.Apply();
}

}  // namespace veltramond::languages::json
