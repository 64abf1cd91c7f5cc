/*
 * Measures the memory that parsing takes for JavaScript, JSON and XML, by comparing the resident
 * memory of the Linux process before and after. MeasureMemory grows a sample to at least 20
 * million characters, parses it and reports peak and remaining bytes per character.
 */
#include "veltramond/languages/shared/benchmarks/measure.h"
#include "veltramond/languages/web/javascript/javascript_language.h"
#include "veltramond/languages/web/json/json_language.h"
#include "veltramond/languages/web/xml/xml_language.h"

#include <fstream>
#include <malloc.h>
#include <string>
#include <unistd.h>

namespace veltramond::languages {
namespace {

/// What the process has of the machine's memory, once its heap has given back what it can.
int64_t UsedMemory() {
    // Freed blocks that the heap still holds would otherwise count as used.
    malloc_trim(0);
    int64_t pages = 0;
    // The first number is read and overwritten; the second is the count of resident pages.
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * sysconf(_SC_PAGESIZE);
}

/// The most that the process has had since ForgetPeak.
int64_t PeakMemory() {
    std::ifstream status("/proc/self/status");
    std::string word;
    int64_t kilobytes = 0;
    while (status >> word && word != "VmHWM:") continue;
    status >> kilobytes;
    return kilobytes * 1024;
}
void ForgetPeak() {
    // Writing 5 sets the peak back to what is resident now.
    std::ofstream("/proc/self/clear_refs") << 5;
}

/// What parse data keep, and what it takes to make them, in bytes for each character of the text. Aims: 6 and 12.
void MeasureMemory(benchmark::State& state, const base::Ref<text::SyntaxLanguage>& language, std::u16string text,
                   std::u16string_view sample) {
    while (text.size() < 20'000'000) text += sample;
    auto document = base::Make<text::CodeDocument>();
    document->SetText(text);
    auto snapshot = document->CurrentSnapshot();
    for (auto _ : state) {
        // Text and document exist by now and are part of the base value, so they do not count.
        int64_t before = UsedMemory();
        ForgetPeak();
        text::parsing::ParseRequest request(u"text", snapshot->GetMergedBufferReader(), language, nullptr);
        request.SetSnapshot(snapshot);
        auto data = request.Parser()->Parse(request);
        // The peak is read first. The parse data must still be alive in the next line, which
        // measures what they keep.
        state.counters["peakBytesPerCharacter"] = double(PeakMemory() - before) / double(text.size());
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
BENCHMARK(KeepJavaScript)->Iterations(1)->Unit(benchmark::kMillisecond);

void KeepJson(benchmark::State& state) {
    // The text begins with a bracket that makes all samples elements of one array; nothing closes
    // it.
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
