/*
 * Measures how long a key press takes on a screen while parses go on in the background. It
 * installs a dispatcher, loads the text, waits until the first parse is done, and then presses
 * keys while a second thread keeps asking for parses. The dispatcher is taken away again at the
 * end.
 */
#pragma once

#include "veltramond/editor/benchmarks/editor_screen.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <thread>

namespace veltramond::languages {

/// Keys in the middle of a text with regions and marks, while a parser on its own thread delivers again and again. Also
/// tells the worst.
inline void MeasureTyping(benchmark::State& state, const base::Ref<text::SyntaxLanguage>& language,
                          std::u16string_view text) {
    using text::parsing::AmbientParseRequestDispatcherProvider;
    auto dispatcher = base::Make<text::parsing::ParseRequestDispatcher>();
    AmbientParseRequestDispatcherProvider::SetDispatcher(dispatcher);
    {
        // The screen lives in a block of its own, so that it is gone before the dispatcher is
        // taken away.
        editor::Screen screen(u"");
        auto document = screen.View().Corvanta().Document();
        document->SetLanguage(language);
        document->SetText(text);
        screen.View().Corvanta().SetIsOutliningMarginVisible(true);
        screen.Show();
        auto parseKey = text::parsing::ParseRequest::GetParseHashKey(*document);
        while (dispatcher->WaitForParse(parseKey)) {
        }
        screen.View().Selection().SetCaretPosition({document->CurrentSnapshot()->Lines().Count() / 2, 2});
        // Draws once before the clock starts, so that the first key does not pay for moving the
        // caret.
        screen.DrawFrame();
        std::atomic<bool> isTyping = true;
        // Whoever waits for a parse makes it begin at once.
        std::thread waiting([&] {
            while (isTyping) dispatcher->WaitForParse(parseKey);
        });
        double worst = 0;
        for (auto _ : state) {
            auto start = std::chrono::steady_clock::now();
            screen.PressKey();
            std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
            // In milliseconds. The mean that the benchmark reports would hide a single slow key.
            worst = std::max(worst, time.count());
        }
        // The flag must fall before the join, or the thread would loop on and the join would not
        // return. Both must happen while the screen is still there.
        isTyping = false;
        waiting.join();
        state.counters["worst"] = worst;
    }
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
}
}  // namespace veltramond::languages
