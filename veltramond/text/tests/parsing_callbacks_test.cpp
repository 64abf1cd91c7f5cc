/*
 * Builds small grammars from single-character tokens and checks which callbacks the parser runs,
 * what they may change and how failures turn into errors. The fixture owns an open grammar with
 * four terminals and a root rule; each test gives the root its pattern and then parses short
 * texts. Callbacks get the parser state, through which they reach the token reader and the nodes
 * matched so far. The results are compared as a printed tree, a list of errors or a log of calls.
 * Two tests at the end use the token reader and the parser state directly, without a parse.
 */
#include "veltramond/text/tests/parsing_fixture.h"

#include <gtest/gtest.h>
#include <thread>

using namespace veltramond;
using namespace veltramond::text;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;

namespace {

// The members build on each other: `grammar` comes first, then the reference to it, then the
// tokens and rules taken from that. The root is registered while still empty, so each test must
// assign it before it parses.
class ParsingCallbacks : public testing::Test {
protected:
    ParsingCallbacks() { g.SetRoot(root); }
    base::Ref<LLParseData> ParseText(std::u16string text) {
        return Parse(base::Make<SampleParser>(grammar), std::move(text));
    }
    /// Notes when it runs, and at which token.
    ParserCallback Note(char name) {
        // Writes the name, the character of the token that comes next, and a space: "sc " means
        // that 's' ran with "c" ahead.
        return [this, name](ParserState& state) { log += {name, char(state.TokenReader().LookAheadToken().Id()), ' '}; };
    }

    base::Ref<OpenGrammar> grammar = base::Make<OpenGrammar>();
    OpenGrammar& g = *grammar;
    Terminal& a = g.Token(u'a');
    Terminal& b = g.Token(u'b');
    Terminal& c = g.Token(u'c');
    Terminal& d = g.Token(u'd');
    NonTerminal& root = g.Rule(u"Root");
    std::string log;
};

}  // namespace

TEST_F(ParsingCallbacks, RunWhenATermBeginsMatchesAndEnds) {
    auto& item = b.OnInitialize(Note('i')).OnSuccess(Note('s')).OnComplete(Note('c')).OnError([this](ParserState& state) {
        log += "e ";
        // Only "a" has been matched when "b" fails.
        EXPECT_EQ(state.AstNodeBuilder().Matches().size(), 1u);
        return ParserErrorResult::Continue;
    });
    root = a + item + c;
    EXPECT_EQ(ShowErrors(*ParseText(u"abc")), "");
    // Before "b" is read it is still ahead, afterwards "c" is. When "b" is missing, the error
    // callback takes the place of the success one, but the completion callback runs all the same.
    EXPECT_EQ(log, "ib sc cc ");
    log.clear();
    EXPECT_EQ(ShowErrors(*ParseText(u"ac")), "b expected (1,2)");
    EXPECT_EQ(log, "ic e cc ");
}

TEST_F(ParsingCallbacks, ChangeWhatHasBeenMatched) {
    auto change = [](ParserState& state) {
        auto matches = state.AstNodeBuilder().Matches();
        matches[0].SetLabel(std::u16string(u"first"));
        EXPECT_EQ(matches.Find(u"first"), &matches[0]);
        // The matches are "a" and "b" at this point. Putting the node of "b" in front gives "b a
        // b", which moves the labelled "a" from index 0 to 1.
        matches.InsertAt(0, u"again", matches[1].Node());
        EXPECT_EQ(matches.Find(u"first"), &matches[1]);
    };
    root = a + b.OnSuccess(change) + c;
    EXPECT_EQ(Show(ParseText(u"abc")->Ast()), "Root(b a b c)");
}

TEST_F(ParsingCallbacks, DecideWhatBecomesOfAFailure) {
    // Static, so that the callback can read it without a capture. One grammar and one parser thus
    // serve all four cases, as the value is looked up at each failure.
    static ParserErrorResult result;
    root = a + b.OnError([](ParserState&) { return result; }) + c;
    auto parser = base::Make<SampleParser>(grammar);
    struct Case {
        ParserErrorResult result;
        const char* tree;
        const char* errors;
    } cases[] = {
        {ParserErrorResult::Default, "none", "b expected (1,2)"},
        {ParserErrorResult::Continue, "Root(a c)", "b expected (1,2)"},
        {ParserErrorResult::Ignore, "Root(a c)", ""},
        {ParserErrorResult::NoReport, "none", "Unexpected text (1,2)"},
    };
    // Default and Continue report the failure, but only Continue goes on to match "c". Ignore goes
    // on silently. NoReport gives up silently, and the parser then complains about the text that
    // is left.
    for (const auto& each : cases) {
        result = each.result;
        auto data = Parse(parser, u"ac");
        EXPECT_EQ(Show(data->Ast()), each.tree);
        EXPECT_EQ(ShowErrors(*data), each.errors);
    }
}

