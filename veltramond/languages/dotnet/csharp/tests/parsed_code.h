/*
 * Builds a C# parser over the grammar of the chosen root and lets it read a copy of the text, so
 * that a test gets its parse data in one call.
 */
#pragma once

#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/parsing/tests/parsed_code.h"

namespace veltramond::languages::csharp {

using dotnet::DescribeErrors;
using dotnet::NameOfDeclaration;

inline base::Ref<dotnet::DotNetParseData> Parse(
    std::u16string_view text,
    dotnet::DotNetGrammarRootNonTerminal root = dotnet::DotNetGrammarRootNonTerminal::CompilationUnit) {
    return dotnet::ParseText(base::Make<CSharpParser>(GetCSharpGrammar(root)), std::u16string(text));
}

}  // namespace veltramond::languages::csharp
