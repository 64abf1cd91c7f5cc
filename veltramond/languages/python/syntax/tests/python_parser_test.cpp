/*
 * Parses short pieces of Python 2 and 3 and compares the outcome with literal text: the errors
 * with their places, the shape of the tree, and the source that a node covers. DescribeErrors and
 * DescribeTree press a parse into one line, so that a table row needs no more than a snippet and a
 * string. Find and FindDeclarations pick nodes out of a tree. The tests share no state, and each
 * loop that compares strings streams the snippet into its message, as the strings alone would not
 * tell which row failed.
 */
#include "veltramond/languages/python/syntax/python_parser.h"

#include "veltramond/languages/python/syntax/tests/declarations.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

using text::parsing::IAstNode;
using text::parsing::ParseErrorLevel;

/// "1:5 Value expected" for each.
std::string DescribeErrors(const PythonParseData& data) {
    std::string text;
    for (const auto& error : data.Errors()) {
        auto start = error.positionRange.startPosition;
        text += (text.empty() ? "" : ", ") + std::to_string(start.line + 1) + ":" + std::to_string(start.character + 1) +
                " " + base::ToUtf8(error.description.value_or(u""));
    }
    return text;
}

/// The tree on one line: "Binary(a Binary(b c))". Names stand for themselves, and so do literals.
std::string DescribeTree(const IAstNode& node) {
    std::string text;
    // These kinds print their source, since the expected trees have to tell one name or literal
    // from another. Other kinds print their value, which names the kind.
    if (node.Id() == PythonAstNodeId::SimpleName || node.Id() == PythonAstNodeId::LiteralExpression ||
        node.Id() == PythonAstNodeId::BoundName) {
        text = base::ToUtf8(node.SourceText());
    } else {
        text = base::ToUtf8(node.Value().value_or(u""));
        // Each ending is tried once, in this order, on what the one before has left.
        // "ExpressionStatement" does not end in "Expression" at first, then loses "Statement" and
        // stays "Expression". The size check keeps a value that is nothing but an ending from
        // becoming empty.
        for (std::string_view ending : {"Expression", "Statement", "Declaration"})
            if (text.ends_with(ending) && text.size() > ending.size()) text.resize(text.size() - ending.size());
    }
    std::string children;
    // Returning true goes on to the next child. The children come in the order in which the node
    // hands them out, which need not be that of the source.
    node.ForEachChild([&](const IAstNode& child) {
        children += (children.empty() ? "" : " ") + DescribeTree(child);
        return true;
    });
    // A node without children has no brackets, so "()" reads "Tuple". A literal can have children
    // too: f'c{d}{e:{f}}' is followed by "(d e f)".
    return children.empty() ? text : text + "(" + children + ")";
}

