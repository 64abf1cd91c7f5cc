#pragma once

#include "veltramond/text/lexing/lexers/lexical_pattern_list.h"
#include "veltramond/text/lexing/lexers/lexical_state.h"

#include <deque>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

namespace veltramond::text {

class MergableLexerBase;
struct StateProgram;

/// What a running lexer knows of a transition.
struct TransitionProgram {
    base::Ref<LexicalStateTransition> transition;
    /// What ends the child language, or null.
    const ScopeProgram* childScope = nullptr;
};

/// What a running lexer knows of a scope.
struct ScopeProgram {
    const LexicalScope* scope = nullptr;
    /// The state that it belongs to; null for the scope of a child language.
    const StateProgram* state = nullptr;
    bool isAncestorEndScopeCheckEnabled = true;
    std::optional<TransitionProgram> transition;
    /// Finds in the scope's start what the end needs to know.
    std::optional<RegexCode> rememberedPattern;
    /// What ends it: patterns or code.
    LexicalPatternList endPatterns;
    const ProgrammaticLexicalScope* code = nullptr;
};

/// What a running lexer knows of a state.
struct StateProgram {
    const LexicalState* state = nullptr;
    const IMergableLexer* lexer = nullptr;
    /// Whether patterns describe the state. Else its lexer reads the tokens, and the scopes of its children their starts.
    bool hasPatterns = false;
    /// The starts of the child states' scopes, then the state's own patterns.
    LexicalPatternList patterns;
    std::vector<const ScopeProgram*> childScopes;
    std::optional<TransitionProgram> transition;
    MergableTokenLexerData defaultToken;
};

/// A lexer as it was at one moment, compiled. It never changes, so running lexers read it without a lock, and keep it while
/// the lexer itself is changed. Tokens point into it. It does not keep the lexer.
class LexerProgram : public base::Object {
    CLASS(LexerProgram, base::Object)
public:
    explicit LexerProgram(const MergableLexerBase& lexer);
    ~LexerProgram() override;

    /// The program of a state; null for one that the lexer did not have.
    const StateProgram* Find(const LexicalState* state) const;
    /// Where a text begins; null when the lexer has no such state.
    const StateProgram* DefaultState() const { return defaultState; }

private:
    class Compiler;
    class PatternOrigin;

    // Addresses stay valid as these grow.
    std::deque<StateProgram> states;
    std::deque<ScopeProgram> scopes;
    std::deque<PatternOrigin> origins;
    std::unordered_map<const LexicalState*, StateProgram*> statesByObject;
    const StateProgram* defaultState = nullptr;
    std::optional<CharPartition> partition;
    /// The states and scopes, which tokens point to.
    std::vector<base::Ref<const base::Object>> described;
};

}  // namespace veltramond::text
