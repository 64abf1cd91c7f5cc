#pragma once

#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::dotnet {

// The whole languages, for documents of a program that shows code. One object serves all documents of a project. What the
// project consists of besides them is told to the language's services:
//
//     auto language = MakeCSharpLanguage();
//     language->GetService<ProjectFiles>()->AddFile("Order.cs");
//     language->GetService<ProjectAssembly>()->SetImplicitImports({u"System", u"System.Linq"});
//     document->SetLanguage(language);

base::Ref<text::SyntaxLanguage> MakeCSharpLanguage();
base::Ref<text::SyntaxLanguage> MakeVBLanguage();

}  // namespace veltramond::languages::dotnet
