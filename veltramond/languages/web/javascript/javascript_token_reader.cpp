#include "veltramond/languages/web/javascript/javascript_token_reader.h"

namespace veltramond::languages::javascript {

text::Token JavaScriptTokenReader::GetNextToken() {
    while (script.tokens[index].IsComment()) ++index;
    nextIndex = index;
    const auto& token = script.tokens[index];
    if (index + 1 < script.tokens.size()) ++index;
    line = script.LineOf(token.startOffset, line);
    text::TextPosition start(line, token.startOffset - script.lines[size_t(line)]);
    int32_t endLine = script.LineOf(token.EndOffset(), line);
    text::TextPosition end(endLine, token.EndOffset() - script.lines[size_t(endLine)]);
    text::MergableTokenLexerData data;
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
        if (token.partner >= 0 && size_t(token.partner) > end) {
            end = size_t(token.partner);
        } else if (token.partner >= 0) {
            if (script.tokens[size_t(token.partner)].id != openingId) return false;
            break;
        }
        ++end;
    }
    while (nextIndex <= end && !IsAtEnd()) Advance();
    return true;
}

void JavaScriptTokenReader::SkipStatement() {
    do {
        // What stands in brackets goes with them.
        size_t end = Next().partner >= 0 && size_t(Next().partner) > nextIndex ? size_t(Next().partner) : nextIndex;
        while (nextIndex <= end && !IsAtEnd()) Advance();
        const auto* last = Token();
        if (last && last->Id() == JavaScriptTokenId::SemiColon) return;
    } while (!IsAtEnd() && !Next().isAfterNewLine && Next().id != JavaScriptTokenId::CloseCurlyBrace);
}

}  // namespace veltramond::languages::javascript
