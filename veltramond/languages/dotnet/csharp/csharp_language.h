#pragma once

#include "veltramond/languages/dotnet/services/dotnet_language.h"

namespace veltramond::languages::csharp {

/// C# with all that the editor does for it. One object serves all documents of a project.
class CSharpSyntaxLanguage final : public dotnet::DotNetSyntaxLanguage {
    CLASS(CSharpSyntaxLanguage, dotnet::DotNetSyntaxLanguage)
public:
    CSharpSyntaxLanguage();
};

}  // namespace veltramond::languages::csharp
