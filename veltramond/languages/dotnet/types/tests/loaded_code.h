#pragma once

#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/types/project_assembly.h"
#include "veltramond/languages/dotnet/vb/vb_parser.h"

#include <string>
#include <string_view>

namespace veltramond::languages::dotnet {

/// Puts a text into a project as one of its files.
template <class TParser = csharp::CSharpParser>
void AddCode(ProjectAssembly& project, std::u16string_view code, std::u16string key = u"a.cs") {
    auto data = ParseText(base::Make<TParser>(), std::u16string(code));
    project.AddSourceFile(std::move(key), static_cast<const CompilationUnit&>(*data->Ast()));
}

}  // namespace veltramond::languages::dotnet
