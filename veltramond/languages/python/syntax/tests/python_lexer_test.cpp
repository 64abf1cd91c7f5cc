/*
 * Tests the Python lexer by turning tokens into a string of keys and comparing it with an expected
 * one; identifier checks, id tables and colors are tested beside it. One DescribeTokens makes a
 * document and a provider for a piece of text and hands them to the other, which does the reading.
 * FindKeywords filters that string further. The typing test calls the provider overload directly,
 * because there a provider has to live through a change of its document.
 */
#include "veltramond/languages/python/syntax/python_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/python/syntax/ast_node_ids.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/languages/python/syntax/scanner.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/languages/python/syntax/token_tagger.h"
#include "veltramond/text/lexing/lexers/lexer_context_provider.h"
#include "veltramond/text/model/code_document.h"

#include <gtest/gtest.h>

namespace veltramond::languages::python {
namespace {

/// The keys of the tokens, without white space.
std::string DescribeTokens(text::LexerContextProvider& provider, const base::Ref<PythonLexer>& lexer,
                           const text::TextSnapshotRange& range) {
    std::string result;
    for (const text::Token& token : provider.GetTokens(lexer, range, nullptr, true).tokens) {
        // Line terminators, line continuations and comments are not skipped, so the expected
        // strings have to list them.
        if (token.Id() == PythonTokenId::Whitespace || token.Id() == PythonTokenId::DocumentEnd) continue;
        // A token whose id has no key shows up as "?", as `$` does in the cases below.
        std::u16string_view key = PythonTokenId().GetKey(token.Id());
        result += (result.empty() ? "" : " ") + (key.empty() ? "?" : base::ToUtf8(key));
    }
    return result;
}

// Each call has its own document, provider and lexer, so no case can be influenced by the tokens
// of an earlier one.
std::string DescribeTokens(PythonVersion version, std::u16string_view text) {
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    auto provider = base::Make<text::LexerContextProvider>(document);
    return DescribeTokens(*provider, base::Make<PythonLexer>(version), document->CurrentSnapshot()->SnapshotRange());
}

// Each text is read once per version. `print x` gives two identifiers in Version3 but KeywordPrint
// in Version2, while `print (x)` starts with an identifier in both. `1_0.0_1e1_0` is a single
// LiteralReal in Version3; Version2 knows no underscores in numbers and splits it into `1`, `_0`,
// `.0` and `_1e1_0`.
TEST(PythonLexer, TellsTokensApart) {
    struct {
        std::u16string_view text;
        std::string_view version3;
        /// Empty where it is the same.
        std::string_view version2;
    } cases[] = {
        {u"print (x)", "Identifier OpenParenthesis Identifier CloseParenthesis", ""},
        {u"print x", "Identifier Identifier", "KeywordPrint Identifier"},
        {u"exec nonlocal", "Identifier KeywordNonLocal", "KeywordExec Identifier"},
        {u"True None __init__ __ __x elif", "Identifier Identifier SystemIdentifier SystemIdentifier Identifier KeywordElIf",
         ""},
        {u"b'x' u\"\" rb'''a\nb'''", "LiteralBytes LiteralDoubleQuoteString LiteralBytes",
         "LiteralSingleQuoteString LiteralDoubleQuoteString Identifier LiteralSingleQuoteLongString"},
        {u"a <> b -> `", "Identifier OperatorLessThan OperatorGreaterThan Identifier RightArrow ?",
         "Identifier OperatorInequality Identifier OperatorSubtraction OperatorGreaterThan ReverseQuote"},
        {u"0777 0o17 0x_ff 10L",
         "LiteralDecimalInteger LiteralOctalInteger LiteralHexadecimalInteger "
         "LiteralDecimalInteger Identifier",
         "LiteralOctalInteger LiteralOctalInteger LiteralHexadecimalInteger Identifier LiteralDecimalInteger"},
        {u"3j 1.5e-3J 1_0.0_1e1_0 1e 1else .5 x.y 0b12",
         "LiteralImaginary LiteralImaginary LiteralReal LiteralReal LiteralDecimalInteger KeywordElse LiteralReal "
         "Identifier "
         "Dot Identifier LiteralBinaryInteger LiteralDecimalInteger",
         "LiteralImaginary LiteralImaginary LiteralDecimalInteger Identifier LiteralReal Identifier LiteralReal "
         "LiteralDecimalInteger KeywordElse LiteralReal Identifier Dot Identifier LiteralBinaryInteger "
         "LiteralDecimalInteger"},
        {u"'a\\'b\n'c\\\nd' '''e\n",
         "LiteralSingleQuoteString LineTerminator LiteralSingleQuoteString "
         "LiteralSingleQuoteLongString",
         ""},
        {u"a \\\n# b\n$ ?", "Identifier LineContinuation CommentSingleLine LineTerminator ? ?", ""},
        {u"a @= b := **= >>= //= @c",
         "Identifier OperatorMatrixMultiplicationAssignment Identifier OperatorNamedAssignment OperatorPowerAssignment "
         "OperatorRightShiftAssignment OperatorFloorDivisionAssignment DecoratorDelimiter Identifier",
         "Identifier DecoratorDelimiter OperatorAssignment Identifier Colon OperatorAssignment OperatorPowerAssignment "
         "OperatorRightShiftAssignment OperatorFloorDivisionAssignment DecoratorDelimiter Identifier"},
        {u"f'a{b!r:>{c}}' f\"{d",
         "FormattedStringStart FormattedStringText FormattedCodeStart Identifier "
         "FormattedCodeConversion FormattedCodeFormat FormattedCodeStart Identifier "
         "FormattedCodeEnd FormattedCodeEnd FormattedStringEnd FormattedStringStart "
         "FormattedStringText",
         "Identifier LiteralSingleQuoteString Identifier LiteralDoubleQuoteString"},
        {u"t'{a}' Rt'b'",
         "FormattedStringStart FormattedCodeStart Identifier FormattedCodeEnd FormattedStringEnd FormattedStringStart "
         "FormattedStringText FormattedStringEnd",
         "Identifier LiteralSingleQuoteString Identifier LiteralSingleQuoteString"},
        {u"caf\u00E9 \U0001D518\u136C x\u0301", "Identifier Identifier Identifier", ""},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(DescribeTokens(PythonVersion::Version3, each.text), each.version3) << base::ToUtf8(each.text);
        EXPECT_EQ(DescribeTokens(PythonVersion::Version2, each.text), each.version2.empty() ? each.version3 : each.version2)
            << base::ToUtf8(each.text);
    }
}

/// The words of a text that are keywords.
std::string FindKeywords(std::u16string_view text) {
    // The space in front lets the search for " Keyword" find the first token too.
    std::string keywords = " " + DescribeTokens(PythonVersion::Version3, text);
    std::string result;
    // " Keyword" has 8 characters, so the word starts at place + 8 and runs to the next space. In
    // " KeywordMatch Identifier" place is 0 and the next space is at 13, which leaves 13 - 0 - 8 =
    // 5 characters, "Match". Behind the last token there is no space; the length is then huge and
    // substr stops at the end of the string. Each word gets a space behind it, hence the one at
    // the end of each expected string.
    for (size_t place = keywords.find(" Keyword"); place != keywords.npos; place = keywords.find(" Keyword", place + 1))
        result += keywords.substr(place + 8, keywords.find(' ', place + 1) - place - 8) + " ";
    return result;
}

// Words such as `match`, `case`, `type` and `lazy` are keywords only in some places: `type X =
// int` has one, `type = 1` has none. The comparison is exact, so a keyword too many fails just
// like a missing one. Only the order of the keywords is compared, not their offsets.
TEST(PythonLexer, KnowsWhereAWordIsAKeyword) {
    struct {
        std::u16string_view text;
        std::string_view keywords;
    } cases[] = {
        {u"match x:\n  case (a,\n        b): c", "Match Case "},
        {u"match (x)\nmatch = 1\nmatch:\nx = match[1:2]\nmatch[a]: b\nre.match(x)", ""},
        {u"case = 1\ncase: a\ncase.b\ncase(x)\n case x if y: pass", "Case If Pass "},
        {u"type X = int\ntype Y[T] = T\ntype(x)\ntype = 1\ntype in x\n(type) == x", "Type Type In "},
        {u"a = 1; type X = int\nclass C: type T = int", "Type Class Type "},
        // In brackets, and behind a line that goes on, no statement begins.
        {u"with a(b,\n  match='c'):\n  d[\n    match.x(e):\n    match.f]", "With "},
        {u"if a and \\\n  match(b):\n  c(\n    case(d, e), f=lambda: g)", "If And Lambda "},
        {u"# a \\\nmatch b:\n  case c: d", "Match Case "},
        {u"lazy import a\nif b: lazy from . import c; lazy import d", "Lazy Import If Lazy From Import Lazy Import "},
        {u"from lazy import a\nlazy = 1\nraise lazy from e\nimport lazy", "From Import Raise From Import "},
        {u"async def f(): await x\nasync with a: pass\nasync = [x async for x in y]",
         "Async Def Await Async With Pass Async For In "},
    };
    for (const auto& each : cases) EXPECT_EQ(FindKeywords(each.text), each.keywords) << base::ToUtf8(each.text);
}

/// Deletes each character and types it again. Whoever knew the tokens before must then see what somebody sees who reads the
/// text anew: what a word is may depend on the lines below.
TEST(PythonLexer, SeesTheSameWhileSomebodyTypes) {
    // Nearly each line here depends on another one: brackets, backslashes, triple quotes and the
    // braces of formatted strings all run across line ends. Deleting one character can therefore
    // change tokens several lines away.
    const std::u16string text =
        u"# \\\nmatch (a,\n b):\n case [c,\n  d] \\\n  : e \\\n match (e):f'{x +\n  y:>3}'\ntype \\\n T = '''\n''' + "
        u"f'''{z\n}'''\n";
    auto lexer = base::Make<PythonLexer>(PythonVersion::Version3);
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    // Asks for the tokens line by line, as separate requests to the same provider, and keeps one
    // string per line so that a failure shows which line differs. The snapshot is fetched anew on
    // each call, because the document changes between the calls.
    auto describeLines = [&](text::LexerContextProvider& provider) {
        auto snapshot = document->CurrentSnapshot();
        std::vector<std::string> lines;
        for (int32_t line = 0; line < snapshot->Lines().Count(); ++line)
            lines.push_back(DescribeTokens(provider, lexer, {snapshot, snapshot->Lines().GetLineTextRange(line)}));
        return lines;
    };
    // Even edits delete the character at edit / 2 and odd ones put it back: edit 6 removes offset
    // 3, edit 7 inserts it again. After each pair the text is whole, so offsets into `text` also
    // hold for the document.
    for (int32_t edit = 0; edit < 2 * static_cast<int32_t>(text.size()); ++edit) {
        auto provider = base::Make<text::LexerContextProvider>(document);
        // The result is dropped on purpose. The call makes the provider read the text before the
        // change; without it, there would be no earlier tokens to go stale and the comparison
        // below would prove little.
        describeLines(*provider);
        bool isDeletion = edit % 2 == 0;
        // The length to replace is the flag itself: 1 when deleting, 0 when inserting.
        document->ReplaceText(text::TextChangeTypes::Typing, edit / 2, isDeletion,
                              isDeletion ? u"" : text.substr(size_t(edit / 2), 1));
        // Made only after the change, so it has seen nothing of the former text and gives the
        // result to measure against.
        auto newcomer = base::Make<text::LexerContextProvider>(document);
        // Stops at the first difference, with the text at that moment in the message.
        ASSERT_EQ(describeLines(*provider), describeLines(*newcomer))
            << base::ToUtf8(document->CurrentSnapshot()->GetText(text::LineTerminator::Newline));
    }
}

// The ids are written as plain numbers, so renumbering them fails here even if the constants and
// their names still agree with each other. A number outside the table gives an empty key.
TEST(PythonIds, HaveNames) {
    PythonTokenId tokens;
    EXPECT_EQ(tokens.GetKey(14097), u"Indent");
    EXPECT_EQ(tokens.GetDescription(14070), u"elif");
    EXPECT_EQ(tokens.GetDescription(14074), u"KeywordFalse");
    EXPECT_EQ(tokens.GetDescription(14009), u"Comma");
    PythonAstNodeId nodes;
    EXPECT_EQ(nodes.GetKey(14045), u"SimpleName");
    EXPECT_EQ(nodes.GetDescription(14053), u"Try statement except clause");
    EXPECT_TRUE(nodes.GetKey(13999).empty());
}

// Only the characters count: `if` passes although it is a keyword. The empty name, a digit in
// front, and a sign or space inside do not.
TEST(PythonNames, HaveLettersAndDigits) {
    for (std::u16string_view name : {u"a", u"_1", u"caf\u00E9", u"if"}) EXPECT_TRUE(IsValidIdentifier(name));
    for (std::u16string_view name : {u"", u"1a", u"a-b", u"a.py", u"a b"}) EXPECT_FALSE(IsValidIdentifier(name));
}

// The `+`, the `:` and the spaces are missing from the expected string because the tagger reports
// no range for them. Quotes and braces of the formatted string are colored as String, while the
// `1` between the braces keeps the color of a number.
TEST(PythonColors, SignsAreText) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetLanguage(base::Make<PythonSyntaxLanguage>());
    document->SetText(u"if __a__ + b: f'{1}' # c");
    auto tagger = base::Make<PythonTokenTagger>(document, PythonClassificationTypes());
    std::string colors;
    // Writes each tagged range as "text=key " in the order in which the tagger reports it, so the
    // test checks the order as well.
    auto collect = [&](const text::TagSnapshotRange<text::IClassificationTag>& range) {
        colors += base::ToUtf8(range.snapshotRange.GetText(text::LineTerminator::Newline)) + "=" +
                  base::ToUtf8(range.tag->ClassificationType()->Key()) + " ";
        return true;
    };
    text::NormalizedTextSnapshotRangeCollection all(document->CurrentSnapshot()->SnapshotRange());
    tagger->GetTags({all}, text::TagSink<text::IClassificationTag>(collect));
    EXPECT_EQ(colors,
              "if=Keyword __a__=PythonSystemIdentifier b=Identifier f'=String {=String 1=Number }=String '=String "
              "# c=Comment ");
}

}  // namespace
}  // namespace veltramond::languages::python
