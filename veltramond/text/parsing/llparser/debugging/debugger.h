#pragma once

#include "veltramond/base/event.h"
#include "veltramond/text/parsing/llparser/ebnf_representation.h"
#include "veltramond/text/parsing/llparser/ll_parser.h"
#include "veltramond/text/parsing/llparser/parser_interpreter.h"

#include <memory>
#include <set>
#include <vector>

namespace veltramond::text::parsing {

enum class DebuggerMode { Stopped, Running, Paused };

/// Runs a parse term by term, for whoever writes a grammar. It stops where the parser enters a term or looks whether one can
/// start; what the parse has come to can be read then. It works on the thread that calls it, beside all other parses.
class Debugger final : private IParserObserver {
public:
    explicit Debugger(base::Ref<LLParserBase> parser);
    ~Debugger() override;

    DebuggerMode Mode() const { return mode; }
    base::Event<Debugger&, DebuggerMode>& ModeChanged() { return modeChanged; }

    // Each of these goes on until the next stop, or the end of the parse.

    /// Begins to parse, up to the first breakpoint.
    void Start(base::Ref<ParseRequest> request);
    void Continue() { Resume(0); }
    void StepInto() { Resume(DeepestLevel); }
    void StepOver() { Resume(int32_t(termStack.size())); }
    void StepOut() { Resume(int32_t(termStack.size()) - 1); }
    /// Gives the parse up. Who calls it from a callback of the grammar, while the parser runs, sees it end at the next term.
    void Stop();

    /// Rules at whose beginning the debugger stops.
    std::set<const NonTerminal*>& Breakpoints() { return breakpoints; }

    /// The grammar as text, with the place of every term.
    const EbnfRepresentation& Ebnf() const { return ebnf; }
    /// The terms that the parser is inside of, the innermost last.
    const std::vector<const EbnfTerm*>& TermStack() const { return termStack; }
    /// Whether the parser only looks if the innermost term can start.
    bool IsBreakForCanMatch() const { return isBreakForCanMatch; }
    /// Tokens, errors and matches so far; null when nothing is being parsed.
    ParserState* State() const { return state.get(); }
    /// What came of the last parse that ran to its end.
    const base::Ref<IParseData>& ParseData() const { return parseData; }

private:
    static constexpr int32_t DeepestLevel = INT32_MAX;

    void OnTermEntered(const EbnfTerm& term) override { termStack.push_back(&term); }
    void OnTermLeft() override { termStack.pop_back(); }
    bool OnBreakpoint(bool isCanMatch) override;

    void Resume(int32_t breakLevel);
    void End();
    void SetMode(DebuggerMode value);

    base::Ref<LLParserBase> parser;
    ParserCode code;
    EbnfRepresentation ebnf;
    DebuggerMode mode = DebuggerMode::Stopped;
    base::Event<Debugger&, DebuggerMode> modeChanged;
    std::set<const NonTerminal*> breakpoints;

    base::Ref<ParseRequest> request;
    std::unique_ptr<TokenReaderBase> tokenReader;
    std::unique_ptr<ParserState> state;
    std::unique_ptr<ParserInterpreter> interpreter;
    base::Ref<IParseData> parseData;
    std::vector<const EbnfTerm*> termStack;
    /// The parse stops as soon as no more terms than these are open.
    int32_t breakTermStackLevel = 0;
    bool isBreakForCanMatch = false;
    bool isStopping = false;
};

}  // namespace veltramond::text::parsing
