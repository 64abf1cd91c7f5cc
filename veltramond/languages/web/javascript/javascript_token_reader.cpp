/*
 * Hands out tokens from a list that was read in advance, and lets error recovery jump over
 * brackets by the partner that each token knows. nextIndex is the token that the parser sees next,
 * and index the one to be read after it. Push and Pop save and restore both, and tokens are
 * released only while nothing is saved.
 */
#include "veltramond/languages/web/javascript/javascript_token_reader.h"

#include <algorithm>

namespace veltramond::languages::javascript {

/// The id of the bracket that a closing one belongs to.
static int32_t OpeningOf(const ScriptToken& token) {
    switch (token.id) {
        case JavaScriptTokenId::CloseCurlyBrace:
            return JavaScriptTokenId::OpenCurlyBrace;
        case JavaScriptTokenId::CloseParenthesis:
            return JavaScriptTokenId::OpenParenthesis;
        case JavaScriptTokenId::CloseSquareBrace:
            return JavaScriptTokenId::OpenSquareBrace;
    }
    return token.id;
}

text::Token JavaScriptTokenReader::GetNextToken() {
    while (script.tokens[index].IsComment()) ++index;
    nextIndex = index;
    // A saved index may lead back, so nothing is forgotten until all of them are popped.
    if (savedIndices.empty()) script.tokens.ReleaseBefore(nextIndex);
    const auto& token = script.tokens[index];
    // Stays on the last token, which is then given again at every further call.
    if (index + 1 < script.tokens.size()) ++index;
    line = script.LineOf(token.startOffset, line);
    text::TextPosition start(line, token.startOffset - script.lines[size_t(line)]);
    int32_t endLine = script.LineOf(token.EndOffset(), line);
    text::TextPosition end(endLine, token.EndOffset() - script.lines[size_t(endLine)]);
    text::MergableTokenLexerData data;
    // The grammar sees the role, so a keyword that serves as a name arrives as one.
    data.tokenId = token.role;
    return {token.startOffset, token.length, start, end, text::MergableLexerFlags::None, nullptr, data};
}

void JavaScriptTokenReader::Push() {
    TokenReaderBase::Push();
    savedIndices.emplace_back(nextIndex, index);
}

void JavaScriptTokenReader::Pop() {
    TokenReaderBase::Pop();
    std::tie(nextIndex, index) = savedIndices.back();
    savedIndices.pop_back();
}

bool JavaScriptTokenReader::SkipThroughEndOf(int32_t openingId) {
    if (hopelessIndex == nextIndex && hopelessId == openingId) return false;
    // Set before the search, so that a further call from this place with the same id ends at once.
    hopelessIndex = nextIndex;
    hopelessId = openingId;
    size_t end = nextIndex;
    // Nothing that is farther away was meant, and looking for it again and again takes long.
    constexpr int MostSteps = 2'000;
    for (int step = 0;; ++step) {
        if (step == MostSteps) return false;
        const auto& token = script.tokens[end];
        // Statements stand in braces only.
        bool isOutside = token.role == JavaScriptTokenId::SemiColon && openingId != JavaScriptTokenId::OpenCurlyBrace;
        if (isOutside || token.role == JavaScriptTokenId::DocumentEnd) return false;
        // A bracket that opens here is jumped over with all that it holds. One whose partner lies
        // behind closes the innermost bracket around the start.
        if (token.partner >= 0 && size_t(token.partner) > end) {
            end = size_t(token.partner);
        } else if (token.partner >= 0) {
            if (OpeningOf(token) != openingId) return false;
            break;
        }
        ++end;
    }
    while (nextIndex <= end && !IsAtEnd()) Advance();
    return true;
}

void JavaScriptTokenReader::SkipNext() {
    // Without a partner, -1 loses against nextIndex, and one token is skipped. From 5 with a
    // partner at 9, it goes on through 9.
    auto end = size_t(std::max(int32_t(nextIndex), Next().partner));
    while (nextIndex <= end && !IsAtEnd()) Advance();
}

void JavaScriptTokenReader::SkipStatement() {
    // Skips before it tests, so a caller moves on even from a place where a statement may begin.
    do {
        SkipNext();
        const auto* last = Token();
        if (last && last->Id() == JavaScriptTokenId::SemiColon) return;
    } while (!IsAtEnd() && !Next().isAfterNewLine && Next().id != JavaScriptTokenId::CloseCurlyBrace);
}

}  // namespace veltramond::languages::javascript
