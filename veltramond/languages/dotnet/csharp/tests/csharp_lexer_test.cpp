/*
 * Checks how the C# lexer splits text into tokens, and which words it takes for keywords by what
 * stands around them. Both tests go through tables of a text and the expected result, written as
 * one string with spaces between the parts. ForEachToken runs the lexer over a text; the two
 * functions behind it turn its tokens into such a string, one with the keys of the tokens and the
 * other with the words that count as keywords. A new case is therefore one more row.
 */
#include "veltramond/languages/dotnet/csharp/csharp_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_buffer_readers.h"

#include <functional>
#include <gtest/gtest.h>

namespace veltramond::languages::csharp {
namespace {

using Id = CSharpTokenId;

/// Calls the function with each token that is not white space, and its text.
void ForEachToken(std::u16string_view text, const std::function<void(int32_t id, std::u16string_view token)>& function) {
    // Shared by all cases, while the reader and the coordinator are made anew for each text, so no
    // place or state in a text is carried over by them.
    static const auto lexer = base::Make<CSharpLexer>();
    // The reader gets a copy of the text. Offsets are the same in both, which is why the tokens
    // below can be cut from the original, and they stay valid as long as that does.
    text::StringTextBufferReader reader{std::u16string(text)};
    text::MergableLexerCoordinator coordinator(reader, lexer);
    // White space is left out, but line ends are passed on, and the expected strings have to name
    // them. The token for the end of the document ends the loop and is not passed on.
    for (auto token = coordinator.GetNextToken(); token.Id() != Id::DocumentEnd; token = coordinator.GetNextToken())
        if (token.Id() != Id::Whitespace) function(token.Id(), text.substr(token.StartOffset(), token.Length()));
}

/// The keys of the tokens.
std::string DescribeTokens(std::u16string_view text) {
    std::string keys;
    ForEachToken(text, [&keys](int32_t id, std::u16string_view) {
        // The space goes before each key but the first, so the string has none at its end and can
        // be compared as it is.
        keys += (keys.empty() ? "" : " ") + base::ToUtf8(Id().GetKey(id));
    });
    return keys;
}

/// The words that are keywords only here.
std::string FindContextualKeywords(std::u16string_view text) {
    std::string words;
    ForEachToken(text, [&words](int32_t id, std::u16string_view token) {
        // The word `dynamic` is asked for by its own id, in addition to those that
        // IsContextualKeyword knows. Ordinary keywords such as `int` or `class` are dropped, so
        // they never appear in the expected strings.
        if (Id::IsContextualKeyword(id) || id == Id::KeywordDynamic)
            words += (words.empty() ? "" : " ") + base::ToUtf8(token);
    });
    return words;
}

TEST(CSharpLexer, ReadsTokens) {
    struct {
        std::u16string_view text;
        std::string_view tokens;
    } cases[] = {
        {u"a.b>>=1", "Identifier Dot Identifier OperatorGreaterThan OperatorGreaterThanOrEqual LiteralDecimalInteger"},
        {u"a<<=b?\?=c", "Identifier OperatorLeftShiftAssignment Identifier OperatorNullCoalescingAssignment Identifier"},
        {u"x+=+y-->z",
         "Identifier OperatorAdditionAssignment OperatorAddition Identifier OperatorDecrement "
         "OperatorGreaterThan Identifier"},
        {u"@class _if \\u0069f if", "Identifier Identifier Identifier KeywordIf"},
        {u"1.ToString .5 1..2 1_000uL 0x_FFL 0b1_0 1e5f 2m",
         "LiteralDecimalInteger Dot Identifier LiteralReal LiteralDecimalInteger OperatorRange LiteralDecimalInteger "
         "LiteralDecimalInteger LiteralHexadecimalInteger LiteralBinaryInteger LiteralReal LiteralReal"},
        {u"1_ 10LL", "LiteralDecimalInteger Identifier LiteralDecimalInteger Identifier"},
        {u"'\\'' \"a\\\"b\" @\"a\"\"b\\\" \"c\"u8", "LiteralCharacter LiteralString LiteralVerbatimString LiteralString"},
        {u"\"\"\"a \"b\" c\"\"\" \"\" \"\"\"\n \"\" \n\"\"\"", "LiteralVerbatimString LiteralString LiteralVerbatimString"},
        {u"\"open\nx", "LiteralString LineTerminator Identifier"},
        {u"$\"a{b:N2}\" $@\"{c}\"\"\"",
         "InterpolatedStringStart InterpolatedStringText InterpolatedCodeStart Identifier InterpolatedStringFormat "
         "InterpolatedCodeEnd InterpolatedStringEnd InterpolatedStringStart InterpolatedCodeStart Identifier "
         "InterpolatedCodeEnd InterpolatedStringText InterpolatedStringEnd"},
        {u"a /* b\n */ // c\n/*/", "Identifier CommentMultiLine CommentSingleLine LineTerminator CommentMultiLine"},
        {u"/// <a>Hi</a>\nb",
         "DocumentationCommentDelimiter DocumentationCommentText DocumentationCommentTag "
         "DocumentationCommentText DocumentationCommentTag LineTerminator Identifier"},
        {u" #if A // b\n#endregion\n# pragma x\n#nullable enable",
         "PreprocessorDirectiveKeywordIf PreprocessorDirectiveText CommentSingleLine LineTerminator "
         "PreprocessorDirectiveKeywordEndRegion LineTerminator PreprocessorDirectiveKeywordPragma "
         "PreprocessorDirectiveText LineTerminator PreprocessorDirectiveText PreprocessorDirectiveText"},
    };
    // The text is added to the message, since the expected tokens alone would not tell which row
    // failed. The rows after it still run.
    for (const auto& each : cases) EXPECT_EQ(DescribeTokens(each.text), each.tokens) << base::ToUtf8(each.text);
}

// The same word often stands in one row as a keyword and as a name, and only the first is
// expected. In `{ get; private set; } = get;` the last `get` is a value, so the result is "get
// set". An empty string means that each such word in the row is a name. Several rows spread over
// lines, with comments, directives or long texts between, because the lexer has to look back past
// them to decide.
TEST(CSharpLexer, TellsWordsFromNames) {
    struct {
        std::u16string_view text;
        // Gives the words as they are written, in their order and with repeats. It does not say
        // which of several equal words was meant, so a row with `dynamic` as both type and name
        // checks their number only.
        std::string_view keywords;
    } cases[] = {
        {u"{ get; private set; } = get;", "get set"},
        {u"int get; set = get + init; get.Set(init);", ""},
        {u"public required string A { readonly get => field; init { field = value; } }", "required get field init field"},
        {u"foreach (var field in fields) field.A = required;", "var"},
        {u"event A B { add { } remove => c; } add(remove);", "add remove"},
        {u"record A(int B); file sealed record struct C; record = file.record;", "record file record"},
        {u"partial class A { partial int B { get; } } partial = async;", "partial partial get"},
        {u"async Task A() { await b; await (c); async = await + 1; var x = async () => 1; }", "async await await var async"},
        {u"yield return yield; yield = nameof(a) + nameof;", "yield nameof"},
        {u"x is not null and (> 1 or < 0) && not == and + or", "not and or"},
        {u"switch (a) { case B b when b.C: when = c with { D = 1 }; }", "when with"},
        {u"from a in b\nwhere (a > 1)\nlet c = a join d in e on a equals d into f\norderby c descending, a\nselect new { a "
         u"}",
         "from where let join on equals into orderby descending select"},
        {u"int from, where, select = 1; group.By(select); on(by); bool descending; descending = !ascending;", ""},
        {u"class A<T, U> where T : notnull, allows ref struct\nwhere U : unmanaged { U unmanaged; }",
         "where notnull allows where unmanaged"},
        {u"dynamic a = (dynamic)b; List<dynamic> c; bool dynamic; dynamic = var;", "dynamic dynamic dynamic"},
        {u"scoped ref int a = ref b; F(scoped Span<int> c); scoped.D(); global using E; global::F g;",
         "scoped scoped global"},
        // Whatever a member, a parameter or a constant is called
        {u"F(DateTime from, Group group, int by, On on, A into, B select) { G(from, group, by); }", ""},
        {u"// Reads from the start; all of it.\nvoid F(Group group, Order by)", ""},
        {u"from a in b // all; of it\nwhere a != \";\"\nselect $\"{from c in a select c}\"",
         "from where select from select"},
        {u"F(int[] dynamic, int i); G(A<B> dynamic); H(int? dynamic, (dynamic, int) c); enum I { dynamic, A } "
         u"(dynamic, a) => 1; [A] dynamic b; Map<int, dynamic, C> d;",
         "dynamic dynamic dynamic"},
        {u"public bool when { get; } int with { get; set; } bool and(int a) { or(1); } public bool or(int a) => b is c or "
         u"(d);",
         "get get set or"},
        {u"nint a = b.nint; delegate* unmanaged<int, void> c;", "nint unmanaged"},
        {u"if (dynamic is null) F(dynamic, nint); var (dynamic, a) = (nint > 1, b < nint); foreach (var c in dynamic) G(c);",
         "var var"},
        {u"(nint, A<dynamic[]>) a; b = (nint)1 + (dynamic)c; d = e is nint; nint* f; typeof(dynamic); new dynamic[1];",
         "nint dynamic nint dynamic nint nint dynamic dynamic"},
        {u"a switch { (1, _) when (b) => c < d, not (E) => F(not(1)), G<H, I> { J: not [1] } /* k */ or (> 1 and < 5) => 2 "
         u"}",
         "when not not or and"},
        {u"try { } catch (A) when (b) { when(c); } switch (d) { case E when when (f): not(g); and(h); }", "when when"},
        {u"T or<T>(T a) where T : B; from a; void F(from b) { from c = d; }", "where"},
        // What stands above them may be no code.
        {u"a switch {\n1 => @\"b\nit's; c\",\n2 when (d) => $@\"{e};\n; \"\";\n\",\n> 2 and < 3 => \"\"\"\n;\n\"\"\",\n4 or "
         u"5 => 6 }",
         "when and or"},
        {u"a switch {\n1 => 2,\n#if B\n2 when (c) => 3,\n#endif\n #region it's; \"\n> 3 and < 4 => 5 }", "when and"},
    };
    // Compares the words rather than the ids, so a word that is found with a wrong contextual id
    // would still match here. The keys are compared in the test above.
    for (const auto& each : cases) EXPECT_EQ(FindContextualKeywords(each.text), each.keywords) << base::ToUtf8(each.text);
}

}  // namespace
}  // namespace veltramond::languages::csharp
