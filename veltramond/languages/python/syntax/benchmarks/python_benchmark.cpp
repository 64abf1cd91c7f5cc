/*
 * Measures how fast Python code is parsed as a whole and how long the answer to a key press takes
 * in a large text. Both benchmarks repeat the same sample until the text has the size they need.
 */
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/languages/shared/benchmarks/measure.h"
#include "veltramond/languages/shared/benchmarks/measure_typing.h"

namespace veltramond::languages::python {
namespace {

// Mixes many constructs, such as formatted strings, lambdas, comprehensions and slices. It starts
// and ends with a line break, so that the copies follow each other as separate classes.
constexpr std::u16string_view Code =
    uR"(
class OrderView(View):
    """What a page shows of an order."""

    def __init__(self, orders=None, *, locale: str = 'en', **rest):
        super().__init__(**rest)
        self.orders = orders or {}
        self.format = lambda value: f"{value:,.2f} {self.currency!r}"

    async def load(self, id: int) -> float:
        # Some have many items.
        response = await fetch("/orders/%d?full=1" % id, timeout=30)
        if not response.ok and response.status != 404:
            raise ValueError("No answer: " + str(response.status))
        for name, count, price in [(i.name, i.count, i.price) for i in response.items() if i]:
            if count <= 0 or not name.strip():
                continue
            self.items.append({'name': name, 'count': count, 'total': count * price * 1.19})
        return sum(item['total'] for item in self.items[1:])

)";

/// With the tree and the regions. Aim: 5 million characters a second.
void ParsePython(benchmark::State& state) {
    // The division rounds down, so the text stays just below 5 million characters.
    MeasureParsing(state, base::Make<PythonSyntaxLanguage>(),
                   editor::Repeat(Code, 5'000'000 / static_cast<int>(Code.size())));
}
BENCHMARK(ParsePython)->Unit(benchmark::kMillisecond);

/// In 1 MB. Aim: 8 ms, the worst one included.
void PressKeyInPython(benchmark::State& state) {
    MeasureTyping(state, base::Make<PythonSyntaxLanguage>(),
                  editor::Repeat(Code, 1'000'000 / static_cast<int>(Code.size())));
}
// Runs for at least three seconds.
BENCHMARK(PressKeyInPython)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
}  // namespace veltramond::languages::python
