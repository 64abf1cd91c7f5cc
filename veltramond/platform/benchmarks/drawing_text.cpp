/*
 * Times the laying out and drawing of text: pages of code and of Arabic, many short captions, and
 * one very long line. The page benchmarks share PaintPage, which builds each line's layout anew
 * through LayLine, so that their times hold the layout as well as the painting. The captions are
 * only measured and never drawn.
 */
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"

#include <benchmark/benchmark.h>

namespace veltramond::platform {
namespace {

constexpr int LineCount = 60;
constexpr int ColorCount = 10;
constexpr Size Screen = {1600, 1000};

/// A line of code, wide enough for the screen, in ten colours.
CanvasTextLayout LayLine(const std::u16string& text, const CanvasTextFormat& format,
                         const std::vector<Ref<Brush>>& brushes) {
    CanvasTextLayout layout(text, format, 3'578'000);
    int length = static_cast<int>(text.size());
    for (int i = 0; i < ColorCount; ++i) {
        // Both ends are computed by the same division, so the pieces join without gaps or overlaps
        // even when the length is no multiple of ten. With 25 characters, piece 1 starts at 2 and
        // ends before 5, and piece 2 starts at 5.
        int start = length * i / ColorCount;
        layout.SetBrush(start, length * (i + 1) / ColorCount - start, brushes[static_cast<size_t>(i)]);
    }
    return layout;
}

void PaintPage(benchmark::State& state, const std::u16string& text, double scale) {
    CanvasTextFormat format{.font = {.family = {u"DejaVu Sans Mono"}, .size = 13}};
    std::vector<Ref<Brush>> brushes;
    // The step never carries from one colour channel into the next: the last brush, with i = 9, is
    // 0x6ACD3D.
    for (uint32_t i = 0; i < ColorCount; ++i)
        brushes.push_back(Make<SolidColorBrush>(Color::FromRgb(0x101010 + i * 0x0A1505)));
    // The scale changes the resolution and leaves the size in units alone: 1.25 gives 120 DPI.
    CanvasRenderTarget target(Screen, 96 * scale);
    for (auto _ : state) {
        DrawingSession session = target.CreateDrawingSession();
        session.Clear(Colors::White);
        // Lines stand 16 units apart, so the last of the 60 starts at 944 and is still on the
        // screen of 1000.
        for (int line = 0; line < LineCount; ++line) {
            session.DrawTextLayout(LayLine(text, format, brushes), {4, 16.0 * line}, Colors::Black);
        }
    }
}

const std::u16string Code =
    u"    for (int index = 0; index < static_cast<int>(values.size()); ++index) total += values[index] * weights[index]; "
    u"// sums up, then goes on to the next row of the table and does the same there again";

void BM_PageOfCode(benchmark::State& state) {
    // Benchmark arguments are whole numbers, so the scale comes in percent: 125 becomes 1.25.
    PaintPage(state, Code, static_cast<double>(state.range(0)) / 100);
}
BENCHMARK(BM_PageOfCode)->Arg(100)->Arg(125)->Arg(200)->Unit(benchmark::kMillisecond);

/// Text whose letters depend on each other, from a font that takes the place of another.
void BM_PageOfArabic(benchmark::State& state) {
    // Each round adds ten UTF-16 units, so the text ends at exactly 120 after twelve rounds.
    std::u16string text;
    while (text.size() < 120) text += u"\u0633\u0644\u0627\u0645 \u0639\u0627\u0644\u0645 ";
    PaintPage(state, text, 1);
}
BENCHMARK(BM_PageOfArabic)->Unit(benchmark::kMillisecond);

/// A thousand captions, each measured once.
void BM_InterfaceTexts(benchmark::State& state) {
    CanvasTextFormat format{.font = {.family = FontFamily::Interface, .size = 13}};
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i) {
            std::u16string number;
            // Decimal digits are ASCII, so each char can be widened to UTF-16 as it is.
            for (char digit : std::to_string(i)) number += static_cast<char16_t>(digit);
            benchmark::DoNotOptimize(CanvasTextLayout(u"Caption number " + number, format, 0).LayoutBounds());
        }
    }
}
BENCHMARK(BM_InterfaceTexts)->Unit(benchmark::kMillisecond);

void BM_LongLine(benchmark::State& state) {
    std::u16string text(1'000'000, u'x');
    CanvasTextFormat format{.font = {.family = {u"DejaVu Sans Mono"}, .size = 13}};
    CanvasRenderTarget target(Screen);
    for (auto _ : state) {
        DrawingSession session = target.CreateDrawingSession();
        // The line starts four million units to the left of the target. What is visible therefore
        // lies deep within the text, and the cost of finding it counts too.
        session.DrawTextLayout(CanvasTextLayout(text, format, 0), {-4'000'000, 0}, Colors::Black);
    }
}
BENCHMARK(BM_LongLine)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::platform
