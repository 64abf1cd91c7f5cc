/*
 * Times single key presses in the middle of a JSON text of about 10 million characters, once with
 * well-formed items and once with mistakes throughout. A dispatcher handles the parses, and a
 * second thread keeps waiting for them so that results arrive while keys are pressed. The
 * benchmark reports the usual time, and the counter worst holds the slowest press.
 */
#include "editor/benchmarks/editor_screen.h"
#include "editor/view/editor_document.h"
#include "editor/view/selection/editor_view_selection.h"
#include "languages/web/json/json_language.h"
#include "text/parsing/parse_request.h"
#include "text/parsing/parse_request_dispatcher.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <thread>

namespace veltramond::languages {
namespace {

using text::parsing::AmbientParseRequestDispatcherProvider;

constexpr int Length = 10'000'000;
constexpr std::u16string_view Item =
    u"  {\n    \"name\": \"A name of some length\",\n    \"size\": [\n      1200,\n      800.5\n    ],\n    \"next\": "
    u"null\n  },\n";
// Eight characters, so the text holds 1,250,000 copies, each with a closing brace too many.
constexpr std::u16string_view Mistakes = u"{ a }\n}\n";

/// In the middle of 10 MB with regions and marks, while a parser on its own thread delivers again and again. Aim: 8 ms, the
/// worst one included.
void PressKeyInLargeJson(benchmark::State& state) {
    std::u16string_view item = state.range(0) != 0 ? Mistakes : Item;
    auto dispatcher = base::Make<text::parsing::ParseRequestDispatcher>();
    AmbientParseRequestDispatcherProvider::SetDispatcher(dispatcher);
    {
        editor::Screen screen(u"");
        auto document = screen.View().Corvanta().Document();
        document->SetLanguage(base::Make<json::JsonSyntaxLanguage>());
        document->SetText(u"[\n" + editor::Repeat(item, Length / static_cast<int>(item.size())) + u"  0\n]\n");
        screen.View().Corvanta().SetIsOutliningMarginVisible(true);
        screen.Show();
        auto parseKey = text::parsing::ParseRequest::GetParseHashKey(*document);
        while (dispatcher->WaitForParse(parseKey)) {
        }
        screen.View().Selection().SetCaretPosition({document->CurrentSnapshot()->Lines().Count() / 2, 2});
        // Drawn before the timing starts, so that the first key press does not pay for the jump to
        // the middle.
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
            worst = std::max(worst, time.count());
        }
        // The flag must fall before the join, or the other thread would loop forever. The join
        // comes before the block ends because that thread uses parseKey and isTyping, which live
        // in it.
        isTyping = false;
        waiting.join();
        state.counters["worst"] = worst;
    }
    // Comes after the block, so that the screen is destroyed while the dispatcher is still set,
    // and later benchmarks do not inherit it.
    AmbientParseRequestDispatcherProvider::SetDispatcher(nullptr);
}
BENCHMARK(PressKeyInLargeJson)->ArgName("mistakes")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
}  // namespace veltramond::languages
