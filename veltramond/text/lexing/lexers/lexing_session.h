#pragma once

#include "veltramond/text/lexing/lexers/lexer_program.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"

#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

namespace veltramond::text {

/// An open scope, and through its parent those around it. Equal chains are one object, so they are compared by address. The
/// session that made a chain owns it.
class LexicalScopeStateNode {
public:
    using Nodes = std::vector<const LexicalScopeStateNode*>;

    LexicalScopeStateNode(const LexicalScopeStateNode* parent, const ScopeProgram* scope, const StateProgram& state,
                          std::u16string remembered);

    /// Null for the outermost scope, which lies in the lexer's default state.
    const LexicalScopeStateNode* Parent() const { return parent; }
    /// Null for a child language that nothing ends.
    const ScopeProgram* Scope() const { return scope; }
    const StateProgram& State() const { return state; }
    /// What the scope remembers of its start.
    const std::u16string& Remembered() const { return remembered; }
    const LexicalPatternList& EndPatterns() const { return *endPatterns; }

    /// The scopes that can end here, innermost first: those of other lexers, which come before all tokens, and those of the
    /// state's own lexer, which come after them. Of equal scopes, only the innermost can be the one that ends.
    const Nodes& OuterEnds() const { return outerEnds; }
    const Nodes& OwnEnds() const { return ownEnds; }

private:
    const LexicalScopeStateNode* parent;
    const ScopeProgram* scope;
    const StateProgram& state;
    const std::u16string remembered;
    /// Those of the scope, or the node's own where they need what the scope remembers. Null without a scope.
    const LexicalPatternList* endPatterns = nullptr;
    std::unique_ptr<const LexicalPatternList> ownEndPatterns;
    Nodes outerEnds;
    Nodes ownEnds;
};

/// What all runs over one text share: the lexers that the text has met so far, each as it was then, and the chains of open
/// scopes. It keeps alive what tokens point to. Any thread may use it.
class LexingSession : public base::Object {
    CLASS(LexingSession, base::Object)
public:
    explicit LexingSession(base::Ref<IMergableLexer> rootLexer);

    const base::Ref<IMergableLexer>& RootLexer() const { return lexers.front().lexer; }
    /// False once one of the lexers has changed: then it takes a new session to see that.
    bool IsCurrent() const;

    const StateProgram& DefaultState() const { return *lexers.front().program->DefaultState(); }
    /// Where a transition leads; null when the child language is gone or has no such state.
    const StateProgram* ChildState(const TransitionProgram& transition);
    const LexicalScopeStateNode* Enter(const LexicalScopeStateNode* parent, const ScopeProgram* scope,
                                       const StateProgram& state, std::u16string remembered);

private:
    struct LexerInUse {
        base::Ref<SyntaxLanguage> language;
        base::Ref<IMergableLexer> lexer;
        base::Ref<const LexerProgram> program;
    };
    struct NodeKey {
        const LexicalScopeStateNode* parent;
        const ScopeProgram* scope;
        const StateProgram* state;
        std::u16string remembered;
        friend bool operator==(const NodeKey&, const NodeKey&) = default;
    };
    struct NodeKeyHash {
        size_t operator()(const NodeKey& key) const;
    };

    mutable std::mutex lock;
    std::deque<LexerInUse> lexers;
    std::deque<LexicalScopeStateNode> nodes;
    std::unordered_map<NodeKey, const LexicalScopeStateNode*, NodeKeyHash> nodesByKey;
};

}  // namespace veltramond::text
