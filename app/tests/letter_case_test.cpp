/*
 * Types code in PowerShell, Visual Basic and VBScript and checks that keywords get their proper
 * letter case while names keep theirs. Each case is typed into an empty text, and the start of the
 * result is compared with the expected code.
 */
#include "app/tests/language_of_file.h"
#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/typed_text.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

// The same word can be both: Process is a key in a hash table, a member of an enum or a method of
// a class, and order is a parameter or a variable in Visual Basic. Such names must stay as typed.
TEST(LetterCase, IsCorrectedInKeywordsAndNotInNames) {
    struct {
        std::u16string_view file, typed, after;
    } cases[] = {
        {u"a.ps1", u"IF (1) { Return }", u"if (1) { return }"},
        {u"a.ps1", u"@{ Filter = 1; Process = 2\nEnd=3 }", u"@{ Filter = 1; Process = 2\nEnd=3 }"},
        {u"a.ps1", u"ENUM A { Process\nEnd = 2 }; FOREACH ($a IN $b) { }",
         u"enum A { Process\nEnd = 2 }; foreach ($a in $b) { }"},
        {u"a.ps1", u"# An enum value\nFUNCTION A { IF (1) { } }", u"# An enum value\nfunction A { if (1) { } }"},
        {u"a.ps1", u"CLASS A { [int] Process($a) { } End() { } }", u"class A { [int] Process($a) { } End() { } }"},
        {u"a.vb", u"property year AS integer", u"Property year As Integer"},
        {u"a.vb", u"async function left(order as string)", u"Async Function left(order As String)"},
        {u"a.vb", u"option strict on", u"Option Strict On"},
        {u"a.vb", u"option explicit off\noption infer", u"Option Explicit Off\nOption Infer"},
        {u"a.vb", u"do until (a)", u"Do Until (a)"},
        {u"a.vb", u"dim a = from b in c where b > order select b", u"Dim a = From b In c Where b > order Select b"},
        {u"a.vbs", u"dim date, left: IF left THEN", u"Dim date, left: If left Then"},
    };
    for (const auto& each : cases) {
        // The line break puts something behind the last word too, such as the infer that ends
        // "option infer".
        auto text = languages::TypeInto(LanguageOfFile(each.file), u"|", std::u16string(each.typed) + u"\n");
        // Cuts off the typed line break and the caret mark, which the expected texts leave out.
        // Correction changes letters but not the length.
        EXPECT_EQ(base::ToUtf8(text.substr(0, each.after.size())), base::ToUtf8(each.after));
    }
}

}  // namespace
}  // namespace veltramond::app