TEST_F(ParsingCallbacks, SkipTextWithoutMovingTheError) {
    // The comma runs the skipping first and then yields the result. The reader passes over the "b"
    // at column 5 as well and stops before "c", yet the error stays at column 3, where the match
    // failed.
    auto skip = [](ParserState& state) { return state.TokenReader().AdvanceTo({u'c'}), ParserErrorResult::Continue; };
    root = a + b.OnError(skip) + c;
    auto data = ParseText(u"a ? b ? c");
    EXPECT_EQ(Show(data->Ast()), "Root(a c)");
    EXPECT_EQ(ShowErrors(*data), "b expected (1,3)");
}

TEST_F(ParsingCallbacks, ARuleThatAlwaysStartsWithItselfIsAnError) {
    auto& item = g.Rule(u"Item");
    // Lets the parser enter the rule without asking whether the next token fits. Otherwise the "c"
    // below would be refused before the rule could enter itself.
    item.SetCanMatchCallback(Grammar::CanAlwaysMatch);
    root = a + item;
    // '>' binds more tightly than '|', so `nullptr` belongs to the second alternative only. With
    // "ab" the first alternative matches and the recursion is never reached; with "ac" the rule
    // enters itself at the same token.
    item = b | item > nullptr;
    EXPECT_EQ(ShowErrors(*ParseText(u"ab")), "");
    try {
        ParseText(u"ac");
        ADD_FAILURE();
    } catch (const InvalidGrammarException& error) {
        EXPECT_NE(error.Message().find(u"-> Item\n -> Item"), std::u16string::npos) << error.what();
    }
}

TEST_F(ParsingCallbacks, ARepetitionThatConsumesNothingEnds) {
    auto& item = g.Rule(u"Item", u"Item");
    auto& empty = g.Rule(u"Empty");
    item.SetCanMatchCallback(Grammar::CanAlwaysMatch);
    empty.SetCanMatchCallback(Grammar::CanAlwaysMatch);
    item = b;
    empty = d.Optional();
    // At "c" the item still claims to match, fails, and continues without having read anything.
    // The repetition must stop there, with one error instead of endless ones. The three required
    // rounds of `empty` succeed without reading anything either.
    root = a + item.OnErrorContinue().ZeroOrMore() + empty.Range(3) + c;
    EXPECT_EQ(ShowErrors(*ParseText(u"abbc")), "b expected (1,4)");
}

TEST_F(ParsingCallbacks, CountsRepetitions) {
    root = a + b.Range(2, 3) + c.Optional();
    auto parser = base::Make<SampleParser>(grammar);
    // One "b" is below the minimum of two. The missing optional "c" leaves an empty place in the
    // tree, hence the space before the bracket.
    for (auto [text, tree] : {std::pair{u"ab", "none"}, {u"abb", "Root(a (b b) )"}, {u"abbbc", "Root(a (b b b) c)"}})
        EXPECT_EQ(Show(Parse(parser, text)->Ast()), tree);
    // The repetition stops after three, so the fourth "b", at column 5, is left over.
    EXPECT_EQ(ShowErrors(*Parse(parser, u"abbbb")), "Unexpected text (1,5)");
}

TEST_F(ParsingCallbacks, AGroupThatMayBeEmptyIsPassedOver) {
    // '+' binds more tightly than '|': either the group and "c", or "d" alone. The group succeeds
    // even when it matches nothing, so the callback runs for the first three texts and not for
    // "d".
    root = (a.Optional() + b.Optional()).OnSuccess(Note('s')) + c | d;
    auto parser = base::Make<SampleParser>(grammar);
    for (const auto* text : {u"c", u"bc", u"abc", u"d"}) EXPECT_EQ(ShowErrors(*Parse(parser, text)), "");
    EXPECT_EQ(log, "sc sc sc ");
}

TEST_F(ParsingCallbacks, ChooseAnAlternativeByMoreThanOneToken) {
    auto& pair = g.Rule(u"Pair");
    // Both rules begin with "a", so one token cannot tell them apart. The callback looks at three
    // without consuming them, and for "ab" it declines and leaves the choice to the other rule.
    pair.SetCanMatchCallback([](ParserState& state) { return state.TokenReader().AreNext({u'a', u'b', u'c'}); });
    pair = a + b + c;
    auto& single = g.Rule(u"Single");
    single = a + b.Optional();
    root = g.OneOf(pair, single);
    auto parser = base::Make<SampleParser>(grammar);
    EXPECT_EQ(Show(Parse(parser, u"abc")->Ast()), "Pair(a b c)");
    EXPECT_EQ(Show(Parse(parser, u"ab")->Ast()), "Single(a b)");
}

