/*
 * Moves through a text with one token of look-ahead: each advance makes the look-ahead token the
 * current one and reads its successor from the text. Whatever peeks further opens a save point
 * first, which pairs Push with Pop, so that the text reader and the token state go back together.
 * Initialize has to run before the rest, since it fills the look-ahead.
 */
#include "veltramond/text/parsing/llparser/token_reader.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/text_buffer_reader.h"
#include "veltramond/text/parsing/parse_request.h"

#include <algorithm>

namespace veltramond::text::parsing {

void TokenReaderBase::Initialize() {
    lookAheadToken = GetNextToken();
}

void TokenReaderBase::Advance() {
    if (IsAtEnd()) return;
    isParserInErrorState = false;
    token = lookAheadToken;
    ++consumedCount;
    if (consumedCount % TokensBetweenChecks == 0) CheckRequest();
    lookAheadToken = GetNextToken();
}

void TokenReaderBase::CheckRequest() const {
    if (request && (request->IsAbandoned() || request->State() == ParseRequestState::Aborted))
        throw base::OperationCanceledException(u"Nobody waits for this parse any more.");
}

bool TokenReaderBase::AdvanceTo(std::initializer_list<int32_t> tokenIds) {
    // The advance comes before the test, so a match that is already next is stepped over. The one
    // found stays unconsumed as the look-ahead.
    do {
        Advance();
        if (std::find(tokenIds.begin(), tokenIds.end(), lookAheadToken.Id()) != tokenIds.end()) return true;
    } while (!IsAtEnd());
    return false;
}

bool TokenReaderBase::AreNext(std::initializer_list<int32_t> tokenIds) {
    if (tokenIds.size() == 0) return true;
    if (*tokenIds.begin() != lookAheadToken.Id()) return false;
    if (tokenIds.size() == 1) return true;
    SavePoint savePoint(*this);
    return std::all_of(tokenIds.begin() + 1, tokenIds.end(), [this](int32_t id) { return GetNextToken().Id() == id; });
}

Token TokenReaderBase::GetLookAheadToken(int count) {
    if (count <= 1) return lookAheadToken;
    SavePoint savePoint(*this);
    // The first read gives place 2, so for a count of 3 one token is dropped and the next one
    // returned.
    for (; count > 2; --count) GetNextToken();
    return GetNextToken();
}

int32_t TokenReaderBase::Offset() const {
    return consumedCount > 0 && !isParserInErrorState ? token.EndOffset() : lookAheadToken.StartOffset();
}

std::u16string TokenReaderBase::GetTokenText(const text::Token& token) const {
    return reader.GetSubstring(token.StartOffset(), token.Length());
}

TextPosition TokenReaderBase::OffsetToPosition(int32_t offset) const {
    reader.Push();
    reader.SetOffset(offset);
    auto position = reader.Position();
    reader.Pop();
    return position;
}

void TokenReaderBase::Push() {
    reader.Push();
    savedStates.push_back({token, lookAheadToken, consumedCount, isParserInErrorState});
}

void TokenReaderBase::Pop() {
    // This refers into the vector, so the fields must be copied out before pop_back destroys the
    // entry.
    const auto& state = savedStates.back();
    token = state.token;
    lookAheadToken = state.lookAheadToken;
    consumedCount = state.consumedCount;
    isParserInErrorState = state.isParserInErrorState;
    savedStates.pop_back();
    reader.Pop();
}

}  // namespace veltramond::text::parsing
