/*
 * Checks how the JavaScript and JSON lexers cut a text into tokens, and which names and colours
 * those tokens get. Texts are run through the same coordinator that the formatter uses, and the
 * tokens are written out as one line of descriptions, so that a case is just a text and its
 * expected line.
 */
#include "veltramond/languages/web/javascript/javascript_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/javascript/ast_node_ids.h"
#include "veltramond/languages/web/javascript/javascript_language.h"
#include "veltramond/languages/web/json/json_lexer.h"
#include "veltramond/languages/web/tests/token_colors.h"
#include "veltramond/text/lexing/lexers/mergable_lexer_coordinator.h"
#include "veltramond/text/model/text_document.h"

#include <gtest/gtest.h>

namespace veltramond::languages::javascript {
namespace {

/// The descriptions of the tokens, without white space.
std::string DescribeTokens(const base::Ref<text::IMergableLexer>& lexer, std::u16string_view text) {
    // The lexer reads from a snapshot, so the text needs a document first. The end token stops the
    // loop and is not described. Line ends are listed where the lexer gives them a token of their
    // own, as JavaScript does; in JSON they are white space.
    auto document = base::Make<text::TextDocument>();
    document->SetText(text);
    auto reader = document->CurrentSnapshot()->GetBufferReader();
    text::MergableLexerCoordinator coordinator(reader, lexer);
    std::string tokens;
    for (auto token = coordinator.GetNextToken(); token.Id() != text::TokenIdProviderBase::DocumentEnd;
         token = coordinator.GetNextToken()) {
        if (token.Id() == JavaScriptTokenId::Whitespace) continue;
        tokens += (tokens.empty() ? "" : " ") + base::ToUtf8(JavaScriptTokenId().GetDescription(token.Id()));
    }
    return tokens;
}

// A slash depends on what stands before it: behind a name it divides, behind = or return it begins
// a regular expression. In 1..a the first dot belongs to the number and the second is a sign.
// Keywords must match in case, so Break is a name.
TEST(JavaScriptLexer, TellsTokensApart) {
    struct {
        std::u16string_view text;
        std::string_view tokens;
    } cases[] = {
        {u"a/b /=c", "Identifier OperatorDivision Identifier OperatorDivisionAssignment Identifier"},
        {u"x = /ab+c/gi;", "Identifier OperatorAssignment LiteralRegularExpression SemiColon"},
        {u"return /=x/", "Return LiteralRegularExpression"},
        {u"0x 1e 0123 .5 1..a",
         "LiteralHexadecimalInteger LiteralReal LiteralDecimalInteger LiteralReal LiteralReal Dot "
         "Identifier"},
        {u">>>= !== <<=", "OperatorZeroFillRightShiftAssignment OperatorStrictInequality OperatorLeftShiftAssignment"},
        {u"Break _if if instanceof let", "Identifier Identifier If InstanceOf Let"},
        {u"'a\\\nb' 'c\n", "LiteralSingleQuoteString LiteralSingleQuoteString LineTerminator"},
    };
    auto lexer = base::Make<JavaScriptLexer>();
    for (const auto& each : cases) EXPECT_EQ(DescribeTokens(lexer, each.text), each.tokens) << base::ToUtf8(each.text);
}

// A quoted text is a name if a colon follows, even behind blanks and a line end. A number may not
// go on after a leading zero, so 012 gives two, while -1.5e3 is one with its sign.
TEST(JsonLexer, TellsTokensApart) {
    struct {
        std::u16string_view text;
        std::string_view tokens;
    } cases[] = {
        {u"\"a\" \n : \"b\" , \"c\"]",
         "JsonPropertyNameDoubleQuoteString Colon LiteralDoubleQuoteString Comma "
         "LiteralDoubleQuoteString CloseSquareBrace"},
        {u"012 -1.5e3", "LiteralReal LiteralReal LiteralReal"},
        {u"true True null", "True Identifier Null"},
    };
    auto lexer = base::Make<json::JsonLexer>();
    for (const auto& each : cases) EXPECT_EQ(DescribeTokens(lexer, each.text), each.tokens) << base::ToUtf8(each.text);
}

// Pins the numbers of some ids. An unknown number has an empty key and is no failure.
TEST(JavaScriptIds, HaveNames) {
    JavaScriptAstNodeId nodes;
    EXPECT_EQ(nodes.GetKey(13026), u"ObjectInitializerExpression");
    EXPECT_EQ(nodes.GetDescription(13014), u"For each statement");
    EXPECT_TRUE(nodes.GetKey(12999).empty());
    auto states = base::Make<JavaScriptLexer>()->LexicalStateIdProvider();
    EXPECT_EQ(states->GetKey(13000), u"Default");
}

// Brackets and operators are missing from the expected line, as they have no colour of their own.
// A regular expression is coloured like a string.
TEST(JavaScriptColors, SignsAreText) {
    EXPECT_EQ(DescribeColors(base::Make<JavaScriptSyntaxLanguage>(), u"if (a != 'b') /c/ + 1 // d"),
              "if=Keyword a=Identifier 'b'=String /c/=String 1=Number // d=Comment ");
}

}  // namespace
}  // namespace veltramond::languages::javascript
