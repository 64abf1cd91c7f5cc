/*
 * Runs a program in a single loop: `next` walks the instructions and their operands, and
 * hasMatched carries the outcome of a term to the conditional instructions behind it. Calls of
 * rules and repetitions are kept on stacks of their own, so deeply nested text does not deepen the
 * native stack. Since these stacks and the flag are members, a breakpoint can leave Run, and the
 * next call goes on from `position`. Matching looks only at the next token; separate instructions
 * consume it.
 */
#include "veltramond/text/parsing/llparser/parser_interpreter.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/match_condition.h"
#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/llparser/symbol.h"
#include "veltramond/text/parsing/llparser/untyped_tree_construction_nodes.h"

#include <algorithm>

namespace veltramond::text::parsing {

bool ParserInterpreter::Run() {
    const int32_t* codes = code.codes.data();
    const int32_t* next = position;
    // The position to jump to is the last operand, counted from the start of the program. For
    // BranchRange, with two operands, it is next[1]; going on instead skips both.
    auto goOnIf = [&](bool condition, int operandCount) {
        next = condition ? next + operandCount : codes + next[operandCount - 1];
    };
    while (true) {
        auto instruction = static_cast<ParserOpCode>(*next++);
        switch (instruction) {
            case ParserOpCode::GoTo:
                next = codes + next[0];
                break;
            case ParserOpCode::GoToNonTerminal:
                // The return position lies behind both operands, so the rule comes back to the
                // instruction after the call.
                Call(next + 2);
                next = codes + next[0];
                break;
            case ParserOpCode::Stop:
                // With no call left, this is the Stop of the root term. Text that remains is
                // reported as an error, but the run still counts as finished and returns true.
                if (returnPositions.empty()) {
                    if (!tokenReader.IsAtEnd()) {
                        state.ReportError(ParseErrorLevel::Error,
                                          SR::GetString(SRName::ParseErrorCompletedParsingBeforeEof));
                    }
                    return true;
                }
                next = codes + returnPositions.back();
                returnPositions.pop_back();
                break;
            case ParserOpCode::MarkSuccess:
                hasMatched = true;
                break;
            case ParserOpCode::MarkFailure:
                hasMatched = false;
                break;
            case ParserOpCode::IfSuccessElse:
                goOnIf(hasMatched, 1);
                break;
            case ParserOpCode::IfFailureElse:
                goOnIf(!hasMatched, 1);
                break;

            // Only chooses a way and leaves hasMatched alone, unlike the MatchTerminal
            // instructions below, which set it as the outcome of the term.
            case ParserOpCode::IfCanMatchElse:
                goOnIf(code.matchConditions[size_t(next[0])]->CanMatch(tokenReader.LookAheadToken().Id()), 2);
                break;
            case ParserOpCode::IfCanMatchWithCallbacksElse:
                goOnIf(code.matchConditions[size_t(next[0])]->CanMatchWithCallbacks(state), 2);
                break;
            case ParserOpCode::MatchTerminalById:
                hasMatched = tokenReader.LookAheadToken().Id() == next[0];
                goOnIf(hasMatched, 2);
                break;
            case ParserOpCode::MatchTerminalByKey:
                hasMatched = tokenReader.LookAheadToken().Key() == code.symbols[size_t(next[0])]->Key();
                goOnIf(hasMatched, 2);
                break;
            case ParserOpCode::MatchTerminalByCanMatch:
                hasMatched = code.matchConditions[size_t(next[0])]->CanMatchWithCallbacks(state);
                goOnIf(hasMatched, 2);
                break;
            case ParserOpCode::ConsumeToken:
                tokenReader.Advance();
                break;

            case ParserOpCode::SetRange:
                // The consumed count is remembered so that the first round can already be checked
                // for progress.
                repetitions.push_back({0, tokenReader.ConsumedCount()});
                break;
            case ParserOpCode::BranchRange:
                goOnIf(!ContinueRepetition(next[0]), 2);
                break;
            case ParserOpCode::ExitRange:
                // The count is read before the repetition is popped, which brings back the one
                // around it.
                hasMatched = repetitions.back().count >= *next++;
                repetitions.pop_back();
                break;
            case ParserOpCode::ExitRangeFailure:
                hasMatched = false;
                repetitions.pop_back();
                break;

            case ParserOpCode::InvokeCallback:
                code.callbacks[size_t(*next++)](state);
                break;
            case ParserOpCode::ErrorCallback:
                HandleError(code.errorCallbacks[size_t(next[0])], next[1] < 0 ? nullptr : code.symbols[size_t(next[1])]);
                next += 2;
                break;
            case ParserOpCode::ReportExpectedError:
                state.ReportExpectedError(*code.symbols[size_t(*next++)]);
                break;

            case ParserOpCode::AstAppendTerminal:
                // The token must be added before Advance, which moves the reader past it.
                builder.AppendTerminal(code.labels[size_t(*next++)], tokenReader.LookAheadToken());
                tokenReader.Advance();
                break;
            case ParserOpCode::AstAppendNull:
                builder.AppendNull(tokenReader.LookAheadToken().StartOffset());
                break;
            case ParserOpCode::AstUpdateLabel:
                builder.UpdateLabel(code.labels[size_t(*next++)]);
                break;
            case ParserOpCode::AstPushScope:
                builder.PushScope(tokenReader.LookAheadToken().StartOffset());
                break;
            case ParserOpCode::AstPopScope:
                builder.PopScope();
                break;
            case ParserOpCode::AstPopQuantifierScope:
                builder.PopQuantifierScope(code.labels[size_t(*next++)], tokenReader.Offset());
                break;
            case ParserOpCode::AstPopProductionScope: {
                const auto& production = *code.productions[size_t(*next++)];
                // The constructor can be dereferenced because the compiler emits this instruction
                // only for productions that have one.
                builder.PopProductionScope(production, *production.TreeConstructor(), tokenReader.Offset());
                break;
            }
            case ParserOpCode::AstPopProductionScopeWithDefault: {
                const auto& production = *code.productions[size_t(*next++)];
                builder.PopProductionScope(production, DefaultTreeConstructionNode(production), tokenReader.Offset());
                break;
            }

            case ParserOpCode::DebugPushTerm:
                observer->OnTermEntered(*code.debuggedTerms[size_t(*next++)]);
                break;
            case ParserOpCode::DebugPopTerm:
                observer->OnTermLeft();
                break;
            case ParserOpCode::DebugCheckForBreakpoint:
                // Points behind the operand, so that a resumed run starts with the next
                // instruction and does not stop at this one again.
                position = next + 1;
                if (observer->OnBreakpoint(*next++ != 0)) return false;
                break;

            default:
                throw base::InvalidOperationException(
                    SR::GetString(SRName::ExParserInvalidOpCode, {base::ToText(static_cast<int32_t>(instruction))}));
        }
    }
}

void ParserInterpreter::Call(const int32_t* returnPosition) {
    // No grammar has so many rules that begin with each other.
    constexpr size_t MostCallsForAToken = 10'000;
    // The first call after a token was consumed takes the current depth as the new base. Only
    // calls stacked since then count, so deep nesting that consumes tokens is not refused.
    if (consumedCount != tokenReader.ConsumedCount()) {
        consumedCount = tokenReader.ConsumedCount();
        oldCallCount = returnPositions.size();
    }
    // Returning from rules can make the stack shallower than the base, which must follow it down.
    // If the base was 40 and the stack is back at 25, counting starts at 25; otherwise the
    // unsigned subtraction below would wrap around.
    oldCallCount = std::min(oldCallCount, returnPositions.size());
    if (returnPositions.size() - oldCallCount > MostCallsForAToken) RefuseRecursion();
    returnPositions.push_back(int32_t(returnPosition - code.codes.data()));
}

void ParserInterpreter::RefuseRecursion() const {
    // The symbol called is the operand right before the return position, as laid out by
    // GoToNonTerminal.
    auto symbolOf = [this](int32_t returnPosition) { return code.symbols[size_t(code.codes[size_t(returnPosition) - 1])]; };
    const Symbol* last = symbolOf(returnPositions.back());
    std::u16string path;
    auto call = returnPositions.rbegin();
    // Walks back from the latest call to the previous call of the same rule, putting each key in
    // front. For the calls A, B, C, A, B, C this gives C -> A -> B -> C. The first step is
    // unconditional because the latest call is itself the rule looked for.
    do {
        path.insert(0, u"\n -> " + symbolOf(*call)->Key());
    } while (++call != returnPositions.rend() && symbolOf(*call) != last);
    path.insert(0, u"\n -> " + last->Key());
    throw InvalidGrammarException(SR::GetString(SRName::ExNonTerminalAllowsLeftRecursion, {last->Key(), path}));
}

bool ParserInterpreter::ContinueRepetition(int32_t maximum) {
    auto& repetition = repetitions.back();
    // A term that matches without consuming anything could do so for ever, and often enough for any minimum.
    if (tokenReader.ConsumedCount() == repetition.consumedCount) {
        // Makes ExitRange succeed whatever the minimum is.
        repetition.count = INT32_MAX;
        return false;
    }
    repetition.consumedCount = tokenReader.ConsumedCount();
    // Counts first, then compares: with a maximum of 3, the first and second rounds go back and
    // the third ends the loop.
    return ++repetition.count < maximum;
}

void ParserInterpreter::HandleError(const ParserErrorCallback& callback, const Symbol* symbol) {
    // The callback may skip text to find its way again. The error stays where the term is missing.
    auto range = state.GetErrorRange();
    // Set before the callback runs, so that whatever it reads or skips already happens in the
    // error state.
    tokenReader.SetIsParserInErrorState();
    auto result = callback(state);
    // Ignore and NoReport stay silent, as does a term without a symbol.
    if (symbol && (result == ParserErrorResult::Default || result == ParserErrorResult::Continue))
        state.ReportExpectedError(*symbol, range);
    // After Continue or Ignore, the instructions that follow see a term that has matched, so a
    // sequence goes on with its next term. Default and NoReport leave it failed.
    hasMatched = result == ParserErrorResult::Continue || result == ParserErrorResult::Ignore;
}

}  // namespace veltramond::text::parsing
