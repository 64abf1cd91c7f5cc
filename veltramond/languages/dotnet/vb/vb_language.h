#pragma once

#include "veltramond/languages/dotnet/services/dotnet_language.h"

namespace veltramond::languages::vb {

/// VB with all that the editor does for it. One object serves all documents of a project.
class VBSyntaxLanguage final : public dotnet::DotNetSyntaxLanguage {
    CLASS(VBSyntaxLanguage, dotnet::DotNetSyntaxLanguage)
public:
    VBSyntaxLanguage();
};

}  // namespace veltramond::languages::vb
