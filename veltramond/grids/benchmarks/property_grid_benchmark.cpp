#include "veltramond/base/description.h"
#include "veltramond/base/number_text.h"
#include "veltramond/grids/properties/property_grid.h"
#include "veltramond/grids/register_types.h"
#include "veltramond/platform/windows/headless_host.h"

#include <benchmark/benchmark.h>

namespace veltramond::grids {
namespace {

/// An object with a thousand numbers.
class Large : public base::ObservableObject {
    CLASS(Large, base::ObservableObject)
public:
    static void Describe() {
        for (int i = 0; i < 1000; ++i) {
            base::RegisterProperty(
                StaticType(),
                {.name = u"Number" + base::ToText(i),
                 .type = &base::TypeOf<int>(),
                 .get = [i](const Object& of) { return dynamic_cast<const Large&>(of).numbers[i]; },
                 .set = [i](Object& of, const Value& value) { dynamic_cast<Large&>(of).numbers[i] = value.As<int>(); }});
        }
    }
    std::vector<int> numbers = std::vector<int>(1000);
};

struct Window {
    static bool RegisterAll() {
        RegisterTypes();
        static const bool isDescribed = (Large::Describe(), true);
        return isDescribed;
    }
    const bool types = RegisterAll();
    platform::HeadlessHost host{{400, 800}};
    platform::ViewContext::Scope scope{host.View()};
};

void ShowTheFirstTime(benchmark::State& state) {
    Window window;
    auto object = Make<Large>();
    for (auto _ : state) {
        auto grid = Make<PropertyGrid>();
        grid->SetDataObject(object);
        window.host.SetContent(grid);
    }
}
BENCHMARK(ShowTheFirstTime)->Unit(benchmark::kMillisecond);

void ShowAnotherObject(benchmark::State& state) {
    Window window;
    auto grid = Make<PropertyGrid>();
    window.host.SetContent(grid);
    for (auto _ : state) {
        grid->SetDataObject(Make<Large>());
        window.host.RunUntilIdle();
    }
}
BENCHMARK(ShowAnotherObject)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::grids
