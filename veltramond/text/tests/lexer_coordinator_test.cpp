/*
 * Checks how MergableLexerCoordinator makes one stream of tokens out of lexers that hand over to
 * each other. ExpectTokens reads a string to its end and compares ids, ranges and flags, and after
 * each token also the place where the reader stands. The lexers are small ones for pages and code,
 * joined by transitions between their states, and one that never reads at all. The other tests
 * look at reading ahead with Push and Pop, at very deep nesting, and at languages that refer to
 * each other in a circle.
 */
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/tests/mixed_lexers.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Flags = MergableLexerFlags;

struct Expected {
    int32_t id;
    int32_t start;
    int32_t end;
    Flags flags;
};

void ExpectTokens(const base::Ref<IMergableLexer>& lexer, const std::u16string& text,
                  const std::vector<Expected>& expected) {
    StringTextBufferReader reader(text);
    MergableLexerCoordinator coordinator(reader, lexer);
    for (const Expected& each : expected) {
        Token token = coordinator.GetNextToken();
        EXPECT_EQ(token.Id(), each.id) << "at " << each.start;
        EXPECT_EQ(token.TextRange(), TextRange(each.start, each.end));
        // Flags are checked one by one, both ways: a flag that the expected token does not name
        // must be absent, so None demands that all seven are missing.
        for (Flags flag : {Flags::LooseMatch, Flags::ScopeStart, Flags::ScopeEnd, Flags::DirectStateTransition,
                           Flags::ScopeStateTransitionStart, Flags::ScopeStateTransitionEnd, Flags::LanguageStart})
            EXPECT_EQ(token.HasFlag(flag), (each.flags & flag) == flag) << "at " << each.start;
        // The reader has to stand right behind the token given, whatever the coordinator had to
        // look at to find it.
        EXPECT_EQ(reader.Offset(), each.end);
    }
    // The end may be asked for more than once, and its token starts at the length of the text.
    EXPECT_EQ(coordinator.GetNextToken().Id(), TokenIdProviderBase::DocumentEnd);
    EXPECT_EQ(coordinator.GetNextToken().StartOffset(), static_cast<int32_t>(text.size()));
}

// The start tag carries the flag for the transition and the first token of the code the one for a
// new language. The last token closes the scope in which the code stood and belongs to the page
// again.
TEST(MergableLexerCoordinator, MergesALanguageThatAStateHandsOverTo) {
    ExpectTokens(base::Make<PageLexer>(), u"-<%a{b}%>",
                 {{PageLexer::Text, 0, 1, Flags::LooseMatch},
                  {PageLexer::Start, 1, 3, Flags::DirectStateTransition},
                  {CodeLexer::Word, 3, 4, Flags::LanguageStart},
                  {CodeLexer::Brace, 4, 5, Flags::ScopeStart},
                  {CodeLexer::Word, 5, 6, Flags::None},
                  {CodeLexer::Brace, 6, 7, Flags::ScopeEnd},
                  {PageLexer::End, 7, 9, Flags::ScopeEnd}});
}

/// Tags whose end hands over to code, which lasts up to the end tag.
base::Ref<DynamicLexer> MakeScriptLexer() {
    auto code = base::Make<CodeLexer>();
    auto language = base::Make<SyntaxLanguage>(u"Code");
    language->RegisterService<IMergableLexer>(code);

    auto lexer = base::Make<DynamicLexer>();
    auto tag = base::Make<DynamicLexicalState>(2, u"Tag");
    auto scope = base::Make<DynamicLexicalScope>();
    scope->SetStartLexicalPatternGroup(PageLexer::MakeGroup(PageLexer::Start, u"<s"));
    scope->SetEndLexicalPatternGroup(PageLexer::MakeGroup(PageLexer::End, u">"));
    auto codeScope = base::Make<DynamicLexicalScope>();
    codeScope->SetEndLexicalPatternGroup(PageLexer::MakeGroup(PageLexer::End, u"</"));
    // When ">" ends the tag, lexing goes on in the first state of the code. The scope given here
    // has only an end, "</", and that is what brings it back.
    scope->SetTransition(base::Make<LexicalStateTransition>(language, code->LexicalStates()[0], codeScope));
    tag->LexicalScopes().Add(scope);
    lexer->LexicalStates().Add(tag);
    // As a child of the default state, the tag can begin wherever plain text is read.
    lexer->DefaultLexicalState()->ChildLexicalStates().Add(tag);
    // Characters that no pattern takes get this id, one by one, which is where the loose Text
    // tokens in the tests come from.
    lexer->DefaultLexicalState()->SetDefaultTokenId(PageLexer::Text);
    return lexer;
}

// The token that ends the code covers 4 to 6, and yet the next one starts at 4 again. The parent
// reads "</" for itself, and as its default state has no pattern for it, two loose characters come
// out. Ranges in the stream can therefore overlap after such an end.
TEST(MergableLexerCoordinator, ReadsTheEndOfAChildLanguageAgain) {
    ExpectTokens(MakeScriptLexer(), u"<s>a</",
                 {{PageLexer::Start, 0, 2, Flags::ScopeStart},
                  {PageLexer::End, 2, 3, Flags::ScopeStateTransitionStart},
                  {CodeLexer::Word, 3, 4, Flags::LanguageStart},
                  {PageLexer::End, 4, 6, Flags::ScopeStateTransitionEnd},
                  {PageLexer::Text, 4, 5, Flags::LooseMatch},
                  {PageLexer::Text, 5, 6, Flags::LooseMatch}});
    // A language that ends with its very first token never began.
    ExpectTokens(MakeScriptLexer(), u"<s></",
                 {{PageLexer::Start, 0, 2, Flags::ScopeStart},
                  {PageLexer::End, 2, 3, Flags::ScopeStateTransitionStart},
                  {PageLexer::End, 3, 5, Flags::ScopeStateTransitionEnd},
                  {PageLexer::Text, 3, 4, Flags::LooseMatch},
                  {PageLexer::Text, 4, 5, Flags::LooseMatch}});
}

