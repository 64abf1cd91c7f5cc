/*
 * Formats a script by walking its tokens once and deciding on the white space before each token
 * that is placed. Format builds a Layout, which reads the tokens and marks the braces that stay on
 * one line; Run then calls Place in text order. Place either begins a line, with the indent from
 * FindIndent, or sets the gap that FindGap names. A stack of blocks carries the indents of the
 * open braces. The changes gather in WhiteSpaceEdits and are applied at the end.
 */
#include "veltramond/languages/web/javascript/javascript_text_formatter.h"

#include "veltramond/languages/shared/white_space_edits.h"
#include "veltramond/languages/web/javascript/script_tokens.h"
#include "veltramond/text/model/text_document.h"

#include <algorithm>

namespace veltramond::languages::javascript {
namespace {

using Id = JavaScriptTokenId;
using Role = ScriptRole;
using Brace = ScriptToken::Brace;
using text::TextRange;

// Unchanged keeps what was written, be it a blank or none. The other two replace it.
enum class Gap { Unchanged, Nothing, Blank };

bool IsOneOf(int32_t id, std::initializer_list<int32_t> ids) {
    return std::ranges::find(ids, id) != ids.end();
}

/// Names, and keywords where they are names.
bool IsName(const ScriptToken& token) {
    return IsOneOf(token.role, {Id::Identifier, Id::PrivateName, Role::Label, Role::ArrowParameter});
}

// Relies on the ids of the literals standing next to each other, from decimal integers to single
// quoted strings.
bool IsLiteral(const ScriptToken& token) {
    return token.id >= Id::LiteralDecimalInteger && token.id <= Id::LiteralSingleQuoteString;
}

/// A keyword that is a value, as a name is.
bool IsValueWord(const ScriptToken& token) {
    return IsOneOf(token.role, {Id::KeywordThis, Id::KeywordNull, Id::KeywordTrue, Id::KeywordFalse,
                                Id::ReservedKeywordSuper, Role::MetaObject});
}

// Goes by the id and not by the role, so a keyword is a word in whatever part it plays.
bool IsWord(const ScriptToken& token) {
    return token.id == Id::Identifier || token.id == Id::PrivateName || Id::IsKeywordClassificationType(token.id);
}

/// Whether a value ends here, so that a bracket behind it belongs to it.
bool EndsValue(const ScriptToken& token) {
    // The parenthesis behind a condition ends no value: "if (a) [b]" keeps a blank before the
    // bracket, while "f(a) [b]" becomes "f(a)[b]".
    return IsName(token) || IsLiteral(token) || IsValueWord(token) || token.role == Id::CloseSquareBrace ||
           token.role == Role::TemplateEnd || token.role == Role::PostIncrement || token.role == Role::PostDecrement ||
           (token.role == Id::CloseParenthesis && !token.isConditionEnd);
}

/// An operator between two values.
bool IsBinary(const ScriptToken& token) {
    // A sign such as "-" has the same id before one value and between two, so isPrefix has to tell
    // them apart.
    if (token.isPrefix || IsOneOf(token.role, {Role::PostIncrement, Role::PostDecrement, Id::OperatorOptionalChaining}))
        return false;
    return Id::IsOperatorClassificationType(token.id) || token.id == Id::QuestionMark || token.isConditional;
}

/// Whether two tokens that touch may be read as another one, as in "? .".
bool MayBecomeOne(const ScriptToken& last, const ScriptToken& next) {
    bool hasDot = IsOneOf(next.id, {Id::Dot, Id::OperatorSpread, Id::OperatorOptionalChaining});
    switch (last.id) {
        case Id::Dot:
        case Id::OperatorOptionalChaining:
            return hasDot || IsLiteral(next);
        // Without its blank, "1 .x" would be read as the number "1." and a name.
        case Id::QuestionMark:
        case Id::LiteralDecimalInteger:
            return hasDot;
        // A prefix loses the blank behind it in FindGap, which would turn "! =" into "!=".
        case Id::OperatorNegation:
            return IsOneOf(next.id,
                           {Id::OperatorAssignment, Id::OperatorEquality, Id::OperatorStrictEquality, Id::OperatorArrow});
    }
    return false;
}

/// Whether tags stand between the code. What is written in them is no script, and their white space may be text.
bool HasTags(const ScriptTokenList& tokens) {
    const ScriptToken* last = nullptr;
    for (size_t i = 0; i < tokens.size(); ++i) {
        if (tokens[i].IsComment()) continue;
        // A "<" with no value before it cannot compare anything, so it opens a tag. Comments in
        // between do not count.
        if (tokens[i].id == Id::OperatorLessThan && (!last || !EndsValue(*last))) return true;
        last = &tokens[i];
    }
    return false;
}

/// What stands between two tokens on one line.
Gap FindGap(const ScriptToken& last, const ScriptToken& next) {
    if (last.IsComment() || next.IsComment()) return Gap::Unchanged;
    if (last.role == Role::Stray || next.role == Role::Stray || !last.isClosed) return Gap::Unchanged;
    if (MayBecomeOne(last, next)) return Gap::Unchanged;
    auto isDot = [](const ScriptToken& token) {
        return token.role == Id::Dot || token.role == Id::OperatorOptionalChaining;
    };
    if (isDot(last) || isDot(next)) return Gap::Nothing;

    // Signs in a row, as in "for (;;)" or "[, ,]", stay as they were written.
    if (next.role == Id::SemiColon || next.role == Id::Comma)
        return last.role == Id::SemiColon || last.role == Id::Comma ? Gap::Unchanged : Gap::Nothing;
    if (last.role == Id::OpenParenthesis || last.role == Role::ArrowParenthesis || last.role == Id::OpenSquareBrace)
        return Gap::Nothing;
    if (next.role == Id::CloseParenthesis || next.role == Id::CloseSquareBrace)
        return last.role == Id::SemiColon || last.role == Id::Comma ? Gap::Unchanged : Gap::Nothing;
    if (next.role == Role::PostIncrement || next.role == Role::PostDecrement) return Gap::Nothing;
    if (last.isPrefix) {
        // "- -a" without its blank would be read as "--a", so signs keep what stands behind them.
        // Other prefixes close up: "! a" becomes "!a".
        bool isSign = last.id == Id::OperatorAddition || last.id == Id::OperatorSubtraction;
        return isSign || last.id == Id::OperatorMultiplication ? Gap::Unchanged : Gap::Nothing;
    }
    // The star of a generator stands where its author likes it.
    if (next.isPrefix && next.id == Id::OperatorMultiplication) return Gap::Unchanged;
    // The colon of a label or a member stands close to its name. That of "a ? b : c" goes on to
    // the blank at the end.
    if (next.role == Id::Colon && !next.isConditional) return Gap::Nothing;
    if (last.role == Id::CloseCurlyBrace) {
        // A bracket behind the brace keeps its place, so "}()" is not pulled apart.
        return IsWord(next) || IsBinary(next) ? Gap::Blank : Gap::Unchanged;
    }
    if (next.role == Id::OpenParenthesis || next.role == Role::ArrowParenthesis || next.role == Id::OpenSquareBrace) {
        if (last.role == Role::AsyncArrow || last.role == Role::Modifier) return Gap::Unchanged;
        // A value closes up with its bracket, and anything else gets a blank: "f (a)" becomes
        // "f(a)", and "if(a)" becomes "if (a)".
        return EndsValue(last) ? Gap::Nothing : Gap::Blank;
    }
    // A name before a back quote may be the tag of the template, and both ways of writing it are
    // kept.
    if (next.role == Role::TemplateStart && EndsValue(last)) return Gap::Unchanged;
    return Gap::Blank;
}

// Carries the indents from token to token. They have to be kept up to date also where nothing may
// be edited, as later lines build on them.
class Layout {
public:
    // Members are set in the order of their declaration: characters must come before script, which
    // is read through it, and script before tokens, which refers into it.
    Layout(const text::TextSnapshot& snapshot, WhiteSpaceEdits& edits, bool isOpeningBraceOnNewLine)
        : tabSize(snapshot.TabSize()),
          characters(snapshot.GetBufferReader()),
          edits(edits),
          isOpeningBraceOnNewLine(isOpeningBraceOnNewLine),
          script(ReadScript(characters)),
          tokens(script.tokens) {
        MarkObjectsOnOneLine();
        // Stands for the text outside of all braces. It is never popped, so blocks.back() exists
        // at any time.
        blocks.push_back({.contentIndent = 0});
    }

