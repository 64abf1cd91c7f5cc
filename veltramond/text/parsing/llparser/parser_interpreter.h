#pragma once

#include "veltramond/text/parsing/llparser/parser_code.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

#include <vector>

namespace veltramond::text::parsing {

/// Watches a program that was written for the debugger.
class IParserObserver {
public:
    virtual ~IParserObserver() = default;
    virtual void OnTermEntered(const EbnfTerm& term) = 0;
    virtual void OnTermLeft() = 0;
    /// Answers whether to suspend the parse.
    virtual bool OnBreakpoint(bool isCanMatch) = 0;
};

/// Runs the program of a grammar over the tokens of one parse. What is open lies on stacks of its own, so that text may nest
/// as deep as it likes.
class ParserInterpreter {
public:
    ParserInterpreter(const ParserCode& code, ParserState& state, IParserObserver* observer = nullptr)
        : code(code),
          state(state),
          tokenReader(state.TokenReader()),
          builder(state.AstNodeBuilder()),
          observer(observer),
          position(code.codes.data()) {}

    /// Runs up to the end. Text behind what the grammar's root allows is an error. Answers false when the observer has
    /// suspended the parse; the next call goes on from there.
    bool Run();

private:
    struct Repetition {
        int32_t count;
        /// The tokens consumed before the current one began.
        int32_t consumedCount;
    };

    /// Calls a rule. One that always calls itself before it consumes a token is an InvalidGrammarException.
    void Call(const int32_t* returnPosition);
    [[noreturn]] void RefuseRecursion() const;
    /// Whether the repeated term may come once more.
    bool ContinueRepetition(int32_t maximum);
    void HandleError(const ParserErrorCallback& callback, const Symbol* symbol);

    const ParserCode& code;
    ParserState& state;
    TokenReaderBase& tokenReader;
    AstNodeBuilder& builder;
    IParserObserver* observer;
    /// The next instruction, while the parse is suspended.
    const int32_t* position;
    /// Whether the last term has matched.
    bool hasMatched = false;
    std::vector<int32_t> returnPositions;
    /// Since the last token was consumed, as many calls have stayed open.
    size_t oldCallCount = 0;
    int32_t consumedCount = 0;
    std::vector<Repetition> repetitions;
};

}  // namespace veltramond::text::parsing
