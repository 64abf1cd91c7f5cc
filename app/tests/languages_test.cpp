/*
 * Tests the built-in languages from their definitions up to typing. Samples carry their expected
 * colours as marks in the text: a test strips the marks, colours the bare text, writes the marks
 * back and compares the two strings. Other tests feed the lexers broken mixtures, run each pattern
 * once, look up the references within the definition files, type code to see its letter case
 * corrected, and choose languages by file name.
 */
#include "app/tests/colored_text.h"
#include "app/tests/language_of_file.h"
#include "app/tests/language_samples.h"
#include "veltramond/base/resource.h"
#include "veltramond/base/xml_element.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/text/lexing/lexers/dynamic_lexer.h"
#include "veltramond/text/lexing/lexers/lexer_program.h"
#include "veltramond/text/lexing/lexers/lexer_text.h"
#include "veltramond/text/model/string_tree.h"
#include "veltramond/text/model/syntax_language.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::app {
namespace {

/// Texts that hold what would end or begin one elsewhere, and words that are keywords in some places only.
// clang-format off
constexpr LanguageSample UntidySamples[] = {
    {u"PHP", uR"~(«ServerSideScript:<?php» «PhpVariable:$a» = «PhpString:<<<sql
  it's
  SQL
  sqlite
  sql» . «PhpString:'x'»;)~"},
    {u"PHP", uR"~(«ServerSideScript:<?php» «PhpVariable:$a» = «PhpString:'?>'» . «PhpString:"<?xml ?>"» . «PhpString:<<<x
  ?>
x»; «PhpComment:/* ?> */» f(); «PhpComment:// a» «ServerSideScript:?>»«XmlDelimiter:<»«XmlName:p»«XmlDelimiter:>»)~"},
    {u"Perl", uR"~(«PerlKeyword:print» «PerlString:<<eot»;
«PerlString:it's
EOT
eot»
«PerlKeyword:my» «PerlVariable:$r» = «PerlString:qr/ '
 "/x»; «PerlVariable:$r» =~ «PerlString:s{'}
 {{"}}ge»; «PerlKeyword:use» Time::Local;)~"},
    {u"Ruby", uR"~(a = «String:<<~sql
  it's
  SQL
  sql»
b = «String:%(it's (a) "b)»; «Keyword:class» << «Keyword:self»)~"},
    {u"C++", uR"~(f(«String:R"a(x)b" )" )a"», «String:R"()"», «String:"r"»(x)); «Keyword:int» final = ss;)~"},
    {u"Lua", uR"~(a = «String:[====[ ]] ]===] ]====]» «Comment:--[=[ ]] ]=]» b)~"},
    {u"SQL", uR"~(«SqlKeyword:VALUES» («SqlString:'it\'s'», «SqlString:'C:\'», «SqlString:''''») «SqlKeyword:ESCAPE» «SqlString:'\'» «SqlComment:# it's»)~"},
    {u"JavaScript", uR"~(«Keyword:if» (x) «String:/'/»; «String:`a ${»b + «Keyword:this»«String:} c`»; from = of)~"},
    {u"C#", uR"~(«String:$"{d["k"]} {{"»; «Keyword:var» by = from;)~"},
    {u"PowerShell", uR"~(«String:"a» $(b "c d") «String:e"» f)~"},
    {u"PowerShell", uR"~(curl https://a.b/c#d Process.txt true; «PowerShellVariable:$a»«Comment:#it's»)~"},
    {u"SQL", uR"~(«SqlKeyword:WHERE» a «SqlOperator:=» «SqlString:'C:\'» «SqlOperator:AND» b «SqlOperator:=» «SqlString:$$it's$$»)~"},
    {u"Ruby", uR"~(puts «String:%(it's)», a % (b), «String:/(
  it's
  )/x», c =~ «String:/ it's/»)~"},
    {u"Perl", uR"~(«PerlVariable:$a» =~ «PerlString:/ it's/»; «PerlVariable:$b» / «PerlVariable:$c» / «PerlNumber:2»)~"},
    {u"Perl", uR"~(«PerlVariable:$a» =~ «PerlString:s/'»
«PerlVariable:$b» / «PerlNumber:2» - «PerlString:'a'»)~"},
    {u"Ruby", uR"~(a «String:"b» #{c { |d| "#{d}!" }}«String:"», e)~"},
    {u"Ruby", uR"~(«Keyword:when» «String:/(
  it's
  )/x», a / 2, «String:'b'»)~"},
    {u"Perl", uR"~(«PerlKeyword:return» «PerlString:/ it's/» || -s(«PerlVariable:$f»);)~"},
    {u"ASP", uR"~(«ServerSideScript:<%@» «XmlAttribute:Language»«XmlDelimiter:=»«XmlAttributeValue:VBScript»«ServerSideScript:%><%» «Keyword:If»)~"},
    {u"VB", uR"~(a = <order>
<next by="2">
in it's

«Keyword:Dim» b)~"},
    {u"VB", uR"~(a = <order by=<%= c %>><in>it's By</in></order> «Keyword:Mod» b)~"},
    {u"HTML", uR"~(«XmlDelimiter:<»«XmlName:title»«XmlDelimiter:>»a <b> «XmlEntity:&amp;»«XmlDelimiter:</»«XmlName:title»«XmlDelimiter:>»)~"},
    {u"Markdown", uR"~(---
title: x
---

«MarkdownOperator:-» an item

    and more of it

Text

    «MarkdownCode:code»)~"},
};
// clang-format on

TEST(BuiltInLanguages, ColorWhatTheyShould) {
    for (const LanguageSample& sample : Samples) {
        std::u16string text = Unmark(sample.marked);
        // Comparing the whole marked text catches a colour that is missing, one that is too much
        // and one that ends at the wrong place. UTF-8 keeps the two texts readable when they
        // differ.
        EXPECT_EQ(base::ToUtf8(Mark(text, Color(sample.LoadLanguage(), text))), base::ToUtf8(sample.marked));
    }
    // There is one sample for each built-in language, so a language added without a sample fails
    // here.
    EXPECT_EQ(std::size(Samples), BuiltInLanguage::All().size());
}

TEST(BuiltInLanguages, FindTheEndOfEachText) {
    // These samples may repeat a language, so their number is not compared with anything. Each
    // holds a false ending or beginning, such as the indented SQL in a PHP heredoc that ends at
    // sql, or the quote in a Perl regular expression.
    for (const LanguageSample& sample : UntidySamples) {
        std::u16string text = Unmark(sample.marked);
        EXPECT_EQ(base::ToUtf8(Mark(text, Color(sample.LoadLanguage(), text))), base::ToUtf8(sample.marked));
    }
}

/// Pieces of all samples, in any order and cut anywhere.
TEST(BuiltInLanguages, GiveTokensToEveryCharacterOfBrokenFiles) {
    // The fixed seed makes each run of the test build the same texts, so a failure can be
    // repeated.
    std::mt19937 random(1);
    // The limit must not be zero, so each sample needs at least one character once its marks are
    // gone.
    auto below = [&](size_t limit) { return random() % limit; };
    for (const LanguageSample& sample : Samples) {
        auto language = sample.LoadLanguage();
        for (int round = 0; round < 50; ++round) {
            std::u16string text;
            for (int piece = 0; piece < 12; ++piece) {
                // About half of the pieces come from the language under test, so that its own
                // states are entered often; the others are drawn from all samples.
                const auto& source = below(2) ? sample : Samples[below(std::size(Samples))];
                std::u16string content = Unmark(source.marked);
                // The start is always below the size, so substr cannot throw. The length is 0 to
                // 59 and is cut at the end of the content, so twelve pieces make at most 708
                // characters and may break off within a string or a tag.
                text += content.substr(below(content.size()), below(60));
            }
            // The ranges must cover the text without gap or overlap: each starts where the one
            // before it ended, and the last ends with the text. For 9 characters, 0-4 and 4-9
            // pass, while 0-4 and 5-9 stop at the second range.
            int32_t end = 0;
            for (const ColoredRange& each : Color(language, text)) {
                ASSERT_EQ(each.range.startOffset, end) << base::ToUtf8(sample.language) << ":\n" << base::ToUtf8(text);
                end = each.range.endOffset;
            }
            ASSERT_EQ(end, static_cast<int32_t>(text.size())) << base::ToUtf8(sample.language);
        }
    }
}

TEST(BuiltInLanguages, HaveReadablePatternsOnly) {
    // What the patterns find in this single letter does not matter; the test only wants matching
    // to run without an exception.
    text::StringTree text(u"x");
    text::LexerText reader(text);
    for (const BuiltInLanguage& each : BuiltInLanguage::All()) {
        auto lexer = base::As<text::DynamicLexer>(each.Load()->GetService<text::IMergableLexer>());
        // Languages whose lexer is not a DynamicLexer have no such patterns to try.
        if (!lexer) continue;
        auto program = lexer->Program();
        for (const auto& state : lexer->LexicalStates()) {
            // The result of Find is dereferenced at once: the program must hold an entry for each
            // lexical state of its lexer.
            const text::StateProgram& compiled = *program->Find(state.get());
            EXPECT_NO_THROW(compiled.patterns.MatchNext(reader))
                << base::ToUtf8(each.key) << ", " << base::ToUtf8(state->Key());
            // The patterns that end a child scope are kept apart from those of the state, so they
            // need a match of their own.
            for (const text::ScopeProgram* scope : compiled.childScopes)
                EXPECT_NO_THROW(scope->endPatterns.MatchNext(reader)) << base::ToUtf8(each.key);
        }
    }
}

/// The reader passes over names that mean nothing.
TEST(BuiltInLanguages, NameOnlyWhatTheirDefinitionsHold) {
    for (std::string_view file : base::ResourceNames("app", "core/languages/")) {
        auto root = base::XmlElement::Read(*base::Resource("app", file));
        // Searches in the namespace of the root element, since a name without it would match
        // nothing in a file that declares one.
        auto all = [&](std::u16string localName) {
            return root.Descendants({root.name.namespaceName, std::move(localName)});
        };
        // Each value of the attribute must be the Key of some target element in the same file. An
        // element without the attribute passes, because it refers to nothing.
        auto expectEach = [&](const char16_t* element, const char16_t* attribute, const char16_t* target) {
            for (const base::XmlElement* user : all(element)) {
                auto key = user->Attribute(attribute);
                bool isKnown = !key || std::ranges::any_of(all(target),
                                                           [&](const auto* each) { return each->Attribute(u"Key") == key; });
                EXPECT_TRUE(isKnown) << file << ": " << base::ToUtf8(key.value_or(u""));
            }
        };
        expectEach(u"StateRef", u"Key", u"State");
        expectEach(u"State", u"DefaultClassificationTypeKey", u"ClassificationType");
        expectEach(u"RegexPatternGroup", u"ClassificationTypeKey", u"ClassificationType");
        expectEach(u"ExplicitPatternGroup", u"ClassificationTypeKey", u"ClassificationType");
        // Here the attribute is required, and it names another resource instead of a key in the
        // same file.
        for (const base::XmlElement* reference : all(u"LanguageRef"))
            EXPECT_TRUE(base::Resource("app", base::ToUtf8(*reference->Attribute(u"ManifestResourceStreamName")))) << file;
    }
}

// A word is corrected where it is a keyword and stays as typed where it is an argument, a name or
// part of an XML literal. In PowerShell a backtick or a comma at the end of a line carries the
// command on, so the Process below it is an argument, while the Return on the line after that
// starts a statement.
TEST(BuiltInLanguages, CorrectTheLetterCaseOfCodeOnly) {
    struct {
        std::u16string_view file, typed, after;
    } const cases[] = {
        {u"a.ps1", u"If (1) { Copy-Item Process.txt b }\n", u"if (1) { Copy-Item Process.txt b }\n|"},
        {u"a.ps1", u"git config core.autocrlf true\n", u"git config core.autocrlf true\n|"},
        {u"a.ps1", u"Copy-Item `\nProcess b `\nFunction\n", u"Copy-Item `\nProcess b `\nFunction\n|"},
        {u"a.ps1", u"a 'b',\nProcess\nReturn\n", u"a 'b',\nProcess\nreturn\n|"},
        {u"a.vb", u"dim x = <order by=1/>\n", u"Dim x = <order by=1/>\n|"},
        {u"a.vb", u"dim x = <order>\n<next by=\"2\">\nin</next>\n</order>\nnext\n",
         u"Dim x = <order>\n<next by=\"2\">\nin</next>\n</order>\nNext\n|"},
    };
    for (const auto& each : cases) {
        // The bar marks the caret, both in the empty text to type into and in the result. The
        // expected texts therefore also demand that the caret ends up behind the last line break.
        auto text = languages::TypeInto(LanguageOfFile(each.file), u"|", each.typed);
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after));
    }
}

TEST(BuiltInLanguages, AreFoundByFileName) {
    struct {
        std::u16string_view fileName;
        std::u16string_view key;
    } const cases[] = {{u"/home/ann/main.cpp", u"C++"},
                       {u"STYLE.CSS", u"CSS"},
                       {u"a.b/Makefile", u"Plain Text"},
                       {u"archive.tar.gz", u"Plain Text"},
                       {u"package.json", u"JSON"},
                       {u"icon.svg", u"XML"},
                       {u"x.h", u"C"},
                       {u"page.XHTML", u"HTML"},
                       {u".h", u"C"},
                       {u"dot.", u"Plain Text"},
                       {u"x.h++", u"C++"}};
    // Only the part behind the last dot of the file name counts, in any letter case: the dot in
    // the folder a.b is ignored, and .h alone is enough for C. An ending that is unknown, empty or
    // absent gives Plain Text.
    for (const auto& each : cases) EXPECT_EQ(LanguageOfFile(each.fileName)->Key(), each.key);
    // Compares the languages themselves, not their keys: files of one kind must share one
    // language.
    EXPECT_EQ(LanguageOfFile(u"a.py"), LanguageOfFile(u"b.py"));
}

}  // namespace
}  // namespace veltramond::app