TEST(PythonParser, ValidCodeHasNoErrors) {
    // A text holds several constructs, and the position in the reported error tells which one
    // failed. Many rows sit where two readings compete: "type", "match" and "lazy" are keywords in
    // one place and names in another, as in "type = 1", a keyword argument match='c' or "match(b)"
    // behind a backslash. Likewise the bracket behind "with" can hold the whole list of items or
    // just a tuple.
    constexpr std::u16string_view Texts[] = {
        u"",
        u"\n\n# a\n",
        u"x: int = 1\nself.a: str\nx = yield\nx = y = yield z\nx @= y; z = 2;",
        u"def f(a, /, b=1, *, c, **d,): pass\ndef g(*a: *b, c: d = e) -> f: ...\nlambda *, k: k\nlambda: (yield)",
        u"f(*a, b, *c, d=1, **e)\nf(*a or b, **c if d else e,)\nf(x for x in y)\nf(a)(b)[c, ...].d",
        u"class C[T](B, *D, metaclass=M, total=False):\n    pass\nclass D(): x = 1",
        u"def f[T: int = str, *Ts, **P](x: T): return *a, b",
        u"type X[T] = list[T]\ntype = 1; type(x)",
        u"if (n := f()) > 1: pass\nwhile x := y: pass\nelse: z",
        u"with (open(a) as f, open(b) as g,): pass\nwith (a, b) as c: pass\nwith a, b as c.d, e as (f, g): pass",
        u"match p:\n    case A(x=0, y=[b, *_]) | {'k': 1, **r} as q if b: pass\n    case -1 + 2j, *c: pass\n    case (A() "
        u"as "
        u"x) | None:\n        pass",
        u"async def f():\n    async for x in *a, b: pass\n    async with a: await b\n    return [x async for x in await y]",
        u"@a[0].b(c)\n@staticmethod\ndef f(): pass",
        u"{**a, 'b': 1}; {x[1:2], 3}; {frozenset({1}): 2}; {*a, b}; {}; {a: b for c in d if e if f}; {lambda: 1: 2}",
        u"f'{x!r:>{w}}' \"y\"; f'{a['b']}{x=}{y:{z}.{w}}{yield}{*a, b}'; rb'' b''; f'''{\na\n}'''",
        u"try: pass\nexcept* E as e: pass\nelse: pass\nfinally: pass",
        u"from . import a\nfrom ...a.b import (c, d as e,)\nfrom .. import *\nimport a.b as c, d",
        u"a = b if c else d, *e\na[b:c, ::d, *e, f:]\nnot a in b is not c not in d\n(yield), (a,), (), (a)",
        u"if a:\n\tif b:\n\t  c\n\n\t# d\n# e\n\td\nelif e: f; g\nelse:\n  h",
        u"t'{a!r:>{b}}' rt\"\"\"{c}\n\"\"\"\nlazy import a.b as c\nlazy from . import d; lazy import e",
        u"try: pass\nexcept A, B: pass\nexcept* C, D.e: pass",
        u"{**a for a in b}; {**a, **b}; f(*a for a in b); f(c, *a, **d); [*a for a in b]",
        u"with a(b,\n       match='c'):\n    pass\nif a and \\\n        match(b):\n    pass",
        u"match ...:\n    case a if lambda b: c: pass\nmatch.a[b:c]",
        u"if a:\n    b\n\\\n    c\nd",
        u"x = [\n  a,\n# b\n] + (\nc) \\\n  + d\ndel a, b[0]\nassert a, b\nraise a from b\nglobal a, b\nnonlocal c",
    };
    // The empty string rules out warnings as well, because DescribeErrors does not look at the
    // level. A row with a method that lacks its first parameter would fail here.
    for (auto text : Texts)
        EXPECT_EQ(DescribeErrors(*PythonParser::Parse(PythonVersion::Version3, text)), "") << base::ToUtf8(text);
}

TEST(PythonParser, ReadsVersion2) {
    // Forms that version 3 gave up or reads otherwise: the print and exec statements, backquotes,
    // "1L" and "017", "<>", parameters that unpack tuples, and "async" and "await" as plain names.
    constexpr std::u16string_view Texts[] = {
        u"print\nprint x,\nprint >>f, x, y\nprint >>f\nprint (x), y\nprint `x`, 1L, 017, ur''",
        u"exec a in b, c\nexec 'a'\nraise A, b, c\ntry: pass\nexcept A, e: pass",
        u"def f(a, (b, (c, d)), e=1): pass\nlambda (a, b): a",
        u"[x for x in 1, 2]\n[x for x in lambda: a, lambda: b if x()]\na <> b\nasync = await = match",
    };
    for (auto text : Texts)
        EXPECT_EQ(DescribeErrors(*PythonParser::Parse(PythonVersion::Version2, text)), "") << base::ToUtf8(text);
    // The version decides in the other direction too. Here "nonlocal" is an ordinary name that
    // makes a whole statement, so the "x" in column 10 is too much.
    EXPECT_EQ(DescribeErrors(*PythonParser::Parse(PythonVersion::Version2, u"nonlocal x")), "1:10 End of the line expected");
}

