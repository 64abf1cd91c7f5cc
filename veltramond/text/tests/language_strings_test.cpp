#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/string_helper.h"
#include "veltramond/text/model/string_resources.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

TEST(LanguageStrings, TheFirstLineBreakDecidesHowLinesEnd) {
    struct Case {
        std::u16string_view text;
        LineTerminator terminator;
        std::vector<std::u16string> lines;
        TextPosition delta;
    };
    using enum LineTerminator;
    const Case cases[] = {
        {u"", CarriageReturnNewline, {u""}, {0, 0}},     {u"ab", CarriageReturnNewline, {u"ab"}, {0, 2}},
        {u"a\nb\n", Newline, {u"a", u"b", u""}, {2, 0}}, {u"a\rb\nc", CarriageReturn, {u"a", u"b", u"c"}, {2, 1}},
        {u"\r", CarriageReturn, {u"", u""}, {1, 0}},     {u"a\r\nbc\rd", CarriageReturnNewline, {u"a", u"bcd"}, {2, 1}},
        {u"\n\r", Newline, {u"", u""}, {2, 0}},
    };
    for (const auto& [text, terminator, lines, delta] : cases) {
        EXPECT_EQ(StringHelper::GetLineTerminator(text), terminator);
        EXPECT_EQ(StringHelper::ConvertTextToLines(text), lines);
        EXPECT_EQ(StringHelper::GetTextPositionDelta(text), delta);
    }
    EXPECT_EQ(StringHelper::ConvertLinesToText({u"a", u"", u"b"}, CarriageReturnNewline), u"a\r\n\r\nb");
    EXPECT_EQ(StringHelper::GetLineFeedIndices(u"\na\r\n"), (std::vector<int32_t>{0, 3}));
}

TEST(LanguageStrings, TrimsBlanksAtLineEnds) {
    std::u16string text = u"a \t\r\n b\r\nc";
    EXPECT_TRUE(StringHelper::TrimTrailingWhitespace(text));
    EXPECT_EQ(text, u"a\n b\nc");
    std::u16string clean = u"a\r\nb";
    EXPECT_FALSE(StringHelper::TrimTrailingWhitespace(clean));
    EXPECT_EQ(clean, u"a\r\nb");
}

TEST(LanguageStrings, MeasuresAndMakesIndentation) {
    EXPECT_EQ(StringHelper::GetIndentAmount(u"  \tx", 4), 4);
    EXPECT_EQ(StringHelper::GetIndentAmount(u"\t  ", 4), 6);
    EXPECT_EQ(StringHelper::GetIndentText(false, 4, 10), u"\t\t  ");
    EXPECT_EQ(StringHelper::GetIndentText(true, 4, 3), u"   ");
    EXPECT_EQ(StringHelper::GetIndentText(false, 0, -1), u"");
}

TEST(LanguageStrings, DescriptionsHaveSpacesBetweenWords) {
    const std::pair<std::u16string_view, std::u16string_view> cases[] = {
        {u"", u""},
        {u"x", u"x"},
        {u"XML", u"XML"},
        {u"XmlTag", u"Xml Tag"},
        {u"XMLTag", u"XML Tag"},
        {u"tag2Name", u"tag2 Name"},
        {u"AspTagB", u"Asp Tag B"},
    };
    for (const auto& [identifier, description] : cases) EXPECT_EQ(StringHelper::CreateDescription(identifier), description);
}

TEST(LanguageStrings, TextsCanBeReplacedByKey) {
    EXPECT_EQ(SR::GetString(SRName::UIClassificationTypeComment), u"Comment");
    EXPECT_EQ(SR::GetString(SRName::ExNoMergableToken, {u"CalcLexer"}), u"The lexer CalcLexer did not create a token.");
    SR::Table().SetCustomString(u"UISearchResultWrapped", u"Umgebrochen");
    EXPECT_EQ(SR::GetString(SRName::UISearchResultWrapped), u"Umgebrochen");
    SR::Table().ClearCustomStrings();
}

TEST(LanguageStrings, ClassificationTypesAreEqualByKey) {
    ClassificationType keyword(u"Keyword", u"Word of the language"), other(u"keyword");
    EXPECT_EQ(keyword, *ClassificationTypes::Keyword());
    EXPECT_NE(other, *ClassificationTypes::Keyword());
    EXPECT_EQ(other.Description(), u"keyword");
    EXPECT_EQ(keyword.ToString(), u"ClassificationType[Keyword]");
    EXPECT_EQ(ClassificationTypes::Comment(), ClassificationTypes::Comment());
}

}  // namespace
}  // namespace veltramond::text
