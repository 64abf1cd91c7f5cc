#pragma once

#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/text/parsing/llparser/grammar.h"

namespace veltramond::languages::python {

/// What a text is taken for.
enum class PythonGrammarRootNonTerminal { CompilationUnit, Expression };

/// Python, from the tokens of a PythonTokenReader to the nodes of syntax_tree.h. It allows a little more than the language
/// does where that makes a rule shorter, and nothing less. There is one grammar of each kind, for all that parse.
base::Ref<text::parsing::Grammar> GetPythonGrammar(
    PythonVersion version, PythonGrammarRootNonTerminal root = PythonGrammarRootNonTerminal::CompilationUnit);

}  // namespace veltramond::languages::python
