#pragma once

#include "veltramond/languages/shared/parsing_services.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::dotnet {

/// The base of both languages, with what they have as soon as there are a lexer and a parser: marks for mistakes with their
/// tips, folding, brackets that show their partner.
class DotNetSyntaxLanguage : public text::SyntaxLanguage {
    CLASS(DotNetSyntaxLanguage, text::SyntaxLanguage)
protected:
    DotNetSyntaxLanguage(std::u16string key, const BracketIds& brackets);
};

}  // namespace veltramond::languages::dotnet
