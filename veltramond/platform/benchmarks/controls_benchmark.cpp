/*
 * Times three costs of the control library: reading the theme resources, building and laying out
 * templated buttons, and paging through a long list. Each benchmark registers the types before its
 * timed loop, so that this work stays out of the result. The two that show controls also keep one
 * headless host alive for their whole run.
 */
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"

#include <benchmark/benchmark.h>

namespace veltramond::platform {
namespace {

/// What the themes cost at the start of the program.
void ReadThemes(benchmark::State& state) {
    RegisterTypes();
    for (auto _ : state) {
        auto resources = Make<ResourceDictionary>();
        Theme::ReadLibrary("platform", *resources);
        benchmark::DoNotOptimize(resources);
    }
}
BENCHMARK(ReadThemes)->Unit(benchmark::kMicrosecond);

/// 100 buttons with their templates, laid out for the first time.
void ShowButtons(benchmark::State& state) {
    RegisterTypes();
    HeadlessHost host;
    for (auto _ : state) {
        // Panel and buttons are new on each pass. Buttons kept from an earlier pass would already
        // have been laid out.
        auto panel = Make<StackPanel>();
        for (int i = 0; i < 100; ++i) {
            auto button = Make<Button>();
            button->SetContent(u"Button");
            panel->Children().Add(button);
        }
        panel->Measure({800, 600});
        panel->Arrange({0, 0, 800, 600});
    }
}
BENCHMARK(ShowButtons)->Unit(benchmark::kMicrosecond);

/// A page further down in a list of 100,000.
void PageThroughAList(benchmark::State& state) {
    RegisterTypes();
    HeadlessHost host;
    ViewContext::Scope window(host.View());
    auto list = Make<ListBox>();
    std::vector<std::u16string> items(100'000, u"One of many items");
    list->SetItemsSource(Make<base::ObservableCollection<std::u16string>>(std::move(items)));
    host.SetContent(list);
    auto viewer = VisualTreeHelper::GetDescendant<ScrollViewer>(*list);
    for (auto _ : state) {
        // A false from ChangeView is taken for the end of the list. The next page is then the
        // first one again, so that scrolling goes on however many passes are run.
        if (!viewer->ChangeView(std::nullopt, viewer->VerticalOffset() + viewer->ViewportHeight())) {
            viewer->ChangeView(std::nullopt, 0);
        }
        // The layout belongs to the timed pass, as part of what a page costs.
        list->UpdateLayout();
    }
}
BENCHMARK(PageThroughAList)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace veltramond::platform
