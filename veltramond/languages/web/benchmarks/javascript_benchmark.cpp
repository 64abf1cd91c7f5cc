/*
 * Measures how fast JavaScript is parsed and formatted, on one sample class that is repeated until
 * the text is long enough. MakeText builds the input, and the shared helpers do the measuring.
 */
#include "veltramond/languages/shared/benchmarks/measure.h"
#include "veltramond/languages/web/javascript/javascript_language.h"

namespace veltramond::languages::javascript {
namespace {

// Must stay valid when its line breaks are removed: a comment with // would swallow all that
// follows, and a statement without its semicolon could run into the next.
constexpr std::u16string_view Code =
    uR"(
/* What a page shows of an order. */
export class OrderView extends View {
    #items = [];

    constructor({ orders, locale = 'en' }, ...rest) {
        super(...rest);
        this.orders = orders ?? new Map();
        this.format = value => new Intl.NumberFormat(locale).format(value);
    }

    async load(id) {
        const response = await fetch(`/orders/${encodeURIComponent(id)}?full=1`);
        if (!response.ok && response.status !== 404) throw new Error("No answer: " + response.status);
        for (const { name, count, price } of (await response.json()).items) {
            if (count <= 0 || /^\s*$/.test(name)) continue;
            this.#items.push({ name, count, total: count * price * 1.19 });
        }
        return this.#items.reduce((sum, item) => sum + item.total, 0);
    }
}
)";

// Adds whole copies, so the text may exceed the length but does not break off within the class. On
// one line it is shorter by the line breaks, while the indentation stays.
std::u16string MakeText(size_t length, bool isOnOneLine = false) {
    std::u16string text;
    while (text.size() < length) text += Code;
    if (isOnOneLine) {
        std::u16string line;
        for (char16_t character : text)
            if (character != u'\n') line += character;
        return line;
    }
    return text;
}

/// With the tree, the regions and the names. Aim: 5 million characters a second.
void ParseJavaScript(benchmark::State& state) {
    MeasureParsing(state, base::Make<JavaScriptSyntaxLanguage>(), MakeText(5'000'000));
}
BENCHMARK(ParseJavaScript)->Unit(benchmark::kMillisecond);

/// 1 MB, in lines and in one line. Aim: 300 ms.
void FormatJavaScript(benchmark::State& state) {
    MeasureFormatting(state, base::Make<JavaScriptSyntaxLanguage>(), MakeText(1'000'000, state.range(0) != 0));
}
// Argument 0 keeps the lines, 1 joins them.
BENCHMARK(FormatJavaScript)->ArgName("oneLine")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::javascript