    void Run() {
        if (HasTags(tokens)) return;
        for (size_t i = 0; i < tokens.size() && !edits.IsDone(); ++i) {
            Place(i);
            // Nothing is white space between back quotes.
            if (tokens[i].role == Role::TemplateStart) {
                // A template that does not end takes in the rest of the text.
                if (tokens[i].partner < 0) return;
                // Jumps to the closing back quote, and the loop then goes on behind it. That token
                // also becomes lastNoComment.
                i = size_t(tokens[i].partner);
            }
            if (!tokens[i].IsComment()) lastNoComment = &tokens[i];
        }
    }

private:
    struct Block {
        /// Where the closing brace belongs, and what stands in the braces.
        int32_t indent = 0;
        // One tab size more than indent for a block that Open makes, and 0 for the outermost one.
        int32_t contentIndent = 0;
        /// How much further the statements behind a `case` stand in.
        int32_t caseIndent = 0;
        /// Of the last line that began a statement or a member, and by how much that line has moved.
        int32_t itemIndent = 0;
        int32_t shift = 0;
        bool isOnOneLine = false;
    };

    /// An object that stands on one line stays there, unless there are statements in it.
    void MarkObjectsOnOneLine() {
        isOnOneLine.assign(tokens.size(), false);
        // The nearest brace behind the current one that needs lines of its own. Going from the
        // back, inner braces are settled before those around them.
        size_t nextBlock = tokens.size();
        for (size_t i = tokens.size(); i-- > 0;) {
            const auto& token = tokens[i];
            if (token.brace == Brace::None || token.partner < 0) continue;
            auto end = size_t(token.partner);
            bool isEmpty = end == i + 1;
            // An object with such a brace inside is opened as well. Counting from its own brace as
            // 0, "{a() {b}}" has the body at 4 and its end at 7. The body is neither empty nor an
            // object, so nextBlock is 4, and as 7 is not below 4, the object is opened. With "{a()
            // {}}" the body is empty, and all stays on one line.
            isOnOneLine[i] =
                LineOf(tokens[end]) == LineOf(token) && (isEmpty || (token.brace == Brace::Object && end < nextBlock));
            if (!isOnOneLine[i]) nextBlock = i;
        }
    }

