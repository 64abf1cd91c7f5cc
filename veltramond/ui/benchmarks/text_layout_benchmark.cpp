/*
 * Measures laying out, colouring and painting text: a page of sixty lines as after a scroll, and a
 * single line of a million characters. The page is drawn by a handler on a canvas control that is
 * rendered offscreen, so each timed pass does the whole work anew. The long line is either built
 * inside the timed loop or built once and then only asked for a place near its end.
 */
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/ui/drawing/canvas_control.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <benchmark/benchmark.h>

namespace veltramond::ui {
namespace {

constexpr platform::Size Screen = {1600, 1020};
const platform::Font Code{.family = {u"DejaVu Sans Mono"}, .size = 13};
constexpr std::u16string_view Line =
    u"    for (int index = 0; index < static_cast<int>(values.size()); ++index) total += values[index] * weights[index]; "
    u"// sums up, then goes on to the next row of the table and does the same there again";

// Divides the text into count runs without gaps, as the end of one run is computed like the start
// of the next. The product needs 64 bits: a million characters times 100,000 runs is far beyond an
// int.
void Colour(TextLayout& layout, int count, bool hasBold) {
    int length = layout.TextProvider().Length();
    for (int i = 0; i < count; ++i) {
        int start = static_cast<int>(int64_t{length} * i / count);
        int end = static_cast<int>(int64_t{length} * (i + 1) / count);
        // The ten colours repeat. At most nine steps are added, which takes the channels to 0x6A,
        // 0xCD and 0x3D, so none carries into its neighbour.
        layout.SetForeground(start, end - start, Color::FromRgb(0x101010 + static_cast<uint32_t>(i % 10) * 0x0A1505));
        if (hasBold && i % 3 == 0) layout.SetFontWeight(start, end - start, platform::FontWeight::Bold);
    }
}

/// What scrolling to another page costs: 60 lines in ten colours each, laid out anew and painted.
void BM_PageOfCode(benchmark::State& state) {
    auto canvas = Make<CanvasControl>(true);
    // The scale is a percentage of 96 dots per inch: 100 gives 96, 125 gives 120 and 200 gives
    // 192.
    platform::CanvasRenderTarget target(Screen, 0.96 * static_cast<double>(state.range(0)));
    // The handler stays connected only while this subscription lives, so it has to outlast the
    // loop.
    auto draw = canvas->Draw().Subscribe([&](auto&, CanvasDrawContext& context) {
        context.FillRectangle(Rect({}, Screen), platform::Colors::White);
        double y = 0;
        for (int i = 0; i < 60; ++i) {
            auto layout = canvas->CreateTextLayout(std::u16string(Line), 1, Code, platform::Colors::Black);
            Colour(*layout, 10, state.range(1) != 0);
            context.DrawText(layout->Lines()[0], {4, y});
            y += layout->Lines()[0].Height();
        }
    });
    for (auto _ : state) {
        auto session = target.CreateDrawingSession();
        canvas->RenderOffscreen(session, *platform::CanvasDevice::GetSharedDevice());
    }
}
BENCHMARK(BM_PageOfCode)->ArgNames({"scale", "bold"})->ArgsProduct({{100, 125, 200}, {0, 1}})->Unit(benchmark::kMillisecond);

/// One line of a million characters in 100,000 colours: laid out, or asked for a character near its end.
std::unique_ptr<TextLayout> LayOutLongLine(CanvasControl& canvas, std::u16string_view part, bool isWrapping) {
    // Adds whole copies of the part, so the text has at least a million characters and may run
    // over by less than one copy.
    std::u16string text;
    while (text.size() < 1'000'000) text += part;
    auto layout = canvas.CreateTextLayout(std::move(text), 1000, Code, platform::Colors::Black);
    if (isWrapping) layout->SetTextWrapping(TextLayoutWrapping::Wrap);
    Colour(*layout, 100'000, true);
    return layout;
}

void BM_LongLine(benchmark::State& state, std::u16string_view part, bool isWrapping) {
    auto canvas = Make<CanvasControl>(true);
    // Building the text, colouring it and destroying the layout are all timed as well.
    for (auto _ : state) benchmark::DoNotOptimize(LayOutLongLine(*canvas, part, isWrapping)->Lines().size());
}
BENCHMARK_CAPTURE(BM_LongLine, code, Line, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_LongLine, wrapped_code, Line, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BM_LongLine, ideographs, u"\u6587\u5B57\u5217\u306E\u9577\u3055", false)->Unit(benchmark::kMillisecond);

void BM_PlaceInLongLine(benchmark::State& state) {
    auto canvas = Make<CanvasControl>(true);
    auto layout = LayOutLongLine(*canvas, Line, false);
    // Refers into the layout, which must stay alive throughout the loop. Nothing wraps and the
    // text has no line break, so this line holds all of it and offset 990,000 exists.
    const auto& line = layout->Lines()[0];
    for (auto _ : state) {
        auto bounds = line.GetCharacterBounds(990'000, false);
        // Goes back from the middle of the character's box to a character, so each pass times both
        // directions.
        benchmark::DoNotOptimize(line.HitTest(bounds.rect.Center()));
    }
}
BENCHMARK(BM_PlaceInLongLine)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace veltramond::ui
