/*
 * Picks the classification of a VB token, adding XML literals to the shared choices.
 */
#include "veltramond/languages/dotnet/vb/token_tagger.h"

#include "veltramond/languages/dotnet/vb/token_ids.h"

namespace veltramond::languages::vb {

base::Ref<text::IClassificationType> VBTokenTagger::ClassifyToken(const text::Token& token) const {
    // The first match wins; the base class is asked last.
    if (auto type = types.Of<VBTokenId>(token.Id())) return type;
    if (token.Id() == VBTokenId::LiteralXml) return types.vbXmlLiteral;
    return TokenTagger::ClassifyToken(token);
}

}  // namespace veltramond::languages::vb