TEST_F(ParsingCallbacks, OneGrammarServesSeveralThreads) {
    root = (a + b | c).ZeroOrMore();
    auto parser = base::Make<SampleParser>(grammar);
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        // The text is copied into each closure, as it changes with every round: "ab", "cab",
        // "ccab", "cccab". The parser is shared by reference, which the joins below allow.
        threads.emplace_back([&, text = std::u16string(size_t(i), u'c') + u"ab"] {
            for (int run = 0; run < 50; ++run) EXPECT_EQ(Parse(parser, text)->Errors().size(), 0u);
        });
    }
    for (auto& thread : threads) thread.join();
}

TEST(ParsingTokenReader, LooksAheadAndComesBack) {
    StringTextBufferReader text(u"a b c d");
    CharacterReader reader(text);
    reader.Initialize();
    EXPECT_EQ(reader.Token(), nullptr);
    EXPECT_TRUE(reader.AreNext({u'a', u'b', u'c'}));
    EXPECT_FALSE(reader.AreNext({u'a', u'c'}));
    // Counted from one: 1 is the token that comes next.
    EXPECT_EQ(reader.GetLookAheadToken(3).Id(), u'c');
    {
        TokenReaderBase::SavePoint savePoint(reader);
        // The search begins behind the token that is next, so the leading "a" is not found and the
        // reader runs to the end. The save point brings it back when the block is left.
        EXPECT_FALSE(reader.AdvanceTo({u'x', u'a'}));
        EXPECT_TRUE(reader.IsAtEnd());
        EXPECT_EQ(reader.StackLevel(), 1);
    }
    EXPECT_EQ(reader.StackLevel(), 0);
    // Passes "a" for the same reason and stops before "b".
    EXPECT_TRUE(reader.AdvanceTo({u'a', u'b'}));
    EXPECT_EQ(reader.GetTokenText(*reader.Token()), u"a");
    // Normally the end of the token read last, here "a". In the error state it is the start of the
    // next one, 2 for "b". Advancing ends that state, so the 3 below is the end of "b" and not the
    // start of "c".
    EXPECT_EQ(reader.Offset(), 1);
    reader.SetIsParserInErrorState();
    EXPECT_EQ(reader.Offset(), 2);
    reader.Advance();
    EXPECT_EQ(reader.Offset(), 3);
    EXPECT_EQ(reader.OffsetToPosition(6), (TextPosition{0, 6}));
}

TEST(ParsingState, PlacesErrorsWhereSomethingIsMissing) {
    auto grammar = base::Make<OpenGrammar>();
    grammar->SetRoot(grammar->Rule(u"Root") = grammar->Token(u'a'));
    auto parser = base::Make<SampleParser>(grammar);
    StringTextBufferReader text(u"a b\nc");
    CharacterReader reader(text);
    reader.Initialize();
    ParserState state(*parser, reader, nullptr);
    EXPECT_EQ(state.GetErrorRange(), TextPositionRange(0, 0, 0, 1)) << "on the first token";
    reader.Advance();
    EXPECT_EQ(state.GetErrorRange(), TextPositionRange(0, 2, 0, 3)) << "on the next token";
    // Errors may no longer be put on a "b". The place moves to the character behind "a", the last
    // token read.
    state.SetUntargetableParseErrorTokenIds({u'b'});
    EXPECT_EQ(state.UntargetableParseErrorTokenIds(), std::vector<int32_t>{u'b'});
    EXPECT_EQ(state.GetErrorRange(), TextPositionRange(0, 1, 0, 2)) << "behind the last one";
    // The next token, "c", is on another line. The error stays on the line of "b" and covers its
    // line feed.
    reader.Advance();
    EXPECT_EQ(state.GetErrorRange(), TextPositionRange(0, 3, 0, 4)) << "at the end of the line";

    // One for each place, the graver one first, in the order of the text.
    state.ReportError(ParseErrorLevel::Warning, u"warning");
    state.ReportError(ParseError(ParseErrorLevel::Message, u"early", {0, 1, 0, 2}));
    // Stands at the same place as the warning and is graver, so it replaces it.
    state.ReportError(ParseErrorLevel::Error, u"error");
    // Has the same place and level as the one before, so the earlier one stays.
    state.ReportError(ParseErrorLevel::Error, u"late");
    ASSERT_EQ(state.ParseErrors().size(), 2u);
    EXPECT_EQ(state.ParseErrors()[0].description, u"early");
    EXPECT_EQ(state.ParseErrors()[1].description, u"error");
}
