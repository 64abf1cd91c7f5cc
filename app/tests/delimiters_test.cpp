#include "app/tests/language_of_file.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/typed_text.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

/// A caret is |. Typing ends at the line's end, and brackets come after words as they do in code.
TEST(BuiltInDelimiters, CloseThemselvesInCodeOnly) {
    struct {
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
    };
    for (const auto& each : cases) {
        auto text = languages::TypeInto(LanguageOfFile(each.file), std::u16string(each.before), each.typed);
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.file);
    }
}

}  // namespace
}  // namespace veltramond::app
