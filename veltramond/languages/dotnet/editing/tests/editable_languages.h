/*
 * Each call makes a new C# or VB language object and registers the editing services on it with the
 * settings of that language, so that tests share no state through the objects they get.
 */
#pragma once

#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/dotnet/editing/editing_services.h"
#include "veltramond/languages/dotnet/vb/vb_language.h"

namespace veltramond::languages::dotnet {

// The languages with the services of this library alone.

inline base::Ref<text::SyntaxLanguage> MakeCSharp() {
    auto language = base::Make<csharp::CSharpSyntaxLanguage>();
    RegisterEditingServices(*language, CSharpEditing);
    return language;
}

inline base::Ref<text::SyntaxLanguage> MakeVB() {
    auto language = base::Make<vb::VBSyntaxLanguage>();
    RegisterEditingServices(*language, VBEditing);
    return language;
}

}  // namespace veltramond::languages::dotnet
