/*
 * Tests grammars as data, without parsing a text: how C++ operators build terms, how these are
 * printed, what Compile refuses, what it freezes and which tokens it finds at the start of a term.
 * The fixture gives each test a new grammar with three terminals and two rules that have no
 * production yet. A test assigns the productions, names the root and, where it needs the compiled
 * state, calls Compile.
 */
#include "veltramond/text/parsing/llparser/ebnf_representation.h"
#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/match_condition.h"
#include "veltramond/text/tests/parsing_fixture.h"

#include <functional>
#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;

namespace {

class ParsingGrammar : public testing::Test {
protected:
    // Has to stay the first member: `g` refers to it, and the symbols below are made through `g`
    // in the order of declaration.
    base::Ref<OpenGrammar> grammar = base::Make<OpenGrammar>();
    OpenGrammar& g = *grammar;
    Terminal& a = g.Token(u'a');
    Terminal& b = g.Token(u'b');
    Terminal& c = g.Token(u'c');
    NonTerminal& root = g.Rule(u"Root");
    NonTerminal& item = g.Rule(u"Item");
};

// Serves as a mark on a term. Nothing is parsed here, so it is not called.
ParserErrorResult Report(ParserState&) {
    return ParserErrorResult::Default;
}

}  // namespace

TEST_F(ParsingGrammar, OperatorsAndCallsBuildTerms) {
    struct Case {
        EbnfOperand& term;
        // In C++ `+` binds tighter than `>`, and `>` tighter than `|`, so an alternative needs no
        // brackets around its tree. Nested terms of the same kind are merged, as in `a + (b + c)`,
        // but a group with a label or an error callback stays a term of its own.
        const char16_t* ebnf;
    } cases[] = {
        {a + b + c, u"( @a @b @c )"},
        {a + (b + c), u"( @a @b @c )"},
        {(a + b).OnError(Report) + c, u"( ( @a @b ) @c )"},
        {(a | b) + c, u"( ( @a | @b ) @c )"},
        {a | b | c, u"( @a | @b | @c )"},
        {a | (b | c), u"( @a | @b | @c )"},
        {(a | b)[u"x"] | c, u"( (x:( @a | @b )) | @c )"},
        {a + b > g.AstFrom(u"x") | c > nullptr, u"( (( @a @b ) -> x) | @c -> null )"},
        {a.Optional()[u"x"], u"x:@a?"},
        {a.ZeroOrMore()[u"x"], u"x:@a*"},
        {a[u"x"].OneOrMore(), u"x:@a+"},
        {a.Range(0, 3), u"@a{0,3}"},
        {a.Range(2), u"@a{2,}"},
    };
    for (const auto& each : cases) EXPECT_EQ(each.term.ToTerm().ToEbnfString(), each.ebnf);
}

TEST_F(ParsingGrammar, IsShownAsEbnf) {
    g.SetRoot(root);
    root = a + item | b;
    item = c[u"x"] + a.ZeroOrMore() > g.AstFrom(u"x");
    EbnfRepresentation ebnf(g);
    EXPECT_EQ(ebnf.ToString(),
              u"/* Sample Grammar */\n\n"
              "Root\n"
              "\t: \n"
              "\t\t  (\n"
              "\t\t\t\t( @a Item )\n"
              "\t\t\t\t)\n"
              "\t\t| @b\n"
              "\t;\n\n"
              "Item\n"
              "\t: x:@c @a*\n"
              "\t\t-> x\n"
              "\t;");
    EXPECT_EQ(ebnf.PositionRangeOf(root), text::TextPositionRange(2, 0, 8, 2));
}

