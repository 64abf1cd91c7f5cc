/*
 * Runs the JSON grammar on whole texts and checks the nodes it builds, the trees and errors of
 * broken texts, and that an aborted request ends the parse. Most texts go through ParseJson, which
 * returns tree and errors together. The last test builds its request by hand, because it has to
 * set the state before the parse.
 */
#include "veltramond/text/tests/parsing_json.h"

#include "veltramond/text/tests/parsing_fixture.h"

#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text::parsing;

namespace {

base::Ref<LLParseData> ParseJson(std::u16string text) {
    // Built once and used for text after text, so a parse must leave nothing behind that changes
    // the next.
    static const auto parser = base::Make<json::JsonParser>();
    return sample::Parse(parser, std::move(text));
}

}  // namespace

TEST(ParsingJson, BuildsNodesOfTheLanguage) {
    auto data = ParseJson(u"{\n  \"size\": [1.5e3, \"a\\\"]\"]\n}");
    const auto* object = base::As<json::JsonObject>(data->Ast());
    ASSERT_TRUE(object);
    ASSERT_EQ(object->members.size(), 1u);
    const auto& member = *object->members[0];
    EXPECT_EQ(member.name->text.ToString(), u"\"size\"");
    EXPECT_EQ(member.StartOffset(), 4);
    // The parent is the object itself: the list nodes that the grammar uses on the way do not show
    // up in the tree.
    EXPECT_EQ(member.Parent(), object);
    const auto* array = base::As<json::JsonArray>(member.value);
    ASSERT_TRUE(array);
    EXPECT_EQ(base::As<json::JsonLiteral>(array->items[0])->kind, json::LiteralKind::Number);
    EXPECT_EQ(base::As<json::JsonLiteral>(array->items[1])->text.ToString(), u"\"a\\\"]\"");
    // The string takes the offsets 20 to 25, so 22 lies inside it. Its escaped quote does not end
    // it, and the bracket behind that belongs to the string.
    EXPECT_EQ(data->Ast()->FindDescendantNode(22), array->items[1]);
}

TEST(ParsingJson, BrokenTextHasErrorsAndATree) {
    // A missing separator is reported and the next item still read, while an item that cannot be
    // read is skipped up to the next separator or closing bracket. In the last case `}` at
    // character 20 ends the open array as well, so the inner object still gets its end and `"d"`
    // stays a member of the outer one.
    struct Case {
        const char16_t* text;
        const char* tree;
        const char* errors;
    } cases[] = {
        {u"", "none", "Value expected (1,1)"},
        {u"?", "none", "Value expected (1,1)"},
        {u"1 2", "1", "Unexpected text (1,3)"},
        {u"[1,\n 2\n", "JsonArray(1 2)", "']' expected (2,3)"},
        {u"[1 2]", "JsonArray(1 2)", "',' expected (1,4)"},
        {u"[1,]", "JsonArray(1)", "Value expected (1,4)"},
        {u"[,1,?,3]", "JsonArray(1 3)", "Value expected (1,2); Value expected (1,5)"},
        {u"{\"a\" 1}", "JsonObject(JsonMember(\"a\" 1))", "':' expected (1,6)"},
        {u"{\"a\":}", "JsonObject(JsonMember(\"a\"))", "Value expected (1,6)"},
        {u"{a:1, \"b\":2}", "JsonObject(JsonMember(\"b\" 2))", "String expected (1,2)"},
        {u"{\"a\":{\"b\":1, \"c\":[2}, \"d\":3}",
         "JsonObject(JsonMember(\"a\" JsonObject(JsonMember(\"b\" 1) JsonMember(\"c\" JsonArray(2)))) JsonMember(\"d\" 3))",
         "']' expected (1,20)"},
    };
    for (const auto& each : cases) {
        auto data = ParseJson(each.text);
        EXPECT_EQ(sample::Show(data->Ast()), each.tree);
        EXPECT_EQ(sample::ShowErrors(*data), each.errors);
    }
}

TEST(ParsingJson, EndsOnceNobodyWaitsForTheResult) {
    std::u16string text = u"[1";
    for (int count = 0; count < 1000; ++count) text += u",1";
    auto parser = base::Make<json::JsonParser>();
    auto reader = base::Make<text::StringTextBufferReader>(text + u"]");
    auto request = base::Make<ParseRequest>(u"numbers", reader, parser, nullptr);
    // Set before the parse begins, so the test needs no second thread. The parser must throw and
    // not return a tree of part of the 1001 items.
    request->SetState(ParseRequestState::Aborted);
    EXPECT_THROW(parser->Parse(*request), base::OperationCanceledException);
}
