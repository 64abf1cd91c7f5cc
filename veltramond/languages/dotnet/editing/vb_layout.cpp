/*
 * Works out where VB tokens belong: the blank in front of them, whether they begin an item or end
 * a block, and which blocks open or close at them. One forward pass carries a stack of the opening
 * words. FindGap decides a blank from the neighbouring tokens and needs no stack, while the
 * readers of a line's first word pop and push it. At such a word, blocks are ended before a new
 * one is opened, so the stack fits the nesting behind it. Where a blank may matter to the meaning,
 * the gap is left Unchanged.
 */
#include "veltramond/languages/dotnet/editing/vb_layout.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::languages::vb {
namespace {

using Id = VBTokenId;
using dotnet::TokenLayout;
using dotnet::TokenLines;
using Start = TokenLayout::Start;
using Gap = TokenLayout::Gap;
using Opens = TokenLayout::Opens;

// Blanks

/// Words that are values or types, as names are, or that are called like them.
bool IsNameLike(int32_t id) {
    switch (id) {
        case Id::Identifier:
        case Id::ContextualKeywordIIf:
        case Id::ContextualKeywordMid:
        case Id::KeywordCBool:
        case Id::KeywordCByte:
        case Id::KeywordCChar:
        case Id::KeywordCDate:
        case Id::KeywordCDbl:
        case Id::KeywordCDec:
        case Id::KeywordCInt:
        case Id::KeywordCLng:
        case Id::KeywordCObj:
        case Id::KeywordCSByte:
        case Id::KeywordCShort:
        case Id::KeywordCSng:
        case Id::KeywordCStr:
        case Id::KeywordCType:
        case Id::KeywordCUInt:
        case Id::KeywordCULng:
        case Id::KeywordCUShort:
        case Id::KeywordDirectCast:
        case Id::KeywordFalse:
        case Id::KeywordFunction:
        case Id::KeywordGetType:
        case Id::KeywordGetXmlNamespace:
        case Id::KeywordGlobal:
        case Id::KeywordMe:
        case Id::KeywordMyBase:
        case Id::KeywordMyClass:
        case Id::KeywordNameOf:
        case Id::KeywordNew:
        case Id::KeywordNothing:
        case Id::KeywordSub:
        case Id::KeywordTrue:
        case Id::KeywordTryCast:
        case Id::XmlAttribute:
            return true;
        default:
            return Id::IsNativeType(id);
    }
}

bool IsMemberSign(int32_t id) {
    return id == Id::Dot || id == Id::ExclamationPoint || id == Id::DotAt || id == Id::TripleDot;
}

// `New` is left out since the thing it creates has yet to follow. `Function` and `Sub` stay in,
// which joins them to the parenthesis of their parameters.
bool EndsValue(int32_t id) {
    return (IsNameLike(id) && id != Id::KeywordNew) || Id::IsLiteral(id) || id == Id::CloseParenthesis ||
           id == Id::CloseCurlyBrace;
}

// A plus or minus is unary when no value ends in front of it: in `a = -1` the token before is `=`,
// in `a - 1` it is `a`.
bool IsSign(const TokenLines& tokens, int32_t place) {
    int32_t id = tokens.IdAt(place);
    return (id == Id::OperatorAddition || id == Id::OperatorSubtraction) && !EndsValue(tokens.IdAt(place - 1));
}

/// Whether a token is this word.
bool IsWord(const TokenLines& tokens, int32_t place, std::u16string_view word) {
    int32_t start = tokens.reader.StartOffsetAt(place), length = tokens.reader.EndOffsetAt(place) - start;
    return length == static_cast<int32_t>(word.size()) &&
           base::EqualsIgnoreCase(std::u16string_view(tokens.reader.Reader().GetSubstring(start, length)), word);
}

/// Whether two signs may begin or end a comment of XML that somebody has not finished.
bool IsDash(int32_t last, int32_t id) {
    // `a - -1` matches too and so keeps its blanks.
    return last == Id::OperatorSubtraction && id == Id::OperatorSubtraction;
}

/// Whether the slash belongs to a tag of such XML.
bool IsOfTag(const TokenLines& tokens, int32_t place) {
    return tokens.IdAt(place) == Id::OperatorFloatingPointDivision &&
           (tokens.IdAt(place - 1) == Id::OperatorLessThan || tokens.IdAt(place + 1) == Id::OperatorGreaterThan);
}

// The first test that matches wins, so their order matters. In `{1} ,` the comma test removes the
// blank before the test for braces could keep it. isBehindStart says that the token in front is
// the first of its line.
Gap FindGap(const TokenLines& tokens, int32_t place, bool isBehindStart) {
    int32_t last = tokens.IdAt(place - 1), id = tokens.IdAt(place);
    auto isUnknown = [](int32_t sign) {
        return dotnet::IsNoToken(sign) || sign == Id::LineTerminator || sign == Id::QuestionMark ||
               sign == Id::ColonEquals || sign == Id::OperatorLessThan || sign == Id::OperatorGreaterThan;
    };
    // A `<` may compare two values or begin an attribute, which the neighbours do not settle, so
    // the text keeps what it has.
    if (isUnknown(last) || isUnknown(id)) return Gap::Unchanged;
    // Behind a blank, an underscore would let the line go on.
    if (id == Id::Identifier && IsWord(tokens, place, u"_")) return Gap::Unchanged;
    if (id == Id::Colon) return Gap::Unchanged;
    // `GetType(Dictionary(Of ,))`
    if (id == Id::Comma || id == Id::CloseParenthesis)
        return last == Id::Comma || last == Id::KeywordOf ? Gap::Unchanged : Gap::Nothing;
    if (last == Id::LiteralXml || IsDash(last, id) || IsOfTag(tokens, place - 1) || IsOfTag(tokens, place))
        return Gap::Unchanged;
    if (last == Id::OpenParenthesis) return Gap::Nothing;
    if (last == Id::OpenCurlyBrace || id == Id::CloseCurlyBrace || last == Id::CloseCurlyBrace) return Gap::Unchanged;
    // Without its blank, `. 5` would turn into the number `.5`.
    if (IsMemberSign(last)) return Id::IsNumberClassificationType(id) ? Gap::Unchanged : Gap::Nothing;
    // `New With {Key .Name = name}`
    bool isFirstWord = tokens.IdAt(place - 2) == Id::OpenCurlyBrace || tokens.IdAt(place - 2) == Id::Comma;
    if (IsMemberSign(id) && isFirstWord && IsWord(tokens, place - 1, u"Key")) return Gap::Unchanged;
    // In front of a member there may be nothing but the word that asks for its value.
    if (IsMemberSign(id))
        return Id::IsNumberClassificationType(last) ? Gap::Unchanged : EndsValue(last) ? Gap::Nothing : Gap::Blank;
    // What follows a unary sign keeps its gap, as does what follows the sign that a declaration
    // such as `Operator +(a As T)` names.
    if (IsSign(tokens, place - 1) || tokens.IdAt(place - 2) == Id::KeywordOperator) return Gap::Unchanged;
    if (id == Id::OpenParenthesis) {
        // `Declare Sub Wait Lib "timer" (seconds As Integer)`
        if (Id::IsLiteral(last)) return Gap::Unchanged;
        // `Function(x) (x.Name)` is no call.
        int32_t opening = last == Id::CloseParenthesis ? tokens.reader.PartnerOf(place - 1) : -1;
        // The partner leads back to the word in front of the parameters, which is `Function` for
        // `Function(x) (x.Name)`. At 0 no token stands before the opening parenthesis, and below 0
        // there is no partner.
        int32_t called = opening > 0 ? tokens.IdAt(opening - 1) : int32_t(Id::Invalid);
        if (called == Id::KeywordFunction || called == Id::KeywordSub) return Gap::Blank;
        if (EndsValue(last) || last == Id::KeywordNew) return Gap::Nothing;
        // As the first word of a line, `If` is a statement and gets a blank, as in `If (a) Then`.
        // Further on it may be the operator of `x = If(a, b)`, which keeps its gap.
        bool isCall = last == Id::KeywordSet || last == Id::KeywordAddHandler || last == Id::KeywordRemoveHandler ||
                      last == Id::KeywordRaiseEvent || (last == Id::KeywordIf && !isBehindStart);
        return isCall ? Gap::Unchanged : Gap::Blank;
    }
    return Gap::Blank;
}

// Lines

/// Walks over the lines with the blocks that are open.
class LayoutFinder {
public:
    // The cast is unchecked, so tokens read by any other kind of reader would be undefined
    // behaviour. The layout has one entry per token, at the same index.
    explicit LayoutFinder(const TokenLines& tokens)
        : tokens(tokens), reader(static_cast<const VBTokenReader&>(tokens.reader)), layout(tokens.lines.size()) {}

