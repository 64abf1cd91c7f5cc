#pragma once

#include "veltramond/text/parsing/llparser/grammar_data.h"

#include <memory>

namespace veltramond::text::parsing {

class Grammar;

/// Turns a grammar into what parsers run: checks its rules, finds out what can start each of its terms, and writes the
/// program. A grammar that breaks a rule is an InvalidGrammarException.
class GrammarCompiler {
public:
    static std::unique_ptr<const GrammarData> Compile(Grammar& grammar);
};

}  // namespace veltramond::text::parsing