TEST_F(ParsingGrammar, RefusesWhatNoParserCanRun) {
    struct Case {
        const char* name;
        // Breaks one rule of the notation. In "left recursion" the optional `b` may be absent, so
        // Root reaches itself through Item without reading a token. In "alternatives" the first
        // and the third both start with `a`, so the next token cannot decide.
        std::function<void()> write;
        // Parts that the error's message must contain, in whatever order.
        std::vector<const char16_t*> message;
    } cases[] = {
        {"no rule", [&] { root = a + g.Rule(u"Item"); }, {u"NonTerminal", u"Item", u"Production"}},
        {"left recursion", [&] { root = item + a, item = b.Optional() + root; }, {u"Root", u"-> Root\n -> Item\n -> Root"}},
        {"alternatives", [&] { root = a + b | item | a > nullptr, item = c + a; }, {u"Root", u"a", u"@a -> null"}},
        {"nested alternatives", [&] { root = a + (b | b.Optional()), item = c; }, {u"Root", u"b"}},
        {"label twice", [&] { root = a[u"x"] + (b[u"x"] + c).Optional(); }, {u"Root", u"x"}},
        {"unknown label", [&] { root = a + b[u"x"].ZeroOrMore() > g.AstFrom(u"x"); }, {u"Root", u"x"}},
        {"no alternatives", [&] { root = a + g.OneOf(); }, {u"Root", u"without alternatives"}},
        {"list as node", [&] { root = a[u"x"] > g.AstChildrenFrom(u"x"); }, {u"Root"}},
        {"term twice", [&, &term = a[u"x"]] { root = b + term + item, item = term + c; }, {u"'a'"}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        g.SetRoot(root);
        // The cases share one grammar, so Item gets a sound production back before the next case
        // writes its mistake. This also shows that a failed Compile leaves the grammar open to
        // changes.
        item = a;
        each.write();
        try {
            g.Compile();
            ADD_FAILURE() << "compiled";
        } catch (const InvalidGrammarException& error) {
            for (const auto* part : each.message)
                EXPECT_NE(error.Message().find(part), std::u16string::npos) << error.what();
        }
    }

    // Once it is mended, it can be used.
    root = a + item;
    item = b;
    g.Compile();
    // The lookup gives the rule that Root reaches, not the second one with the key `Item` from the
    // first case. `c` exists, but no rule in use contains it, so it is not found.
    EXPECT_EQ(g.FindNonTerminal(u"Item"), &item);
    EXPECT_EQ(g.FindTerminal(u"c"), nullptr);
}

TEST_F(ParsingGrammar, IsConstantOnceItIsCompiled) {
    g.SetRoot(root);
    // Must be a concatenation, since the last change below casts Root's pattern to that type.
    root = a + item;
    item = b.Optional();
    g.Compile();
    std::function<void()> changes[] = {
        [&] { root = b; },
        [&] { g.SetRoot(item); },
        [&] { a.SetErrorAlias(u"x"); },
        [&] { item.SetCanMatchCallback(Grammar::CanAlwaysMatch); },
        [&] { root.Production()->OnError(Report); },
        [&] { root.Production()->PatternExpression()[u"x"]; },
        [&] { static_cast<EbnfConcatenation&>(root.Production()->PatternExpression()).Append(a.ToTerm()); },
    };
    for (const auto& change : changes) EXPECT_THROW(change(), base::Exception);
}

TEST_F(ParsingGrammar, KnowsWhatCanStartATerm) {
    auto never = [](ParserState&) { return false; };
    auto& guarded = g.Rule(u"Guarded");
    guarded.SetCanMatchCallback(never);
    guarded = a + b;
    g.SetRoot(root);
    // `b` and `c` may both be absent, so the start of Item counts too, which gives b, c, a. Item
    // needs at least one `a`, so the last `a` adds nothing. Guarded has a callback that decides
    // for it, so it may stand here twice without a conflict, and its callback is counted once.
    root = b.Optional() + c.ZeroOrMore() + item + a | guarded | guarded;
    item = a.OneOrMore();
    g.Compile();
    const auto& condition = *root.MatchCondition();
    EXPECT_EQ(condition.TokenIds(), (std::vector<int32_t>{u'b', u'c', u'a'}));
    EXPECT_EQ(condition.CallbackCount(), 1);
    // Negative ids are asked too: a lookup by id must answer them with false.
    EXPECT_FALSE(condition.CanMatch(u'd') || condition.CanMatch(-1) || condition.CanMatch(INT32_MIN));
    EXPECT_EQ(item.MatchCondition()->GetFirstSet(g.CompiledData()), std::vector<const Terminal*>{&a});
}
