#pragma once

#include "veltramond/text/parsing/llparser/parser_callbacks.h"

#include <cstdint>
#include <string>
#include <vector>

namespace veltramond::text::parsing {

class EbnfProduction;
class EbnfTerm;
class MatchCondition;
class Symbol;

/// The instructions of a parser. One of them is followed by its operands: indices into the tables of the program, or
/// positions in it. Each term leaves behind whether it has matched; the conditional instructions ask for that.
enum class ParserOpCode : int32_t {
    /// (position)
    GoTo,
    /// (position, symbol) Runs the rule there. Stop comes back from it, or ends the parse.
    GoToNonTerminal,
    Stop,
    MarkSuccess,
    MarkFailure,
    /// (position) Goes on when the last term has matched, and to the position otherwise.
    IfSuccessElse,
    /// (position) The other way round.
    IfFailureElse,

    /// (condition, position) Goes on when the next token meets the condition.
    IfCanMatchElse,
    IfCanMatchWithCallbacksElse,
    /// (token id, position) Goes on when that token comes next. Nothing is consumed yet.
    MatchTerminalById,
    /// (symbol, position) The same for a terminal that has only a key.
    MatchTerminalByKey,
    /// (condition, position)
    MatchTerminalByCanMatch,
    /// In programs that build no tree.
    ConsumeToken,

    /// Begins to count repetitions.
    SetRange,
    /// (maximum, position) Counts one. Goes back to the position unless that was the last one allowed, or has consumed
    /// nothing.
    BranchRange,
    /// (minimum) Ends the repetition, which has matched when there were enough.
    ExitRange,
    /// Ends it because the repeated term has failed.
    ExitRangeFailure,

    /// (callback)
    InvokeCallback,
    /// (error callback, symbol or -1) Lets the callback decide what becomes of a term that has failed.
    ErrorCallback,
    /// (symbol)
    ReportExpectedError,

    /// (label) Consumes the next token and adds it to the tree.
    AstAppendTerminal,
    AstAppendNull,
    /// (label)
    AstUpdateLabel,
    AstPushScope,
    AstPopScope,
    /// (label)
    AstPopQuantifierScope,
    /// (production)
    AstPopProductionScope,
    /// (production) Builds a DefaultAstNode, whatever the grammar says.
    AstPopProductionScopeWithDefault,

    // In programs for the debugger only.
    /// (term) The parser enters a term, or only looks whether it can start.
    DebugPushTerm,
    DebugPopTerm,
    /// (whether it only looks) The run can be suspended here.
    DebugCheckForBreakpoint,
};

/// The program of a grammar: constant, and run by any number of parsers at once.
struct ParserCode {
    std::vector<int32_t> codes;
    std::vector<std::u16string> labels;
    std::vector<const Symbol*> symbols;
    std::vector<const MatchCondition*> matchConditions;
    std::vector<const EbnfProduction*> productions;
    std::vector<ParserCallback> callbacks;
    std::vector<ParserErrorCallback> errorCallbacks;
    std::vector<const EbnfTerm*> debuggedTerms;
};

}  // namespace veltramond::text::parsing