/// One mistake has one mark, and the code behind it is read as ever.
TEST(PythonParser, ErrorsStandWhereTheyAre) {
    // A token that does not fit is marked at its own start, and something missing at the end of a
    // line is marked right behind the last token. In "a = b c" the mark is at "c", 1:7; in "if a"
    // it is behind "a", 1:5. In '''a\''' the backslash takes the first of the three closing
    // quotes, the two left close nothing, and the mark is at the end of the text, 1:9. In "{a: b,
    // c, d}" both "c" and "d" lack a value, but only the first is marked.
    struct {
        std::u16string_view text;
        std::string_view errors;
    } cases[] = {
        {u"a = b c\nd", "1:7 End of the line expected"},
        {u"f(a b)\nc", "1:5 \",\" expected"},
        {u"f(a,\nb = 1\nc()", "1:5 \")\" expected"},
        {u"f(a,\n  b\nc = 1", "2:4 \")\" expected"},
        {u"x = {'a': 1,\ndef f(): pass", "1:13 \"}\" expected"},
        {u"a)\nb", "1:2 This closes nothing"},
        {u"if a\n    b\nc", "1:5 \":\" expected"},
        {u"while a b()", "1:9 \":\" expected"},
        {u"if (a:\n    b = 1\n    c\nd", "1:6 \")\" expected"},
        {u"if a:\nb", "1:6 Statement expected"},
        {u"a\n    b\n    c\nd", "2:5 The indentation fits nothing above this line"},
        {u"if a:\n    b\n  else:\n    c", "3:3 The indentation fits nothing above this line"},
        {u"try:\n    a\nb", "2:6 \"except\" or \"finally\" expected"},
        {u"else:\n    a\nb", "1:1 Statement expected"},
        {u"x = 'a\ny", "1:7 The closing quote is missing"},
        {u"x = f'{a}b\ny", "1:11 The closing quote is missing"},
        {u"'''a\\'''", "1:9 The closing quote is missing"},
        {u"import a.\nfrom b\nfrom c import", "1:10 Name expected, 2:7 \"import\" expected, 3:14 Name expected"},
        {u"a.\nb.c", "1:3 Name expected"},
        {u"x =\ny = 1 +", "1:4 Value expected, 2:8 Value expected"},
        {u"def f\ndef (a): pass\nclass", "1:6 \"(\" expected, 2:5 Name expected, 3:6 Name expected"},
        {u"@a\nb", "1:3 Statement expected"},
        {u"f'{}{a b}'", "1:4 Value expected, 1:8 \"}\" expected"},
        {u"print x", "1:7 End of the line expected"},
        {u"a[]\nb = 1,, 2\n(c,, d)", "1:3 Value expected, 2:7 Value expected, 3:4 Value expected"},
        {u"{a: b, c, d}\n{e, **f}", "1:9 \":\" expected, 2:3 \":\" expected"},
    };
    for (const auto& each : cases) {
        auto data = PythonParser::Parse(PythonVersion::Version3, each.text);
        // The whole list is compared, so a row also fails when the mistake causes a second mark
        // further on.
        EXPECT_EQ(DescribeErrors(*data), each.errors) << base::ToUtf8(each.text);
    }
}

/// Whatever somebody has begun to type in a method, the others stay in their class.
TEST(PythonParser, UnfinishedLinesKeepTheirMistakes) {
    // Each of these takes the place of the first line in a method body. Some leave a bracket or a
    // string open, some begin a block that has no body, and "a \" joins the next line to itself.
    for (std::u16string_view line : {u"foo(",      u"foo(a, [b",  u"a)",      u"if x:",    u"if x", u"if (x:",
                                     u"else:",     u"def f(self", u"def",     u"class",    u"@a",   u"a = {",
                                     u"for a in",  u"try:",       u"f'{a",    u"'a",       u"a.",   u"from b import (",
                                     u"return (",  u"match a:",   u"case b:", u"lambda a", u"  a",  u"async",
                                     u"with a as", u"a \\"}) {
        // The lines behind the unfinished one go back to the method, the class and the file in
        // turn, so each step out is put to the test.
        std::u16string text =
            u"class A:\n    def b(self):\n        " + std::u16string(line) +
            u"\n        c = d\n\n    @e\n    def f(self): pass\n    def g(self):\n        h\n\ndef i(): j\n";
        std::string paths;
        for (const auto& each : FindDeclarations(*PythonParser::Parse(PythonVersion::Version3, text)))
            paths += each.path + " ";
        // What lies between the two ends is left open, since the line may declare something
        // itself, as "def f(self" does.
        EXPECT_TRUE(paths.starts_with(".A .A.b ") && paths.ends_with(".A.f .A.g .i "))
            << base::ToUtf8(line) << ": " << paths;
    }
}

/// Somebody's mistake, or a table that a program has written.
TEST(PythonParser, DeepAndLongCodeIsRead) {
    // Enough levels that a parser which calls itself once for each of them would be likely to run
    // out of stack, which ends the whole test program instead of failing one expectation.
    constexpr int Count = 50'000;
    // The pieces grow trees in different directions: brackets and "a ** " nest to the right, "a +
    // " and "a." to the left, and "if a: " puts statement into statement. Others, such as ")" and
    // "else:", pile up mistakes instead.
    for (std::u16string_view piece : {u"(", u"{", u"f(", u"[(", u")", u"-", u"not ", u"a + ", u"a ** ", u"a if b else ",
                                      u"a = ", u"lambda: ", u"'a' ", u"a.", u"f(a\n", u"if a: ", u"def f(\n", u"else:\n"}) {
        std::u16string text;
        for (int i = 0; i < Count; ++i) text += piece;
        // "a" gives a last operator its operand, while "]" leaves it without one and closes
        // nothing that the pieces have opened last, except behind "[(", where a "(" is still in
        // between. Only the presence of a tree is expected, since many of these texts are wrong by
        // design.
        for (std::u16string_view end : {u"a", u"]"})
            EXPECT_TRUE(PythonParser::Parse(PythonVersion::Version3, text + std::u16string(end))->Ast());
    }
}

TEST(PythonParser, MethodsNeedAParameter) {
    // A plain method is asked for "self" and one with @classmethod for "cls". A static method
    // needs neither, nor does "i", which is a function inside a method and not a member of the
    // class.
    auto data = PythonParser::Parse(PythonVersion::Version3,
                                    u"class A:\n"
                                    u"    def f(): pass\n"
                                    u"    @classmethod\n"
                                    u"    def g(): pass\n"
                                    u"    @staticmethod\n"
                                    u"    def h():\n"
                                    u"        def i(): pass\n"
                                    u"    def j(self): pass\n");
    // Both marks are in column 10, right behind the name: four spaces, "def " and one letter fill
    // the first nine.
    EXPECT_EQ(DescribeErrors(*data),
              "2:10 The first parameter is missing: \"self\", 4:10 The first parameter is missing: \"cls\"");
    // Python itself accepts such a definition and fails only when it is called on an instance, so
    // this is no error of syntax.
    EXPECT_EQ(data->Errors()[0].level, ParseErrorLevel::Warning);
}

TEST(PythonParser, BuildsTrees) {
    // The trees show how tightly operators bind. In "a - b - c * d ** -e ** f" the minus signs
    // group from the left, while "**" takes "-e ** f" as its right side and "-" there covers "e **
    // f". Children are not always in source order: "a if b else c" gives "b a c", and a parameter
    // "b: c = d" gives "b d c", the default before the type. Some constructs borrow the shape of
    // others: "match" becomes an If whose first condition holds the subject, and the items of
    // "with" nest.
    struct {
        std::u16string_view text;
        std::string_view tree;
    } cases[] = {
        {u"a - b - c * d ** -e ** f",
         "Expression(BinaryOperator(BinaryOperator(a b) BinaryOperator(c BinaryOperator(d UnaryOperator(BinaryOperator(e "
         "f))))))"},
        {u"-a ** b", "Expression(UnaryOperator(BinaryOperator(a b)))"},
        {u"not a == b | c and d or e",
         "Expression(BinaryOperator(BinaryOperator(UnaryOperator(BinaryOperator(a BinaryOperator(b c))) d) e))"},
        {u"a < b < c is not d", "Expression(BinaryOperator(BinaryOperator(BinaryOperator(a b) c) d))"},
        {u"a if b else c if d else e", "Expression(Conditional(b a Conditional(d c e)))"},
        {u"a.b(c)[d].e",
         "Expression(AttributeReference(Subscription(Invocation(AttributeReference(a b) Argument(c)) d) e))"},
        {u"a[b, c]; a[b]; a[b:, c]",
         "Block(Expression(Subscription(a Tuple(b c))) Expression(Subscription(a b)) Expression(Slice(a SliceItem(b) "
         "SliceItem(c))))"},
        {u"(a); (a,); (); a, b; (a for b in c); [a for b in c if d]; {a: b}; {a}; {**a}",
         "Block(Expression(Parenthesized(a)) Expression(Tuple(a)) Expression(Tuple) Expression(Tuple(a b)) "
         "Expression(Generator(Comprehension(a ComprehensionFor(b c)))) Expression(List(Comprehension(a "
         "ComprehensionFor(ComprehensionIf(d) b c)))) Expression(Dictionary(KeyValue(a b))) Expression(Set(a)) "
         "Expression(Dictionary(Star(a))))"},
        {u"f(a, b=c, *d, **e); f(a for b in c)",
         "Block(Expression(Invocation(f Argument(a) Argument(b c) Argument(d) Argument(e))) Expression(Invocation(f "
         "Argument(Generator(Comprehension(a ComprehensionFor(b c)))))))"},
        {u"{**a for b in c}; f(*a for b in c)",
         "Block(Expression(Dictionary(Comprehension(Star(a) ComprehensionFor(b c)))) Expression(Invocation(f "
         "Argument(Generator(Comprehension(Star(a) ComprehensionFor(b c)))))))"},
        {u"'a' 'b' f'c{d}{e:{f}}'", "Expression(BinaryOperator('a' BinaryOperator('b' f'c{d}{e:{f}}'(d e f))))"},
        {u"a = b = c, d", "Assignment(Tuple(a b) Tuple(c d))"},
        {u"a += b; a: b = c; a", "Block(Assignment(a b) Assignment(a b c) Expression(a))"},
        {u"(a := b); await a; yield; yield from a",
         "Block(Expression(Parenthesized(Named(a b))) Expression(a) Expression(Yield) Expression(Yield(a)))"},
        {u"import a.b as c, d; from . import e; from ..f import g as h, i",
         "Block(Import(a.b as c d) FromImport(. e) FromImport(..f g as h i))"},
        {u"if a: b\nelif c:\n  d\n  e\nelse: f; g",
         "If(IfStatementCondition(a Block(Expression(b))) IfStatementCondition(c Block(Expression(d) Expression(e))) "
         "Block(Block(Expression(f) Expression(g))))"},
        {u"for a, *b in c:\n  d\nelse: e", "For(Tuple(a Star(b)) c Block(Expression(d)) Block(Expression(e)))"},
        {u"try: a\nexcept b as c: d\nexcept: e\nelse: f\nfinally: g",
         "Try(Block(Expression(a)) TryStatementExceptClause(b c Block(Expression(d))) "
         "TryStatementExceptClause(Block(Expression(e))) Block(Expression(f)) Block(Expression(g)))"},
        {u"try: a\nexcept b, c: d", "Try(Block(Expression(a)) TryStatementExceptClause(Tuple(b c) Block(Expression(d))))"},
        {u"with a as b, c: d", "With(a b With(c Block(Expression(d))))"},
        {u"match a, b:\n  case c if d: e\n  case f(g=h) as i: j",
         "If(IfStatementCondition(Tuple(a b)) IfStatementCondition(c d Block(Expression(e))) IfStatementCondition(Named(i "
         "Invocation(f Argument(g h))) Block(Expression(j))))"},
        {u"@a.b(c)\n@d\nclass E(F, metaclass=G): h",
         "Class(E Decorator(a.b Argument(c)) Decorator(d) Block(Expression(h)) F)"},
        {u"def f[T](a, b: c = d, *e, **g) -> h: i",
         "Function(f Parameter(T) Block(Expression(i)) Parameter(a) Parameter(b d c) Parameter(e) Parameter(g) h)"},
        {u"x = lambda a, *b: c", "Assignment(x Lambda(Parameter(a) Parameter(b) c))"},
    };
    for (const auto& each : cases) {
        auto data = PythonParser::Parse(PythonVersion::Version3, each.text);
        // The table leaves out the root that all trees share. Statements joined by ";" get a Block
        // of their own inside it, while a single statement stands there directly.
        EXPECT_EQ(DescribeTree(*data->Ast()), "CompilationUnit(" + std::string(each.tree) + ")") << base::ToUtf8(each.text);
    }
}

/// The first node of a kind.
const IAstNode* Find(const IAstNode& node, int32_t id) {
    // The node itself is tried before its children, so an outer node wins over one of the same
    // kind within it. The pointer leads into the tree, and callers keep the parse data alive while
    // they use it.
    if (node.Id() == id) return &node;
    const IAstNode* found = nullptr;
    node.ForEachChild([&](const IAstNode& child) {
        found = Find(child, id);
        // The walk stops at the first hit. If it went on, the next child would overwrite the
        // result, possibly with null.
        return !found;
    });
    return found;
}

/// No node reaches into the line behind it, and none lies outside the one around it.
TEST(PythonParser, NodesCoverTheirText) {
    using Id = PythonAstNodeId;
    // A block begins right behind the colon, even with a comment there, and ends with its last
    // statement, before a trailing comment. A block that is missing is still a node, with no text.
    // Decorators and a closing ";" belong to the declaration. In "a = b = c, d" the first tuple is
    // that of the targets, so it covers "a = b".
    struct {
        std::u16string_view text;
        Id::Id node;
        std::u16string_view covered;
    } cases[] = {
        {u"def f(a):  # b\n  c\n\n  d  # e\n\nf", Id::BlockStatement, u"  # b\n  c\n\n  d"},
        {u"if a:\nb", Id::BlockStatement, u""},
        {u"@a\n@b()\nasync def f(): c ; d ;\ne", Id::FunctionDeclaration, u"@a\n@b()\nasync def f(): c ; d ;"},
        {u"a[0].b = 1\nc", Id::AssignmentStatement, u"a[0].b = 1"},
        {u"a = b = c, d\ne", Id::TupleExpression, u"a = b"},
        {u"with a as b, c:\n  d\ne", Id::WithStatement, u"with a as b, c:\n  d"},
        {u"if a:\n  b\nelse:\n  c\n\n# d\ne", Id::IfStatement, u"if a:\n  b\nelse:\n  c"},
        {u"f(a for b in c)", Id::GeneratorExpression, u"a for b in c"},
        {u"from .. a import b", Id::BoundName, u".. a"},
        {u"a; lazy import b", Id::ImportStatement, u"lazy import b"},
    };
    for (const auto& each : cases) {
        auto data = PythonParser::Parse(PythonVersion::Version3, each.text);
        const auto* node = Find(*data->Ast(), each.node);
        // The node is dereferenced next, so a miss has to end the test here, and the rows behind
        // it are not run.
        ASSERT_TRUE(node) << base::ToUtf8(each.text);
        EXPECT_EQ(base::ToUtf8(node->SourceText()), base::ToUtf8(each.covered)) << base::ToUtf8(each.text);
    }
}

TEST(PythonParser, NamesAreKnownOnce) {
    auto data = PythonParser::Parse(PythonVersion::Version3,
                                    u"import os.path, a.b as c\nfrom . . d import e\nfrom f import *\nclass A:\n"
                                    u"  @staticmethod\n  def g(): pass\n  if a:\n    def h(self): pass");
    // The casts are not checked. They rely on the order of the statements in the text above: two
    // kinds of import at 0 to 2 and the class at 3.
    const auto& statements = static_cast<const CompilationUnit&>(*data->Ast()).statements;
    const auto& imported = static_cast<const ImportStatement&>(*statements[0]).moduleNames;
    EXPECT_EQ(imported[0]->original, u"os.path");
    // "import os.path" binds only the first part of the name, as in Python, whereas "as" binds the
    // alias alone.
    EXPECT_EQ(imported[0]->ResolvedBinding(), u"os");
    EXPECT_EQ(imported[1]->ResolvedBinding(), u"c");
    EXPECT_EQ(imported[1]->Value(), u"BoundName: \"a.b as c\"");
    // The source has ". . d" with spaces, and the name comes out joined.
    EXPECT_EQ(static_cast<const FromImportStatement&>(*statements[1]).moduleName->original, u"..d");
    EXPECT_TRUE(static_cast<const FromImportStatement&>(*statements[2]).importsAll);

    // The search finds "g", since it stands before the "if" that holds "h".
    const auto* method = static_cast<const FunctionDeclaration*>(Find(*statements[3], PythonAstNodeId::FunctionDeclaration));
    EXPECT_EQ(method->DeclaringClass(), statements[3]);
    EXPECT_TRUE(method->IsStaticMethod());
    EXPECT_FALSE(method->IsClassMethod());
    const auto* condition = Find(*statements[3], PythonAstNodeId::IfStatement);
    // "h" is in the class body only by way of the "if", and such a function does not count as a
    // method.
    EXPECT_FALSE(
        static_cast<const FunctionDeclaration*>(Find(*condition, PythonAstNodeId::FunctionDeclaration))->IsMethod());
}

TEST(PythonParser, ReadsAnExpressionAlone) {
    auto parse = [](std::u16string_view text) {
        return PythonParser::Parse(PythonVersion::Version3, text, PythonGrammarRootNonTerminal::Expression);
    };
    // The break in front of ".d" is outside all brackets and would end a statement in a file. An
    // expression alone runs on across it.
    auto data = parse(u"a.b(\n  c)\n.d");
    EXPECT_EQ(DescribeErrors(*data), "");
    // There is no CompilationUnit and no expression statement around it: the root is the
    // expression itself.
    EXPECT_EQ(DescribeTree(*data->Ast()), "AttributeReference(Invocation(AttributeReference(a b) Argument(c)) d)");
    // Text left over behind the expression has to be reported, whatever the wording.
    EXPECT_NE(DescribeErrors(*parse(u"a b")), "");
}

}  // namespace
}  // namespace veltramond::languages::python
