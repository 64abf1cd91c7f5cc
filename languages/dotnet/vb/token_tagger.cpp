/*
 * Picks the classification of a VB token by testing its id against one group after another; the
 * first match wins, and ids of no group go to the base tagger.
 */
#include "languages/dotnet/vb/token_tagger.h"

#include "languages/dotnet/vb/token_ids.h"

namespace veltramond::languages::vb {

base::Ref<text::IClassificationType> VBTokenTagger::ClassifyToken(const text::Token& token) const {
    using Id = VBTokenId;
    int32_t id = token.Id();
    if (id == Id::Identifier) return types.identifier;
    if (Id::IsKeywordClassificationType(id)) return types.keyword;
    if (Id::IsCommentClassificationType(id)) return types.comment;
    // The marks around code in an interpolated string look like the string itself.
    bool isInText = id == Id::InterpolatedCodeStart || id == Id::InterpolatedCodeEnd;
    if (Id::IsStringClassificationType(id) || isInText) return types.string;
    if (Id::IsNumberClassificationType(id)) return types.number;
    // Tested ahead of the wider check below, so that text differs from tags.
    if (id == Id::DocumentationCommentText) return types.xmlDocumentationComment;
    if (Id::IsDocumentationComment(id)) return types.xmlDocumentationTag;
    if (Id::IsPreprocessorKeywordClassificationType(id)) return types.preprocessorKeyword;
    if (id == Id::LiteralXml) return types.vbXmlLiteral;
    return TokenTagger::ClassifyToken(token);
}

}  // namespace veltramond::languages::vb
