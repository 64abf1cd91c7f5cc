/*
 * Measures how fast C# is parsed, on a long text made of one sample class repeated, which is
 * handed to MeasureParsing together with the benchmark state.
 */
#include "veltramond/languages/dotnet/csharp/csharp_language.h"
#include "veltramond/languages/shared/benchmarks/measure.h"

namespace veltramond::languages::csharp {
namespace {

// The raw string ends at the first parenthesis directly followed by a double quote, so the sample
// must not contain that pair. Its braces are balanced and it begins and ends with a line break, so
// copies can follow each other as separate classes.
constexpr std::u16string_view Code =
    uR"(
/// <summary>What a page shows of its orders.</summary>
[Serializable]
public sealed class OrderView<TItem> : View, IEnumerable<TItem> where TItem : class, IItem, new() {
    private readonly Dictionary<string, List<TItem>> items = new();

    public int Count { get; private set; }
    public decimal this[string name] => items.TryGetValue(name, out var found) ? found.Sum(item => item.Total) : 0m;

    /// <summary>Reads one from a file.</summary>
    public async Task<decimal> LoadAsync(string path, CancellationToken token = default) {
        using var reader = new StreamReader(path ?? throw new ArgumentNullException(nameof(path)));
        while (await reader.ReadLineAsync(token) is { Length: > 0 } line) {
            var parts = line.Split(';');
            if (parts.Length < 3 || (int.Parse(parts[1]) is var count && count <= 0)) continue;
            Add(new TItem { Name = parts[0], Count = count, Total = count * decimal.Parse(parts[2]) * 1.19m });
        }
        // The dearest one comes first.
        var names = from pair in items where pair.Value.Count > 1 orderby pair.Key descending select pair.Key;
        foreach (string name in names) Console.WriteLine($"{name}: {this[name]:N2} of {Count}");
        return items.Values.SelectMany(list => list).Select(item => (decimal)item.Total).DefaultIfEmpty().Max();
    }
}
)";

/// With the tree and the regions. Aim: 5 million characters a second.
void ParseCSharp(benchmark::State& state) {
    // Only whole copies are appended, so the text exceeds 5 million characters by less than one
    // copy. At the speed aimed for, one pass takes about 1000 ms.
    std::u16string text;
    while (text.size() < 5'000'000) text += Code;
    MeasureParsing(state, base::Make<CSharpSyntaxLanguage>(), text);
}
BENCHMARK(ParseCSharp)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::csharp
