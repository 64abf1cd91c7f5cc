/*
 * Drives parses of short sums through Debugger and watches where they stand. Breakpoints and mode
 * subscriptions are put in place before Start, which runs the parse until it pauses, ends, is
 * stopped or throws; stepping and Continue then go on from the pause. Mode, State and TermStack
 * describe the current position, and ParseData is read once the parse is over.
 */
#include "veltramond/text/parsing/llparser/debugging/debugger.h"
#include "veltramond/text/tests/parsing_sums.h"

#include <gtest/gtest.h>

using namespace veltramond;
using namespace veltramond::text;
using namespace veltramond::text::parsing;
using namespace veltramond::text::parsing::sample;

TEST(ParsingDebugger, StopsStepsAndEnds) {
    auto grammar = base::Make<SumGrammar>();
    auto parser = base::Make<SampleParser>(grammar);
    Debugger debugger(parser);
    std::vector<DebuggerMode> modes;
    auto subscription = debugger.ModeChanged().Subscribe([&](Debugger&, DebuggerMode mode) { modes.push_back(mode); });
    debugger.Breakpoints().insert(grammar->FindNonTerminal(u"Parentheses"));
    auto reader = base::Make<StringTextBufferReader>(u"a+(b)");
    debugger.Start(base::Make<ParseRequest>(u"sample", reader, parser, nullptr));

    ASSERT_EQ(debugger.Mode(), DebuggerMode::Paused);
    // The pause comes before the rule has read anything, so its bracket is still ahead.
    EXPECT_EQ(debugger.State()->TokenReader().LookAheadToken().Id(), u'(');
    const auto* term = debugger.TermStack().back();
    EXPECT_EQ(term, grammar->FindNonTerminal(u"Parentheses")->Production());
    EXPECT_FALSE(debugger.Ebnf().PositionRangeOf(*term).IsEmpty());

    EXPECT_EQ(debugger.Ebnf().PositionRangeOf(*debugger.TermStack().front()),
              debugger.Ebnf().PositionRangeOf(*grammar->Root()));

    size_t depth = debugger.TermStack().size();
    debugger.StepInto();
    EXPECT_EQ(debugger.TermStack().size(), depth + 1);
    debugger.StepInto();
    // Two steps in and one over: the last one reads the bracket and stops at the term behind it,
    // two levels below the breakpoint.
    debugger.StepOver();
    EXPECT_EQ(debugger.TermStack().size(), depth + 2);
    EXPECT_EQ(debugger.State()->TokenReader().LookAheadToken().Id(), u'b') << "The bracket was stepped over.";
    debugger.Breakpoints().clear();
    debugger.Continue();

    EXPECT_EQ(debugger.State(), nullptr);
    EXPECT_EQ(Show(base::As<LLParseData>(debugger.ParseData())->Ast()), "+(a Parentheses(b))");
    EXPECT_EQ(modes.front(), DebuggerMode::Running);
    EXPECT_EQ(modes.back(), DebuggerMode::Stopped);
}

TEST(ParsingDebugger, CanBeStoppedFromWithin) {
    Debugger* running = nullptr;
    // running is captured by reference, as no debugger exists yet; each round sets it before
    // Start.
    auto parser = base::Make<SampleParser>(base::Make<SumGrammar>([&](ParserState&) { running->Stop(); }));
    auto request = base::Make<ParseRequest>(u"sample", base::Make<StringTextBufferReader>(u"a+b"), parser, nullptr);
    for (auto stopIn : {DebuggerMode::Stopped, DebuggerMode::Running, DebuggerMode::Paused}) {
        Debugger debugger(parser);
        running = &debugger;
        // Without a breakpoint the parse would not pause, and the handler would wait for Paused in
        // vain.
        if (stopIn == DebuggerMode::Paused) debugger.Breakpoints().insert(parser->Grammar().Root());
        auto subscription = debugger.ModeChanged().Subscribe([&](Debugger& sender, DebuggerMode mode) {
            // In the Stopped round this calls Stop while the stop is being announced, so a nested
            // Stop must not announce itself again without end.
            if (mode == stopIn) sender.Stop();
        });
        debugger.Start(request);
        EXPECT_EQ(debugger.Mode(), DebuggerMode::Stopped);
        EXPECT_EQ(debugger.ParseData(), nullptr);
    }
}

TEST(ParsingDebugger, StopsWhenACallbackFails) {
    auto fail = [](ParserState&) { throw base::InvalidOperationException(u"no"); };
    auto parser = base::Make<SampleParser>(base::Make<SumGrammar>(fail));
    Debugger debugger(parser);
    auto reader = base::Make<StringTextBufferReader>(u"a+b");
    auto request = base::Make<ParseRequest>(u"sample", reader, parser, nullptr);
    // The exception comes through Start to the caller, and the mode must not stay at Running
    // behind it.
    EXPECT_THROW(debugger.Start(request), base::InvalidOperationException);
    EXPECT_EQ(debugger.Mode(), DebuggerMode::Stopped);
}
