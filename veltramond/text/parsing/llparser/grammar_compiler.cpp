/*
 * Validation has to come first, because the generator dereferences the production of each
 * non-terminal without a test. The symbols are collected next, since the generator goes through
 * their lists, and the program is stored last, together with the root reference.
 */
#include "veltramond/text/parsing/llparser/grammar_compiler.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_validator.h"
#include "veltramond/text/parsing/llparser/match_condition_generator.h"
#include "veltramond/text/parsing/llparser/parser_compiler.h"

namespace veltramond::text::parsing {

std::unique_ptr<const GrammarData> GrammarCompiler::Compile(Grammar& grammar) {
    GrammarValidator::Validate(grammar);
    auto data = std::make_unique<GrammarData>(grammar);
    MatchConditionGenerator(grammar, *data).Generate();
    const auto& rootTerm = grammar.Root()->ToTerm();
    data->SetCode(rootTerm, ParserCompiler().Compile(rootTerm, *data));
    return data;
}

}  // namespace veltramond::text::parsing
