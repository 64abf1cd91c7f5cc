/*
 * Measures how much memory the parse data of JavaScript, JSON and XML take for each character of
 * the text. Each benchmark repeats its sample until the text has at least 20 million characters
 * and then parses it once. The result is the growth of the process's resident memory, reported as
 * a counter.
 */
#include "languages/shared/benchmarks/measure.h"
#include "languages/web/javascript/javascript_language.h"
#include "languages/web/json/json_language.h"
#include "languages/web/xml/xml_language.h"

#include <fstream>
#include <malloc.h>
#include <unistd.h>

namespace veltramond::languages {
namespace {

/// What the process has of the machine's memory, once its heap has given back what it can.
int64_t UsedMemory() {
    // Without this, heap memory that is free again but still held by the process would count as
    // used.
    malloc_trim(0);
    int64_t pages = 0;
    // The first field, the total size, is overwritten by the second, the resident pages.
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * sysconf(_SC_PAGESIZE);
}

/// What parse data keep, in bytes for each character of the text. Two of them live while the text is edited. Aim: 6.
void MeasureMemory(benchmark::State& state, const base::Ref<text::SyntaxLanguage>& language, std::u16string text,
                   std::u16string_view sample) {
    while (text.size() < 20'000'000) text += sample;
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    auto snapshot = document->CurrentSnapshot();
    for (auto _ : state) {
        // Taken once the document holds its text, so that the text is not part of the difference.
        int64_t before = UsedMemory();
        text::parsing::ParseRequest request(u"text", snapshot->GetMergedBufferReader(), language, nullptr);
        request.SetSnapshot(snapshot);
        auto data = request.Parser()->Parse(request);
        // The parse result is still in scope here, so its memory has not been given back yet.
        state.counters["bytesPerCharacter"] = double(UsedMemory() - before) / double(text.size());
    }
}

void KeepJavaScript(benchmark::State& state) {
    MeasureMemory(state, base::Make<javascript::JavaScriptSyntaxLanguage>(), {},
                  uR"(
/** Adds what was bought to the order, unless it is there. */
export class OrderView extends View {
    add(name, count, price) {
        const known = this.items.find(item => item.name === name);
        if (known) known.count += count;
        else this.items.push({ name, count, total: count * price * 1.19 });
        return this.items.reduce((sum, item) => sum + item.total, 0);
    }
}
)");
}
// One iteration will do: the counter is what matters, and a further round would overwrite it.
BENCHMARK(KeepJavaScript)->Iterations(1)->Unit(benchmark::kMillisecond);

void KeepJson(benchmark::State& state) {
    // The bracket comes once, and the repeated objects are elements of one large array.
    MeasureMemory(
        state, base::Make<json::JsonSyntaxLanguage>(), u"[",
        u"{\"id\": 100, \"name\": \"Ada Berg\", \"tags\": [\"sales\", \"north\"], \"address\": {\"city\": \"Bonn\"}},\n");
}
BENCHMARK(KeepJson)->Iterations(1)->Unit(benchmark::kMillisecond);

void KeepXml(benchmark::State& state) {
    MeasureMemory(state, base::Make<xml::XmlSyntaxLanguage>(), u"<orders>",
                  u"<order id=\"100\"><name first=\"Ada\">Berg</name><city zip=\"53111\">Bonn</city></order>\n");
}
BENCHMARK(KeepXml)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages
