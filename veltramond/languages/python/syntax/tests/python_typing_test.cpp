/*
 * Types text into small Python documents and checks where the lines go and which quotes and
 * brackets appear by themselves. TypeInto gets the language, a text and what is typed, and returns
 * the text that results. A "|" stands for the caret on both sides, so a row checks the caret as
 * well as the text.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/languages/shared/tests/typed_text.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

TEST(PythonTyping, LinesFindTheirPlace) {
    // A block goes four columns in. Behind "return" or "break" the next line goes one block out,
    // but "if x: return" ends just its own short body, so the column stays. Inside brackets, a
    // call continues four columns in and the parameters of a "def" eight, which sets them apart
    // from the body. Other brackets line up with their first item: behind "    d = {'a': 1," the
    // caret goes to column 9, under the quote. If nothing follows the bracket on its line, four
    // columns are used instead.
    struct {
        // A clause is moved when its colon is typed, not before. It goes to the nearest statement
        // around it that can take it: "else" passes over a "with", and "finally" passes over an
        // "if" to reach its "try". One that already lines up with a fitting statement stays, even
        // if another is nearer. An "else" within an expression or a bracket is no clause and does
        // not move.
        std::u16string_view before, typed, after;
    } cases[] = {
        // Whole things, from the first letter on.
        {u"|", u"def add(a, b):\nreturn a + b\nadd(1, 2)", u"def add(a, b):\n    return a + b\nadd(1, 2)|"},
        {u"|", u"if a:\nb\nelif c:\nd\nelse:\ne()\n", u"if a:\n    b\nelif c:\n    d\nelse:\n    e()\n    |"},
        {u"|", u"try:\nfor a in b:\nreturn\nelse:\nc\nexcept d:\npass\nfinally:\ne",
         u"try:\n    for a in b:\n        return\n    else:\n        c\nexcept d:\n    pass\nfinally:\n    e|"},
        {u"|", u"match a:\ncase 1:\nb\ncase 2:\nmatch c:\ncase 3:\nd",
         u"match a:\n    case 1:\n        b\n    case 2:\n        match c:\n            case 3:\n                d|"},
        {u"|", u"class A(B):\n\"\"\"C.\"\"\"\ndef d(self, e=[1]):\nself.f = {'g': (e, 1)}\nprint(f\"h{e}\")",
         u"class A(B):\n    \"\"\"C.\"\"\"\n    def d(self, e=[1]):\n        self.f = {'g': (e, 1)}\n        "
         u"print(f\"h{e}\")|"},
        // Behind a colon and what ends a block.
        {u"    if x:  # y|", u"\n", u"    if x:  # y\n        |"},
        {u"    return x|", u"\n", u"    return x\n|"},
        {u"    a = 1; break|", u"\n", u"    a = 1; break\n|"},
        {u"    if x: return|", u"\n", u"    if x: return\n    |"},
        {u"    if x: y = 1|", u"\n", u"    if x: y = 1\n    |"},
        {u"    x = yield y|", u"\n", u"    x = yield y\n    |"},
        {u"    f(yield)|", u"\n", u"    f(yield)\n    |"},
        {u"    x = a[1:2]|", u"\n", u"    x = a[1:2]\n    |"},
        {u"    x = lambda: y|", u"\n", u"    x = lambda: y\n    |"},
        // In brackets, and behind them.
        {u"    foo(a,|", u"\n", u"    foo(a,\n        |"},
        {u"    foo(|", u"\n", u"    foo(\n        |"},
        {u"    def foo(|", u"\n", u"    def foo(\n            |"},
        {u"    async def foo(a,|", u"\n", u"    async def foo(a,\n            |"},
        {u"    foo(a,\n        b)|", u"\n", u"    foo(a,\n        b)\n    |"},
        {u"    def foo(a,\n            b):|", u"\n", u"    def foo(a,\n            b):\n        |"},
        {u"    d = {'a': 1,|", u"\n", u"    d = {'a': 1,\n         |"},
        {u"    d = {|", u"\n", u"    d = {\n        |"},
        {u"    d = [|]", u"\n1,\n2", u"    d = [\n        1,\n        2|\n        ]"},
        {u"    foo(|)", u"\na", u"    foo(\n        a|)"},
        {u"    d = (a,\n         b,|", u"\n", u"    d = (a,\n         b,\n         |"},
        // In front of a statement, which stays in its block.
        {u"    a\n|    b", u"\n", u"    a\n\n    |b"},
        // Where there is nothing to see.
        {u"    '''a\n  b|", u"\n", u"    '''a\n  b\n  |"},
        {u"    a = 1\n    |", u"\n", u"    a = 1\n    \n    |"},
        {u"a|", u"\n", u"a\n|"},
        // A clause goes to the nearest statement that it can belong to.
        {u"if a:\n    if b:\n        c\n        else|", u":", u"if a:\n    if b:\n        c\n    else:|"},
        {u"if a:\n    if b:\n        c\nelse|", u":", u"if a:\n    if b:\n        c\nelse:|"},
        {u"for a in b:\n    c\n    d\n    else|", u":", u"for a in b:\n    c\n    d\nelse:|"},
        {u"if a:\n    if (\n        b\n    ):\n        c\n    else|", u":",
         u"if a:\n    if (\n        b\n    ):\n        c\n    else:|"},
        {u"if a:\n    if b(c,\n  d):\n        e\n    elif f|", u":", u"if a:\n    if b(c,\n  d):\n        e\n    elif f:|"},
        {u"try:\n    try:\n        a\n    except (\n        B\n    ):\n        '''\nc\n'''\n    except D|", u":",
         u"try:\n    try:\n        a\n    except (\n        B\n    ):\n        '''\nc\n'''\n    except D:|"},
        {u"if a:\n    async with b:\n        c\n        else|", u":", u"if a:\n    async with b:\n        c\nelse:|"},
        {u"if a:\n    async for b in c:\n        d\n        else|", u":",
         u"if a:\n    async for b in c:\n        d\n    else:|"},
        // Only the `else` of a `try` comes before `finally`.
        {u"try:\n    if a:\n        b\n    else:\n        c\n        finally|", u":",
         u"try:\n    if a:\n        b\n    else:\n        c\nfinally:|"},
        {u"if a:\n    try:\n        b\n    except C:\n        d\n    else:\n        e\n        finally|", u":",
         u"if a:\n    try:\n        b\n    except C:\n        d\n    else:\n        e\n    finally:|"},
        {u"if a:\n    b = [c if d |else e]", u"\n", u"if a:\n    b = [c if d \n         |else e]"},
        {u"if a:\n    b = {c if d\n         else e|}", u":", u"if a:\n    b = {c if d\n         else e:|}"},
        {u"a = b if c else|", u":", u"a = b if c else:|"},
    };
    auto language = base::Make<PythonSyntaxLanguage>();
    for (const auto& each : cases) {
        // Both sides are turned into UTF-8 so that a failure prints readable text.
        EXPECT_EQ(base::ToUtf8(TypeInto(language, std::u16string(each.before), each.typed)), base::ToUtf8(each.after))
            << base::ToUtf8(each.before);
    }
}

TEST(PythonTyping, QuotesAndBracketsCloseThemselves) {
    // Opening a quote or bracket adds its partner, and typing that partner steps over it, so
    // complete code comes out as it was typed. Pairs nest: f"{a(b[ leaves ])}" behind the caret.
    // Inside an f-string the braces hold code, where quotes pair again, while a doubled "{{" is
    // plain text and gets no partner. The apostrophe in a comment, or in "it's" between double
    // quotes, stays single.
    struct {
        std::u16string_view before, typed, after;
    } cases[] = {
        {u"|", u"'", u"'|'"},
        {u"|", u"f\"a{b", u"f\"a{b|}\""},
        {u"|", u"f\"{{a}}{b.c}\"", u"f\"{{a}}{b.c}\"|"},
        {u"|", u"f\"{a(b[", u"f\"{a(b[|])}\""},
        {u"|", u"f\"(a){b[\"c\"]}\"", u"f\"(a){b[\"c\"]}\"|"},
        {u"|", u"rb'a'", u"rb'a'|"},
        {u"|", u"\"\"\"a\"\"\"", u"\"\"\"a\"\"\"|"},
        {u"|", u"a('b', [c])", u"a('b', [c])|"},
        {u"|", u"a(\"it's\", '\"', f\"'\")", u"a(\"it's\", '\"', f\"'\")|"},
        {u"# don|", u"'t", u"# don't|"},
        {u"|", u"f'''{a(\n)}'''", u"f'''{a(\n    )}'''|"},
        {u"|", u"f'''{[\n]}'''", u"f'''{[\n    ]}'''|"},
        {u"f'''\n\n|\n'''", u"{d['", u"f'''\n\n{d['|']}\n'''"},
        {u"a|", u"'", u"a'|'"},
    };
    auto language = base::Make<PythonSyntaxLanguage>();
    for (const auto& each : cases) {
        // The typed text names the row here, since many rows start from the same empty document.
        EXPECT_EQ(base::ToUtf8(TypeInto(language, std::u16string(each.before), each.typed)), base::ToUtf8(each.after))
            << base::ToUtf8(each.typed);
    }
}

}  // namespace
}  // namespace veltramond::languages::python
