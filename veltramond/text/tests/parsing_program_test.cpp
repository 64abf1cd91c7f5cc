/*
 * Builds two small grammars and checks the trees and errors that come out of running them. The
 * first test takes the long way, from compiled grammar data through compiler, reader and state to
 * the interpreter, since it has to hand its own options to the compiler. The second goes through
 * the fixture's `Parse`, where the default path is enough.
 */
#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/parser_compiler.h"
#include "veltramond/text/parsing/llparser/parser_interpreter.h"
#include "veltramond/text/tests/parsing_fixture.h"

#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;

TEST(ParsingProgram, BuildsTheTreeThatItsOptionsAskFor) {
    auto grammar = base::Make<OpenGrammar>();
    auto& g = *grammar;
    auto& root = g.Rule(u"Root");
    auto& item = g.Rule(u"Item");
    g.SetRoot(root);
    // For `abad` the items are a, b, a, the optional c is absent and d ends the list. As the b
    // alternative yields nullptr, the built tree is `List(a a)`. With DefaultOnly the constructors
    // are passed over, so `Item(b)` appears and the absent c leaves an empty place before d.
    root =
        item.ZeroOrMore()[u"items"] + g.Token(u'c').Optional() + g.Token(u'd') > g.Ast(u"List", g.AstChildrenFrom(u"items"));
    item = g.Token(u'a')[u"a"] > g.AstFrom(u"a") | g.Token(u'b') > nullptr;
    auto parser = base::Make<SampleParser>(grammar);

    using Tree = ParserOptions::Tree;
    struct Case {
        ParserOptions options;
        const char16_t* text;
        const char* tree;
        size_t errorCount;
    } cases[] = {
        {{}, u"abad", "List(a a)", 0},
        {{.tree = Tree::DefaultOnly}, u"abad", "Root((Item(a) Item(b) Item(a))  d)", 0},
        {{.tree = Tree::None}, u"abad", "none", 0},
        {{.tree = Tree::None}, u"aba", "none", 1},
        {{.isErrorReportingEnabled = false}, u"aba", "none", 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.tree);
        const auto& data = grammar->CompiledData();
        auto code = ParserCompiler(each.options).Compile(*data.RootTerm(), data);
        StringTextBufferReader text(each.text);
        CharacterReader reader(text);
        reader.Initialize();
        ParserState state(*parser, reader, nullptr);
        ParserInterpreter(code, state).Run();
        // Holds for `aba` too: the missing d costs an error, or nothing when reporting is off, but
        // no text is left unread.
        EXPECT_TRUE(reader.IsAtEnd());
        EXPECT_EQ(Show(state.AstNodeBuilder().RootNode()), each.tree);
        EXPECT_EQ(state.ParseErrors().size(), each.errorCount);
    }
}

TEST(ParsingProgram, FindsATerminalWithoutAnIdByItsKey) {
    auto grammar = base::Make<OpenGrammar>();
    auto& g = *grammar;
    auto& root = g.Rule(u"Root");
    g.SetRoot(root);
    root = g.Token(u'a') + g.Make<Terminal>(u"b", u"the second letter");
    auto parser = base::Make<SampleParser>(grammar);
    EXPECT_EQ(Show(Parse(parser, u"ab")->Ast()), "Root(a b)");
    // The error names the terminal by its second argument, not by its key.
    EXPECT_EQ(ShowErrors(*Parse(parser, u"ac")), "the second letter expected (1,2)");
}
