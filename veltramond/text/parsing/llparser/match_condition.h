#pragma once

#include "veltramond/text/parsing/llparser/parser_callbacks.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace veltramond::text::parsing {

class GrammarData;
class Terminal;

/// What can start a symbol or a term: the ids of tokens, and callbacks where one token does not tell. Constant once the
/// grammar is compiled.
class MatchCondition {
public:
    /// Whether one of the tokens comes next. The end of the text counts as a token, with the id of the document end.
    bool CanMatch(int32_t tokenId) const {
        auto index = uint32_t(tokenId) - uint32_t(firstId);
        return index < bits.size() * 64 && (bits[index / 64] >> (index % 64) & 1);
    }
    /// The same, or one of the callbacks says so; those are not asked at the end of the text.
    bool CanMatchWithCallbacks(ParserState& state) const;

    const std::vector<int32_t>& TokenIds() const { return tokenIds; }
    bool HasCallbacks() const { return !callbacks.empty(); }
    int32_t CallbackCount() const { return int32_t(callbacks.size()); }
    /// The terminals that the token ids stand for.
    std::vector<const Terminal*> GetFirstSet(const GrammarData& data) const;

    void AddTokenId(int32_t id);
    void AddCallback(const ParserCanMatchCallback& callback);
    void Merge(const MatchCondition& other);
    /// The first of the ids that the other condition has, too.
    std::optional<int32_t> GetIntersectingTokenId(const MatchCondition& other) const;

private:
    void SetBit(int32_t id);

    /// In the order in which they were added.
    std::vector<int32_t> tokenIds;
    std::vector<ParserCanMatchCallback> callbacks;
    /// The same ids as bits, from firstId on: the parser asks at every step.
    std::vector<uint64_t> bits;
    int32_t firstId = 0;
};

}  // namespace veltramond::text::parsing
