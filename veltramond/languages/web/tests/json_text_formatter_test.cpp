/*
 * Formats JSON texts and compares the result with the exact layout expected, or with the input
 * where nothing may change. Format makes a new formatter for each call, so no setting passes from
 * one case to the next, and FormatText applies it to the whole text or to a selection. Several
 * tests format their own result again, which must change nothing.
 */
#include "veltramond/languages/web/json/json_text_formatter.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/tests/formatted_text.h"

#include <gtest/gtest.h>

namespace veltramond::languages::json {
namespace {

using text::TextRange;

std::u16string Format(std::u16string_view text, std::optional<TextRange> selection = {}, bool isBraceOnNewLine = false) {
    JsonTextFormatter formatter;
    formatter.SetIsOpeningBraceOnNewLine(isBraceOnNewLine);
    return FormatText(formatter, text, selection);
}

// This also takes blanks out of strings, so it only suits texts that have none there.
std::u16string WithoutBlanks(std::u16string text) {
    std::erase_if(text, base::IsWhiteSpace);
    return text;
}

TEST(JsonTextFormatter, EachMemberHasItsLine) {
    EXPECT_EQ(Format(u"{\"a\":1,\"b\":[1,2],\"c\":{}}"), u"{\n  \"a\": 1,\n  \"b\": [\n    1,\n    2\n  ],\n  \"c\": {}\n}");
    // The setting moves square brackets, too, and the bracket stands as deep as the member it
    // belongs to.
    EXPECT_EQ(Format(u"{\"b\":[1]}", {}, true), u"{\n  \"b\":\n  [\n    1\n  ]\n}");
    EXPECT_EQ(Format(u" \n [ { } , [\n] ]\n\n"), u"[\n  {},\n  []\n]");
}

/// Comments, and what is wrong, stay as they are; the second time there is nothing to do.
TEST(JsonTextFormatter, KeepsApartWhatIsApart) {
    // Later lines of a comment move as far as the line it begins in: "two" goes from three blanks
    // to five when its comment moves in by two. An unclosed string keeps the line break behind it,
    // while "end\\" is closed, as its last backslash is itself escaped, and so the comma moves up
    // to it.
    struct {
        std::u16string_view text, formatted;
    } cases[] = {
        {u"{// one\n\"a\":1, // two\n/* three */ \"b\":2}", u"{// one\n  \"a\": 1, // two\n  /* three */ \"b\": 2\n}"},
        {u"[\n/* one\n   two */\n1]", u"[\n  /* one\n     two */\n  1\n]"},
        {u"  [\n1, /* one\n      two */ /* three\n     four */\n2]",
         u"[\n  1, /* one\n        two */ /* three\n       four */\n  2\n]"},
        {u"[1 // last\n]", u"[\n  1 // last\n]"},
        {u"[1 2]", u"[\n  1 2\n]"},
        {u"{\"a\":1}\n{\"b\":2}", u"{\n  \"a\": 1\n}\n{\n  \"b\": 2\n}"},
        {u"['a  b, 1', 1]", u"[\n  'a  b, 1',\n  1\n]"},
        {u"[a  b, #  c]", u"[a  b, #  c]"},
        {u"[\"open\n, 1]", u"[\"open\n,\n  1\n]"},
        {u"[\"end\\\\\"\n, 1]", u"[\n  \"end\\\\\",\n  1\n]"},
    };
    for (const auto& each : cases) {
        auto formatted = Format(each.text);
        EXPECT_EQ(base::ToUtf8(formatted), base::ToUtf8(each.formatted));
        EXPECT_EQ(base::ToUtf8(Format(formatted)), base::ToUtf8(formatted));
    }
}

TEST(JsonTextFormatter, SelectionsKeepTheRest) {
    std::u16string text = u"{\n\"a\":1,\n\"b\":2,\n\"c\":3\n}";
    auto start = static_cast<int32_t>(text.find(u"\"b"));
    // Six characters are just "b":2, and yet the indentation before them is set as well. The lines
    // of "a" and "c" stay at column 0.
    EXPECT_EQ(Format(text, TextRange(start, start + 6)), u"{\n\"a\":1,\n  \"b\": 2,\n\"c\":3\n}");
}

/// Its thousands of edits are joined.
TEST(JsonTextFormatter, TextsInOneLine) {
    std::u16string text = u"[1";
    for (int i = 0; i < 50'000; ++i) text += u",{\"a\":1}";
    auto formatted = Format(text + u"]");
    // The input has no blanks of its own, so it can be compared as it is; this shows that no
    // member was lost or doubled.
    EXPECT_EQ(WithoutBlanks(formatted), text + u"]");
    EXPECT_TRUE(formatted.ends_with(u"\n  {\n    \"a\": 1\n  }\n]"));
    EXPECT_EQ(Format(formatted), formatted);
}

}  // namespace
}  // namespace veltramond::languages::json
