/*
 * Checks that the tests for the kind of a token agree with the keys of the tokens, over the whole
 * range of ids, and that ids and modifiers give the expected words. A new id whose number falls
 * outside the ranges of its kind is caught here.
 */
#include "veltramond/languages/dotnet/csharp/token_ids.h"

#include <gtest/gtest.h>

namespace veltramond::languages::csharp {
namespace {

using Id = CSharpTokenId;

// The numbers of one kind do not all follow one another: what the language got later stands at the end.
TEST(CSharpTokenIds, EachKindHasItsTokens) {
    const Id ids;
    for (int32_t id = ids.MinId(); id <= ids.MaxId(); ++id) {
        std::u16string_view key = ids.GetKey(id);
        // Parts of interpolated strings count as literals although their keys begin differently.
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

TEST(CSharpTokenIds, DescribeTheirWords) {
    // The prefix for the kind is dropped; a key without one stays whole.
    EXPECT_EQ(Id().GetDescription(Id::KeywordForEach), u"ForEach");
    EXPECT_EQ(Id().GetDescription(Id::ContextualKeywordWith), u"With");
    EXPECT_EQ(Id().GetDescription(Id::OpenCurlyBrace), u"OpenCurlyBrace");
    // Not merely a change of case: Final is sealed in C#.
    EXPECT_EQ(Id::GetKeywordForModifier(u"Final"), u"sealed");
    EXPECT_EQ(Id::GetKeywordForModifier(u"ReadOnly"), u"readonly");
}

}  // namespace
}  // namespace veltramond::languages::csharp
