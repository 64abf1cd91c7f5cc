#pragma once

#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"

namespace veltramond::languages::csharp {

/// C#, from the tokens of a CSharpTokenReader to the tree that it shares with VB. It allows a little more than the language
/// does where that makes a rule shorter, and nothing less. There is one grammar for each root.
base::Ref<text::parsing::Grammar> GetCSharpGrammar(
    dotnet::DotNetGrammarRootNonTerminal root = dotnet::DotNetGrammarRootNonTerminal::CompilationUnit);

}  // namespace veltramond::languages::csharp