    std::vector<TokenLayout> Run() {
        int32_t lineStart = 0;
        for (int32_t place = 0; place < static_cast<int32_t>(layout.size()); ++place) {
            TokenLayout& token = layout[size_t(place)];
            token.lastPlace = place;
            int32_t id = tokens.IdAt(place);
            if (id == Id::LineTerminator) {
                lineStart = place + 1;
                continue;
            }
            // Such a line holds XML, where the rules for blanks in VB do not apply.
            bool isXmlImport =
                tokens.IdAt(lineStart) == Id::KeywordImports && tokens.IdAt(lineStart + 1) == Id::OperatorLessThan;
            if (place > 0 && !isXmlImport) token.gap = FindGap(tokens, place, place - 1 == lineStart);
            if (place == lineStart) {
                token.start = Start::Item;
                ReadLineStart(place, id);
            } else if (IsBehindAttributes(lineStart, place)) {
                token.start = Start::Item;
            }
            if (reader.OpensBlock(place)) {
                // A named method has its name between the word and the parenthesis, so `Sub(` can
                // only begin a lambda, whose block lies within a statement.
                bool isFunction =
                    (id == Id::KeywordSub || id == Id::KeywordFunction) && tokens.IdAt(place + 1) == Id::OpenParenthesis;
                Open(place, id, isFunction ? Opens::InnerBlock : Opens::Block);
            }
            if (id != Id::InterpolatedStringStart) continue;
            // An interpolated string counts as one piece: the walk jumps to its end, and the
            // tokens inside get neither gaps nor blocks. Without an end, it takes in the rest of
            // the text.
            int32_t end = tokens.reader.PartnerOf(place);
            place = token.lastPlace = end < 0 ? static_cast<int32_t>(layout.size()) - 1 : end;
        }
        // The result is moved out of the member, so a finder can run only once.
        return std::move(layout);
    }

private:
    void Open(int32_t place, int32_t wordId, Opens opens = Opens::Block) {
        layout[size_t(place)].opens = opens;
        blocks.push_back(wordId);
    }

