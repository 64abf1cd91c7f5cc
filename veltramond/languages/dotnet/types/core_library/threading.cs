// Tasks and threads.
namespace System.Threading {
    using System.Threading.Tasks;

    public struct CancellationToken {
        public bool CanBeCanceled { get; }
        public bool IsCancellationRequested { get; }
        public static CancellationToken None { get; }
        public CancellationTokenRegistration Register(Action callback);
        public void ThrowIfCancellationRequested();
    }
    public struct CancellationTokenRegistration : IDisposable {
        public void Dispose();
    }
    public class CancellationTokenSource : IDisposable {
        public CancellationTokenSource();
        public CancellationTokenSource(TimeSpan delay);
        public bool IsCancellationRequested { get; }
        public CancellationToken Token { get; }
        public void Cancel();
        public void CancelAfter(int millisecondsDelay);
        public static CancellationTokenSource CreateLinkedTokenSource(params CancellationToken[] tokens);
        public void Dispose();
    }
    public static class Interlocked {
        public static int Add(ref int location1, int value);
        public static T CompareExchange<T>(ref T location1, T value, T comparand) where T : class;
        public static int Decrement(ref int location);
        public static T Exchange<T>(ref T location1, T value) where T : class;
        public static int Increment(ref int location);
    }
    public static class Monitor {
        public static void Enter(object obj);
        public static void Exit(object obj);
        public static void Pulse(object obj);
        public static void PulseAll(object obj);
        public static bool TryEnter(object obj);
        public static bool Wait(object obj);
    }
    public class SemaphoreSlim : IDisposable {
        public SemaphoreSlim(int initialCount);
        public SemaphoreSlim(int initialCount, int maxCount);
        public int CurrentCount { get; }
        public void Dispose();
        public int Release();
        public void Wait();
        public Task WaitAsync();
        public Task WaitAsync(CancellationToken cancellationToken);
    }
    public delegate void ThreadStart();
    public sealed class Thread {
        public Thread(ThreadStart start);
        public static Thread CurrentThread { get; }
        public bool IsAlive { get; }
        public bool IsBackground { get; set; }
        public int ManagedThreadId { get; }
        public string Name { get; set; }
        public void Join();
        public static void Sleep(int millisecondsTimeout);
        public static void Sleep(TimeSpan timeout);
        public void Start();
    }
    public delegate void TimerCallback(object state);
    public sealed class Timer : IDisposable {
        public Timer(TimerCallback callback, object state, int dueTime, int period);
        public bool Change(int dueTime, int period);
        public void Dispose();
    }
}

namespace System.Threading.Tasks {
    using System.Collections.Generic;
    using System.Runtime.CompilerServices;

    public class Task : IAsyncResult, IDisposable {
        public Task(Action action);
        public object AsyncState { get; }
        public static Task CompletedTask { get; }
        public AggregateException Exception { get; }
        public int Id { get; }
        public bool IsCanceled { get; }
        public bool IsCompleted { get; }
        public bool IsFaulted { get; }
        public ConfiguredTaskAwaitable ConfigureAwait(bool continueOnCapturedContext);
        public static ConfiguredTaskAwaitable Yield();
        public Task ContinueWith(Action<Task> continuationAction);
        public static Task Delay(int millisecondsDelay);
        public static Task Delay(int millisecondsDelay, CancellationToken cancellationToken);
        public static Task Delay(TimeSpan delay);
        public void Dispose();
        public static Task FromException(Exception exception);
        public static Task<TResult> FromResult<TResult>(TResult result);
        public TaskAwaiter GetAwaiter();
        public static Task Run(Action action);
        public static Task Run(Func<Task> function);
        public static Task<TResult> Run<TResult>(Func<TResult> function);
        public static Task<TResult> Run<TResult>(Func<Task<TResult>> function);
        public void Start();
        public void Wait();
        public static void WaitAll(params Task[] tasks);
        public static Task WhenAll(params Task[] tasks);
        public static Task WhenAll(IEnumerable<Task> tasks);
        public static Task<TResult[]> WhenAll<TResult>(params Task<TResult>[] tasks);
        public static Task<TResult[]> WhenAll<TResult>(IEnumerable<Task<TResult>> tasks);
        public static Task<Task> WhenAny(params Task[] tasks);
        public static Task<Task> WhenAny(IEnumerable<Task> tasks);
        public static Task<Task<TResult>> WhenAny<TResult>(params Task<TResult>[] tasks);
        public static Task<Task<TResult>> WhenAny<TResult>(IEnumerable<Task<TResult>> tasks);
    }
    public class Task<TResult> : Task {
        public Task(Func<TResult> function);
        public TResult Result { get; }
        public ConfiguredTaskAwaitable<TResult> ConfigureAwait(bool continueOnCapturedContext);
        public Task ContinueWith(Action<Task<TResult>> continuationAction);
        public TaskAwaiter<TResult> GetAwaiter();
    }
    public struct ValueTask {
        public bool IsCompleted { get; }
        public Task AsTask();
        public TaskAwaiter GetAwaiter();
    }
    public struct ValueTask<TResult> {
        public ValueTask(TResult result);
        public bool IsCompleted { get; }
        public TResult Result { get; }
        public Task<TResult> AsTask();
        public TaskAwaiter<TResult> GetAwaiter();
    }
    public class TaskCompletionSource<TResult> {
        public TaskCompletionSource();
        public Task<TResult> Task { get; }
        public void SetCanceled();
        public void SetException(Exception exception);
        public void SetResult(TResult result);
        public bool TrySetResult(TResult result);
    }
    public static class Parallel {
        public static void For(int fromInclusive, int toExclusive, Action<int> body);
        public static void ForEach<TSource>(IEnumerable<TSource> source, Action<TSource> body);
        public static void Invoke(params Action[] actions);
    }
}

namespace System.Runtime.CompilerServices {
    public struct TaskAwaiter {
        public bool IsCompleted { get; }
        public void GetResult();
    }
    public struct TaskAwaiter<TResult> {
        public bool IsCompleted { get; }
        public TResult GetResult();
    }
    public struct ConfiguredTaskAwaitable {
        public TaskAwaiter GetAwaiter();
    }
    public struct ConfiguredTaskAwaitable<TResult> {
        public TaskAwaiter<TResult> GetAwaiter();
    }
    public sealed class CallerFilePathAttribute : Attribute {
    }
    public sealed class CallerLineNumberAttribute : Attribute {
    }
    public sealed class CallerMemberNameAttribute : Attribute {
    }
    public sealed class ExtensionAttribute : Attribute {
    }
}
