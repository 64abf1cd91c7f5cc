using System.Collections.Frozen;
using static System.Math;
using Point = (double X, double Y);

namespace Shop.Orders;

/// <summary>An order.</summary>
public sealed partial record Order(int Id, string? Name, DateTimeOffset Created = default) : Entity<int>(Id), IComparable<Order>
{
    private static readonly FrozenDictionary<string, Func<Order, object?>> Columns = new Dictionary<string, Func<Order, object?>>
    {
        ["id"] = static o => o.Id,
        ["name"] = o => o.Name ?? "?",
    }.ToFrozenDictionary(StringComparer.OrdinalIgnoreCase);

    public required IReadOnlyList<Line> Lines { get; init; } = [];
    public string Title { get => field ??= $"{Name} ({Id:D5})"; set => field = value?.Trim() ?? throw new ArgumentNullException(nameof(value)); }
    public decimal Total => Lines is [] ? 0 : Lines.Sum(l => l.Price * l.Count);
    public State State { get; private set; }

    public int CompareTo(Order? other) => other is null ? 1 : Id.CompareTo(other.Id);

    [GeneratedRegex("""^\d{3}-"[a-z]+"$""", RegexOptions.IgnoreCase)]
    private static partial Regex Pattern();

    public string Describe() => this switch
    {
        { State: State.Open, Lines.Count: 0 } => "empty",
        { Total: > 100m and <= 1000m, Name: { Length: > 3 } name } when name[0] is >= 'a' and <= 'z' or '_' => name,
        { Lines: [{ Price: var first }, .., var last] } => $"{first}..{last.Price}",
        (var id, not null, _) => id.ToString(),
        _ => throw new UnreachableException(),
    };

    public async IAsyncEnumerable<Line> ReadAsync([EnumeratorCancellation] CancellationToken token = default)
    {
        await using var stream = File.OpenRead(Path);
        await foreach (var line in JsonSerializer.DeserializeAsyncEnumerable<Line>(stream, cancellationToken: token).ConfigureAwait(false))
        {
            if (line is not { Count: > 0 }) continue;
            yield return line with { Count = line.Count + 1 };
        }
    }

    public static T Sum<T>(params ReadOnlySpan<T> values) where T : struct, INumber<T>
    {
        T sum = T.Zero;
        foreach (ref readonly var value in values) sum += value;
        return sum;
    }

    internal (int Min, int Max) Range(int[] a, Index i, Range r) => (a[^1], a[..^2][0] + a[r].Length);

    private static unsafe void Copy(byte* source, Span<byte> target)
    {
        fixed (byte* p = &target[0])
            for (int i = 0; i < target.Length; i++, source++) p[i] = *source;
        delegate* managed<int, void> f = &Log;
        int* numbers = stackalloc int[] { 1, 2, 3 };
    }
}

file class Tools(ILogger<Tools> logger, IOptions<Settings> options) : ITools
{
    private readonly Lock gate = new();
    public event EventHandler<OrderArgs>? Changed { add { lock (gate) { changed += value; } } remove => changed -= value; }

    public void Run(Order order)
    {
        var (id, name, _) = order;
        (int x, var y) = (1, 2);
        if (order is { Name: "a" or "b" } && id > 0 || name?.Length is 3 or > 10) logger.LogInformation("{Id} is {Name}", id, name);
        var total = order.Lines.GroupBy(l => l.Kind, (kind, lines) => new { kind, Sum = lines.Sum(l => l.Price) })
            .OrderByDescending(g => g.Sum).ThenBy(g => g.kind).FirstOrDefault()?.Sum ?? 0m;
        string json = $$"""
            { "id": {{id}}, "name": "{{name ?? "none"}}" }
            """;
        int Local(int a) { return a is 0 ? 1 : a * Local(a - 1); }
        static bool IsOdd(int a) => (a & 1) == 1;
        Func<int, bool> odd = IsOdd, even = (a) => !IsOdd(a), zero = static (int a = 0) => a == 0;
        Span<int> span = [1, 2, .. Enumerable.Range(3, 4)];
        span[^1]++; ref int first = ref span[0]; first <<= 2; first >>>= 1;
        try { checked { x += int.MaxValue; } }
        catch (OverflowException e) when (e.Data is { Count: 0 }) { throw; }
        catch (Exception) when (x > y) { }
        switch (order.State)
        {
            case State.Open when total > 10: goto case State.Closed;
            case State.Closed: break;
            case var s when s < State.Open: default: return;
        }
        using (logger.BeginScope(order)) using (var w = new StreamWriter("a")) w.Write(x);
        do x--; while (x > 0);
        outer: for (; ; ) { foreach (var i in span) if (i > 2) break outer; else continue outer; }
    }
}
