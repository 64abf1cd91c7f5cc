#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"

namespace veltramond::languages::vb {

/// VB, from the tokens of a VBTokenReader to the tree that it shares with C#. It allows a little more than the language does
/// where that makes a rule shorter, and nothing less. There is one grammar for each root.
base::Ref<text::parsing::Grammar> GetVBGrammar(
    dotnet::DotNetGrammarRootNonTerminal root = dotnet::DotNetGrammarRootNonTerminal::CompilationUnit);

}  // namespace veltramond::languages::vb
