#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <vector>

namespace veltramond::text {

/// Two tokens that belong together: brackets, or whatever else opens and closes, such as indents or the code in a text.
struct BracketPair {
    int32_t openingId;
    int32_t closingId;
    /// Whether code of its own stands in it, such as statements. When that is unfinished, the block's end closes all that is
    /// still open there, and no other bracket reaches out of it.
    bool isBlock = false;
};

/// What a token is to those who walk over code without knowing its language.
struct TokenKind {
    enum Role : uint8_t { Code, Blank, Opening, Closing };

    Role role = Code;
    /// Of a bracket, the number of its pair.
    uint8_t pair = 0;
};

/// The kinds of a language's tokens. A language makes them once, for all who walk over its code.
class TokenKinds {
public:
    TokenKinds(std::initializer_list<int32_t> blankIds, std::initializer_list<BracketPair> pairs);

    TokenKind operator[](int32_t id) const {
        uint32_t index = uint32_t(id) - uint32_t(firstId);
        return index < kinds.size() ? kinds[index] : TokenKind();
    }
    bool IsBlank(int32_t id) const { return (*this)[id].role == TokenKind::Blank; }
    bool IsOpening(int32_t id) const { return (*this)[id].role == TokenKind::Opening; }
    bool IsClosing(int32_t id) const { return (*this)[id].role == TokenKind::Closing; }
    size_t PairCount() const { return pairs.size(); }
    bool IsBlock(int32_t pair) const { return pairs[size_t(pair)].isBlock; }

private:
    std::vector<BracketPair> pairs;
    int32_t firstId;
    /// By id, from the first one on.
    std::vector<TokenKind> kinds;
};

}  // namespace veltramond::text
