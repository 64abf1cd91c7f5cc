#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_language.h"

namespace veltramond::languages::csharp {

/// C# with its colours, syntax trees and comments, and nothing that looks further: it formats, indents, folds and completes
/// nothing. `MakeCSharpLanguage` in dotnet_languages.h makes the whole language.
class CSharpSyntaxLanguage final : public dotnet::DotNetSyntaxLanguage {
    CLASS(CSharpSyntaxLanguage, dotnet::DotNetSyntaxLanguage)
public:
    CSharpSyntaxLanguage();
};

}  // namespace veltramond::languages::csharp
