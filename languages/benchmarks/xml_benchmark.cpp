#include "languages/benchmarks/measure.h"
#include "languages/web/xml/xml_context.h"
#include "languages/web/xml/xml_language.h"

namespace veltramond::languages::xml {
namespace {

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
    int32_t caret = document->CurrentSnapshot()->Length() - 8;
    document->InsertText(text::TextChangeTypes::Typing, caret, u"<new>");
    for (auto _ : state)
        benchmark::DoNotOptimize(XmlContextFactory::CreateContext({document->CurrentSnapshot(), caret + 5}));
}
BENCHMARK(FindXmlContext)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace veltramond::languages::xml
