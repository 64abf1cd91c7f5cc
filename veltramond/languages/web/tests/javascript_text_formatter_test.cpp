#include "veltramond/languages/web/javascript/javascript_text_formatter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/formatted_text.h"

#include <gtest/gtest.h>

namespace veltramond::languages::javascript {
namespace {

using text::TextRange;

std::u16string Format(std::u16string_view text, std::optional<TextRange> selection = {}, bool isBraceOnNewLine = false) {
    JavaScriptTextFormatter formatter;
    formatter.SetIsOpeningBraceOnNewLine(isBraceOnNewLine);
    return FormatText(formatter, text, selection);
}

/// The second time there is nothing to do.
TEST(JavaScriptTextFormatter, GivesStatementsTheirLines) {
    struct {
        std::u16string_view text, formatted;
    } cases[] = {
        {u"if(x){a=1;}", u"if (x) {\n  a = 1;\n}\n"},
        {u"function f (a,b)\n\n{\nreturn a*b ;}", u"function f(a, b) {\n  return a * b;\n}\n"},
        {u"x=-1;i++ ;!x;a . b( c )[ 0 ];- y;return;", u"x = -1; i++; !x; a.b(c)[0]; - y; return;\n"},
        {u"if (a)\nb();\nelse\nc();\nfor(;;)\n{ d }", u"if (a)\n  b();\nelse\n  c();\nfor (;;) {\n  d\n}\n"},
        {u"switch(a){case 1:\nb();break;\ndefault:\nc();\ncase 2:{d()}}",
         u"switch (a) {\n  case 1:\n    b(); break;\n  default:\n    c();\n  case 2: {\n    d()\n  }\n}\n"},
        {u"const {a,b}=c\nf({a, d:1},()=>{})", u"const {a, b} = c\nf({a, d: 1}, () => {})\n"},
        {u"x={\na:1,\n  b(){},\nc:`${ d }`}", u"x = {\n  a: 1,\n  b() {},\n  c: `${ d }`\n}\n"},
        {u"class A{\n#a=1;\n*b(){yield*c}\n}", u"class A {\n  #a = 1;\n  *b() {\n    yield*c\n  }\n}\n"},
        // Lines that go on move with the statement that they belong to.
        {u"{\na(b,\n  c)\n   .d()\n}", u"{\n  a(b,\n    c)\n     .d()\n}\n"},
        {u"a  // one\n// two\n{ // three\n/* four */ b\n\n\n}  \n\n",
         u"a  // one\n// two\n{ // three\n  /* four */ b\n\n\n}\n\n"},
        // A comment moves as a whole, wherever it begins.
        {u"{\n/**\n * a\n\n */\nb /* c\n       d */\n}", u"{\n  /**\n   * a\n\n   */\n  b /* c\n         d */\n}\n"},
        {u"{\n  a()\n  if (b)\n      { /* c\n           d */\n  }\n}", u"{\n  a()\n  if (b) { /* c\n       d */\n  }\n}\n"},
        {u"\n  [\n    a", u"\n[\n  a\n"},
        {u"a={{}\n}", u"a = {\n  {}\n}\n"},
        {u"a=b /* <c> */<d // = <e>", u"a = b /* <c> */< d // = <e>\n"},
    };
    for (const auto& each : cases) {
        auto formatted = Format(each.text);
        EXPECT_EQ(base::ToUtf8(formatted), base::ToUtf8(each.formatted));
        EXPECT_EQ(base::ToUtf8(Format(formatted)), base::ToUtf8(formatted));
    }
    EXPECT_EQ(Format(u"if (a) { b } x = { c: 1 }", {}, true), u"if (a)\n{\n  b\n} x = { c: 1 }\n");
}

/// White space that decides what a program does, or how a mistake is read.
TEST(JavaScriptTextFormatter, KeepsWhatMatters) {
    for (std::u16string_view text :
         {u"function a() {\n  return\n  {\n    b: 1\n  }\n}\n", u"a\n{\n  b\n}\n", u"1 .x; 1..x; a- -b; + +c; - --d\n",
          u"a = `\n  {  x\n`;\n", u"a = 'open  (\nb\n", u"a = \\  b\n", u"a \n++b\n", u"a = /x  [/ ]/\n", u"a\u2028  b\n"}) {
        auto withoutBlanks = [](std::u16string value) {
            std::erase(value, u' ');
            return base::ToUtf8(value);
        };
        EXPECT_EQ(withoutBlanks(Format(text)), withoutBlanks(std::u16string(text)));
    }
    EXPECT_EQ(Format(u"a = 'open  (\nb"), u"a = 'open  (\nb\n");
    // What touches may be read as something else, and so may what ends a line.
    for (std::u16string_view text : {u"a ? .b\n", u"! = a\n", u". . .a\n", u"a = 'b\\", u"{\n  \\}\n", u"if (a) 'b\n{\n}\n",
                                     // A function in braces ends no statement in brackets, nor before a comma or a colon.
                                     u"g(\n  f(\n    () => {\n      a\n    }\n  )\n);\n",
                                     u"const a = b\n  ? () => {\n    c\n  }\n  : () => {\n    d\n  }\n  , e = 1\n",
                                     // Between tags, all of it may be text.
                                     u"a=1\nreturn (\n    <b>\n        I don't  {c}\n    </b>\n)"})
        EXPECT_EQ(base::ToUtf8(Format(text)), base::ToUtf8(text));
    EXPECT_EQ(Format(u"a - -b + +c - --d"), u"a - -b + +c - --d\n");
    // No operator can stand behind these, so that a slash on the next line begins a regular expression.
    for (std::u16string_view before :
         {u"if (a) break", u"if (a) continue b", u"debugger", u"import \"a\"", u"export * from 'a'",
          u"import a from 'b' with {type: 'json'}", u"var a", u"let a = 1, b"}) {
        auto text = std::u16string(before) + u"\n/a-b  c/.test(d)\n";
        EXPECT_EQ(base::ToUtf8(Format(text)), base::ToUtf8(text));
    }
    EXPECT_EQ(Format(u"var a = b\n/c/d\nbreak\na\n/b/c"), u"var a = b\n/ c / d\nbreak\na\n/ b / c\n");
}

TEST(JavaScriptTextFormatter, SelectionsKeepTheRest) {
    std::u16string text = u"function a() {\n      b=1;\nc=2;\nd=3;\n}";
    auto start = static_cast<int32_t>(text.find(u"c="));
    EXPECT_EQ(Format(text, TextRange(start, start + 4)), u"function a() {\n      b=1;\n  c = 2;\nd=3;\n}");
}

}  // namespace
}  // namespace veltramond::languages::javascript
