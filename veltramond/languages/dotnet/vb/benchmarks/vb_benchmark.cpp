/*
 * Measures how fast Visual Basic code is parsed, on one sample class copied until the text holds
 * at least five million characters.
 */
#include "veltramond/languages/dotnet/vb/vb_language.h"
#include "veltramond/languages/shared/benchmarks/measure.h"

namespace veltramond::languages::vb {
namespace {

// The literal begins and ends with a line break, so in the repeated text `End Class` and the
// documentation comment of the next copy stand on lines of their own. Joined directly, they would
// be different code.
constexpr std::u16string_view Code =
    uR"(
''' <summary>What a page shows of its orders.</summary>
<Serializable>
Public NotInheritable Class OrderView(Of TItem As {Class, IItem, New})
    Inherits View
    Private ReadOnly items As New Dictionary(Of String, List(Of TItem))

    Public Property Count As Integer
    Default Public ReadOnly Property Total(name As String) As Decimal
        Get
            Return If(items.ContainsKey(name), items(name).Sum(Function(item) item.Total), 0D)
        End Get
    End Property

    ''' <summary>Reads one from a file.</summary>
    Public Async Function LoadAsync(path As String, Optional token As CancellationToken = Nothing) As Task(Of Decimal)
        If path Is Nothing Then Throw New ArgumentNullException(NameOf(path))
        Using reader As New StreamReader(path)
            Do Until reader.EndOfStream
                Dim parts = (Await reader.ReadLineAsync(token)).Split(";"c), count As Integer
                If parts.Length < 3 OrElse Not Integer.TryParse(parts(1), count) Then Continue Do
                Add(New TItem With {.Name = parts(0), .Count = count, .Total = count * CDec(parts(2)) * 1.19D})
            Loop
        End Using
        ' The dearest one comes first.
        Dim names = From pair In items
                    Where pair.Value.Count > 1
                    Order By pair.Key Descending
                    Select pair.Key
        For Each name In names
            Console.WriteLine($"{name}: {Total(name):N2} of {Count}")
        Next
        Return items.Values.SelectMany(Function(list) list).Select(Function(item) item.Total).DefaultIfEmpty().Max()
    End Function
End Class
)";

/// With the tree and the regions. Aim: 5 million characters a second.
void ParseVB(benchmark::State& state) {
    // The text grows by whole copies, so it passes 5,000,000 by less than one copy and never stops
    // in the middle of a class.
    std::u16string text;
    while (text.size() < 5'000'000) text += Code;
    MeasureParsing(state, base::Make<VBSyntaxLanguage>(), text);
}
// At the aim above, one pass over the text takes about 1000 ms.
BENCHMARK(ParseVB)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace veltramond::languages::vb