TEST(MergableLexerCoordinator, TokensReadAheadComeAgain) {
    StringTextBufferReader reader(u"a b c d");
    MergableLexerCoordinator coordinator(reader, base::Make<CodeLexer>());
    // With no Push to go back to, Pop tells so by returning false.
    EXPECT_FALSE(coordinator.Pop());
    auto next = [&] { return coordinator.GetNextToken().StartOffset(); };

    coordinator.Push();
    EXPECT_EQ(next(), 0);
    coordinator.Push();
    EXPECT_EQ(next(), 1);
    EXPECT_EQ(next(), 2);
    // Pushes nest. This goes back to the inner one, made after the token at 0, so 1 comes again;
    // the next Pop goes back to the outer one, before the first token.
    EXPECT_TRUE(coordinator.Pop());
    EXPECT_EQ(next(), 1);
    EXPECT_TRUE(coordinator.Pop());
    reader.SetOffset(0);
    for (int32_t offset = 0; offset < 7; ++offset) {
        EXPECT_EQ(next(), offset);
        // Tokens that were read ahead must move the reader just as new ones do. The seven
        // characters are a token each, so it stands one further every time.
        EXPECT_EQ(reader.Offset(), offset + 1);
    }
    EXPECT_EQ(coordinator.GetNextToken().Id(), TokenIdProviderBase::DocumentEnd);
}

/// Claims to have found something without reading it.
class LyingLexer final : public MergableLexerBase {
public:
    LyingLexer() {
        auto state = base::Make<ProgrammaticLexicalState>(1, u"Default");
        LexicalStates().Add(state);
        SetDefaultLexicalState(state);
    }
    // Reports an exact match but leaves the reader where it was. Whoever believed that would get
    // the same empty token for ever.
    MergableLexerResult GetNextToken(ITextBufferReader&, const LexicalState& state) const override {
        return {MatchType::ExactMatch, {state, 5}};
    }
};

TEST(MergableLexerCoordinator, AlwaysArrivesAtTheEnd) {
    // Instead of the claimed id 5, each character becomes a loose token with id 0, so that lexing
    // moves on.
    ExpectTokens(base::Make<LyingLexer>(), u"ab", {{0, 0, 1, Flags::LooseMatch}, {0, 1, 2, Flags::LooseMatch}});

    // Each "{" opens a scope inside the last one and none is closed. A coordinator that called
    // itself once for each level could run out of stack here.
    std::u16string nested;
    for (int depth = 0; depth < 200'000; ++depth) nested += u"{a";
    StringTextBufferReader reader(nested + u"?");
    MergableLexerCoordinator coordinator(reader, base::Make<CodeLexer>());
    int32_t tokens = 0;
    while (coordinator.GetNextToken().Length() > 0) ++tokens;
    // Two tokens for each of the 200,000 levels and one for the "?". The loop stops at the empty
    // token that marks the end.
    EXPECT_EQ(tokens, 400'001);
}

TEST(MergableLexerCoordinator, LanguagesMayLeadBackToThemselves) {
    auto makeLanguage = [](std::u16string key) {
        auto language = base::Make<SyntaxLanguage>(std::move(key));
        language->RegisterService<IMergableLexer>(base::Make<DynamicLexer>());
        return language;
    };
    auto lexerOf = [](const base::Ref<SyntaxLanguage>& language) {
        return base::As<DynamicLexer>(language->GetService<IMergableLexer>());
    };
    auto outer = makeLanguage(u"Outer");
    auto inner = makeLanguage(u"Inner");
    // Makes the default state of one language's lexer pass over to the first state of the other's.
    // No scope is given, hence the null.
    auto link = [&](const auto& from, const auto& to, LexicalStateTransition::ChildLanguageLink kind) {
        lexerOf(from)->DefaultLexicalState()->SetTransition(
            base::Make<LexicalStateTransition>(to, lexerOf(to)->LexicalStates()[0], nullptr, kind));
    };
    // Only one direction owns. If both did, the two languages would keep each other alive by their
    // reference counts and the last check would fail.
    link(outer, inner, LexicalStateTransition::ChildLanguageLink::Owning);
    link(inner, outer, LexicalStateTransition::ChildLanguageLink::Weak);

    // The search has to stop in a circle as well: it finds both languages, each once, under the
    // lexer that belongs to it.
    auto mappings = MergableLexerCoordinator::GetChildLexerLanguageMappings(outer);
    EXPECT_EQ(mappings.size(), 2u);
    EXPECT_EQ(mappings[lexerOf(inner).get()], inner);

    // Emptied first so that nothing held in the map can keep a language alive when the two
    // references are dropped.
    mappings.clear();
    base::WeakRef<SyntaxLanguage> watched = outer;
    inner = nullptr;
    outer = nullptr;
    EXPECT_TRUE(watched.expired());
}

}  // namespace
}  // namespace veltramond::text
