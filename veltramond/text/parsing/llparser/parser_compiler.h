#pragma once

#include "veltramond/text/parsing/llparser/ebnf_term.h"
#include "veltramond/text/parsing/llparser/parser_code.h"

#include <unordered_map>
#include <vector>

namespace veltramond::text::parsing {

class GrammarData;
class Symbol;

/// What a program does besides telling whether the text is right.
struct ParserOptions {
    enum class Tree {
        None,
        /// The one that the grammar describes.
        Normal,
        /// A DefaultAstNode for each production: how the rules have matched.
        DefaultOnly,
    };

    Tree tree = Tree::Normal;
    /// Reports the symbols that are missing. What callbacks report is up to them.
    bool isErrorReportingEnabled = true;
    /// Tells an observer each step.
    bool isDebuggingEnabled = false;
};

/// Writes the program of a grammar that has been checked and whose terms know what can start them. The code of a term begins
/// at its first instruction and ends behind its last; each rule is a routine of its own. Choices follow the next token and
/// are never taken back.
class ParserCompiler {
public:
    explicit ParserCompiler(const ParserOptions& options = {}) : options(options) {}

    ParserCode Compile(const EbnfTerm& rootTerm, const GrammarData& data);

private:
    /// A place in the program that jumps can name before it is reached.
    class Target;

    void EmitTerm(const EbnfTerm& term);
    void EmitTerminal(const EbnfTerminal& term);
    void EmitNonTerminal(const EbnfNonTerminal& term);
    void EmitConcatenation(const EbnfConcatenation& term);
    void EmitAlternation(const EbnfAlternation& term);
    void EmitOptional(const EbnfQuantifier& term);
    void EmitRepetition(const EbnfQuantifier& term);
    void EmitProduction(const EbnfProduction& term);
    /// Runs the callbacks for success and failure, and reports what is missing.
    void EmitOutcome(const EbnfTerm& term);

    template <class... Operands>
    void Emit(ParserOpCode opCode, Operands... operands) {
        code.codes.push_back(static_cast<int32_t>(opCode));
        (code.codes.push_back(operands), ...);
    }
    /// The last operand is the target.
    void EmitJump(Target& target, ParserOpCode opCode);
    void EmitJump(Target& target, ParserOpCode opCode, int32_t operand);
    /// Jumps unless the term can start at the next token.
    void EmitIfCanMatchElse(Target& target, const EbnfTerm& term);
    /// Gives the term's label to what it has matched.
    void EmitLabel(const EbnfTerm& term);
    void EmitCallback(const ParserCallback& callback);
    void EmitBreakpoint(const EbnfTerm& term, bool isCanMatch);
    void PlaceHere(Target& target);

    bool BuildsTree() const { return options.tree != ParserOptions::Tree::None; }

    ParserOptions options;
    ParserCode code;
    std::unordered_map<const NonTerminal*, int32_t> routines;
    /// The operands that name a routine, and which one.
    std::vector<std::pair<size_t, const NonTerminal*>> calls;
};

}  // namespace veltramond::text::parsing
