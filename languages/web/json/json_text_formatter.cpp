/*
 * Formats JSON by rewriting the white space between tokens. Format walks the text from its start
 * with Layout, which names the gap that belongs before each token, and GapTexts turns that gap
 * into characters. Gaps that differ from what is there are collected as edits against the old
 * snapshot, and Queue hands them to one text change, which is applied last. Tokens before a
 * selection are walked too, since the nesting level is counted from the start of the text.
 */
#include "languages/web/json/json_text_formatter.h"

#include "base/errors.h"
#include "languages/web/javascript/token_ids.h"
#include "languages/web/json/json_lexer.h"
#include "text/lexing/lexers/mergable_lexer_coordinator.h"
#include "text/model/string_helper.h"
#include "text/model/text_change.h"
#include "text/model/text_document.h"
#include "text/model/text_snapshot.h"

#include <algorithm>
#include <vector>

namespace veltramond::languages::json {
namespace {

using TokenId = javascript::JavaScriptTokenId;
using text::TextRange;

// Deeper nesting is still counted but indented no further. Without a limit, the white space of
// deeply nested text would grow with the square of the depth.
constexpr int32_t DeepestIndentLevel = 1000;
/// Up to so many, edits stay apart. More are joined, until each covers that much of the text.
constexpr size_t MostEdits = 20'000;
constexpr int32_t JoinedEditLength = 4'000;

/// What should stand between two tokens: nothing, a blank, or a new line with an indentation.
struct Gap {
    // Unchanged is the default, so an empty Gap leaves the white space as it is.
    enum Kind { Unchanged, Nothing, Blank, NewLine } kind = Unchanged;
    int32_t indentLevel = 0;
};

struct Edit {
    TextRange range;
    Gap gap;
};

bool IsOpening(int32_t id) {
    return id == TokenId::OpenCurlyBrace || id == TokenId::OpenSquareBrace;
}
bool IsClosing(int32_t id) {
    return id == TokenId::CloseCurlyBrace || id == TokenId::CloseSquareBrace;
}

/// Walks over the tokens of a text and says what should stand between them.
class Layout {
public:
    // The second walker is a copy, so that looking at characters does not move the place where the
    // lexer reads.
    Layout(const text::TextSnapshot& snapshot, bool isOpeningBraceOnNewLine)
        : reader(snapshot.GetBufferReader()),
          characters(reader),
          coordinator(reader, base::Make<JsonLexer>()),
          isOpeningBraceOnNewLine(isOpeningBraceOnNewLine) {}

    /// Goes on to the next token, which is Next(); false behind the end.
    bool Advance() {
        // The step that reaches the end still returns true, so that white space at the end of the
        // text gets its gap as well. Only the step after it returns false.
        if (next.kind == Kind::End) return false;
        previous = next;
        text::Token token = coordinator.GetNextToken();
        // Without white space the range is empty and lies at the token, so an edit there inserts.
        space = TextRange(token.StartOffset());
        if (token.Id() == TokenId::Whitespace) {
            space = token.TextRange();
            hasNewLine = token.EndPosition().line > token.StartPosition().line;
            token = coordinator.GetNextToken();
        } else {
            hasNewLine = false;
        }
        next = {KindOf(token), token.Id(), token.StartOffset()};
        // A closing bracket leaves its level before the gap is found, and an opening one enters
        // its level afterwards, so both are indented like what surrounds them. In {"a":[1]} the 1
        // gets level 2, the ] level 1 and the } level 0. Surplus closing brackets stay at level 0.
        if (IsClosing(next.id)) level = std::max(0, level - 1);
        gap = FindGap();
        if (IsOpening(next.id)) ++level;
        return true;
    }

    /// The white space before the next token, and what should be there.
    const TextRange& Space() const { return space; }
    const Gap& NextGap() const { return gap; }
    int32_t NextOffset() const { return next.offset; }

    bool IsThere(const TextRange& range, std::u16string_view text) {
        // The lengths are compared first, so no characters are read when they already differ.
        if (range.Length() != static_cast<int32_t>(text.size())) return false;
        characters.SetOffset(range.startOffset);
        return std::ranges::all_of(text, [&](char16_t character) { return characters.Read() == character; });
    }

private:
    enum class Kind { Start, End, Bracket, Separator, Value, Comment, Other };
    struct Part {
        Kind kind = Kind::Start;
        int32_t id = TokenId::Invalid;
        int32_t offset = 0;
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
        // A lone quote would otherwise count as its own end.
        if (token.Length() < 2 || characters.ReadReverse() != quote) return false;
        // Each backslash before the last quote flips the answer: "a\" has one, so the quote is
        // escaped and the string is open, while "a\\" has two and is closed.
        bool isClosed = true;
        while (characters.Offset() > token.StartOffset() && characters.ReadReverse() == u'\\') isClosed = !isClosed;
        return isClosed;
    }

