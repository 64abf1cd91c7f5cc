#pragma once

#include "veltramond/text/parsing/llparser/grammar.h"

namespace veltramond::languages::javascript {

/// What a text is taken for.
enum class JavaScriptGrammarRootNonTerminal { CompilationUnit, StatementList, Statement, Expression };

/// JavaScript, from the tokens of a JavaScriptTokenReader to the nodes of syntax_tree.h. It allows a little more than the
/// language does where that makes a rule shorter, and nothing less.
base::Ref<text::parsing::Grammar> MakeJavaScriptGrammar(
    JavaScriptGrammarRootNonTerminal root = JavaScriptGrammarRootNonTerminal::CompilationUnit);

}  // namespace veltramond::languages::javascript
