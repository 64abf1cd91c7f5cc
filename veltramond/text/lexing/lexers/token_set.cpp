/*
 * Holds the tokens of a range and finds the one at an offset, first near a guessed index and then
 * by binary search, which needs the tokens in text order.
 */
#include "veltramond/text/lexing/lexers/token_set.h"

#include "veltramond/base/errors.h"

#include <algorithm>

namespace veltramond::text {

TokenSet::TokenSet(const text::TextRange& textRange, std::vector<Token> tokens, base::Ref<const base::Object> owner,
                   base::Ref<IncrementalParseContext> parseContext)
    : textRange(textRange.NormalizedTextRange()),
      tokens(std::move(tokens)),
      owner(std::move(owner)),
      parseContext(std::move(parseContext)) {}

const Token& TokenSet::operator[](int32_t index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return tokens[index];
}

int32_t TokenSet::IndexOf(int32_t offset, int32_t startIndex) const {
    if (0 <= startIndex && startIndex < Count()) {
        // Walking through neighbouring offsets mostly stays within two tokens. A guess of -1 or
        // one out of range skips this step.
        int32_t neighbour = offset < tokens[startIndex].StartOffset() ? startIndex - 1 : startIndex + 1;
        for (int32_t index : {startIndex, neighbour})
            if (0 <= index && index < Count() && tokens[index].Contains(offset)) return index;
    }
    auto place = std::partition_point(tokens.begin(), tokens.end(),
                                      [offset](const Token& token) { return token.EndOffset() <= offset; });
    // The search finds the first token ending behind the offset. In a gap that token starts too
    // late, and the result is -1.
    if (place != tokens.end() && place->Contains(offset)) return static_cast<int32_t>(place - tokens.begin());
    bool isAtDocumentEnd = !tokens.empty() && tokens.back().Length() == 0 && tokens.back().StartOffset() == offset;
    return isAtDocumentEnd ? Count() - 1 : -1;
}

}  // namespace veltramond::text
