/*
 * Parses JSON texts, many of them broken, and compares both the tree and the errors with what is
 * expected. Parsed puts a text into a document with the JSON language and keeps its parse data;
 * Errors and Write turn the two halves of that data into short strings. The nodes are those of the
 * JavaScript syntax tree, hence the using directive for that namespace. Unescaping is also tested
 * on its own, without a document.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/web/javascript/syntax_tree.h"
#include "veltramond/languages/web/json/json_language.h"
#include "veltramond/text/parsing/llparser/ll_parse_data.h"

#include <gtest/gtest.h>

namespace veltramond::languages::json {
namespace {

using namespace javascript;

/// The tree and the errors of a text.
struct Parsed {
    explicit Parsed(std::u16string_view text) {
        document->SetLanguage(base::Make<JsonSyntaxLanguage>());
        // The parse data is read right after the text is set, with no waiting in between, so the
        // language has to be there first.
        document->SetText(text);
        data = base::As<text::parsing::LLParseData>(document->ParseData());
    }
    /// "'x' expected (line,character)" for each.
    std::string Errors() const {
        std::string errors;
        for (const auto& error : data->Errors()) {
            // Only the start of an error counts, and lines and characters begin at 0. In [1 2] the
            // comma is missed at the 2, which is character 3.
            auto start = error.positionRange.startPosition;
            errors += (errors.empty() ? "" : "; ") + base::ToUtf8(error.description.value_or(u"")) + " " +
                      std::to_string(start.line) + "," + std::to_string(start.character);
        }
        return errors;
    }

    base::Ref<editor::EditorDocument> document = base::Make<editor::EditorDocument>();
    base::Ref<text::parsing::LLParseData> data;
};

/// The tree as a text in the same language, without blanks.
std::string Write(const text::parsing::IAstNode* node) {
    // Names and strings lose their quotes and escapes, so "1" and 1 look the same here. A cast of
    // null gives null, so a missing value falls through to the ? at the end, just like a node of
    // another kind.
    std::string text;
    if (auto array = dynamic_cast<const ArrayInitializerExpression*>(node)) {
        for (auto item : array->initializers) text += (text.empty() ? "" : ",") + Write(item);
        return "[" + text + "]";
    }
    if (auto object = dynamic_cast<const ObjectInitializerExpression*>(node)) {
        for (auto member : object->members)
            text += (text.empty() ? "" : ",") + Write(member->name) + ":" + Write(member->initializer);
        return "{" + text + "}";
    }
    if (auto name = dynamic_cast<const SimpleName*>(node)) return base::ToUtf8(name->Text());
    if (auto literal = dynamic_cast<const LiteralExpression*>(node)) return base::ToUtf8(literal->StringValue());
    return "?";
}

TEST(JsonParser, ReadsOnBehindErrors) {
    // What is missing at the end of a line or text is reported right behind the last thing read:
    // "b" without its colon gives 0,12, not a place on the next line. One mistake should give one
    // error, so all that follows the x up to the comma before "c" is passed over silently.
    struct {
        std::u16string_view text;
        std::string_view tree, errors;
    } cases[] = {
        {u"{\"a\" : 1, \"b\": [true, null, -1.5e+3], \"c\": {}}", "{a:1,b:[true,null,-1.5e+3],c:{}}", ""},
        {u"// why\n[\"x\\u0042\\n\" /* } */]", "[xB\n]", ""},
        {u"[1 2]", "[1,2]", "\",\" expected 0,3"},
        {u"[1, 2", "[1,2]", "\"]\" expected 0,5"},
        {u"[1  ", "[1]", "\"]\" expected 0,2"},
        {u"[1,]", "[1]", "Value expected 0,3"},
        {u"{\"a\": 1, \"b\"\n \"c\": 2}", "{a:1,b:?,c:2}", "\":\" expected 0,12"},
        {u"{a: 1}", "{a:1}", "Name in double quotes expected 0,1"},
        {u"{\"a\": 1], \"b\": 2}", "{a:1,b:2}", "\",\" expected 0,7"},
        {u"{\"a\": [1, 2}", "{a:[1,2]}", "\"]\" expected 0,11"},
        {u"{\"a\": x {\"b\": [}, \"c\": 3}", "{a:?,c:3}", "Value expected 0,6"},
        {u"[\"a\n, \"b\\\"\n]", "[a,b]", "The closing quote is missing 0,1; The closing quote is missing 1,2"},
        {u"{\"\\q\": \"a\\u12\", \"b\": \"\\\\q\\/\\u00e4\"}", "{q:a12,b:\\q/ä}",
         "A backslash means nothing here 0,2; A backslash means nothing here 0,9"},
        {u"{} {}", "{}", "Unexpected text 0,3"},
        {u" ", "?", ""},
    };
    for (const auto& each : cases) {
        Parsed parsed(each.text);
        EXPECT_EQ(Write(parsed.data->Ast()), each.tree) << base::ToUtf8(each.text);
        EXPECT_EQ(parsed.Errors(), each.errors) << base::ToUtf8(each.text);
    }
}

TEST(JsonParser, TextsLoseTheirEscapes) {
    struct {
        std::u16string_view text, value;
    } cases[] = {
        {u"\"A\\u0042\\n\"", u"AB\n"},
        {u"\"\\q\\/\\\"\"", u"q/\""},
        {u"\"\\u12", u"12"},
        {u"\"\\uzzzzx\"", u"x"},
        {u"\"a\\", u"a"},
        {u"\"\\ud83d\\uDE00\"", u"\U0001F600"},
    };
    for (const auto& each : cases) EXPECT_EQ(UnescapeString(each.text), each.value) << base::ToUtf8(each.text);
}

/// As deep as nobody writes by hand.
TEST(JsonParser, DeepNestingIsNoDanger) {
    // Recursion for each bracket could exhaust the stack at this depth. Write calls itself for
    // each level, so only the errors are compared here.
    std::u16string text(100'000, u'[');
    EXPECT_EQ(Parsed(text + std::u16string(text.size(), u']')).Errors(), "");
    EXPECT_NE(Parsed(text).Errors(), "");
}

}  // namespace
}  // namespace veltramond::languages::json
