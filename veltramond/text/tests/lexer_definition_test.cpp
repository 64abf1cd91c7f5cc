/*
 * Checks how a lexer put together from states, pattern groups, macros and scopes cuts text into
 * tokens. A test adds patterns to a state, runs a text through a coordinator and compares the
 * outcome, mostly as one string of "key:text" pairs. Characters that no pattern takes come out one
 * by one under the state's default description, so the expected strings show misses as well as
 * matches. Mistakes in a pattern surface while lexing, not while adding it. Tests about ids, flags
 * or a change under a running coordinator hold a coordinator of their own.
 */
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/tests/cpp_lexer.h"
#include "veltramond/text/tests/mixed_lexers.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Type = DynamicLexicalPatternType;

// The local handle is gone on return, so the reference relies on the state's collection keeping
// the group alive. With no key (nullopt) the group's tokens take the state's default key.
DynamicLexicalPatternGroup& AddGroup(DynamicLexicalState& state, Type type, std::optional<std::u16string> key,
                                     std::initializer_list<std::u16string> patterns) {
    auto group = base::Make<DynamicLexicalPatternGroup>(type, std::move(key), nullptr);
    for (const auto& pattern : patterns) group->Patterns().Add(pattern);
    state.LexicalPatternGroups().Add(group);
    return *group;
}

/// The keys and texts of a text's tokens.
std::u16string Lex(const base::Ref<DynamicLexer>& lexer, const std::u16string& text) {
    StringTextBufferReader reader(text);
    MergableLexerCoordinator coordinator(reader, lexer);
    std::u16string result;
    // The token at the end of the document has length 0, which ends the loop without adding to the
    // result.
    for (Token token = coordinator.GetNextToken(); token.Length() > 0; token = coordinator.GetNextToken()) {
        if (!result.empty()) result += u' ';
        result += std::u16string(token.Key()) + u":" + text.substr(token.StartOffset(), token.Length());
    }
    return result;
}

TEST(DynamicLexer, TakesTheFirstPatternThatMatches) {
    struct Case {
        std::u16string pattern;
        std::u16string lookBehind;
        std::u16string lookAhead;
        std::u16string text;
        std::u16string expected;
    };
    // Look-arounds made of blanks alone ask for nothing, so "x" matches with no blank near it. An
    // empty match makes no token: "x?" at "y" gives Default:y. In "inx" the look-ahead succeeds by
    // its second alternative, while the "$" of "in$" is shut out by the class and is no "x"
    // either.
    const Case cases[] = {
        {u"a+", u"", u"", u"aab", u"P:aa Default:b"},
        // A pattern's alternatives are its own: neither look-around binds to only one of them.
        {u"cat|dog", u"", u"{NonWord}|\\z", u"cats", u"Default:c Default:a Default:t Default:s"},
        {u"cat|dog", u"", u"{NonWord}|\\z", u"cat", u"P:cat"},
        {u"cat|dog", u"\\!", u"", u"!dog", u"Default:! P:dog"},
        {u"cat|dog", u"\\!", u"", u"dog", u"Default:d Default:o Default:g"},
        {u"x", u"  ", u" ", u"x", u"P:x"},
        // Too far a look for an automaton.
        {u"x", u"", u"{Whitespace}* \\(", u"x  (x)", u"P:x Default:  Default:  Default:( Default:x Default:)"},
        {u"x", u"\"ab\"", u"", u"abxx", u"Default:a Default:b P:x Default:x"},
        {u"x?", u"", u"", u"yx", u"Default:y P:x"},
        {u"in", u"", u"[^\\w$]|x", u"inx", u"P:in Default:x"},
        {u"in", u"", u"[^\\w$]|x", u"in$", u"Default:i Default:n Default:$"},
    };
    for (const Case& each : cases) {
        auto lexer = base::Make<DynamicLexer>();
        auto& group = AddGroup(*lexer->DefaultLexicalState(), Type::Regex, u"P", {each.pattern});
        group.SetLookBehindPattern(each.lookBehind);
        group.SetLookAheadPattern(each.lookAhead);
        EXPECT_EQ(Lex(lexer, each.text), each.expected);
    }
}