    // An end without an open block changes nothing, so endedBlocks counts only blocks that were
    // really popped.
    void End(int32_t place) {
        if (blocks.empty()) return;
        blocks.pop_back();
        ++layout[size_t(place)].endedBlocks;
    }

    void ReadLineStart(int32_t place, int32_t id) {
        int32_t block = blocks.empty() ? int32_t(Id::Invalid) : blocks.back();
        switch (id) {
            case Id::KeywordEnd:
                // A bare `End` stops the program and closes no block, so it remains an ordinary
                // item.
                if (!IsBlockEnd(reader, place)) return;
                break;
            case Id::KeywordNext:
                return ReadNext(place);
            case Id::KeywordEndIf:
            case Id::KeywordLoop:
            case Id::KeywordWend:
                break;
            case Id::KeywordElse:
            case Id::KeywordElseIf:
                return ReadMiddle(place, Id::KeywordIf);
            case Id::KeywordCatch:
            case Id::KeywordFinally:
                return ReadMiddle(place, Id::KeywordTry);
            case Id::KeywordCase:
                // A further `Case` first ends the one before it, which has no end of its own. The
                // first one finds another word on the stack and just opens its block.
                if (block == Id::KeywordCase) End(place);
                return Open(place, id);
            default:
                return;
        }
        // `End Select` below a `Case` closes two blocks, the `Case` and the one around it, so
        // endedBlocks becomes 2. The variable still holds the word that was innermost before any
        // of this popped the stack.
        if (block == Id::KeywordCase) End(place);
        End(place);
        layout[size_t(place)].start = Start::BlockEnd;
    }

    /// `Next j, i` ends several loops, and stands below the outermost. For the others, the parser has ends of its own.
    void ReadNext(int32_t place) {
        // An empty token is an end that the parser has added. Its loop was popped at the written
        // `Next`, and popping again would close an outer block.
        if (sharedEnds > 0 && tokens.reader.StartOffsetAt(place) == tokens.reader.EndOffsetAt(place)) {
            --sharedEnds;
            return;
        }
        sharedEnds = 0;
        // `Next j, i` has one comma, so sharedEnds becomes 1, the loop below runs twice, and one
        // added end is skipped later.
        for (int32_t next = place; tokens.IdAt(next) != Id::LineTerminator && tokens.IdAt(next) > 0;
             next = tokens.reader.Behind(next))
            if (tokens.IdAt(next) == Id::Comma) ++sharedEnds;
        for (int32_t count = 0; count <= sharedEnds; ++count) {
            if (!blocks.empty() && blocks.back() == Id::KeywordCase) End(place);
            End(place);
        }
        layout[size_t(place)].start = Start::BlockEnd;
    }

    /// A word between two parts of a block.
    void ReadMiddle(int32_t place, int32_t blockId) {
        // If another block is innermost, the word does not belong to it, and the stack stays as it
        // is.
        if (blocks.empty() || blocks.back() != blockId) return;
        // Ending and reopening at the same token puts `Else` level with its `If` and the lines
        // below it one step further in. The depth of the stack does not change.
        End(place);
        layout[size_t(place)].start = Start::BlockEnd;
        Open(place, blockId);
    }

    /// Whether a declaration begins below its attributes.
    bool IsBehindAttributes(int32_t lineStart, int32_t place) const {
        // No line terminator need stand between `<Test>` and a `Sub` on the next line, so the line
        // numbers have to show the break.
        return tokens.IdAt(lineStart) == Id::OperatorLessThan && tokens.IdAt(place - 1) == Id::OperatorGreaterThan &&
               tokens.lines[size_t(place)].first > tokens.lines[size_t(place) - 1].last;
    }

    const TokenLines& tokens;
    const VBTokenReader& reader;
    std::vector<TokenLayout> layout;
    /// The words that have opened them.
    std::vector<int32_t> blocks;
    // How many added ends are still to come for loops that a written `Next` has already closed.
    int32_t sharedEnds = 0;
};

}  // namespace

std::vector<TokenLayout> FindLayout(const TokenLines& tokens) {
    return LayoutFinder(tokens).Run();
}

}  // namespace veltramond::languages::vb
