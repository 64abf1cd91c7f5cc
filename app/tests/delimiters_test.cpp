/*
 * Types text into small samples of many languages and compares the text and the caret with what is
 * expected. The file name of a row picks the language through LanguageOfFile, and the characters
 * then go through the editor's typing, so closing of brackets, indenting and moving of lines are
 * tested together. The first test has one caret to a row and leaves the typing to TypeInto. The
 * second drives a TypingFixture itself, because its rows have two carets. The rows share no state,
 * so one can be added or taken out without regard to the others.
 */
#include "app/tests/language_of_file.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/typed_text.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

/// A caret is |. Typing ends at the line's end, and brackets come after words as they do in code.
TEST(BuiltInDelimiters, CloseThemselvesInCodeOnly) {
    // The rows go from closing to indenting. A typed quote or bracket gets its partner in code, as
    // f( becomes f(|), but not in a comment, a string or plain text. What is no delimiter must not
    // get one: in C++ the quote in 1'000 stays alone, while the one in u8'a is closed. Typing the
    // partner oneself steps over it, so Python's f'a' ends with two quotes and not three. A new
    // line after an open bracket goes four columns deeper than the line where the statement began:
    // two columns become six.
    struct {
        // The field after holds the whole text, so it also shows lines that moved while typing. A
        // brace that stands first on its line goes back to the line of its opening one, but after
        // "a = " it stays. Python's else: looks for a statement that can have one: below a for
        // with an async with inside, it goes to column 0, the for's. Where a backslash continues
        // the line, else belongs to the expression and stays. The \b in one row takes an indent
        // from six columns to four, and the brace typed there keeps to four.
        std::u16string_view file, before, typed, after;
    } cases[] = {
        {u"a.c", u"f|", u"(", u"f(|)"},
        {u"a.c", u"c = |", u"'", u"c = '|'"},
        {u"a.cpp", u"s = |", u"\"", u"s = \"|\""},
        {u"a.cs", u"// it|", u"'", u"// it'|"},
        {u"a.java", u"\"a |", u"(", u"\"a (|"},
        {u"a.js", u"f({|", u"'", u"f({'|'"},
        {u"a.py", u"s = |", u"'", u"s = '|'"},
        {u"a.py", u"s = |", u"'''", u"s = '''|"},
        {u"a.lua", u"t = |", u"{", u"t = {|}"},
        {u"a.pl", u"$a = |", u"\"", u"$a = \"|\""},
        {u"a.pl", u"use Carp |", u"qw(croak)", u"use Carp qw(croak)|"},
        {u"a.rb", u"a = |", u"%w(a b)", u"a = %w(a b)|"},
        {u"a.rb", u"a = |", u"%r{x}", u"a = %r{x}|"},
        {u"a.pl", u"|", u"$a =~ s/'/\"/; tr/(//; s{'}{b}", u"$a =~ s/'/\"/; tr/(//; s{'}{b}|"},
        {u"a.rb", u"|", u"a =~ /('|\")/; b(/(/, 1)", u"a =~ /('|\")/; b(/(/, 1)|"},
        {u"a.sql", u"|", u"$$it's$$", u"$$it's$$|"},
        {u"a.py", u"|", u"f'a'", u"f'a'|"},
        {u"a.cpp", u"|", u"1'000 u8'a", u"1'000 u8'a|'"},
        {u"a.css", u"|", u"a {\nb: '{';\n}", u"a {\n    b: '{';\n}|"},
        {u"a.css", u"|", u"a {\nb: \"};", u"a {\n    b: \"};|\n}"},
        {u"a.js", u"|", u"class A {\nb = css`\n:host {\nc: d;\n}\n`;\n}",
         u"class A {\n    b = css`\n    :host {\n    c: d;\n    }\n    `;\n}|"},
        {u"a.cs", u"|", u"a {\n/*\nb {\n}\n*/\n}", u"a {\n    /*\n    b {\n    }\n    */\n}|"},
        {u"a.cpp", u"s = |", u"R\"(x)\"", u"s = R\"(x)\"|"},
        {u"a.css", u"a |", u"{", u"a {|}"},
        {u"a.css", u"a|", u"(", u"a(|"},
        {u"a.html", u"<p>it|", u"\"'", u"<p>it\"'|"},
        {u"a.ini", u"|", u"(", u"(|"},
        {u"a.sql", u"x = |", u"'", u"x = '|'"},
        {u"a.sql", u"x = |", u"\"", u"x = \"|"},
        {u"a.vb", u"f|", u"([", u"f([|)"},
        {u"a.html", u"<style>a|", u"{", u"<style>a{|}"},
        {u"a.php", u"<?php $a = |", u"'", u"<?php $a = '|'"},
        {u"a.aspx", u"<% a = |", u"\"", u"<% a = \"|\""},
        {u"a.md", u"f|", u"(", u"f(|"},
        {u"a.txt", u"f|", u"(", u"f(|"},
        {u"a.c", u"if |", u"{\n", u"if {\n    |\n}"},
        {u"a.css", u"a |", u"{\n", u"a {\n    |\n}"},
        {u"a.c", u"\"{|}\"", u"\n", u"\"{\n|}\""},
        {u"a.cpp", u"  if (x) {|\n  }", u"\n", u"  if (x) {\n      |\n  }"},
        {u"a.cs", u"  {\n    { }\n    a();\n    |", u"}", u"  {\n    { }\n    a();\n  }|"},
        {u"a.c", u"  {\n    \"{\";\n    |", u"}", u"  {\n    \"{\";\n  }|"},
        {u"a.cpp", u"  {\n    a = |", u"}", u"  {\n    a = }|"},
        {u"a.md", u"{  |a", u"\n", u"{  \n|a"},
        {u"a.cpp", u"  /*\n   * a */|", u"\nb /", u"  /*\n   * a */\n  b /|"},
        {u"a.cpp", u"  a = b(c,\n        d);|", u"\ne", u"  a = b(c,\n        d);\n  e|"},
        {u"a.cs", u"  void A(int b,\n         int c) {|", u"\n", u"  void A(int b,\n         int c) {\n      |"},
        {u"a.cpp", u"  a(b,\n    c,|", u"\n", u"  a(b,\n    c,\n    |"},
        {u"a.cpp", u"A::A(int a)\n|", u"  : a(a),\n  b(b) {\nc();\n",
         u"A::A(int a)\n  : a(a),\n    b(b) {\n    c();\n    |\n}"},
        {u"a.cpp", u"A::A()\n    : a(1) {\n  b();\n  |", u"}\nc", u"A::A()\n    : a(1) {\n  b();\n}\nc|"},
        {u"a.cpp", u"  int a[] = {1,\n             2},\n      b;|", u"\nc",
         u"  int a[] = {1,\n             2},\n      b;\n  c|"},
        {u"a.cpp", u"  if (a(b,\n        c)) {  // d|", u"\ne", u"  if (a(b,\n        c)) {  // d\n      e|"},
        {u"a.cpp", u"  a(b,\n    c);  // d|", u"\ne", u"  a(b,\n    c);  // d\n  e|"},
        {u"a.cpp", u"|", u"int a[] = { 1, 2,\n\t3, 4,\n5 }", u"int a[] = { 1, 2,\n    3, 4,\n    5 }|"},
        {u"a.cpp", u"  |", u"a = b(\nc, d)", u"  a = b(\n      c, d)|"},
        {u"a.cpp", u"  |", u"a = {\n1,\n2\n\b};", u"  a = {\n      1,\n      2\n    };|"},
        {u"a.js", u"  |", u"x = { a: 1,\nb: 2,\n}", u"  x = { a: 1,\n      b: 2,\n  }|"},
        {u"a.py", u"  |", u"x = a(b,\nc,\nd\n)", u"  x = a(b,\n      c,\n      d\n  )|"},
        {u"a.py", u"  |", u"x = a(\nb, c)", u"  x = a(\n      b, c)|"},
        {u"a.css", u"a {\n}\n  :root {|", u"\nb", u"a {\n}\n  :root {\n      b|"},
        {u"a.php", u"<?php\n|", u"return [\n'a' => [\n1,\n2",
         u"<?php\nreturn [\n    'a' => [\n        1,\n        2|\n    ]\n]"},
        {u"a.rb", u"  |", u"a(\n:b,\n:c", u"  a(\n      :b,\n      :c|\n  )"},
        {u"a.cpp", u"  /*\n     * a * b|", u"\n", u"  /*\n     * a * b\n     |"},
        {u"a.html", u"<p>a\n  b|", u"\n", u"<p>a\n  b\n  |"},
        {u"a.py", u"  a = \"\"\"b\nc\"\"\"|", u"\nd", u"  a = \"\"\"b\nc\"\"\"\n  d|"},
        {u"a.java", u"  /**\n   * a\n   */|", u"\n", u"  /**\n   * a\n   */\n  |"},
        {u"a.cpp", u"{\n|    a();", u"\n", u"{\n\n    |a();"},
        {u"a.py", u"|", u"if a:\nb()\nc()", u"if a:\n    b()\n    c()|"},
        {u"a.py", u"  for x in y[1:]:  # all: |", u"\n", u"  for x in y[1:]:  # all: \n      |"},
        {u"a.py", u"  def f(a,  # one\n        b=')'):| pass", u"\n", u"  def f(a,  # one\n        b=')'):\n      |pass"},
        {u"a.py", u"  a = 'b:'|", u"\n", u"  a = 'b:'\n  |"},
        {u"a.py", u"  a = 'b:|", u"\n", u"  a = 'b:\n  |"},
        {u"a.py", u"  \"\"\"b:|", u"\n", u"  \"\"\"b:\n  |"},
        {u"a.py", u"  a  # b:|", u"\n", u"  a  # b:\n  |"},
        {u"a.py", u"  {'a':|", u"\n", u"  {'a':\n  |"},
        {u"a.py", u"|", u"a = {\n1: [\n2,\n3\n]\n}\nb(\nc)  # d\ne",
         u"a = {\n    1: [\n        2,\n        3\n    ]\n}\nb(\n    c)  # d\ne|"},
        {u"a.py", u"|", u"for a in b:\nif a:\nc\nelif d:\nf\nelse:\ng",
         u"for a in b:\n    if a:\n        c\n    elif d:\n        f\n    else:\n        g|"},
        {u"a.py", u"try:\n  a\nexcept b:\n  c\nelse:\n  if d:\n    e\n  else:\n    f\n    |", u"finally:",
         u"try:\n  a\nexcept b:\n  c\nelse:\n  if d:\n    e\n  else:\n    f\nfinally:|"},
        {u"a.py", u"match a:\n    case 1:\n        b\n        |", u"case 2:",
         u"match a:\n    case 1:\n        b\n    case 2:|"},
        {u"a.py", u"if a:\n  x = b if c \\\n  |", u"else lambda: 0", u"if a:\n  x = b if c \\\n  else lambda: 0|"},
        {u"a.py", u"if a:\n  x = b if c \\\n  |", u"else d[1:2]", u"if a:\n  x = b if c \\\n  else d[1:2]|"},
        {u"a.py", u"if a:\n  x = b if c \\\n  |else d", u"\n", u"if a:\n  x = b if c \\\n  \n  |else d"},
        {u"a.py", u"if a:\n  b\n  elif (c and\n      d)|", u":\ne", u"if a:\n  b\nelif (c and\n      d):\n    e|"},
        {u"a.py", u"try:\n  a\n  except (\n    b, c\n  ) as \\\n    d|", u":\ne",
         u"try:\n  a\nexcept (\n    b, c\n  ) as \\\n    d:\n    e|"},
        {u"a.py", u"try:\n  a\n  |", u"except (\nA\n) as b:", u"try:\n  a\nexcept (\n    A\n) as b:|"},
        {u"a.py", u"match a:\n  case 1:\n    b\n    |", u"case a.B(\nc\n):",
         u"match a:\n  case 1:\n    b\n  case a.B(\n      c\n  ):|"},
        {u"a.py", u"match a:\n  case 1:\n    b\n    |", u"case {\n'c': 1\n}:",
         u"match a:\n  case 1:\n    b\n  case {\n      'c': 1\n  }:|"},
        {u"a.py", u"  x = a + \\\n      b|", u"\nc", u"  x = a + \\\n      b\n  c|"},
        {u"a.py", u"  x = \"\"\"a\n      b|", u"\nc", u"  x = \"\"\"a\n      b\n      c|"},
        {u"a.py", u"if a:\n  b = 'c\n  |", u"else:", u"if a:\n  b = 'c\nelse:|"},
        {u"a.py", u"if a:\n  async for b in c:\n    if d: e\n    f\n    |", u"else:",
         u"if a:\n  async for b in c:\n    if d: e\n    f\n  else:|"},
        {u"a.py", u"for a in b:\n  async with c:\n    d\n    |", u"else:", u"for a in b:\n  async with c:\n    d\nelse:|"},
        {u"a.py", u"if a:\n  \"\"\"b\n  |", u"else:", u"if a:\n  \"\"\"b\n  else:|"},
        {u"a.py", u"  f(a, [|b])", u"\n", u"  f(a, [\n      |b])"},
        {u"a.py", u"  f(a, b=|)", u"[\n1", u"  f(a, b=[\n      1|)"},
        {u"a.php", u"<?php\nf(|);", u"function() {\nx();\n}", u"<?php\nf(function() {\n    x();\n}|);"},
        {u"a.py", u"if a:  # b\n  # c|", u"\n", u"if a:  # b\n  # c\n  |"},
        {u"a.py", u"if a:\n|  b()", u"\n", u"if a:\n\n  |b()"},
    };
    // The rows are checked with EXPECT, so one that fails does not keep those after it from
    // running.
    for (const auto& each : cases) {
        // TypeInto gets its own copy of the text before, as the table holds views of literals.
        // What it returns has the caret written into it, which lets one comparison cover both text
        // and caret.
        auto text = languages::TypeInto(LanguageOfFile(each.file), std::u16string(each.before), each.typed);
        // Both sides become UTF-8 so that a failure prints as readable text. The message names the
        // file of the row, and as many rows share a.py or a.cpp, the printed text is what tells
        // them apart.
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.file);
    }
}

