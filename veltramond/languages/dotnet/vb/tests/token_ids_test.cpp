/*
 * Holds what VBTokenId says about its ids against their keys, whose first words name the kind. As
 * every id from the first to the last is asked, a new one whose key and kind disagree fails here.
 * The second test looks at the words shown for some tokens and modifiers.
 */
#include "veltramond/languages/dotnet/vb/token_ids.h"

#include <gtest/gtest.h>

namespace veltramond::languages::vb {
namespace {

using Id = VBTokenId;

TEST(VBTokenIds, EachKindHasItsTokens) {
    const Id ids;
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        std::u16string_view key = ids.GetKey(id);
        // The parts of an interpolated string count as literals though their keys start otherwise.
        bool isText = key.starts_with(u"InterpolatedString");
        EXPECT_EQ(Id::IsKeywordClassificationType(id), key.starts_with(u"Keyword") || key.starts_with(u"Contextual")) << id;
        EXPECT_EQ(Id::IsContextualKeyword(id), key.starts_with(u"Contextual")) << id;
        EXPECT_EQ(Id::IsOperatorClassificationType(id), key.starts_with(u"Operator")) << id;
        EXPECT_EQ(Id::IsLiteral(id), key.starts_with(u"Literal") || isText) << id;
        EXPECT_EQ(Id::IsCommentClassificationType(id), key.starts_with(u"Comment")) << id;
        EXPECT_EQ(Id::IsDocumentationComment(id), key.starts_with(u"Documentation")) << id;
        EXPECT_EQ(Id::IsPreprocessorKeywordClassificationType(id), key.starts_with(u"PreprocessorDirectiveKeyword")) << id;
    }
}

TEST(VBTokenIds, DescribeTheirWords) {
    struct Case {
        int32_t id;
        std::u16string_view description;
    };
    // The first element names its type, which the bare braces behind it need.
    for (auto [id, description] : {Case{Id::KeywordAddHandler, u"AddHandler"},
                                   {Id::ContextualKeywordIIf, u"IIf"},
                                   {Id::PreprocessorDirectiveKeywordConst, u"#Const"},
                                   {Id::PreprocessorDirectiveKeywordEndIf, u"#End If"},
                                   {Id::PreprocessorDirectiveKeywordExternalChecksum, u"#ExternalChecksum"},
                                   {Id::PreprocessorDirectiveText, u"PreprocessorDirectiveText"}})
        EXPECT_EQ(Id().GetDescription(id), description);
    // The flag picks the word for a type or, when false, the one for a member.
    EXPECT_EQ(Id::GetKeywordForModifier(u"Abstract", true), u"MustInherit");
    EXPECT_EQ(Id::GetKeywordForModifier(u"Abstract", false), u"MustOverride");
    EXPECT_EQ(Id::GetKeywordForModifier(u"Public", true), u"Public");
}

}  // namespace
}  // namespace veltramond::languages::vb
