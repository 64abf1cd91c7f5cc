/*
 * Shapes the flat run of lexer tokens into logical lines and blocks. Read drops blanks, joins a
 * prefix word to the token behind it and notes how far a line is indented. Outside brackets a
 * token goes straight through Append; from an opening bracket on, tokens wait in pieces until the
 * outermost one closes and they go out together. If a statement or the end comes first,
 * GiveUpPieces plays them back with their own lines. BeginLine has to run before the first token
 * of a line is appended.
 */
#include "veltramond/languages/python/syntax/python_token_reader.h"

#include "veltramond/languages/python/syntax/scanner.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/model/text_snapshot.h"
#include "veltramond/text/parsing/parse_request.h"

#include <algorithm>
#include <utility>

namespace veltramond::languages::python {

using TokenId = PythonTokenId;

// The reader's openCounts is indexed by the pair and has five places, one for each pair here, so a
// further pair needs a longer array.
const text::TokenKinds& PythonTokenKinds() {
    static const text::TokenKinds kinds({TokenId::Whitespace, TokenId::LineContinuation, TokenId::CommentSingleLine},
                                        {{TokenId::OpenParenthesis, TokenId::CloseParenthesis},
                                         {TokenId::OpenSquareBrace, TokenId::CloseSquareBrace},
                                         {TokenId::OpenCurlyBrace, TokenId::CloseCurlyBrace},
                                         {TokenId::FormattedCodeStart, TokenId::FormattedCodeEnd},
                                         {TokenId::Indent, TokenId::Dedent, true}});
    return kinds;
}

PythonTokenReader::PythonTokenReader(text::ITextBufferReader& reader, base::Ref<PythonLexer> lexer, Layout layout)
    : BracketedTokenReader(reader, std::move(lexer), PythonTokenKinds()), layout(layout) {}

void PythonTokenReader::Initialize() {
    // MeasureIndent divides by the tab size, so it must not be below 1.
    if (Request() && Request()->Snapshot()) tabSize = std::max(Request()->Snapshot()->TabSize(), 1);
    BracketedTokenReader::Initialize();
}

void PythonTokenReader::SkipLine() {
    if (SkipTo({TokenId::LineTerminator})) Advance();
    placeBehindSkippedLine = Place();
}

void PythonTokenReader::Read(const text::Token& token) {
    int32_t id = token.Id(), startOffset = token.StartOffset();
    switch (id) {
        case TokenId::Whitespace:
            if (isLineStart && indentAmount < 0) indentAmount = MeasureIndent(token);
            return;
        case TokenId::LineContinuation:
        case TokenId::CommentSingleLine:
            return;
        case TokenId::LineTerminator:
            // Nothing is added here. BeginLine writes the line end once a token follows, so empty
            // lines and lines with only a comment leave no trace.
            isLineStart = true;
            indentAmount = -1;
            return;
        case TokenId::KeywordAsync:
        case TokenId::KeywordLazy:
            prefixOffset = startOffset;
            // Settles the indentation at the prefix. Otherwise the blank in `async def` at the
            // left edge would be measured as an indentation of 1.
            indentAmount = std::max(indentAmount, 0);
            return;
        case TokenId::SystemIdentifier:
            id = TokenId::Identifier;
            break;
    }
    if (prefixOffset >= 0) startOffset = std::exchange(prefixOffset, -1);
    if ((TokenId::IsString(id) || id == TokenId::LiteralBytes) && !IsClosed(token)) openStrings.push_back(token.TextRange());
    Piece piece{id, startOffset, token.EndOffset() - startOffset};
    if (layout == Layout::None) return Append(piece);

    bool isAtEnd = id == TokenId::DocumentEnd;
    // An amount of 0 or more marks a piece that begins a line. The end of the document counts as
    // standing at the left edge, which closes the blocks still open.
    if (isLineStart || isAtEnd) piece.indentAmount = isAtEnd ? 0 : std::max(indentAmount, 0);
    isLineStart = false;
    // Giving up empties pieces, so the check below can then begin this token's own line.
    if (!pieces.empty() && piece.indentAmount >= 0 && (isAtEnd || TokenId::BeginsStatement(id))) GiveUpPieces();
    if (pieces.empty() && piece.indentAmount >= 0) BeginLine(piece);
    if (pieces.empty() && !PythonTokenKinds().IsOpening(id)) {
        Append(piece);
    } else {
        AppendInBrackets(piece);
    }
}

void PythonTokenReader::BeginLine(const Piece& first) {
    int32_t amount = first.indentAmount;
    if (isLineOpen) Add(TokenId::LineTerminator, lastOffset, 0);
    isLineOpen = false;
    if (amount > indentAmounts.back()) {
        Add(TokenId::Indent, lastOffset, 0);
        indentAmounts.push_back(amount);
    }
    // With blocks at 0 and 4, an amount of 3 is 1 from the inner edge and 3 from the outer, and
    // stays in the block; 2 is as far from both and closes it. The lowest entry is 0 and amounts
    // are not negative, so there is an outer entry whenever the loop runs.
    while (amount < indentAmounts.back()) {
        // Who is a little off the edge of a block means that block.
        int32_t outer = indentAmounts[indentAmounts.size() - 2];
        if (indentAmounts.back() - amount < amount - outer) break;
        Add(TokenId::Dedent, lastOffset, 0);
        indentAmounts.pop_back();
    }
    if (amount != indentAmounts.back()) misplacedTokens.emplace_back(first.startOffset, first.startOffset + first.length);
}

void PythonTokenReader::Append(const Piece& piece) {
    Add(piece.id, piece.startOffset, piece.length);
    lastOffset = piece.startOffset + piece.length;
    isLineOpen = true;
}

// Partners are places in pieces. In `( [ )`, the closing one at place 2 first pops the `[` at 1,
// which keeps -1, and then the `(` at 0; those two point at each other.
void PythonTokenReader::AppendInBrackets(Piece piece) {
    auto kindOf = [](const Piece& each) { return PythonTokenKinds()[each.id]; };
    auto kind = kindOf(piece);
    int32_t place = int32_t(pieces.size());
    if (kind.role == text::TokenKind::Opening) {
        openPieces.push_back(place);
        ++openCounts[kind.pair];
    }
    if (kind.role == text::TokenKind::Closing && openCounts[kind.pair] > 0) {
        // Those of other kinds that stand in the pair will not be closed any more.
        do {
            piece.partner = openPieces.back();
            openPieces.pop_back();
            --openCounts[kindOf(pieces[size_t(piece.partner)]).pair];
        } while (kindOf(pieces[size_t(piece.partner)]).pair != kind.pair);
        pieces[size_t(piece.partner)].partner = place;
    }
    pieces.push_back(piece);
    if (!openPieces.empty()) return;
    for (const Piece& each : pieces) Append(each);
    pieces.clear();
}

void PythonTokenReader::GiveUpPieces() {
    // The place of the closing bracket of a complete pair. Line starts up to there stand inside
    // the pair and begin no line.
    int32_t joinedUntil = -1;
    bool isInBrackets = false;
    for (int32_t place = 0; place < int32_t(pieces.size()); ++place) {
        const Piece& piece = pieces[size_t(place)];
        if (piece.indentAmount >= 0 && place > joinedUntil) {
            // What stands further in than the line with the bracket was meant to stand in it, unless that line is a head.
            bool goesOn = isInBrackets && piece.indentAmount > indentAmounts.back() && LastId() != TokenId::Colon;
            if (!goesOn) {
                GiveUpBrackets();
                BeginLine(piece);
                isInBrackets = false;
            }
        }
        if (PythonTokenKinds().IsOpening(piece.id) && place > joinedUntil) {
            isInBrackets |= piece.partner < 0;
            joinedUntil = std::max(joinedUntil, piece.partner);
        }
        Append(piece);
    }
    GiveUpBrackets();
    pieces.clear();
    openPieces.clear();
    // Brackets without a partner are still counted. Left as they are, the counts would send a
    // later closing bracket to search an empty stack.
    openCounts = {};
}

int32_t PythonTokenReader::MeasureIndent(const text::Token& whitespace) const {
    int32_t amount = 0;
    for (char16_t character : Reader().GetSubstring(whitespace.StartOffset(), whitespace.Length())) {
        // A tab goes on to the next stop: with a size of 4, two blanks and a tab make 4, and
        // another tab makes 8.
        if (character == u'\t') amount += tabSize - amount % tabSize;
        if (character == u' ') ++amount;
    }
    return amount;
}

bool PythonTokenReader::IsClosed(const text::Token& string) const {
    // An open text reaches to the end of its line, or of all.
    auto& reader = Reader();
    int32_t offset = reader.Offset();
    reader.SetOffset(string.EndOffset());
    bool isClosed = true;
    if (reader.IsAtEnd() || IsLineTerminator(reader.Peek())) {
        reader.SetOffset(string.StartOffset());
        isClosed = ReadString(reader);
    }
    reader.SetOffset(offset);
    return isClosed;
}

}  // namespace veltramond::languages::python
