/*
 * Benchmarks that any language can share: one for parsing a text and one for formatting it.
 * Parsing reads the same snapshot in each round, while formatting starts from a new document.
 */
#pragma once

#include "veltramond/editor/view/editor_document.h"
#include "veltramond/text/model/text_formatter.h"
#include "veltramond/text/model/text_position_range_collection.h"
#include "veltramond/text/parsing/parse_request.h"

#include <benchmark/benchmark.h>

namespace veltramond::languages {

/// With the tree, and all that the language finds in it.
inline void MeasureParsing(benchmark::State& state, const base::Ref<text::SyntaxLanguage>& language,
                           std::u16string_view text) {
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    auto snapshot = document->CurrentSnapshot();
    for (auto _ : state) {
        // The request is made anew in each round, so its cost and that of its reader are part of
        // the time.
        text::parsing::ParseRequest request(u"text", snapshot->GetMergedBufferReader(), language, nullptr);
        request.SetSnapshot(snapshot);
        benchmark::DoNotOptimize(request.Parser()->Parse(request));
    }
    // Items are characters here, so the rate is in characters per second.
    state.SetItemsProcessed(state.iterations() * snapshot->Length());
}

inline void MeasureFormatting(benchmark::State& state, const base::Ref<text::SyntaxLanguage>& language,
                              std::u16string_view text) {
    auto formatter = language->GetService<text::ITextFormatter>();
    auto selection = text::TextPositionRange::CreateCollection(text::TextPositionRange::Empty, false);
    for (auto _ : state) {
        // Building the document is kept out of the time. It has to be new, since a text that is
        // already formatted would be different work.
        state.PauseTiming();
        auto document = base::Make<text::CodeDocument>();
        // Has to come before the language and the text are set, so that no parse runs beside the
        // formatter.
        document->SetIsParsingEnabled(false);
        document->SetLanguage(language);
        document->SetText(text);
        state.ResumeTiming();
        formatter->Format(document->CurrentSnapshot(), *selection, text::TextFormatMode::All);
    }
}

}  // namespace veltramond::languages
