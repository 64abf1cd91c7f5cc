/*
 * Measures saving the layout of 200 windows to text and restoring it. The fixture builds a new
 * screen for each run and gives each window a serialization id, by which a saved layout can be
 * matched with the windows. Saving is timed alone; restoring loads the same text again and again
 * into the site from which it came.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/docking/benchmarks/docking_screen.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/platform/controls/text_box.h"

#include <benchmark/benchmark.h>

namespace veltramond::docking {
namespace {

/// 200 windows: 150 documents, and tool windows in groups at all sides.
class LayoutStorage : public benchmark::Fixture {
public:
    void SetUp(benchmark::State&) override {
        auto makeContent = [] { return Make<platform::TextBox>(); };
        screen = std::make_unique<DockingScreen>(makeContent);
        // The counter lives in the lambda and goes on through the whole setup: the 190 windows
        // made here take 0 to 189, and the serialization ids start at 190.
        auto nameNext = [number = 0]() mutable { return base::ToText(number++); };
        for (int i = 0; i < 150; ++i) {
            DocumentWindow::Create(screen->site, nameNext(), u"document", nullptr, makeContent())->Activate();
        }
        // The screen brings nine tool windows and one document. With the 150 documents above,
        // these 40 make 200.
        for (int i = 0; i < 40; ++i) {
            auto window = ToolWindow::Create(screen->site, nameNext(), u"tool", nullptr, makeContent());
            // The remainder runs through the nine tool windows of the screen in turn, so each
            // group gets four or five more.
            window->Attach(screen->site->ToolWindows()[i % 9]);
        }
        // All windows, including those that came with the screen and were not named here.
        for (const auto& window : screen->site->AllDockingWindows()) window->SetSerializationId(nameNext());
        serializer->SetSerializationBehavior(DockSiteSerializationBehavior::All);
        screen->host.Advance(std::chrono::seconds(1));
    }
    void TearDown(benchmark::State&) override { screen.reset(); }

    std::unique_ptr<DockingScreen> screen;
    Ref<DockSiteLayoutSerializer> serializer = Make<DockSiteLayoutSerializer>();
};

BENCHMARK_F(LayoutStorage, Save)(benchmark::State& state) {
    // Keeps the compiler from dropping the text, which nobody reads.
    for (auto _ : state) benchmark::DoNotOptimize(serializer->SaveToText(*screen->site));
}

/// Until it is painted.
BENCHMARK_F(LayoutStorage, Restore)(benchmark::State& state) {
    // Saved once before the loop, so only loading and painting are timed.
    auto layout = serializer->SaveToText(*screen->site);
    for (auto _ : state) {
        serializer->LoadFromText(layout, *screen->site);
        screen->host.RunUntilIdle();
    }
}

}  // namespace
}  // namespace veltramond::docking
