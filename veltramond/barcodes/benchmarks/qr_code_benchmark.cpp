/*
 * Two benchmarks time a QR code of the largest size, one by setting a new text in each pass and
 * the other by painting a finished symbol in a headless window, and both report an error if a
 * check after the loop fails.
 */
#include "veltramond/barcodes/qr/qr_code_symbology.h"
#include "veltramond/barcodes/register_types.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <benchmark/benchmark.h>

namespace veltramond::barcodes {
namespace {

/// The largest code: 177 squares a side.
std::u16string LongText(char16_t last) {
    return std::u16string(2952, u'a') + last;
}

void EncodeTheLargest(benchmark::State& state) {
    RegisterTypes();
    auto symbology = Make<QrCodeSymbology>();
    char16_t last = u'a';
    // The last character flips between '`' and 'a', so each text differs from the one before it
    // while the length stays at 2953.
    for (auto _ : state) symbology->SetValue(LongText(last ^= 1));
    if (symbology->GridData()->Columns() != 177) state.SkipWithError("It is not the largest.");
}
BENCHMARK(EncodeTheLargest)->Unit(benchmark::kMillisecond);

/// All of it anew, from layout to paint.
void DrawTheLargest(benchmark::State& state) {
    RegisterTypes();
    platform::HeadlessHost host{{1000, 1000}};
    platform::ViewContext::Scope scope{host.View()};
    auto symbology = Make<QrCodeSymbology>();
    symbology->SetValue(LongText(u'a'));
    host.SetContent(symbology);
    int frames = host.FrameCount();
    for (auto _ : state) {
        // The colour stays the same, but each pass sets a new brush object; the frame count after
        // the loop shows whether every pass was drawn.
        symbology->SetForeground(Make<platform::SolidColorBrush>(platform::Colors::Black));
        host.RunUntilIdle();
    }
    if (host.FrameCount() < frames + state.iterations()) state.SkipWithError("Not every frame was drawn.");
}
BENCHMARK(DrawTheLargest)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::barcodes
