/*
 * Walks the graph of grammar nodes depth first and lists the symbols that the root reaches. The
 * visitor calls one hook before a node's children and one after them. The collector files symbols
 * in the first hook, so a non-terminal stands in the list ahead of those first met beneath it.
 */
#include "veltramond/text/parsing/llparser/grammar_data.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_node_visitor.h"
#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/llparser/symbol.h"

namespace veltramond::text::parsing {

void GrammarNodeVisitorBase::Visit(GrammarNode& node) {
    // The node enters the set before its children are visited. A rule that refers to itself
    // therefore comes back to a known node and returns, which ends the recursion.
    if (!visited.insert(&node).second) {
        if (node.IsReusable()) return;
        throw InvalidGrammarException(SR::GetString(SRName::ExGrammarNodeMultipleUse, {node.ToString()}));
    }
    OnVisiting(node);
    for (auto* child : node.Children()) Visit(*child);
    OnVisited(node);
}

GrammarData::GrammarData(const Grammar& grammar) {
    struct SymbolCollector final : GrammarNodeVisitorBase {
        explicit SymbolCollector(GrammarData& data) : data(data) {}
        void OnVisiting(GrammarNode& node) override {
            if (auto* nonTerminal = dynamic_cast<NonTerminal*>(&node)) {
                data.nonTerminals.push_back(nonTerminal);
                data.nonTerminalsByKey[nonTerminal->Key()] = nonTerminal;
            } else if (auto* terminal = dynamic_cast<Terminal*>(&node)) {
                data.terminals.push_back(terminal);
                // A terminal without a key is listed but cannot be looked up.
                if (!terminal->Key().empty()) data.terminalsByKey[terminal->Key()] = terminal;
            }
        }
        GrammarData& data;
    } collector(*this);
    if (grammar.Root()) collector.Visit(*grammar.Root());
}

NonTerminal* GrammarData::FindNonTerminal(std::u16string_view key) const {
    auto found = nonTerminalsByKey.find(key);
    return found == nonTerminalsByKey.end() ? nullptr : found->second;
}

Terminal* GrammarData::FindTerminal(std::u16string_view key) const {
    auto found = terminalsByKey.find(key);
    return found == terminalsByKey.end() ? nullptr : found->second;
}

}  // namespace veltramond::text::parsing
