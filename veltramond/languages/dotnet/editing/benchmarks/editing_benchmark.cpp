/*
 * Measures formatting and typing in large C# and VB documents. Each benchmark repeats a short
 * sample until it has the wanted length and passes it, with a fresh language, to the shared
 * measuring functions. The samples mix tidy and untidy spacing, so the formatter finds work in
 * them.
 */
#include "veltramond/languages/dotnet/editing/tests/editable_languages.h"
#include "veltramond/languages/shared/benchmarks/measure.h"
#include "veltramond/languages/shared/benchmarks/measure_typing.h"

namespace veltramond::languages::dotnet {
namespace {

// Counted in UTF-16 units, which makes about 2.6 MB of text.
constexpr size_t SourceFileLength = 1'300'000;

// Appends whole copies only, so the result may be longer than the aim by less than one copy: 600
// units give 2167 copies and 1,300,200 units. The code must not be empty, or the loop would never
// end.
std::u16string Repeat(std::u16string_view code) {
    std::u16string text;
    while (text.size() < SourceFileLength) text += code;
    return text;
}

// The raw text begins and ends with a line break, which keeps the copies on lines of their own. A
// `)` directly followed by a quotation mark would end the literal early, so the sample must not
// contain that pair.
std::u16string CSharpCode() {
    return Repeat(
        uR"(
/// <summary>What a page shows of its orders.</summary>
public sealed class OrderView<TItem> : View, IEnumerable<TItem> where TItem : class, IItem, new()
{
  private readonly Dictionary<string, List<TItem>> items = new();
  public int Count { get; private set; }
  public async Task<decimal> LoadAsync(string path, CancellationToken token=default)
  {
    while (await reader.ReadLineAsync(token) is { Length: > 0 } line)
    {
      if(parts.Length<3 || (int.Parse(parts[1]) is var count && count <= 0)) continue;
      Add( new TItem { Name = parts[0], Count = count, Total = count*decimal.Parse(parts[2])*1.19m } );
    }
    // The dearest one comes first.
    foreach(string name in names) Console.WriteLine($"{name}: {this[name]:N2} of {Count}");
    return items.Values.SelectMany(list => list).Select(item => (decimal)item.Total).DefaultIfEmpty().Max();
  }
}
)");
}

// Has blocks that end with words instead of braces, and a `'` comment.
std::u16string VBCode() {
    return Repeat(
        uR"(
''' <summary>What a page shows of its orders.</summary>
Public Class OrderView(Of TItem As IItem)
  Private items As New Dictionary(Of String, List(Of TItem))
  Public Property Count As Integer
  Public Function Load(path As String,token As CancellationToken) As Decimal
    For Each line In File.ReadLines(path)
      Dim parts=line.Split(";"c)
      If parts.Length<3 Then Continue For
      If Integer.TryParse(parts(1), count) Then
        Add( New TItem With {.Name = parts(0), .Total = count*Decimal.Parse(parts(2))} )
      End If
    Next
    ' The dearest one comes first.
    Return items.Values.SelectMany(Function(list) list).Select(Function(item) item.Total).DefaultIfEmpty().Max()
  End Function
End Class
)");
}

/// Nearly every line moves. Aim: 300 ms.
void FormatCSharp(benchmark::State& state) {
    MeasureFormatting(state, MakeCSharp(), CSharpCode());
}
BENCHMARK(FormatCSharp)->Unit(benchmark::kMillisecond);

/// All of it in one line.
void FormatCSharpLine(benchmark::State& state) {
    // The sample holds no line break, so 25,000 copies of its 52 units form a single line of
    // 1,300,000. Steps that look at a whole line for each token would show here.
    std::u16string text = Repeat(u"class A{int b;void C(int d){if(d>1){e(f=>{g();});}}}");
    MeasureFormatting(state, MakeCSharp(), text);
}
BENCHMARK(FormatCSharpLine)->Unit(benchmark::kMillisecond);

void FormatVB(benchmark::State& state) {
    MeasureFormatting(state, MakeVB(), VBCode());
}
BENCHMARK(FormatVB)->Unit(benchmark::kMillisecond);

/// Aim: 8 ms for a key, also while a parse arrives.
void TypeInCSharp(benchmark::State& state) {
    MeasureTyping(state, MakeCSharp(), CSharpCode());
}
// MinTime is in seconds and makes the library repeat a short measurement for at least that long.
BENCHMARK(TypeInCSharp)->Unit(benchmark::kMillisecond)->MinTime(3);

void TypeInVB(benchmark::State& state) {
    MeasureTyping(state, MakeVB(), VBCode());
}
BENCHMARK(TypeInVB)->Unit(benchmark::kMillisecond)->MinTime(3);

}  // namespace
}  // namespace veltramond::languages::dotnet
