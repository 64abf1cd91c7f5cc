/*
 * Measures how long an auto-complete box takes from a typed letter until the host is idle again
 * with the popup open. One box and its items serve all iterations, so each has to leave the text
 * as it found it.
 */
#include "veltramond/base/number_text.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"
#include "veltramond/editboxes/register_types.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/controls/embedded_text_box.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <benchmark/benchmark.h>

namespace veltramond::editboxes {
namespace {

/// From a letter that is typed to the picture with its suggestions, out of 10,000.
void TypeALetter(benchmark::State& state) {
    RegisterTypes();
    platform::HeadlessHost host{{400, 600}};
    platform::ViewContext::Scope scope{host.View()};
    auto items = Make<base::ObservableCollection<Value>>();
    // Each text contains the typed "e", in "Item" as well as in "number".
    for (int i = 0; i < 10'000; ++i) items->Add(u"Item number " + base::ToText(i));
    auto box = Make<AutoCompleteBox>();
    box->SetDataFilter(Make<AutoCompleteBoxStringFilter>());
    box->SetItemsSource(items);
    host.SetContent(box);
    host.RunUntilIdle();
    ui::VisualTreeHelperExtended::GetDescendant<ui::EmbeddedTextBox>(*box)->Focus(platform::FocusState::Pointer);
    for (auto _ : state) {
        host.Type(u"e");
        host.RunUntilIdle();
        // Without this check, a box that suggests nothing would count as a fast one.
        if (!box->IsPopupOpen()) return state.SkipWithError("The box suggests nothing.");
        // Taking the letter back is not timed.
        state.PauseTiming();
        host.PressKey(platform::VirtualKey::Back);
        host.RunUntilIdle();
        state.ResumeTiming();
    }
}
BENCHMARK(TypeALetter)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::editboxes