TEST(DynamicLexer, TokensWithoutOwnDescriptionTakeThatOfTheState) {
    auto lexer = base::Make<DynamicLexer>();
    auto& state = *lexer->DefaultLexicalState();
    state.SetDefaultTokenId(7);
    state.SetDefaultTokenKey(u"Plain");
    state.SetDefaultClassificationType(ClassificationTypes::Comment());
    // With no key, id or classification of its own, "a" gets 7, Plain and Comment, just as "-"
    // does, which no pattern matches.
    AddGroup(state, Type::Explicit, std::nullopt, {u"a"});
    auto& own = AddGroup(state, Type::Explicit, u"Own", {u"b"});
    own.SetTokenId(8);
    own.SetClassificationType(ClassificationTypes::Keyword());

    StringTextBufferReader reader(u"ab-");
    MergableLexerCoordinator coordinator(reader, lexer);
    struct {
        int32_t id;
        std::u16string key;
        const base::Ref<IClassificationType>& classificationType;
    } const expected[] = {{7, u"Plain", ClassificationTypes::Comment()},
                          {8, u"Own", ClassificationTypes::Keyword()},
                          {7, u"Plain", ClassificationTypes::Comment()}};
    for (const auto& each : expected) {
        Token token = coordinator.GetNextToken();
        EXPECT_EQ(token.Id(), each.id);
        EXPECT_EQ(token.Key(), each.key);
        EXPECT_EQ(token.ClassificationType(), each.classificationType);
    }
    EXPECT_EQ(coordinator.GetNextToken().Id(), TokenIdProviderBase::DocumentEnd);
}

TEST(DynamicLexer, CorrectsLetterCaseOfExplicitPatterns) {
    auto lexer = base::Make<DynamicLexer>();
    auto& state = *lexer->DefaultLexicalState();
    EXPECT_EQ(state.DefaultCaseSensitivity(), CaseSensitivity::Insensitive);
    state.SetDefaultCaseSensitivity(CaseSensitivity::AutoCorrect);
    auto& words = AddGroup(state, Type::Explicit, u"Word", {u"Dim"});
    // A regex group does not take over AutoCorrect from its state: it resolves to Insensitive, and
    // setting AutoCorrect on it directly throws.
    auto& blanks = AddGroup(state, Type::Regex, u"Blank", {u"\\s"});
    EXPECT_EQ(words.CaseSensitivityResolved(), CaseSensitivity::AutoCorrect);
    EXPECT_EQ(blanks.CaseSensitivityResolved(), CaseSensitivity::Insensitive);
    EXPECT_THROW(blanks.SetCaseSensitivity(CaseSensitivity::AutoCorrect), base::ArgumentException);

    StringTextBufferReader reader(u"dim Dim");
    MergableLexerCoordinator coordinator(reader, lexer);
    // "dim" matches "Dim" but for its case, so the token is flagged as a loose match and carries
    // the pattern's spelling.
    Token typed = coordinator.GetNextToken();
    EXPECT_TRUE(typed.HasFlag(MergableLexerFlags::LooseMatch));
    EXPECT_EQ(typed.AutoCaseCorrectText(), u"Dim");
    // Skips the blank; the word after it is spelled exactly like the pattern and gets no flag.
    coordinator.GetNextToken();
    EXPECT_FALSE(coordinator.GetNextToken().HasFlag(MergableLexerFlags::LooseMatch));
}

TEST(DynamicLexer, MacrosHideBuiltInOnesAndMayNotNameThemselves) {
    auto lexer = base::Make<DynamicLexer>();
    lexer->LexicalMacros().Add(base::Make<DynamicLexicalMacro>(u"Word", u"[ab]"));
    // Blanks in a pattern match nothing, so the pair takes "ab". With the built-in Word, "cd"
    // would be a pair too.
    lexer->LexicalMacros().Add(base::Make<DynamicLexicalMacro>(u"Pair", u"{Word} {Word}"));
    AddGroup(*lexer->DefaultLexicalState(), Type::Regex, u"P", {u"{Pair}"});
    EXPECT_EQ(Lex(lexer, u"abcd"), u"P:ab Default:c Default:d");

    // A macro that names itself can be added; the exception comes once a pattern that uses it is
    // needed for lexing.
    lexer->LexicalMacros().Add(base::Make<DynamicLexicalMacro>(u"Loop", u"a {Loop}"));
    AddGroup(*lexer->DefaultLexicalState(), Type::Regex, u"Q", {u"{Loop}"});
    EXPECT_THROW(Lex(lexer, u"a"), InvalidRegexPatternException);
}

