/*
 * Registers the shared parsing services and the matching of the given brackets for a language
 * under construction.
 */
#include "veltramond/languages/dotnet/parsing/dotnet_language.h"

namespace veltramond::languages::dotnet {

DotNetSyntaxLanguage::DotNetSyntaxLanguage(std::u16string key, const BracketIds& brackets) : SyntaxLanguage(std::move(key)) {
    RegisterParsingServices(*this);
    RegisterBracketMatching(*this, brackets);
}

}  // namespace veltramond::languages::dotnet
