#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/llparser/bracketed_token_reader.h"
#include "veltramond/text/parsing/llparser/mergable_token_reader.h"
#include "veltramond/text/tests/sign_lexer.h"

#include <gtest/gtest.h>

namespace veltramond::text::parsing {
namespace {

struct SignText {
    StringTextBufferReader text;
};

/// Lines count outside of parentheses only. A colon before a line that goes on makes a token '>' in front of that. Behind a
/// semicolon, nothing closes what was open before. What stands between '<' and '>' is an alternative; one that ends with '!'
/// always stays.
class SignReader final : private SignText, public BracketedTokenReader {
public:
    explicit SignReader(std::u16string value)
        : SignText{StringTextBufferReader(std::move(value))},
          BracketedTokenReader(text, base::Make<SignLexer>(), SignKinds) {
        Initialize();
    }

private:
    void Read(const text::Token& token) override {
        switch (token.Id()) {
            case u'\n':
                if (OpenId() == u'(') return;
                if (LastId() == u':') Add(u'>', token.EndOffset(), 0);
                return;
            case u'<':
                return BeginAlternative();
            case u'>':
                EndAlternative();
                return;
            case u'!':
                EndAlternative(AlternativeUse::Always);
                return;
            case u';':
                GiveUpBrackets();
                break;
        }
        BracketedTokenReader::Read(token);
    }
};

/// Each bracket with the place of its partner: "(3 a [- b )0". A bracket that closes nothing is "?".
std::string Show(const SignReader& reader) {
    std::string shown;
    for (int32_t place = 0; reader.IdAt(place) != TokenIdProviderBase::DocumentEnd; ++place) {
        int32_t id = reader.IdAt(place), partner = reader.PartnerOf(place);
        shown += shown.empty() ? "" : " ";
        shown += id == TokenIdProviderBase::Invalid ? '?' : char(id);
        if (partner >= 0)
            shown += std::to_string(partner);
        else if (SignKinds.IsOpening(id))
            shown += '-';
    }
    return shown;
}

TEST(ParsingBracketedTokens, FindPartnersInUnfinishedCode) {
    struct {
        const char16_t* text;
        const char* tokens;
    } cases[] = {
        {u"a(b[c]) {}", "a (6 a [5 a ]3 )1 {8 }7"},
        {u"(a[b)c]", "(4 a [- a )0 a ?"},
        {u"{a(b[c}d)", "{6 a (- a [- a }0 a ?"},
        {u"({a)b}", "(- {5 a ? a }1"},
        {u"({a}b)", "(5 {3 a }1 a )0"},
        {u"}{", "? {-"},
        // Tokens that the language leaves out, makes or gives up.
        {u"(a\nb) a:\nb", "(3 a a )0 a : > a"},
        {u"{(a; b)}", "{6 (- a ; a ? }0"},
        // An alternative stays only if its brackets match, and brackets around it find their partners all the same.
        {u"(a<(b)>)", "(5 a (4 a )2 )0"},
        {u"(a<b(>c)", "(3 a a )0"},
        {u"{(<)}{>a)}", "{4 (3 a )1 }0"},
        {u"(<[<])>a>b)", "(2 a )0"},
        {u"(<a)", "(2 a )0"},
        {u"{a<(b!c}", "{5 a (- a a }0"},
        {u"{<<)!a>}", "{1 }0"},
    };
    for (const auto& each : cases) EXPECT_EQ(Show(SignReader(each.text)), each.tokens) << base::ToUtf8(each.text);
}

/// The same as those of a reader that reads them one by one, with the positions that errors need.
TEST(ParsingBracketedTokens, AreThoseOfTheLexer) {
    class Plain final : public MergableTokenReader {
    public:
        using MergableTokenReader::MergableTokenReader;

    private:
        text::Token GetNextToken() override {
            auto token = MergableTokenReader::GetNextToken();
            while (token.Id() == u' ' || token.Id() == u'\n') token = MergableTokenReader::GetNextToken();
            return token;
        }
    };
    const std::u16string code = u"a(bc,\n\n /* d\ne */ f)\n{ /**/\n\n\n}\ng h";
    StringTextBufferReader text(code);
    Plain expected(text, base::Make<SignLexer>());
    expected.Initialize();
    SignReader reader(code);
    int32_t last = 0;
    for (; !expected.IsAtEnd(); ++last, expected.Advance(), reader.Advance()) {
        EXPECT_EQ(reader.LookAheadToken(), expected.LookAheadToken());
        EXPECT_EQ(reader.Offset(), expected.Offset());
    }
    EXPECT_TRUE(reader.IsAtEnd());
    EXPECT_EQ(reader.TokenAt(last + 5), expected.LookAheadToken()) << "behind the end, too";
    // From the end to the start.
    EXPECT_EQ(reader.TokenAt(3).StartPosition(), (TextPosition{0, 4}));
    EXPECT_EQ(reader.IdAt(-1), TokenIdProviderBase::Invalid);
}

TEST(ParsingBracketedTokens, LookAheadCostsNothing) {
    SignReader reader(u"(a, [b]) = c (d");
    reader.Advance();
    {
        TokenReaderBase::SavePoint savePoint(reader);
        EXPECT_TRUE(reader.AdvanceTo({u'='}));
        EXPECT_EQ(reader.Place(), 7);
    }
    EXPECT_EQ(reader.Place(), 1);
    EXPECT_EQ(reader.Token()->Id(), u'(');
    EXPECT_TRUE(reader.AreNext({u'a', u',', u'['}));
    EXPECT_FALSE(reader.AreNext({u'a', u'['}));
    EXPECT_EQ(reader.GetLookAheadToken(3).StartOffset(), 4);
    EXPECT_EQ(reader.IdAt(reader.Behind(0)), u'=');
    EXPECT_EQ(reader.Behind(1), 2);
    EXPECT_EQ(reader.IdAt(reader.Behind(9)), TokenIdProviderBase::DocumentEnd) << "nobody closes it";
}

/// The caret | shows where a mistake is found, and where the parser goes on.
TEST(ParsingBracketedTokens, SkippingStaysInItsBlock) {
    using Skip = bool (*)(SignReader&);
    Skip skipPart = [](SignReader& reader) { return reader.SkipPart(); };
    Skip toSemicolon = [](SignReader& reader) { return reader.SkipTo({u';'}); };
    Skip throughParenthesis = [](SignReader& reader) { return reader.SkipThroughEndOf(u'('); };
    struct {
        Skip skip;
        std::u16string before, after;
        bool result = true;
    } cases[] = {
        {skipPart, u"{ a |(b {;}) c }", u"{ a (b {;}) |c }"},
        {skipPart, u"{ a |(b c }", u"{ a (|b c }"},
        {skipPart, u"{ a |} b", u"{ a |} b", false},
        {skipPart, u"a |} b", u"a } |b"},
        {toSemicolon, u"{ a |b) {c;} (d; }", u"{ a b) {c;} (d|; }"},
        {toSemicolon, u"{ a |b {c;} } d;", u"{ a b {c;} |} d;", false},
        {toSemicolon, u"a |b", u"a b|", false},
        {throughParenthesis, u"a(b |c (d) [e) f", u"a(b c (d) [e) |f"},
        {throughParenthesis, u"a(b [|c] d)", u"a(b [|c] d)", false},
        {throughParenthesis, u"{ a(b |c } d)", u"{ a(b |c } d)", false},
    };
    for (auto& each : cases) {
        auto caret = int32_t(each.before.find(u'|'));
        auto code = std::u16string(each.before).erase(size_t(caret), 1);
        SignReader reader(code);
        while (reader.LookAheadToken().StartOffset() < caret) reader.Advance();
        EXPECT_EQ(each.skip(reader), each.result) << base::ToUtf8(each.before);
        EXPECT_EQ(base::ToUtf8(code.insert(size_t(reader.LookAheadToken().StartOffset()), 1, u'|')),
                  base::ToUtf8(each.after));
    }
}

}  // namespace
}  // namespace veltramond::text::parsing
