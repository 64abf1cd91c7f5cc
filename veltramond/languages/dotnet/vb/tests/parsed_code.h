/*
 * Gives the VB tests a single call from text to parse data, starting at whichever root of the
 * grammar a test needs, a whole file by default.
 */
#pragma once

#include "veltramond/languages/dotnet/parsing/tests/parsed_code.h"
#include "veltramond/languages/dotnet/vb/vb_parser.h"

namespace veltramond::languages::vb {

using dotnet::DescribeErrors;
using dotnet::NameOfDeclaration;

inline base::Ref<dotnet::DotNetParseData> Parse(
    std::u16string_view text,
    dotnet::DotNetGrammarRootNonTerminal root = dotnet::DotNetGrammarRootNonTerminal::CompilationUnit) {
    return dotnet::ParseText(base::Make<VBParser>(GetVBGrammar(root)), std::u16string(text));
}

}  // namespace veltramond::languages::vb
