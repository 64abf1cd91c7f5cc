/*
 * Guards the life of a grammar: its root can be set until Compile has stored the compiled data,
 * and not afterwards. Lookups read that data once it exists and otherwise collect the symbols
 * afresh for the one call.
 */
#include "veltramond/text/parsing/llparser/grammar.h"

#include "veltramond/text/parsing/llparser/grammar_compiler.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

namespace veltramond::text::parsing {

Grammar::Grammar(std::u16string key) : key(std::move(key)) {
    if (this->key.empty()) throw base::ArgumentNullException(u"key");
}

// Defined here because the header only declares GrammarData, and destroying the unique_ptr needs
// the whole type.
Grammar::~Grammar() = default;

void Grammar::SetRoot(NonTerminal& value) {
    CheckNotCompiled();
    root = &value;
}

NonTerminal* Grammar::FindNonTerminal(std::u16string_view nonTerminalKey) const {
    return IsCompiled() ? compiledData->FindNonTerminal(nonTerminalKey) : GrammarData(*this).FindNonTerminal(nonTerminalKey);
}

Terminal* Grammar::FindTerminal(std::u16string_view terminalKey) const {
    return IsCompiled() ? compiledData->FindTerminal(terminalKey) : GrammarData(*this).FindTerminal(terminalKey);
}

void Grammar::Compile() {
    std::lock_guard guard(compiling);
    // Assigned only on success: if the compiler throws, the pointer stays null and a later call
    // tries again.
    if (!compiledData) compiledData = GrammarCompiler::Compile(*this);
}

void Grammar::CheckNotCompiled() const {
    if (!IsCompiled()) return;
    throw base::InvalidOperationException(SR::GetString(SRName::ExGrammarNodeCannotSetPropertyWhenCompiled));
}

TreeConstructionNodeBase& Grammar::AstChildrenFrom(std::u16string_view label, int32_t level) {
    if (level > 0) return Make<LabeledNestedChildrenTreeConstructionNode>(label, level);
    return Make<LabeledChildrenTreeConstructionNode>(label);
}

}  // namespace veltramond::text::parsing
