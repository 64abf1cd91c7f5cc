#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_language.h"

namespace veltramond::languages::vb {

/// VB with its colours, syntax trees and comments, and nothing that looks further: it formats, indents, folds and completes
/// nothing. `MakeVBLanguage` in dotnet_languages.h makes the whole language.
class VBSyntaxLanguage final : public dotnet::DotNetSyntaxLanguage {
    CLASS(VBSyntaxLanguage, dotnet::DotNetSyntaxLanguage)
public:
    VBSyntaxLanguage();
};

}  // namespace veltramond::languages::vb
