/*
 * Checks the JavaScript parser from the outside: a text goes into a document, and the parse data
 * that comes back is turned into short strings for its errors or its tree. The cases cover valid
 * programs, the place and number of errors, how operators bind, parsing from other root symbols,
 * and the counting of names. The last ones use very deep and very long texts to show that neither
 * the stack nor the token buffer sets a limit there.
 */
#include "veltramond/languages/web/javascript/javascript_parser.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/javascript/javascript_language.h"
#include "veltramond/languages/web/javascript/syntax_tree.h"
#include "veltramond/text/model/code_document.h"

#include <gtest/gtest.h>

namespace veltramond::languages::javascript {
namespace {

// The language is made once and shared by the tests, while each text gets a document of its own.
// The result is fetched right after the language is set, so this relies on parsing being done by
// then, without a dispatcher in the background.
base::Ref<JavaScriptParseData> Parse(std::u16string_view text) {
    static const auto language = base::Make<JavaScriptSyntaxLanguage>();
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    document->SetLanguage(language);
    return base::As<JavaScriptParseData>(document->ParseData());
}

/// "1:5 Value expected" for each.
std::string DescribeErrors(const JavaScriptParseData& data) {
    std::string text;
    for (const auto& error : data.Errors()) {
        // Positions count from 0, the expected strings from 1 as editors show them.
        auto start = error.positionRange.startPosition;
        text += (text.empty() ? "" : ", ") + std::to_string(start.line + 1) + ":" + std::to_string(start.character + 1) +
                " " + base::ToUtf8(error.description.value_or(u""));
    }
    return text;
}

/// The tree on one line: "Binary(Name Binary(Name Name))".
std::string DescribeTree(const text::parsing::IAstNode& node) {
    std::string text = base::ToUtf8(node.Value().value_or(u""));
    // Shortens names for the expected strings: ObjectInitializerExpression becomes
    // ObjectInitializer. The endings are tried once each in this order, so a name ending in
    // ExpressionStatement loses Statement and keeps Expression. A name that is nothing but an
    // ending stays whole.
    for (std::string_view ending : {"Expression", "Statement", "Declaration"})
        if (text.ends_with(ending) && text.size() > ending.size()) text.resize(text.size() - ending.size());
    std::string children;
    // Returning true asks for the next child. The function calls itself for each level, so it is
    // unfit for the very deep trees further down, where just the errors are compared.
    node.ForEachChild([&](const text::parsing::IAstNode& child) {
        children += (children.empty() ? "" : " ") + DescribeTree(child);
        return true;
    });
    return children.empty() ? text : text + "(" + children + ")";
}

TEST(JavaScriptParser, ValidCodeHasNoErrors) {
    constexpr std::u16string_view Texts[] = {
        u"",
        u"#!/usr/bin/env node\n'use strict'",
        u"class A extends (B, C) { static #a = 1; #b; get; set = 2; static async *c() {} get if() {} [d]() {} static { e } "
        u"}",
        u"class A { a\n b = 1\n 'c' = 2\n static\n d() {} async\n e() {} *f() {} 7() {} g\n *h() {} i\n [j]() {} }",
        u"a++\n[b, c] = d; e--\n(f); var from\n'g'",
        u"({ a, b: c = 1, ...d }) => a; async ([a], ...b) => { await a }; async => async; async(a)",
        u"({ get a() { }, set a(b) { }, get: 1, set, async, async *c() { }, [`d`]: 1, 'e'() { }, if: 1, 0x1: 2 })",
        u"let { a, b: [c, , d] = [], ...e } = f, [g = 1] = h; [a, b] = [b, a]; ({ a: b.c } = d)",
        u"`a${`b${{ c: '}' }.c}`}d\n${a => { return `}` }}`; tag`x`.y`z`",
        u"a?.b?.[c]?.(d) ?? e; a ? .5 : 1; a ?\?= b ||= c &&= d **= e ** -f",
        u"1_000n + 0b11 + 0o17 + 0xFFn + 1. + .5e-3 + 017; 1..a; 1.5.b",
        u"a = /[/]\\//gu.test(b) / c / d; if (a) /b/.c(); a++ / b",
        u"{ }\n/a/.b; x = { } / 2 / 1; (function () { }) / 1; +{} / 1",
        u"for (const a of b) c; for (var a = 1, b; ;) ; for (a in b) ; for (let of of of) ; for (a = (b in c); ;) ; "
        u"async () => { for await (const a of b) ; }",
        u"import a, { b as c, default as d, 'e' as f } from 'g' with { type: 'json' }; import * as h from 'h'\nimport 'i'",
        u"export default class { } export { a as default, b }; export * as c from 'd'; export const e = 1\nexport * from "
        u"'f'",
        u"export const a = 1; export default a;export{b};export let c",
        u"import async from 'async'; import using from 'a'; export * as default from 'b'; import * as async from 'c'",
        u"import('a').then(b); import.meta.url; function A() { new.target; new new A()(); new a.b; new (c())() }",
        u"a: for (;;) { b: { continue a } } do a; while (b) c; do { } while (a) b",
        u"a\n++b\nc\nreturn_\n(d)\nvar e\nvar f = 1\nlet g\nlet\nh",
        u"function* a() { yield; yield b; yield* c; const d = yield } var yield_, async, of, get, let_ = of(async, get)",
        u"var yield = 1, a = yield + 1; yield: f(yield, [yield]); function yield() { return a ? yield : yield * 2 }",
        u"function* a() { b({ *c() { yield; } }); (yield).d; const e = [yield, yield f] } class A { *b() { yield } }",
        u"\u2167 = \u216B\u0301 + \u3007",
        u"switch (a) { case b ? c : d: { } default: e; case 1: }",
        u"try { } catch { } finally { } try { } catch ({ message }) { }",
        u"#a in b; a = b\n/c/d; a = function () { }\nlet x = class { }",
        u"\\u0061b = caf\u00E9 + \U00020BB7; a\u2028b; <!-- old\n--> older",
        u"{ using a = b; await using c = d, e = f; for (using g of h) ; using\n(i) } using.a; using = 1; for (using of b) ;",
        u"x = a ? (b, c) : d => ({ e }); y = a ? (b) : c",
    };
    for (auto text : Texts) EXPECT_EQ(DescribeErrors(*Parse(text)), "") << base::ToUtf8(text);
}

/// One mistake has one mark, and the code behind it is read as ever.
TEST(JavaScriptParser, ErrorsStandWhereTheyAre) {
    // The mark is on the first token that does not fit. In x = { a: 1 b: 2 } this is the b in
    // column 12, where a comma is missing. Where a token is missing before a closing brace, the
    // brace is marked. The switch case has a second mistake on its second line, which shows that
    // reading goes on properly behind the first.
    struct {
        std::u16string_view text;
        std::string_view errors;
    } cases[] = {
        {u"a b", "1:3 \";\" expected"},
        {u"f(a b)", "1:5 \",\" expected"},
        {u"f(a,\ng();", "2:4 \")\" expected"},
        {u"function a() { if (b }\nfunction c() { }", "1:22 \")\" expected"},
        {u"function a() { if }\nc", "1:19 \"(\" expected"},
        {u"a = ;\nb", "1:5 Value expected"},
        {u"a + b = 1", "1:1 Nothing can be assigned to this"},
        {u"for (let a, b of c) ;", "1:6 A loop needs one variable here"},
        {u"a = 'b\nc", "1:5 The end is missing"},
        {u"a\n}\nb", "2:1 This closes nothing"},
        {u"x = { a: 1 b: 2 }", "1:12 \",\" expected"},
        {u"function a() {\n  b(\n}\nc", "2:5 \")\" expected"},
        {u"a.\nb.c", ""},
        {u"for\nlet a = 1;", "1:4 \"(\" expected"},
        {u"for (a) b;", "1:7 \";\", \"in\" or \"of\" expected"},
        {u"switch (a) { b; }\nc d", "1:14 \"}\" expected, 2:3 \";\" expected"},
        {u"if (a) { b", "1:11 \"}\" expected"},
    };
    for (const auto& each : cases) EXPECT_EQ(DescribeErrors(*Parse(each.text)), each.errors) << base::ToUtf8(each.text);
}

// Spells out the grouping. Minus and plus bind from the left and ** from the right, so a - b + c *
// d ** e ** f is (a - b) + (c * (d ** (e ** f))). An arrow function takes no comma into its body:
// a, b => b, c is a sequence of three.
TEST(JavaScriptParser, OperatorsNestAsTheyBind) {
    struct {
        std::u16string_view text;
        std::string_view tree;
    } cases[] = {
        {u"a - b + c * d ** e ** f",
         "BinaryOperator(BinaryOperator(SimpleName SimpleName) BinaryOperator(SimpleName BinaryOperator(SimpleName "
         "BinaryOperator(SimpleName SimpleName))))"},
        {u"a || b && c == d < e",
         "BinaryOperator(SimpleName BinaryOperator(SimpleName BinaryOperator(SimpleName "
         "BinaryOperator(SimpleName SimpleName))))"},
        {u"a = b ? c : d = e",
         "Assignment(SimpleName Conditional(SimpleName SimpleName Assignment(SimpleName SimpleName)))"},
        {u"new a.b(c)(d)[e]++",
         "UnaryOperator(MemberAccess(Invocation(ObjectCreation(MemberAccess(SimpleName SimpleName) "
         "Argument(SimpleName)) Argument(SimpleName)) SimpleName))"},
        {u"a, b => b, c", "Sequence(SimpleName Function(Parameter(SimpleName) SimpleName) SimpleName)"},
    };
    for (const auto& each : cases) {
        auto data = Parse(each.text);
        // Each case is a single expression, so the two outer nodes are the same for all and are
        // left out of the table.
        EXPECT_EQ(DescribeTree(*data->Ast()), "CompilationUnit(Expression(" + std::string(each.tree) + "))");
    }
}

/// Quotes and escapes belong to them.
TEST(JavaScriptParser, LiteralsStayAsTheyAreWritten) {
    for (std::u16string_view text : {u"\"a\\n\"", u"'a'", u"/a/g", u"0x1F", u"null"}) {
        auto data = Parse(text);
        // The text is a single literal from its first character on, so the node found at 0 has to
        // be that literal. The assertion comes first because the cast below does not check.
        auto* literal = data->Ast()->FindDescendantNode(0);
        ASSERT_TRUE(dynamic_cast<const LiteralExpression*>(literal));
        EXPECT_EQ(static_cast<const LiteralExpression*>(literal)->StringValue(), text);
    }
}

// The root decides what the same signs mean: braces are a block in a list of statements, but an
// object in an expression. A root that takes one statement reads the first and reports the rest as
// unexpected text.
TEST(JavaScriptParser, ReadsPartsOfPrograms) {
    using Root = JavaScriptGrammarRootNonTerminal;
    struct {
        Root root;
        std::u16string_view text;
        std::string_view tree, errors;
    } cases[] = {
        {Root::StatementList, u"a; { }", "Block(Expression(SimpleName) Block)", ""},
        {Root::Statement, u"a; b", "Expression(SimpleName)", "1:4 Unexpected text"},
        {Root::Expression, u"a, { b }", "Sequence(SimpleName ObjectInitializer(Property(SimpleName)))", ""},
    };
    for (const auto& each : cases) {
        // A bare language with the parser as its service, since the shared one in Parse starts
        // from whole programs. The service is registered before the document gets the language, as
        // that is when the document looks for a parser.
        auto language = base::Make<text::SyntaxLanguage>(u"JavaScript");
        language->RegisterService<text::parsing::IParser>(base::Make<JavaScriptParser>(MakeJavaScriptGrammar(each.root)));
        auto document = base::Make<text::CodeDocument>();
        document->SetText(each.text);
        document->SetLanguage(language);
        auto data = base::As<JavaScriptParseData>(document->ParseData());
        EXPECT_EQ(DescribeTree(*data->Ast()), each.tree);
        EXPECT_EQ(DescribeErrors(*data), each.errors);
    }
}

/// However deep a text nests, it needs no deeper stack.
TEST(JavaScriptParser, DepthIsNoMatter) {
    // A parser that calls itself for each level would use up the stack at such a depth.
    constexpr size_t Depth = 100'000;
    auto repeat = [](std::u16string_view text) {
        std::u16string result;
        for (size_t i = 0; i < Depth; ++i) result += text;
        return result;
    };
    // Each text nests in another way: to the left, as with a + and .b(), to the right, as with !
    // and arrows, or between brackets, braces and templates. A failure prints the first 20
    // characters, as the whole text would flood the output.
    for (const auto& text : {repeat(u"a + ") + u"b", repeat(u"(") + u"a" + repeat(u")"), repeat(u"{") + repeat(u"}"),
                             repeat(u"!") + u"a", repeat(u"`${") + u"a" + repeat(u"}`"), u"a" + repeat(u".b()"),
                             repeat(u"a => ") + u"b", u"a = " + repeat(u"[") + repeat(u"]")})
        EXPECT_EQ(DescribeErrors(*Parse(text)), "") << base::ToUtf8(text.substr(0, 20));
}

// Each mention counts, the declaration included, so total has 3: declared, assigned, and used in
// the template. Upper and lower case are different names, and a member name such as if counts like
// any other. The symbols come in the order in which they first appear.
TEST(JavaScriptParser, CountsNames) {
    auto data = Parse(u"let total = a.if; total = { a, A: `${total}` }");
    std::string names;
    for (const auto& symbol : data->Symbols()) names += base::ToUtf8(symbol.name) + std::to_string(symbol.usageCount) + " ";
    EXPECT_EQ(names, "total3 a2 if1 A1 ");
}

/// The reader forgets tokens in pieces of millions.
TEST(JavaScriptParser, LongScriptsAreReadToTheirEnd) {
    // Gives over four million tokens, enough for the reader to drop several pieces.
    constexpr int Count = 2'200'000;
    std::u16string text = u"{[";
    for (int i = 0; i < Count; ++i) text += u"a,";
    // The mistake is at the very end, so its column proves that no token was lost on the way. Two
    // brackets and 2,200,000 times two characters make 4,400,002; the closing brace is the ninth
    // character behind them, in column 4,400,011.
    auto data = Parse(text + u"b]; c(d }");
    EXPECT_EQ(DescribeErrors(*data), "1:4400011 \")\" expected");
    // There must be exactly a, b, c and d. This is asserted, as the next line takes the first of
    // them.
    ASSERT_EQ(data->Symbols().size(), 4u);
    EXPECT_EQ(data->Symbols()[0].usageCount, Count);
}

}  // namespace
}  // namespace veltramond::languages::javascript
