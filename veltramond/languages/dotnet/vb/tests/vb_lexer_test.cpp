/*
 * Checks the lexer by itself, without a parser: which tokens it makes of a text, which words it
 * takes for keywords, and whether it notices words in unusual case. ForEachToken runs the lexer
 * over a text and leaves out white space, and the helpers below it join keys or words to one line
 * that a test can compare. Much of what is tested depends on the surroundings: the same word,
 * quote or `<` is read differently by what stands before and behind it.
 */
#include "veltramond/languages/dotnet/vb/vb_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_buffer_readers.h"

#include <functional>
#include <gtest/gtest.h>

namespace veltramond::languages::vb {
namespace {

using Id = VBTokenId;

/// Calls the function with each token that is not white space, and its text.
void ForEachToken(std::u16string_view text,
                  const std::function<void(const text::Token& token, std::u16string_view text)>& function) {
    // One lexer serves every call, while each text gets a reader and a coordinator of its own.
    static const auto lexer = base::Make<VBLexer>();
    text::StringTextBufferReader reader{std::u16string(text)};
    text::MergableLexerCoordinator coordinator(reader, lexer);
    // The end of the document is not handed on. The words are views into the caller's text and not
    // into the copy for the reader, so they live as long as that text.
    for (auto token = coordinator.GetNextToken(); token.Id() != Id::DocumentEnd; token = coordinator.GetNextToken())
        if (token.Id() != Id::Whitespace) function(token, text.substr(token.StartOffset(), token.Length()));
}

/// The keys of the tokens.
std::string DescribeTokens(std::u16string_view text) {
    std::string keys;
    ForEachToken(text, [&keys](const text::Token& token, std::u16string_view) {
        // A token with an empty key adds just its blank. A single `#` is one, which is why some
        // expected lines have two blanks in a row or end with one.
        keys += (keys.empty() ? "" : " ") + base::ToUtf8(Id().GetKey(token.Id()));
    });
    return keys;
}

/// The words that are keywords.
std::string FindKeywords(std::u16string_view text) {
    std::string words;
    ForEachToken(text, [&words](const text::Token& token, std::u16string_view word) {
        // Takes in contextual keywords too, but not those of directives.
        if (Id::IsKeywordClassificationType(token.Id())) words += (words.empty() ? "" : " ") + base::ToUtf8(word);
    });
    return words;
}

// `&HFF&` is one number with its type character, but `&HG` has no digit behind the `H` and falls
// apart into an operator and the name `HG`. `s$` and `x!` keep their last character as part of the
// name, while in `rs!Name` and `a&b` it stands by itself, as a name follows at once. `1.x` ends
// the number in front of the dot, `.5D` starts one with it.
TEST(VBLexer, ReadsTokens) {
    struct {
        std::u16string_view text;
        std::string_view tokens;
    } cases[] = {
        {u"a.b>>=1 <> c",
         "Identifier Dot Identifier OperatorRightShiftAssignment LiteralDecimalInteger OperatorInequality "
         "Identifier"},
        {u"x&=y\\2 ^ &HFF& & &O17 & &B1_0S & &HG",
         "Identifier OperatorStringConcatenationAssignment Identifier OperatorIntegerDivision LiteralDecimalInteger "
         "OperatorExponentiation LiteralHexadecimalInteger OperatorStringConcatenation LiteralOctalInteger "
         "OperatorStringConcatenation LiteralBinaryInteger OperatorStringConcatenation OperatorStringConcatenation "
         "Identifier"},
        {u"1_000UL 1.5e-3F .5D 5% 1.x 2E5",
         "LiteralDecimalInteger LiteralFloatingPoint LiteralFloatingPoint "
         "LiteralDecimalInteger LiteralDecimalInteger Dot Identifier LiteralFloatingPoint"},
        {u"[Dim] _a s$ i% rs!Name x! a&b",
         "Identifier Identifier Identifier Identifier Identifier ExclamationPoint Identifier "
         "Identifier Identifier OperatorStringConcatenation Identifier"},
        {u"\"a\"\"b\" \"c\"c \"\" \"two\nlines\"", "LiteralString LiteralCharacter LiteralString LiteralString"},
        {u"a = \"open\nb = \"c\"",
         "Identifier OperatorEquality LiteralString LineTerminator Identifier OperatorEquality "
         "LiteralString"},
        {u"a = \"\nb(\", \")",
         "Identifier OperatorEquality LiteralString LineTerminator Identifier OpenParenthesis LiteralString "
         "CloseParenthesis"},
        // What stands between quotes may look like code, and only joins tell that it is none.
        {u"a = \"set\n b = '\" & c.D(\"e\") & \"',\n .f:g{h=\" & i & \"}\n j=1\"\nk",
         "Identifier OperatorEquality LiteralString OperatorStringConcatenation Identifier Dot Identifier OpenParenthesis "
         "LiteralString CloseParenthesis OperatorStringConcatenation LiteralString OperatorStringConcatenation Identifier "
         "OperatorStringConcatenation LiteralString LineTerminator Identifier"},
        // An open text leaves those below it alone.
        {u"a = \"b\nc = \"<d>\n</d>\"\ne = \"\n f\"",
         "Identifier OperatorEquality LiteralString LineTerminator Identifier OperatorEquality LiteralString LineTerminator "
         "Identifier OperatorEquality LiteralString"},
        {u"#1/1/2000# # 8:00 PM # a #b", "LiteralDate LiteralDate Identifier  Identifier"},
        {u"a = b _ ' why\n + c",
         "Identifier OperatorEquality Identifier LineContinuation CommentSingleLine LineTerminator "
         "OperatorAddition Identifier"},
        {u"$\"a{b:N2}\"\"{{\"",
         "InterpolatedStringStart InterpolatedStringText InterpolatedCodeStart Identifier "
         "InterpolatedStringFormat InterpolatedCodeEnd InterpolatedStringText InterpolatedStringEnd"},
        {u"Rem a\nx.Rem ' b\n''' <a>b\nc",
         "CommentRem LineTerminator Identifier Dot Identifier CommentSingleLine "
         "LineTerminator DocumentationCommentDelimiter DocumentationCommentText "
         "DocumentationCommentTag DocumentationCommentText LineTerminator Identifier"},
        {u"#End   Region ' a\n#If B Then\n#Foo\n#",
         "PreprocessorDirectiveKeywordEndRegion PreprocessorDirectiveText CommentSingleLine LineTerminator "
         "PreprocessorDirectiveKeywordIf PreprocessorDirectiveText LineTerminator "
         "PreprocessorDirectiveText LineTerminator "},
        {u"Imports <xmlns:a='urn:x'>\nImports <xmlns\nx.Imports < y",
         "KeywordImports OperatorLessThan Identifier OperatorEquality LiteralString OperatorGreaterThan LineTerminator "
         "KeywordImports OperatorLessThan Identifier LineTerminator Identifier Dot Identifier OperatorLessThan Identifier"},
        {u"x = <a b='>'><%= <c/> %><d/></a>.<b>", "Identifier OperatorEquality LiteralXml Dot LiteralXml"},
        {u"x...<a>.@b.@<c-d> < e",
         "Identifier TripleDot LiteralXml DotAt XmlAttribute DotAt XmlAttribute OperatorLessThan "
         "Identifier"},
        {u"a = _\n <?xml version='1.0'?>\n <!-- b --> <c/>\nd",
         "Identifier OperatorEquality LineContinuation LineTerminator "
         "LiteralXml LineTerminator Identifier"},
        {u"F(<a/>, <Out()> ByRef b, <C> d As E, 1 <f)",
         "Identifier OpenParenthesis LiteralXml Comma OperatorLessThan Identifier "
         "OpenParenthesis CloseParenthesis OperatorGreaterThan KeywordByRef "
         "Identifier Comma OperatorLessThan Identifier OperatorGreaterThan "
         "Identifier KeywordAs Identifier Comma LiteralDecimalInteger "
         "OperatorLessThan Identifier CloseParenthesis"},
        // Nobody has closed it yet.
        {u"x = <a>\nEnd Sub", "Identifier OperatorEquality LiteralXml LineTerminator KeywordEnd KeywordSub"},
        {u"x = <a\nEnd Sub\nb > c",
         "Identifier OperatorEquality LiteralXml LineTerminator KeywordEnd KeywordSub LineTerminator Identifier "
         "OperatorGreaterThan Identifier"},
        // A tag in it has lost its end.
        {u"x = <a>\n <b c=\"\n d\n <e/>\n </b\n f\n</a>\ng",
         "Identifier OperatorEquality LiteralXml LineTerminator Identifier"},
    };
    // An open quote, or XML that nobody closes, ends with its line, so that `End Sub` in the next
    // one is still two keywords. A text whose closing quote is found may run over lines and is one
    // token. What `<` means depends on its place: `F(<a/>` has XML, `<Out()> ByRef b` an
    // attribute, and `1 <f` a comparison.
    for (const auto& each : cases) EXPECT_EQ(DescribeTokens(each.text), each.tokens) << base::ToUtf8(each.text);
}

// Behind a dot or `!`, and in front of `:=`, a word is a name, so `obj.End : obj!Date :
// F(Text:=1)` has no keyword. A dot at the end of a line reaches over the break to `Select(b)`,
// but not to `End Sub`, since that would cost the method its end.
TEST(VBLexer, TellsWordsFromNames) {
    struct {
        std::u16string_view text;
        std::string_view keywords;
    } cases[] = {
        {u"dim END as string", "dim END as string"},
        {u"obj.End : obj!Date : F(Text:=1, Step := 2) : Me.Select()", "Me"},
        {u"a = obj.\nEnd Sub", "End Sub"},
        {u"a = list.\n  Select(b).\n  Where(c).\n  Single()", ""},
        {u"' Ends here.\nEnd Sub", "End Sub"},
        {u"Option Strict Off\nOption Compare Text\nstrict = off + compare", "Option Strict Off Option Compare"},
        {u"Custom Event A As B : custom = 1", "Custom Event As"},
        {u"Public Async Function A() : Dim async, await, yield, iterator As B", "Public Async Function Dim As"},
        {u"Await a.B() : c = Await (d) : await = 1 : Yield x : yield = Yield", "Await Await Yield"},
        {u"Dim order, group, take, skip, where, equals, by, into, join, distinct, from As A", "Dim As"},
        {u"order = take + skip : from = 1 : Take(5) : Order.By(group)", ""},
        {u"q = From a In b\n  Where (a > 1) Take While a Skip 5 Distinct\n  Join c In d On a.X Equals c.X\n  Order By a "
         u"Descending, c\n  Group a By a.Y Into Group, Count()\n  Select Group",
         "From In Where Take While Skip Distinct Join In On Equals Order By Descending Group By Into Select"},
        {u"q = From a In b Where .C Take -1\norder.Save()\nskip += 1\ntake = 2\nby -= 3", "From In Where Take"},
        {u"q = From order In take Where order.A Select group = order Distinct : Await order.B()",
         "From In Where Select Distinct Await"},
        {u"Dim a As New List(Of B) From {1} : c = New D() From\n{2}", "Dim As New Of From New From"},
        {u"Interface A(Of In B, Out C) : Shared Operator IsTrue(isTrue As A)",
         "Interface Of In Out Shared Operator IsTrue As"},
        {u"Mid(a, 1) = b : c = Mid(a, 1) : d = IIf(e, f, g) : iif = 1", "Mid IIf"},
    };
    // Words of a query count while the query is open. `q = From a In b Where .C Take -1` has four,
    // but the next line, `order.Save()`, is a statement and ends it, and so `skip += 1` and `take
    // = 2` begin with names. `Await` needs an operand: `await = 1` assigns to a variable. `Mid` is
    // a keyword where it is assigned to, not in `c = Mid(a, 1)`.
    for (const auto& each : cases) EXPECT_EQ(FindKeywords(each.text), each.keywords) << base::ToUtf8(each.text);
}

TEST(VBLexer, KnowsHowWordsAreWritten) {
    std::string loose;
    ForEachToken(u"Dim DIM end If a.dim\n#end Region\n#Region", [&](const text::Token& token, std::u16string_view text) {
        // The flag marks keywords whose case differs from the usual one. `#end Region` is a single
        // token and so appears whole, and `dim` behind the dot is no keyword.
        if (token.HasFlag(text::MergableLexerFlags::LooseMatch)) loose += base::ToUtf8(text) + " ";
    });
    EXPECT_EQ(loose, "DIM end #end Region ");
    // `From` fails since it depends on its place, and `Dims` since the whole word has to match.
    EXPECT_TRUE(VBLexer::IsKeyword(u"dim") && !VBLexer::IsKeyword(u"From") && !VBLexer::IsKeyword(u"Dims"));
}

}  // namespace
}  // namespace veltramond::languages::vb