TEST(DynamicLexer, AScopeCanEndWithWhatItBeganWith) {
    auto lexer = MakeLexerThatRemembers();
    // The line "B" does not end the scope, as "A" was remembered. After the end the outer state is
    // back, whose Code pattern takes the line break and the last "B" as one token.
    EXPECT_EQ(Lex(lexer, u"x<<A\nB\nA\nB"), u"Code:x Start:<<A Line:\n Default:B Line:\n End:A Code:\nB");
    EXPECT_EQ(Lex(lexer, u"<<A\n<<B\nb\nA"), u"Start:<<A Line:\n Start:<<B Line:\n Default:b Line:\n End:A")
        << "the end of an outer scope ends the inner one, too";
    // With no word after "<<" the end pattern must not match the empty line, or the scope would
    // close there.
    EXPECT_EQ(Lex(lexer, u"<<\n\nx"), u"Start:<< Line:\n Line:\n Line:x") << "nothing to remember";

    // Outside the end pattern of a scope there is nothing that {Remembered} could stand for.
    AddGroup(*lexer->DefaultLexicalState(), Type::Regex, u"Wrong", {u"{Remembered}"});
    EXPECT_THROW(Lex(lexer, u"<"), InvalidRegexPatternException);
}

TEST(DynamicLexer, AnUnreadablePatternFailsWhoeverComesToIt) {
    auto lexer = base::Make<CppLexer>();
    auto& comment = *lexer->FindLexicalState(u"Comment");
    AddGroup(comment, Type::Regex, u"Broken", {u"[a"});
    AddGroup(comment, Type::Regex, u"BrokenToo", {u"[b"});
    // The broken groups belong to the comment state, which this text does not enter, so their
    // patterns are not read.
    EXPECT_NO_THROW(Lex(lexer, u"int x;"));
    try {
        Lex(lexer, u"int /* x");
        FAIL();
    } catch (const InvalidRegexPatternException& failure) {
        EXPECT_NE(failure.Message().find(u"Broken"), std::u16string::npos);
        // "Broken" is also part of "BrokenToo", so it is the pattern's text that tells that the
        // first group is reported.
        EXPECT_NE(failure.Message().find(u"[a"), std::u16string::npos);
    }
}

TEST(DynamicLexer, ChangesTakeEffectAtTheEndOfABatch) {
    auto lexer = base::Make<DynamicLexer>();
    auto& group = AddGroup(*lexer->DefaultLexicalState(), Type::Explicit, u"P", {u"a", u"b"});
    int changes = 0;
    auto subscription = lexer->Changed().Subscribe([&](auto&, auto&) { ++changes; });

    StringTextBufferReader reader(u"ab");
    // Created before the change but read after it, to show that a coordinator keeps the definition
    // it started with.
    MergableLexerCoordinator running(reader, lexer);
    {
        // Nested batches count as one: the change is announced once, when the outer one ends.
        // Until then lexing still uses the old patterns, so "b" matches and "c" does not.
        MergableLexerBase::Batch outer(lexer);
        MergableLexerBase::Batch inner(lexer);
        group.Patterns()[1]->SetPattern(u"c");
        EXPECT_EQ(Lex(lexer, u"abc"), u"P:a P:b Default:c");
    }
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Lex(lexer, u"abc"), u"P:a Default:b P:c");
    // Who has begun goes on as before.
    running.GetNextToken();
    // The second token is "b", which by now is no pattern of the group any more.
    EXPECT_EQ(running.GetNextToken().Key(), u"P");
}

/// More words than an automaton should hold in one table.
TEST(DynamicLexer, KnowsThousandsOfWords) {
    auto lexer = base::Make<DynamicLexer>();
    auto& state = *lexer->DefaultLexicalState();
    auto group = base::Make<DynamicLexicalPatternGroup>(Type::Explicit, u"Word", nullptr);
    std::u16string text;
    std::u16string expected;
    for (int number = 0; number < 5000; ++number) {
        std::u16string word;
        // The product wraps around at 32 bits, and its top three bits, 0 to 7, pick a letter.
        // Number 0 runs through 0, 1, 6, 31 and so on, which all stay below 2^29, and gives twelve
        // times "a".
        for (unsigned rest = number * 2654435761u; word.size() < 12; rest = rest * 5 + 1) word += u"abcdefgh"[rest >> 29];
        group->Patterns().Add(word);
        // The lexer knows all the words, but the text holds ten of them, one in 500. The "!"
        // matches no pattern and keeps neighbouring words apart.
        if (number % 500) continue;
        text += word + u"!";
        expected += u" Word:" + word + u" Default:!";
    }
    state.LexicalPatternGroups().Add(group);
    // The expected string starts with a blank, which the result of Lex lacks.
    EXPECT_EQ(u" " + Lex(lexer, text), expected);
}

}  // namespace
}  // namespace veltramond::text
