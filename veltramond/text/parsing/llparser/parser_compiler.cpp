/*
 * Writes a grammar as one flat list of integers: the root term first, then a routine for each
 * rule, each closed by a Stop. EmitTerm is the hub: it frames the code of each kind of term with
 * callbacks and outcome handling, and the emitters call it again for inner terms. The pieces fit
 * together through one convention, that a term's code leaves its success flag set for whatever
 * follows. Jumps forward and calls of rules are written with a placeholder and filled in once the
 * position is known.
 */
#include "veltramond/text/parsing/llparser/parser_compiler.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/match_condition.h"

#include <algorithm>

namespace veltramond::text::parsing {

namespace {

/// The index of the value in the table, where it is entered if it is new.
template <class T>
int32_t IndexIn(std::vector<T>& table, const std::type_identity_t<T>& value) {
    // The index is taken before push_back, which may invalidate the iterator. For a new value it
    // equals the old size: in a table of three, the new entry gets index 3.
    auto found = std::find(table.begin(), table.end(), value);
    auto index = int32_t(found - table.begin());
    if (found == table.end()) table.push_back(value);
    return index;
}

/// The symbol whose absence is reported; null when only something inside the term can be missing.
const Symbol* ReportedSymbol(const EbnfTerm& term) {
    if (term.kind == EbnfTerm::Kind::Terminal) return &static_cast<const EbnfTerminal&>(term).Terminal();
    if (term.kind != EbnfTerm::Kind::NonTerminal) return nullptr;
    const auto& nonTerminal = static_cast<const EbnfNonTerminal&>(term).NonTerminal();
    // Without an alias the rule itself is not reported, and the terms inside it report what they
    // miss.
    return nonTerminal.ErrorAlias().empty() ? nullptr : &nonTerminal;
}

}  // namespace

class ParserCompiler::Target {
public:
    /// The operands that wait for the position.
    std::vector<size_t> operands;
    // Stays -1 until PlaceHere. Jumps emitted after that, as in a loop, get the true position at
    // once.
    int32_t position = -1;
};

ParserCode ParserCompiler::Compile(const EbnfTerm& rootTerm, const GrammarData& data) {
    EmitTerm(rootTerm);
    Emit(ParserOpCode::Stop);
    // The root's Stop comes before the routines, so that the root does not run on into the first
    // of them.
    for (auto* nonTerminal : data.NonTerminals()) {
        routines[nonTerminal] = int32_t(code.codes.size());
        EmitTerm(*nonTerminal->Production());
        Emit(ParserOpCode::Stop);
    }
    // Rules may call each other in any order, so the calls can be filled in only when every
    // routine has its position. A rule that is missing from the grammar data makes `at` throw.
    for (auto [operand, nonTerminal] : calls) code.codes[operand] = routines.at(nonTerminal);
    return std::move(code);
}

void ParserCompiler::EmitTerm(const EbnfTerm& term) {
    EmitBreakpoint(term, false);
    EmitCallback(term.InitializeCallback());
    switch (term.kind) {
        case EbnfTerm::Kind::Terminal:
            EmitTerminal(static_cast<const EbnfTerminal&>(term));
            break;
        case EbnfTerm::Kind::NonTerminal:
            EmitNonTerminal(static_cast<const EbnfNonTerminal&>(term));
            break;
        case EbnfTerm::Kind::Concatenation:
            EmitConcatenation(static_cast<const EbnfConcatenation&>(term));
            break;
        case EbnfTerm::Kind::Alternation:
            EmitAlternation(static_cast<const EbnfAlternation&>(term));
            break;
        case EbnfTerm::Kind::Quantifier: {
            const auto& quantifier = static_cast<const EbnfQuantifier&>(term);
            quantifier.IsOptional() ? EmitOptional(quantifier) : EmitRepetition(quantifier);
            break;
        }
        case EbnfTerm::Kind::Production:
            EmitProduction(static_cast<const EbnfProduction&>(term));
            break;
    }
    // Comes before the complete callback because an error callback can still turn a failure into a
    // success. The complete callback runs in either case.
    EmitOutcome(term);
    EmitCallback(term.CompleteCallback());
    if (options.isDebuggingEnabled) Emit(ParserOpCode::DebugPopTerm);
}

void ParserCompiler::EmitTerminal(const EbnfTerminal& term) {
    Target end;
    const auto& terminal = term.Terminal();
    // A terminal with a callback needs its condition even if it has an id, since comparing ids
    // would not run the callback. The key is the last resort.
    if (terminal.CanMatchCallback()) {
        EmitJump(end, ParserOpCode::MatchTerminalByCanMatch, IndexIn(code.matchConditions, terminal.MatchCondition()));
    } else if (terminal.HasId()) {
        EmitJump(end, ParserOpCode::MatchTerminalById, terminal.Id());
    } else {
        EmitJump(end, ParserOpCode::MatchTerminalByKey, IndexIn(code.symbols, &terminal));
    }
    // Reached only when the token matches; a mismatch jumps to `end`, so nothing is consumed. Both
    // instructions advance the reader by one token.
    if (BuildsTree()) {
        Emit(ParserOpCode::AstAppendTerminal, IndexIn(code.labels, term.Label()));
    } else {
        Emit(ParserOpCode::ConsumeToken);
    }
    PlaceHere(end);
}

void ParserCompiler::EmitNonTerminal(const EbnfNonTerminal& term) {
    Emit(ParserOpCode::GoToNonTerminal, -1, IndexIn(code.symbols, &term.NonTerminal()));
    // The instruction has just been written as opcode, position, symbol, so the position stands
    // two places before the end. The symbol must stay the last operand: the interpreter finds it
    // right before the return position.
    calls.push_back({code.codes.size() - 2, &term.NonTerminal()});
    EmitLabel(term);
}

void ParserCompiler::EmitConcatenation(const EbnfConcatenation& term) {
    Target end;
    for (auto* next : term.Terms()) {
        EmitTerm(*next);
        // The last term needs no jump, since its outcome is that of the whole sequence.
        if (next != term.Terms().back()) EmitJump(end, ParserOpCode::IfSuccessElse);
    }
    PlaceHere(end);
}

void ParserCompiler::EmitAlternation(const EbnfAlternation& term) {
    Target chosen;
    for (auto* production : term.Productions()) {
        Target next;
        EmitIfCanMatchElse(next, *production);
        EmitTerm(*production);
        // Taken whether the production has matched or failed. Once chosen, a production decides
        // the outcome, and the others are not tried.
        EmitJump(chosen, ParserOpCode::GoTo);
        PlaceHere(next);
    }
    // Reached when no production can start. The conditional jumps leave the success flag alone, so
    // it must be set here.
    Emit(ParserOpCode::MarkFailure);
    PlaceHere(chosen);
    EmitLabel(term);
}

void ParserCompiler::EmitOptional(const EbnfQuantifier& term) {
    Target missing;
    Target end;
    EmitIfCanMatchElse(missing, term.Child());
    EmitTerm(term.Child());
    // A child that has matched skips the null. One that has started and then failed gets the null
    // but stays a failure: only a child that cannot start at all counts as left out.
    EmitJump(end, ParserOpCode::IfFailureElse);
    if (BuildsTree()) Emit(ParserOpCode::AstAppendNull);
    EmitJump(end, ParserOpCode::GoTo);
    PlaceHere(missing);
    if (BuildsTree()) Emit(ParserOpCode::AstAppendNull);
    Emit(ParserOpCode::MarkSuccess);
    PlaceHere(end);
}

void ParserCompiler::EmitRepetition(const EbnfQuantifier& term) {
    bool isScope = term.IsScope() && BuildsTree();
    if (isScope) Emit(ParserOpCode::AstPushScope);
    Emit(ParserOpCode::SetRange);
    Target repeat;
    Target enough;
    Target failure;
    Target end;
    PlaceHere(repeat);
    // Asked before each round, the first included, so a term that cannot start leads to ExitRange
    // with the count so far. With a minimum of 2, a count of 1 fails there.
    EmitIfCanMatchElse(enough, term.Child());
    EmitTerm(term.Child());
    EmitJump(failure, ParserOpCode::IfSuccessElse);
    // `repeat` is already placed, so this jump goes backwards. Without a maximum, INT32_MAX stands
    // for no limit.
    EmitJump(repeat, ParserOpCode::BranchRange, term.Maximum().value_or(INT32_MAX));
    PlaceHere(enough);
    Emit(ParserOpCode::ExitRange, term.Minimum());
    EmitJump(end, ParserOpCode::GoTo);
    PlaceHere(failure);
    Emit(ParserOpCode::ExitRangeFailure);
    PlaceHere(end);
    // Stands behind `end` so that the scope is closed on both ways out, just as each way ends the
    // range with one exit instruction.
    if (isScope) Emit(ParserOpCode::AstPopQuantifierScope, IndexIn(code.labels, term.Label()));
}

void ParserCompiler::EmitProduction(const EbnfProduction& term) {
    // Without a scope of its own, what the pattern matches goes to the scope around it.
    if (term.IsMereChoice() || !BuildsTree()) return EmitTerm(term.PatternExpression());
    Emit(ParserOpCode::AstPushScope);
    EmitTerm(term.PatternExpression());
    Target failure;
    Target end;
    bool isDefault = options.tree == ParserOptions::Tree::DefaultOnly;
    if (term.TreeConstructor() || isDefault) {
        EmitJump(failure, ParserOpCode::IfSuccessElse);
        Emit(isDefault ? ParserOpCode::AstPopProductionScopeWithDefault : ParserOpCode::AstPopProductionScope,
             IndexIn(code.productions, &term));
        EmitJump(end, ParserOpCode::GoTo);
    }
    // Without a constructor no jump leads here, and the code runs straight into AstPopScope on
    // success as well. Either way, the scope pushed above is popped exactly once.
    PlaceHere(failure);
    Emit(ParserOpCode::AstPopScope);
    PlaceHere(end);
}

void ParserCompiler::EmitOutcome(const EbnfTerm& term) {
    const auto* symbol = options.isErrorReportingEnabled ? ReportedSymbol(term) : nullptr;
    if (!symbol && !term.SuccessCallback() && !term.ErrorCallback()) return;
    Target failure;
    Target end;
    EmitJump(failure, ParserOpCode::IfSuccessElse);
    EmitCallback(term.SuccessCallback());
    EmitJump(end, ParserOpCode::GoTo);
    PlaceHere(failure);
    // -1 tells the interpreter that there is no symbol to report.
    int32_t symbolIndex = symbol ? IndexIn(code.symbols, symbol) : -1;
    // The plain report is left out here, because the callback's result decides whether the symbol
    // is reported.
    if (term.ErrorCallback()) {
        Emit(ParserOpCode::ErrorCallback, IndexIn(code.errorCallbacks, term.ErrorCallback()), symbolIndex);
    } else if (symbol) {
        Emit(ParserOpCode::ReportExpectedError, symbolIndex);
    }
    PlaceHere(end);
}

void ParserCompiler::EmitJump(Target& target, ParserOpCode opCode) {
    Emit(opCode, target.position);
    target.operands.push_back(code.codes.size() - 1);
}

void ParserCompiler::EmitJump(Target& target, ParserOpCode opCode, int32_t operand) {
    Emit(opCode, operand, target.position);
    target.operands.push_back(code.codes.size() - 1);
}

void ParserCompiler::EmitIfCanMatchElse(Target& target, const EbnfTerm& term) {
    EmitBreakpoint(term, true);
    // The term is popped before the condition is tested, so that pushes and pops balance on both
    // branches.
    if (options.isDebuggingEnabled) Emit(ParserOpCode::DebugPopTerm);
    const auto* condition = term.MatchCondition();
    auto opCode = condition->HasCallbacks() ? ParserOpCode::IfCanMatchWithCallbacksElse : ParserOpCode::IfCanMatchElse;
    EmitJump(target, opCode, IndexIn(code.matchConditions, condition));
}

void ParserCompiler::EmitLabel(const EbnfTerm& term) {
    if (!BuildsTree()) return;
    Target end;
    // A term that has failed has left nothing to label.
    EmitJump(end, ParserOpCode::IfSuccessElse);
    Emit(ParserOpCode::AstUpdateLabel, IndexIn(code.labels, term.Label()));
    PlaceHere(end);
}

void ParserCompiler::EmitCallback(const ParserCallback& callback) {
    if (callback) Emit(ParserOpCode::InvokeCallback, IndexIn(code.callbacks, callback));
}

void ParserCompiler::EmitBreakpoint(const EbnfTerm& term, bool isCanMatch) {
    if (!options.isDebuggingEnabled) return;
    Emit(ParserOpCode::DebugPushTerm, IndexIn(code.debuggedTerms, &term));
    Emit(ParserOpCode::DebugCheckForBreakpoint, int32_t(isCanMatch));
}

void ParserCompiler::PlaceHere(Target& target) {
    // Positions count from the start of the program. Placing the target also fills in the jumps
    // that were emitted before it.
    target.position = int32_t(code.codes.size());
    for (size_t operand : target.operands) code.codes[operand] = target.position;
}

}  // namespace veltramond::text::parsing