    int32_t LineOf(const ScriptToken& token) const { return script.LineOf(token.startOffset); }

    /// In columns, as the token's line stands now.
    int32_t GetIndent(const ScriptToken& token) {
        characters.SetOffset(script.lines[size_t(LineOf(token))]);
        int32_t column = 0;
        // A tab goes on to the next multiple of tabSize: with 4, it leads from column 2 to 4, and
        // from column 4 to 8.
        while (characters.Peek() == u' ' || characters.Peek() == u'\t')
            column = characters.Read() == u'\t' ? column - column % tabSize + tabSize : column + 1;
        return column;
    }

    /// Some characters that count as white space end a line, too.
    bool IsPlain(const TextRange& space) {
        characters.SetOffset(space.startOffset);
        while (characters.Offset() < space.endOffset) {
            char16_t character = characters.Read();
            // A no-break space, for one, makes the whole space untouchable.
            if (character != u' ' && character != u'\t' && character != u'\n') return false;
        }
        return true;
    }

    // Decides between three cases: a brace that is drawn up to its header, a token that begins a
    // line, and a token that follows on the same line. Blocks are popped before the indent is
    // looked for and pushed after it, so both braces of a pair are placed by the block around them
    // or the one they close.
    void Place(size_t index) {
        const auto& token = tokens[index];
        const ScriptToken* last = index > 0 ? &tokens[index - 1] : nullptr;
        TextRange space(last ? last->EndOffset() : 0, token.startOffset);
        // Behind these, white space is a part of them.
        bool isOpen = last && (last->id == Id::LineContinuation || last->id == Id::Backslash ||
                               (!last->isClosed && (last->IsComment() || token.id == Id::DocumentEnd)));
        bool canEdit = edits.CanEditBefore(token.startOffset) && !isOpen && IsPlain(space);
        // Counted from the end of the last token. The stored line may lag behind, as a comment or
        // a template that was jumped over can span several lines.
        int32_t lastLine = script.LineOf(space.startOffset, line);
        line = script.LineOf(token.startOffset, lastLine);
        int32_t lineCount = line - lastLine;
        if (token.id == Id::DocumentEnd) {
            // Three line ends hold two empty lines, hence one less. An empty text gets no line
            // end.
            if (canEdit && last) edits.Replace(space, edits.NewLineAt(0, std::max(0, lineCount - 1)));
            return;
        }

        // Open pushes a block only for a brace with a partner, so a closing one without a partner
        // must not pop any.
        bool isClosing = token.role == Id::CloseCurlyBrace && token.partner >= 0;
        Block closed;
        if (isClosing) {
            closed = blocks.back();
            if (blocks.size() > 1) blocks.pop_back();
        }
        bool isBody = token.BeginsBody();
        bool startsItem = token.startsItem && !token.IsComment() && !isBody;
        bool isAfterComment = last && last->IsComment();
        bool needsLine = last && ((isClosing && !closed.isOnOneLine) || (last->brace != Brace::None && IsOpen(index - 1)) ||
                                  (isBody && isOpeningBraceOnNewLine && !isAfterComment && !isOnOneLine[index]));
        // A comment behind an opening brace stays on the line of that brace.
        if (token.IsComment()) needsLine = false;
        // Never behind a comment: a brace drawn up to a line comment would become part of it.
        bool isJoined = isBody && !isOpeningBraceOnNewLine && last && last->isClosed && !isAfterComment && lineCount > 0;
        bool isFirst = !last || lineCount > 0 || needsLine;

        if (isJoined) {
            if (canEdit) {
                // Unchanged cannot be kept here, as the space holds line ends. It becomes a blank,
                // too.
                edits.Replace(space, FindGap(*last, token) == Gap::Nothing ? u"" : u" ");
            } else {
                // The brace stays on its own line, so what follows goes by the indent found there.
                lineIndent = GetIndent(token);
            }
        } else if (isFirst) {
            int32_t indent = isClosing ? closed.indent : FindIndent(index, lineCount > 0);
            if (canEdit) {
                // The very first token on the first line needs no line end before it, only the
                // removal of its white space.
                if (last || lineCount > 0) {
                    edits.Replace(space, edits.NewLineAt(indent, std::max(0, lineCount - 1)));
                } else {
                    edits.Replace(space, u"");
                    indent = 0;
                }
            } else if (lineCount > 0 || !last) {
                // What cannot be moved is taken as it stands, and the following lines adapt to it.
                indent = GetIndent(token);
            } else {
                indent = lineIndent;
            }
            if (startsItem) {
                blocks.back().itemIndent = indent;
                // A statement that moves from column 2 to 4 has a shift of 2, and FindIndent moves
                // its further lines from 6 to 8. The snapshot stays as it was during the walk, so
                // GetIndent still gives the old column.
                blocks.back().shift = indent - GetIndent(token);
            }
            lineIndent = indent;
        } else if (canEdit) {
            // Both "{a}" and "{ a }" are left as they are written.
            bool isInObject = last->brace != Brace::None || (isClosing && closed.isOnOneLine);
            Gap gap = isInObject ? Gap::Unchanged : FindGap(*last, token);
            if (gap != Gap::Unchanged) edits.Replace(space, gap == Gap::Blank ? u" " : u"");
        }
        if (token.id == Id::CommentMultiLine && token.isClosed) edits.MoveWithLine({token.startOffset, token.EndOffset()});
        if (startsItem && !isFirst) blocks.back().itemIndent = lineIndent;
        // Must come after itemIndent is set, since Open builds on it.
        if (token.brace != Brace::None && token.partner >= 0) Open(index);
        if (token.IsCaseLabel()) blocks.back().caseIndent = HasBlock(index) ? 0 : tabSize;
    }