    // The order of the tests matters. The ends of the text come first, then whatever must stay as
    // it is, and only then the rules for well-formed neighbours. Two values without a comma
    // between them match no rule and keep their gap.
    Gap FindGap() const {
        Gap newLine{Gap::NewLine, std::min(level, DeepestIndentLevel)};
        if (previous.kind == Kind::Start || next.kind == Kind::End) return {Gap::Nothing};
        if (previous.kind == Kind::Other || next.kind == Kind::Other) return {};
        // A comment stays on the line where it stands. Only if a line break is already there is
        // the indentation set anew.
        if (previous.kind == Kind::Comment || next.kind == Kind::Comment) return hasNewLine ? newLine : Gap();
        // Empty objects and arrays close up to {} and [], even if they were spread over lines.
        if (IsClosing(next.id)) return IsOpening(previous.id) ? Gap{Gap::Nothing} : newLine;
        if (next.kind == Kind::Separator) return {Gap::Nothing};
        if (previous.id == TokenId::Comma || IsOpening(previous.id)) return newLine;
        if (previous.id != TokenId::Colon) return {};
        // The option covers square brackets too, since IsOpening accepts both kinds.
        return isOpeningBraceOnNewLine && IsOpening(next.id) ? newLine : Gap{Gap::Blank};
    }

    text::StringTreeWalker reader;
    text::StringTreeWalker characters;
    text::MergableLexerCoordinator coordinator;
    bool isOpeningBraceOnNewLine;
    Part previous, next;
    TextRange space;
    bool hasNewLine = false;
    Gap gap;
    int32_t level = 0;
};

/// The texts of gaps. Most indentations come again and again.
class GapTexts {
public:
    explicit GapTexts(const text::TextDocument& document)
        : tabSize(document.TabSize()), convertsTabs(document.AutoConvertTabsToSpaces()) {}

    // The view may point into the list, which moves its texts when it grows, so use it before
    // asking for a deeper gap. The list is filled up to the level asked for: with a tab size of 4,
    // level 2 gets an indentation of 8 columns.
    std::u16string_view operator[](const Gap& gap) {
        if (gap.kind != Gap::NewLine) return gap.kind == Gap::Blank ? u" " : u"";
        while (std::ssize(newLines) <= gap.indentLevel) {
            auto amount = static_cast<int32_t>(newLines.size()) * tabSize;
            newLines.push_back(u'\n' + text::StringHelper::GetIndentText(convertsTabs, tabSize, amount));
        }
        return newLines[static_cast<size_t>(gap.indentLevel)];
    }

private:
    int32_t tabSize;
    bool convertsTabs;
    std::vector<std::u16string> newLines;
};

std::vector<TextRange> GetRanges(const text::TextSnapshot& snapshot, const text::ITextPositionRangeCollection& selection,
                                 text::TextFormatMode mode) {
    if (mode == text::TextFormatMode::All) return {snapshot.TextRange()};
    std::vector<TextRange> ranges;
    for (int32_t i = 0; i < selection.Count(); ++i) {
        TextRange range = snapshot.PositionRangeToTextRange(selection[i]);
        // A selection may run backwards, so its ends are put in order. Sorting then lets Format
        // pass over ranges and tokens together, without going back.
        ranges.emplace_back(range.FirstOffset(), range.LastOffset());
    }
    std::ranges::sort(ranges, {}, &TextRange::startOffset);
    return ranges;
}

void Queue(text::TextChange& change, const std::vector<Edit>& edits, GapTexts& texts) {
    if (edits.size() <= MostEdits) {
        for (const auto& edit : edits) change.ReplaceText(edit.range, texts[edit.gap]);
        return;
    }
    // Joined edits take along the text between them. Edits at 10 to 12 and 20 to 21 become one
    // from 10 to 21: the first gap, the old text from 12 to 20, and the second gap. An edit that
    // is too long by itself still goes in alone.
    for (size_t i = 0; i < edits.size();) {
        TextRange joined = edits[i].range;
        std::u16string text(texts[edits[i].gap]);
        for (++i; i < edits.size() && edits[i].range.endOffset - joined.startOffset <= JoinedEditLength; ++i) {
            text += change.Snapshot()->GetSubstring({joined.endOffset, edits[i].range.startOffset},
                                                    text::LineTerminator::Newline);
            text += texts[edits[i].gap];
            joined.endOffset = edits[i].range.endOffset;
        }
        change.ReplaceText(joined, text);
    }
}

}  // namespace

void JsonTextFormatter::Format(const base::Ref<text::TextSnapshot>& snapshot,
                               const text::ITextPositionRangeCollection& selection, text::TextFormatMode mode) const {
    if (!snapshot) throw base::ArgumentNullException(u"snapshot");
    auto document = snapshot->Document();
    if (!document) return;

    auto ranges = GetRanges(*snapshot, selection, mode);
    GapTexts texts(*document);
    Layout layout(*snapshot, isOpeningBraceOnNewLine);
    std::vector<Edit> edits;
    // Ends when the last range is passed, so the rest of the text is not read.
    for (auto range = ranges.begin(); range != ranges.end() && layout.Advance();) {
        int32_t offset = layout.NextOffset();
        while (range != ranges.end() && range->endOffset < offset) ++range;
        // A gap belongs to the token after it: it is formatted if that token begins in the range,
        // both ends included. A caret directly before a token therefore formats the gap there.
        bool isWanted = range != ranges.end() && range->startOffset <= offset;
        if (!isWanted || layout.NextGap().kind == Gap::Unchanged) continue;
        if (layout.IsThere(layout.Space(), texts[layout.NextGap()])) continue;
        edits.push_back({layout.Space(), layout.NextGap()});
    }
    // Text that is already in shape brings no change at all.
    if (edits.empty()) return;

    auto change = snapshot->CreateTextChange(
        text::TextChangeTypes::AutoFormat,
        {.checkReadOnly = true, .offsetDelta = text::TextChangeOffsetDelta::SequentialOnly, .retainSelection = true});
    Queue(*change, edits, texts);
    change->Apply();
}

}  // namespace veltramond::languages::json
