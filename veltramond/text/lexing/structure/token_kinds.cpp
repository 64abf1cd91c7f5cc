/*
 * Builds a lookup table from token id to kind, indexed by the distance from the smallest id, so
 * that classifying a token needs no search.
 */
#include "veltramond/text/lexing/structure/token_kinds.h"

#include <algorithm>

namespace veltramond::text {

TokenKinds::TokenKinds(std::initializer_list<int32_t> blankIds, std::initializer_list<BracketPair> pairs) : pairs(pairs) {
    std::vector<int32_t> ids(blankIds);
    for (const auto& pair : pairs) ids.insert(ids.end(), {pair.openingId, pair.closingId});
    // Needs at least one id. Ids 12, 15 and 20 give nine entries, with 20 at index 8; gaps keep
    // the default kind.
    auto [first, last] = std::ranges::minmax(ids);
    firstId = first;
    kinds.resize(size_t(last - first) + 1);
    auto set = [this](int32_t id, TokenKind kind) { kinds[size_t(id - firstId)] = kind; };
    for (int32_t id : blankIds) set(id, {TokenKind::Blank});
    for (uint8_t pair = 0; pair < this->pairs.size(); ++pair) {
        set(this->pairs[pair].openingId, {TokenKind::Opening, pair});
        set(this->pairs[pair].closingId, {TokenKind::Closing, pair});
    }
}

}  // namespace veltramond::text
