/*
 * Types into JSON text and compares the indentation, closing brackets and caret that result, then
 * checks folding and colors. In the typing cases | marks the caret, both in the text before and in
 * the text expected after. Folding is read from a document's outlining tree, colors from a string
 * that names each colored part.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/languages/shared/tests/typed_text.h"
#include "veltramond/languages/web/json/json_language.h"
#include "veltramond/languages/web/tests/token_colors.h"

#include <gtest/gtest.h>

namespace veltramond::languages::json {
namespace {

// An empty text gets four spaces a level, but existing code sets the measure: behind "a": {},
// indented by two, the new line gets two as well. Brackets that were not typed must appear behind
// the caret.
TEST(JsonTyping, BracketsAndLinesFindTheirPlace) {
    struct {
        std::u16string_view before, typed, after;
    } cases[] = {
        {u"|", u"{\n\"a\": [\n1,\n2", u"{\n    \"a\": [\n        1,\n        2|\n    ]\n}"},
        {u"|", u"{\n\"a\": {\n\"b\": 1", u"{\n    \"a\": {\n        \"b\": 1|\n    }\n}"},
        {u"|", u"{\n\"a\": [\n{\"b\": 1}\n]\n}", u"{\n    \"a\": [\n        {\"b\": 1}\n    ]\n}|"},
        {u"{\n  \"a\": {},|\n}", u"\n", u"{\n  \"a\": {},\n  |\n}"},
        {u"{\n  \"a\": [\n    1\n  ],|\n}", u"\n", u"{\n  \"a\": [\n    1\n  ],\n  |\n}"},
        {u"{\n  \"a\":\n    1,|\n}", u"\n", u"{\n  \"a\":\n    1,\n  |\n}"},
        {u"{ \"a\": {}, \"b\": 1,|\n}", u"\n", u"{ \"a\": {}, \"b\": 1,\n    |\n}"},
        {u"{\n    \"a\": 1|}", u"\n", u"{\n    \"a\": 1\n|}"},
        {u"{\"a\": 1, \"b\": 2|}", u"\n", u"{\"a\": 1, \"b\": 2\n|}"},
        {u"|", u"[1,\n2", u"[1,\n    2|]"},
        {u"{\n    \"a\": 1\n    |", u"}", u"{\n    \"a\": 1\n}|"},
        {u"{ // {|\n}", u"\n", u"{ // {\n    |\n}"},
        {u"{\"it|\": 1}", u"{", u"{\"it{|\": 1}"},
        {u"|", u"{\"a\": [\"b\\\"", u"{\"a\": [\"b\\\"|\"]}"},
    };
    for (const auto& each : cases) {
        auto text = TypeInto(base::Make<JsonSyntaxLanguage>(), std::u16string(each.before), each.typed);
        EXPECT_EQ(base::ToUtf8(text), base::ToUtf8(each.after)) << base::ToUtf8(each.before);
    }
}

/// Its partner is too far away to look for it.
TEST(JsonTyping, BracketsBehindLongContentsFindTheirPlace) {
    std::u16string items;
    // Each line has 7 characters, so about 21,000 lie between the two brackets.
    for (int i = 0; i < 3'000; ++i) items += u"    1,\n";
    auto text = TypeInto(base::Make<JsonSyntaxLanguage>(), u"[\n" + items + u"    1\n    |", u"]");
    // The typed bracket must move from column 4 to column 0, under its partner. Only the tail is
    // printed on failure, since the text is so long.
    EXPECT_TRUE(text.ends_with(u"\n    1\n]|")) << base::ToUtf8(text.substr(text.size() - 20));
}

TEST(JsonFolding, WhatTakesSeveralLines) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetText(u"{\n\"a\": [\n1, [2]\n],\n\"b\": {}\n}");
    document->SetLanguage(base::Make<JsonSyntaxLanguage>());
    const auto& root = document->OutliningManager()->RootNode();
    ASSERT_EQ(root.Count(), 1);
    ASSERT_EQ(root[0]->Count(), 1);
    // Offset 7 is the [ behind "a":, so the array folds from its bracket. [2] and {} stay on one
    // line and get no node, hence the counts of 1 and 0.
    EXPECT_EQ((*root[0])[0]->SnapshotRange().StartOffset(), 7);
    EXPECT_EQ((*root[0])[0]->Count(), 0);
}

TEST(JsonColors, NamesAndValuesDiffer) {
    // The colon decides: "a" is a name although its colon follows on the next line, while "b" is a
    // string.
    EXPECT_EQ(javascript::DescribeColors(base::Make<JsonSyntaxLanguage>(), u"{\"a\"\n : \"b\", \"c\": true} // d"),
              "\"a\"=JsonPropertyName \"b\"=String \"c\"=JsonPropertyName true=Keyword // d=Comment ");
}

}  // namespace
}  // namespace veltramond::languages::json
