/*
 * Measures the XML language on generated texts: parsing, formatting, finding the context at a
 * caret, and typing. The first three build a text with MakeText and time one operation on it. The
 * typing benchmarks differ only in text, caret and keys, and share MeasureTyping, which puts the
 * editor back into its first state between two rounds, outside the measured time.
 */
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/languages/shared/benchmarks/measure.h"
#include "veltramond/languages/web/xml/xml_context.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/text/model/undo_history.h"

namespace veltramond::languages::xml {
namespace {

// Adds whole items until `length` is reached, so the result is longer than asked by up to one item
// and the end tag. An empty `lineEnd` gives a text of one line.
std::u16string MakeText(size_t length, std::u16string_view lineEnd) {
    std::u16string text = u"<items>";
    while (text.size() < length) {
        text += u"<item name=\"A name of some length\" size=\"1200\">";
        text += lineEnd;
        text += u"<note>Some words, and <b>more</b> of them</note><next/></item>";
        text += lineEnd;
    }
    return text + u"</items>";
}

/// With the tree and its regions. Aim: 10 million characters a second.
void ParseXml(benchmark::State& state) {
    MeasureParsing(state, base::Make<XmlSyntaxLanguage>(), MakeText(10'000'000, u"\n"));
}
BENCHMARK(ParseXml)->Unit(benchmark::kMillisecond);

/// 1 MB in one line. Aim: 300 ms.
void FormatXml(benchmark::State& state) {
    MeasureFormatting(state, base::Make<XmlSyntaxLanguage>(), MakeText(1'000'000, u""));
}
BENCHMARK(FormatXml)->Unit(benchmark::kMillisecond);

/// At the end of 10 MB, behind an edit that was not parsed.
void FindXmlContext(benchmark::State& state) {
    auto document = base::Make<text::CodeDocument>();
    document->SetText(MakeText(10'000'000, u"\n"));
    document->SetLanguage(base::Make<XmlSyntaxLanguage>());
    document->SetIsParsingEnabled(false);
    // `</items>` has 8 characters, so the caret stands right in front of the last end tag. The
    // inserted `<new>` has 5, hence `caret + 5` below is the place behind it.
    int32_t caret = document->CurrentSnapshot()->Length() - 8;
    document->InsertText(text::TextChangeTypes::Typing, caret, u"<new>");
    for (auto _ : state)
        benchmark::DoNotOptimize(XmlContextFactory::CreateContext({document->CurrentSnapshot(), caret + 5}));
}
BENCHMARK(FindXmlContext)->Unit(benchmark::kMicrosecond);

/// One key, with all that the language does about it. The text was parsed in front of it. Aim: 8 ms.
void MeasureTyping(benchmark::State& state, std::u16string_view text, int32_t caret, std::u16string_view typed) {
    editor::TypingFixture editor(u"|");
    editor.Document().SetLanguage(base::Make<XmlSyntaxLanguage>());
    editor.Document().SetText(text);
    // Switched off only after the text is set, so that the rounds below time the language's answer
    // to a key and no new parse.
    editor.Document().SetIsParsingEnabled(false);
    editor.Selection().SetCaretOffset(caret);
    editor.host.RunUntilIdle();
    for (auto _ : state) {
        // Enter goes in as a key and not as a typed character. The other texts are typed.
        typed == u"\n" ? editor.host.PressKey(platform::VirtualKey::Enter) : editor.host.Type(std::u16string(typed));
        state.PauseTiming();
        editor.host.PressKey(platform::VirtualKey::Escape);
        // One round can leave more than one step to undo, such as a completed end tag, so this
        // goes on until the old length is back. It compares lengths only: what is typed must make
        // the text longer.
        while (editor.Document().CurrentSnapshot()->Length() > static_cast<int32_t>(text.size()))
            editor.Document().UndoHistory().Undo();
        editor.Selection().SetCaretOffset(caret);
        editor.host.RunUntilIdle();
        state.ResumeTiming();
    }
}

void TypeTagInLargeXml(benchmark::State& state, std::u16string_view typed) {
    std::u16string text = MakeText(5'000'000, u"\n");
    // Searching from the middle finds the next item's start tag. The root's `<items` would match
    // as well, but it stands at the very beginning.
    MeasureTyping(state, text, static_cast<int32_t>(text.find(u"<item", text.size() / 2)), typed);
}
BENCHMARK_CAPTURE(TypeTagInLargeXml, Start, u"<")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeTagInLargeXml, Element, u"<b>")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeTagInLargeXml, EndTag, u"</")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeTagInLargeXml, Letter, u"a")->Unit(benchmark::kMillisecond);

/// Among 100,000 elements that stand in each other.
void TypeInDeepXml(benchmark::State& state, std::u16string_view typed) {
    std::u16string text;
    for (int i = 0; i < 100'000; ++i) text += u"<a>\n";
    // Between the last start tag and the first end tag, at offset 400,000: 100,000 lines of 4
    // characters, with all elements still open.
    auto caret = static_cast<int32_t>(text.size());
    for (int i = 0; i < 100'000; ++i) text += u"</a>\n";
    MeasureTyping(state, text, caret, typed);
}
BENCHMARK_CAPTURE(TypeInDeepXml, Start, u"<")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeInDeepXml, Letter, u"a")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeInDeepXml, Element, u"<b>")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeInDeepXml, EndTag, u"</")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(TypeInDeepXml, Enter, u"\n")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::xml
