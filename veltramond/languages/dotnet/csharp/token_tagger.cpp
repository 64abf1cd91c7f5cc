/*
 * Picks the classification of a C# token in three steps, from the types shared by the .NET
 * languages to the base class.
 */
#include "veltramond/languages/dotnet/csharp/token_tagger.h"

#include "veltramond/languages/dotnet/csharp/token_ids.h"

namespace veltramond::languages::csharp {

base::Ref<text::IClassificationType> CSharpTokenTagger::ClassifyToken(const text::Token& token) const {
    if (auto type = types.Of<CSharpTokenId>(token.Id())) return type;
    // Reached only when the shared lookup gives nothing; verbatim texts have a type of their own.
    if (CSharpTokenId::IsVerbatimStringClassificationType(token.Id())) return types.csharpVerbatimString;
    return TokenTagger::ClassifyToken(token);
}

}  // namespace veltramond::languages::csharp
