#include "veltramond/text/lexing/lexers/token_set.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

Token MakeToken(int32_t start, int32_t end) {
    return Token(start, end - start, {0, start}, {0, end}, MergableLexerFlags::None, nullptr, {});
}

TEST(TokenSet, FindsTokensByOffset) {
    // There may be gaps, and the token at the end of a document holds nothing.
    const TokenSet tokens({12, 2}, {MakeToken(0, 3), MakeToken(3, 5), MakeToken(7, 12), MakeToken(12, 12)});
    // Ends are exclusive: 5 and 6 fall into the gap before the third token, 12 belongs to the
    // empty one, and 13 lies beyond all.
    const int32_t expected[] = {0, 0, 0, 1, 1, -1, -1, 2, 2, 2, 2, 2, 3, -1};
    for (int32_t offset = 0; offset < static_cast<int32_t>(std::size(expected)); ++offset)
        for (int32_t guess = -1; guess <= 5; ++guess)
            EXPECT_EQ(tokens.IndexOf(offset, guess), expected[offset]) << "offset " << offset << ", guess " << guess;

    // The first token starts at 0, before the range does; the last one ends at 12 together with
    // it.
    EXPECT_EQ(tokens.TextRange(), TextRange(2, 12));
    EXPECT_TRUE(tokens.FirstTokenExtendsBack());
    EXPECT_FALSE(tokens.LastTokenExtendsForward());
    EXPECT_EQ(TokenSet().IndexOf(0), -1);
    EXPECT_EQ(TokenSet().FirstToken(), nullptr);
}

TEST(Token, HasAllOfTheFlagsOrNot) {
    Token token = MakeToken(0, 1);
    token.SetFlag(MergableLexerFlags::ScopeStart | MergableLexerFlags::LooseMatch, true);
    token.SetFlag(MergableLexerFlags::LooseMatch, false);
    EXPECT_TRUE(token.HasFlag(MergableLexerFlags::ScopeStart));
    // LooseMatch was cleared again, and one missing flag is enough for a combination to fail.
    EXPECT_FALSE(token.HasFlag(MergableLexerFlags::ScopeStart | MergableLexerFlags::LooseMatch));
    EXPECT_EQ(token.Id(), TokenIdProviderBase::Invalid);
}

}  // namespace
}  // namespace veltramond::text
