#pragma once

#include "veltramond/text/parsing/llparser/grammar_node.h"

#include <unordered_set>

namespace veltramond::text::parsing {

/// Walks a grammar depth first and meets every node once. A node that stands in two places is an InvalidGrammarException,
/// unless it is a symbol.
class GrammarNodeVisitorBase {
public:
    void Visit(GrammarNode& node);

protected:
    ~GrammarNodeVisitorBase() = default;

    virtual void OnVisiting(GrammarNode&) {}
    /// Comes after everything inside the node.
    virtual void OnVisited(GrammarNode&) {}

private:
    std::unordered_set<const GrammarNode*> visited;
};

}  // namespace veltramond::text::parsing
