/*
 * Measures how long a property grid takes to show an object with a thousand properties, to switch
 * to another such object, and to follow changes in many selected objects. Each benchmark creates a
 * Window first, which registers the types and provides a host to draw on.
 */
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
    // The properties have no members of their own: each accessor keeps its index into one vector.
    // The setter writes straight into it and raises no change event.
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
    // The size must match the loop in Describe, as the accessors do not check the index.
    std::vector<int> numbers = std::vector<int>(1000);
};

struct Window {
    static bool RegisterAll() {
        RegisterTypes();
        // The static makes this run once, although several benchmarks create a Window and the
        // library may call each of them repeatedly.
        static const bool isDescribed = (Large::Describe(), true);
        return isDescribed;
    }
    // Declared first so that the types are registered before the host is made.
    const bool types = RegisterAll();
    platform::HeadlessHost host{{400, 800}};
    platform::ViewContext::Scope scope{host.View()};
};

void ShowTheFirstTime(benchmark::State& state) {
    Window window;
    auto object = Make<Large>();
    // The object is reused and the grid is new each time, so the cost of building the grid is
    // measured.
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
        // Here the grid stays. Making the new object is part of the measured time.
        grid->SetDataObject(Make<Large>());
        window.host.RunUntilIdle();
    }
}
BENCHMARK(ShowAnotherObject)->Unit(benchmark::kMillisecond);

class Shape : public base::ObservableObject {
    CLASS(Shape, base::ObservableObject)
public:
    int Left() const { return left; }
    void SetLeft(int value) { SetProperty(left, value, u"Left"); }

private:
    int left = 0;
};

/// Many objects are selected, and the program changes every one of them.
void ChangeManyObjects(benchmark::State& state) {
    Window window;
    base::Describe<Shape>(u"benchmarks").Property(u"Left", &Shape::Left, &Shape::SetLeft);
    std::vector<Ref<Shape>> objects;
    for (int i = 0; i < state.range(0); ++i) objects.push_back(Make<Shape>());
    auto grid = Make<PropertyGrid>();
    grid->SetDataObjects(Make<base::ObservableCollection<Value>>(std::vector<Value>(objects.begin(), objects.end())));
    window.host.SetContent(grid);
    for (auto _ : state) {
        // All objects change before the host runs, so the grid faces the whole batch at once.
        for (const auto& object : objects) object->SetLeft(object->Left() + 1);
        window.host.RunUntilIdle();
    }
}
// Two sizes show whether the time grows in step with the number of objects.
BENCHMARK(ChangeManyObjects)->Unit(benchmark::kMillisecond)->Arg(1000)->Arg(4000);

}  // namespace
}  // namespace veltramond::grids