    /// Whether what stands in these braces has lines of its own.
    bool IsOpen(size_t index) const { return !isOnOneLine[index] && tokens[index].partner >= 0; }

    void Open(size_t index) {
        const auto& token = tokens[index];
        // A value hangs on the line where its brace stands, other braces on the statement. With a
        // tab size of 4, a function passed on a line at column 4 has its content at 8. An "if" at
        // column 0 has it at 4, even if its condition ends on a line farther in.
        bool isValue = token.brace == Brace::Object || token.BeginsBodyOfValue();
        int32_t indent = isValue ? lineIndent : blocks.back().itemIndent;
        blocks.push_back(
            {.indent = indent, .contentIndent = indent + tabSize, .itemIndent = indent, .isOnOneLine = isOnOneLine[index]});
    }

    /// Whether the label of a `case` has a brace behind it.
    bool HasBlock(size_t index) const {
        // Relies on Place having set line to that of the label. The bound leaves room for the
        // token behind the colon.
        while (++index + 1 < tokens.size() && LineOf(tokens[index]) == line && !tokens[index].IsCaseLabel()) {
            if (tokens[index].role == Id::Colon && !tokens[index].isConditional)
                return tokens[index + 1].brace == Brace::Block && LineOf(tokens[index + 1]) == line;
        }
        return false;
    }