// The same key has to give a different indent at each of two carets. In the first row the brace
// goes to column 2 under the upper block and to column 0 under the lower one. In the second row
// else: does the same under two ifs. An indent worked out once and used for both carets would fail
// here.
TEST(BuiltInDelimiters, FindTheirPlaceAtEachCaret) {
    struct {
        std::u16string_view file, before, typed, after;
    } cases[] = {
        {u"a.cpp", u"  {\n    |\n{\n    |", u"}", u"  {\n  }|\n{\n}|"},
        {u"a.py", u"  if a:\n    |\nif b:\n    |", u"else:", u"  if a:\n  else:|\nif b:\nelse:|"},
    };
    // A new fixture for each row keeps text, carets and language of one row out of the next.
    for (const auto& each : cases) {
        editor::TypingFixture editor(u"|");
        // The language is set before the text comes in, so the sample is in its language from the
        // start. SetText then reads both carets from the marks in it.
        editor.Document().SetLanguage(LanguageOfFile(each.file));
        editor.SetText(each.before);
        // One call for each character, as keys would send them. The whole word at once would be
        // another kind of input: a line moves when the character that completes it arrives, as the
        // colon does after elif in the table above. The view points at the loop's own variable and
        // is good for the length of the call.
        for (char16_t character : each.typed) editor.host.Type({&character, 1});
        EXPECT_EQ(base::ToUtf8(editor.Text()), base::ToUtf8(each.after));
    }
}

}  // namespace
}  // namespace veltramond::app
