/*
 * Runs a parse in steps: the grammar is compiled once with debugging enabled, and OnBreakpoint
 * tells the interpreter whether to pause. Start builds the state of one parse, Resume runs it up
 * to the next pause, and End takes it down. Handlers of modeChanged may call back in while these
 * functions are still at work.
 */
#include "veltramond/text/parsing/llparser/debugging/debugger.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/parser_compiler.h"
#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/parse_request.h"

namespace veltramond::text::parsing {

Debugger::Debugger(base::Ref<LLParserBase> llParser) : parser(std::move(llParser)), ebnf(parser->Grammar()) {
    const auto& data = parser->Grammar().CompiledData();
    code = ParserCompiler({.isDebuggingEnabled = true}).Compile(*data.RootTerm(), data);
}

Debugger::~Debugger() = default;

void Debugger::Start(base::Ref<ParseRequest> newRequest) {
    if (mode == DebuggerMode::Running)
        throw base::InvalidOperationException(SR::GetString(SRName::ExParserDebuggerIsRunning));
    Stop();
    request = std::move(newRequest);
    tokenReader = parser->OpenTokenReader(*request);
    state = std::make_unique<ParserState>(*parser, *tokenReader, request->Snapshot());
    parser->InitializeParserState(*state, *request);
    interpreter = std::make_unique<ParserInterpreter>(code, *state, static_cast<IParserObserver*>(this));
    Continue();
}

void Debugger::Resume(int32_t breakLevel) {
    if (!interpreter || mode == DebuggerMode::Running) return;
    breakTermStackLevel = breakLevel;
    bool isDone = false;
    try {
        SetMode(DebuggerMode::Running);
        isDone = interpreter->Run();
        // Must come before End, which releases the request and the state.
        if (isDone && !isStopping) parseData = parser->CreateParseData(*request, *state);
    } catch (...) {
        // A callback of the grammar has failed: that parse cannot go on.
        End();
        throw;
    }
    if (isDone || isStopping) {
        End();
    } else {
        SetMode(DebuggerMode::Paused);
    }
}

void Debugger::Stop() {
    if (mode == DebuggerMode::Running) {
        // The interpreter may be on the call stack and cannot be destroyed yet. The next
        // OnBreakpoint answers true, and Resume calls End once Run has returned.
        isStopping = true;
    } else {
        End();
    }
}

void Debugger::End() {
    isStopping = false;
    // Goes against the order of creation, since each object was built from those released after
    // it.
    interpreter.reset();
    state.reset();
    tokenReader.reset();
    request.reset();
    termStack.clear();
    SetMode(DebuggerMode::Stopped);
}

bool Debugger::OnBreakpoint(bool isCanMatch) {
    isBreakForCanMatch = isCanMatch;
    // With a level of 3, a stack of five terms runs on and one of three pauses.
    if (isStopping || int32_t(termStack.size()) <= breakTermStackLevel) return true;
    // A breakpoint takes effect inside its rule.
    const auto* term = termStack.back();
    if (!isCanMatch && term->kind == EbnfTerm::Kind::NonTerminal &&
        breakpoints.contains(&static_cast<const EbnfNonTerminal*>(term)->NonTerminal()))
        breakTermStackLevel = DeepestLevel;
    return false;
}

void Debugger::SetMode(DebuggerMode value) {
    if (mode == value) return;
    // Set before the event, so that a handler that calls Stop or Resume meets the new mode.
    mode = value;
    modeChanged.Raise(*this, value);
}

}  // namespace veltramond::text::parsing