    // The first rule that fits wins. isLine tells whether the token began a line before, so that
    // it has an indent of its own to start from.
    int32_t FindIndent(size_t index, bool isLine) {
        const Block& block = blocks.back();
        // A comment stands like what it speaks of.
        size_t next = std::max(index, nextNoComment);
        while (tokens[next].IsComment()) ++next;
        // Remembered, so that a long run of comments is passed only once. The search relies on a
        // last token that is no comment.
        nextNoComment = next;
        const auto& token = tokens[next];
        // Labels leave out caseIndent, which still belongs to the label before them.
        if (token.IsCaseLabel()) return block.contentIndent;
        const ScriptToken* last = lastNoComment;
        if (last && last->brace != Brace::None) return block.contentIndent;
        // A closing brace with a partner takes its indent from its block in Place. Here comes a
        // comment in front of it, which stands like the content, or a brace without a partner.
        if (token.role == Id::CloseCurlyBrace) return block.contentIndent + block.caseIndent;
        if (token.BeginsBody()) return token.BeginsBodyOfValue() ? lineIndent : block.itemIndent;
        bool isEmbedded = last && (last->isConditionEnd || last->role == Id::KeywordElse || last->role == Id::KeywordDo);
        // A single statement without braces, as below "if (a)", stands one step in.
        if (isEmbedded) return block.itemIndent + tabSize;
        bool goesOn = IsOneOf(token.role, {Id::KeywordElse, Id::KeywordCatch, Id::KeywordFinally});
        if (goesOn && last && last->role == Id::CloseCurlyBrace) return lineIndent;
        if (token.startsItem || token.id == Id::DocumentEnd) return block.contentIndent + block.caseIndent;
        // The rest of a statement keeps its distance from the first line of it, but never goes
        // below column 0.
        return isLine ? std::max(0, GetIndent(tokens[index]) + block.shift) : lineIndent;
    }

    int32_t tabSize;
    text::StringTreeWalker characters;
    WhiteSpaceEdits& edits;
    bool isOpeningBraceOnNewLine;
    Script script;
    const ScriptTokenList& tokens;
    std::vector<bool> isOnOneLine;
    std::vector<Block> blocks;
    /// That of the token which is placed.
    int32_t line = 0;
    /// Of the line that the last token stands on.
    int32_t lineIndent = 0;
    /// Around the place that is looked at.
    const ScriptToken* lastNoComment = nullptr;
    size_t nextNoComment = 0;
};

}  // namespace

void JavaScriptTextFormatter::Format(const base::Ref<text::TextSnapshot>& snapshot,
                                     const text::ITextPositionRangeCollection& selection, text::TextFormatMode mode) const {
    WhiteSpaceEdits edits(snapshot, selection, mode);
    if (!snapshot->Document()) return;
    Layout(*snapshot, edits, IsOpeningBraceOnNewLine()).Run();
    // The offsets belong to the snapshot, so nothing is applied before the walk is over.
    edits.Apply();
}

}  // namespace veltramond::languages::javascript
