/*
 * Declares the tagger that maps C# tokens to classification types, using a set of types given to
 * it when it is made.
 */
#pragma once

#include "veltramond/languages/dotnet/parsing/classification_types.h"
#include "veltramond/text/lexing/tagging/token_tagger.h"

namespace veltramond::languages::csharp {

/// Gives the tokens of C# their colours.
class CSharpTokenTagger final : public text::TokenTagger {
    CLASS(CSharpTokenTagger, text::TokenTagger)
public:
    // In `std::move(types)` the name means the parameter, not the member, which is filled from it.
    CSharpTokenTagger(const base::Ref<text::CodeDocument>& document, dotnet::DotNetClassificationTypes types)
        : TokenTagger(document), types(std::move(types)) {}

protected:
    base::Ref<text::IClassificationType> ClassifyToken(const text::Token& token) const override;

private:
    dotnet::DotNetClassificationTypes types;
};

}  // namespace veltramond::languages::csharp
