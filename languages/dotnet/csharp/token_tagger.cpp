/*
 * Chooses the classification of a C# token by its id. The tests run from top to bottom and the
 * first that fits decides; what none of them takes is left to the base class.
 */
#include "languages/dotnet/csharp/token_tagger.h"

#include "languages/dotnet/csharp/token_ids.h"

namespace veltramond::languages::csharp {

base::Ref<text::IClassificationType> CSharpTokenTagger::ClassifyToken(const text::Token& token) const {
    using Id = CSharpTokenId;
    int32_t id = token.Id();
    if (id == Id::Identifier) return types.identifier;
    if (Id::IsKeywordClassificationType(id)) return types.keyword;
    if (Id::IsCommentClassificationType(id)) return types.comment;
    // The marks around code in an interpolated string look like the string, not like the code
    // between them.
    bool isInText = id == Id::InterpolatedCodeStart || id == Id::InterpolatedCodeEnd;
    if (Id::IsStringClassificationType(id) || isInText) return types.string;
    if (Id::IsVerbatimStringClassificationType(id)) return types.csharpVerbatimString;
    if (Id::IsNumberClassificationType(id)) return types.number;
    if (id == Id::DocumentationCommentText) return types.xmlDocumentationComment;
    // The text of such comments has been taken above, so what remains counts as a tag.
    if (Id::IsDocumentationComment(id)) return types.xmlDocumentationTag;
    if (Id::IsPreprocessorKeywordClassificationType(id)) return types.preprocessorKeyword;
    return TokenTagger::ClassifyToken(token);
}

}  // namespace veltramond::languages::csharp
