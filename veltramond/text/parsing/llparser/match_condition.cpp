/*
 * Keeps a set of token ids twice, as a list in order of arrival and as a bit field for quick
 * tests, plus a list of callbacks. Additions go through AddTokenId and AddCallback, also when
 * merging, which keeps both lists free of duplicates and the bits in step with the ids.
 */
#include "veltramond/text/parsing/llparser/match_condition.h"

#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/parser_state.h"
#include "veltramond/text/parsing/llparser/symbol.h"
#include "veltramond/text/parsing/llparser/token_reader.h"

#include <algorithm>

namespace veltramond::text::parsing {

bool MatchCondition::CanMatchWithCallbacks(ParserState& state) const {
    const auto& tokenReader = state.TokenReader();
    // The bit test is cheap and settles most tokens, so callbacks are asked only if it fails.
    if (CanMatch(tokenReader.LookAheadToken().Id())) return true;
    if (tokenReader.IsAtEnd()) return false;
    return std::any_of(callbacks.begin(), callbacks.end(), [&](const auto& callback) { return callback(state); });
}

std::vector<const Terminal*> MatchCondition::GetFirstSet(const GrammarData& data) const {
    std::vector<const Terminal*> terminals;
    for (const auto* terminal : data.Terminals())
        if (CanMatch(terminal->Id())) terminals.push_back(terminal);
    return terminals;
}

void MatchCondition::AddTokenId(int32_t id) {
    if (CanMatch(id)) return;
    tokenIds.push_back(id);
    // An id below firstId wraps around to a huge number, so one comparison covers both ends, and
    // an empty field always fails it. With firstId 5 and one word, ids 5 to 68 fit. Adding 3 moves
    // firstId to 3 and still needs (5 - 3) / 64 + 1 = 1 word; adding 69 instead needs (69 - 5) /
    // 64 + 1 = 2.
    if (uint32_t(id) - uint32_t(firstId) >= bits.size() * 64) {
        auto [lowest, highest] = std::minmax_element(tokenIds.begin(), tokenIds.end());
        firstId = *lowest;
        bits.assign(size_t(*highest - *lowest) / 64 + 1, 0);
        for (int32_t each : tokenIds) SetBit(each);
    }
    SetBit(id);
}

// The id must lie within the field, which AddTokenId ensures by rebuilding it first.
void MatchCondition::SetBit(int32_t id) {
    auto index = size_t(id - firstId);
    bits[index / 64] |= uint64_t(1) << (index % 64);
}

void MatchCondition::AddCallback(const ParserCanMatchCallback& callback) {
    if (std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end()) callbacks.push_back(callback);
}

void MatchCondition::Merge(const MatchCondition& other) {
    for (int32_t id : other.tokenIds) AddTokenId(id);
    for (const auto& callback : other.callbacks) AddCallback(callback);
}

std::optional<int32_t> MatchCondition::GetIntersectingTokenId(const MatchCondition& other) const {
    auto shared = std::find_if(tokenIds.begin(), tokenIds.end(), [&](int32_t id) { return other.CanMatch(id); });
    return shared == tokenIds.end() ? std::nullopt : std::optional(*shared);
}

}  // namespace veltramond::text::parsing
