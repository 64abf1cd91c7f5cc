#pragma once

#include <string>
#include <vector>

namespace veltramond::text::parsing {

/// A piece of a grammar: a symbol, a term of a production, or what builds the syntax tree. It lives in its grammar's arena,
/// and is constant once a parser uses the grammar.
class GrammarNode {
public:
    GrammarNode(const GrammarNode&) = delete;
    GrammarNode& operator=(const GrammarNode&) = delete;

    /// What the node consists of; a symbol that is only referred to is one, too.
    virtual std::vector<GrammarNode*> Children() const { return {}; }
    /// Symbols may be referred to from anywhere, everything else stands in one place.
    virtual bool IsReusable() const { return false; }
    /// Names the node in messages.
    virtual std::u16string ToString() const = 0;

protected:
    GrammarNode() = default;
    ~GrammarNode() = default;
};

}  // namespace veltramond::text::parsing
