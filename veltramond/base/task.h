#pragma once

#include <chrono>
#include <condition_variable>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

namespace veltramond::base {

/// A thread that takes work, such as the user-interface thread. An awaited operation goes on where it was awaited.
class Scheduler {
public:
    virtual ~Scheduler() = default;
    /// Runs the function later on the scheduler's thread. Called from any thread.
    virtual void Post(std::function<void()> function) = 0;
    /// Keeps the object until what runs now is done, if the scheduler knows when that is.
    virtual void ReleaseLater(std::shared_ptr<const void>) {}

    /// The one in force on this thread, or null.
    static std::shared_ptr<Scheduler> Current();

    /// Puts a scheduler in force on this thread as long as it lives.
    class Scope {
    public:
        explicit Scope(std::shared_ptr<Scheduler> scheduler);
        ~Scope();
        Scope(const Scope&) = delete;

    private:
        std::shared_ptr<Scheduler> former;
    };
};

/// What a task and those who wait for it share, apart from the value.
class TaskState {
public:
    ~TaskState();

    void Complete(std::exception_ptr failure = nullptr);
    /// Nobody can complete the task any more: frees what waits for it.
    void Abandon();
    bool IsCompleted() const;
    /// Runs the function on the completing thread; answers false, and runs nothing, when the task has completed already.
    bool OnCompleted(std::function<void()> continuation);
    void Wait() const;
    bool Wait(std::chrono::steady_clock::duration timeout) const;
    void RethrowFailure();

private:
    mutable std::mutex lock;
    mutable std::condition_variable completion;
    bool isCompleted = false;
    bool wasObserved = false;
    std::exception_ptr failure;
    std::vector<std::function<void()>> continuations;
};

template <class T>
struct TaskResult : TaskState {
    std::optional<T> value;
};
template <>
struct TaskResult<void> : TaskState {};

/// A coroutine that awaits something. It goes on where it awaited; one that can never go on is freed.
class SuspendedCoroutine {
public:
    explicit SuspendedCoroutine(std::coroutine_handle<> coroutine) : coroutine(coroutine), scheduler(Scheduler::Current()) {}
    SuspendedCoroutine(const SuspendedCoroutine&) = delete;
    ~SuspendedCoroutine();

    static void Resume(std::shared_ptr<SuspendedCoroutine> self);
    void Release() { coroutine = nullptr; }

private:
    std::coroutine_handle<> coroutine;
    std::shared_ptr<Scheduler> scheduler;
};

template <class T>
class TaskPromise;

/// An operation that takes time. As the result of a coroutine, it starts at once. A failure reaches whoever awaits it; one
/// that nobody awaits is logged.
///
/// A coroutine goes on whatever has ended meanwhile, such as the window and the page that began it. So it holds what it
/// uses: its parameters are values, and a member begins with `auto keep = RefTo(this);`.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = TaskPromise<T>;

    explicit Task(std::shared_ptr<TaskResult<T>> result) : result(std::move(result)) {}

    bool IsCompleted() const { return result->IsCompleted(); }
    /// Blocks the thread: not for the user-interface thread.
    T Wait() const {
        result->Wait();
        return Get();
    }
    bool Wait(std::chrono::steady_clock::duration timeout) const { return result->Wait(timeout); }

    /// Says that nobody awaits the task.
    void Forget() const {}

    bool await_ready() const { return result->IsCompleted(); }
    bool await_suspend(std::coroutine_handle<> coroutine) const {
        auto suspended = std::make_shared<SuspendedCoroutine>(coroutine);
        if (result->OnCompleted([suspended] { SuspendedCoroutine::Resume(suspended); })) return true;
        suspended->Release();
        return false;
    }
    T await_resume() const { return Get(); }

private:
    T Get() const {
        result->RethrowFailure();
        if constexpr (!std::is_void_v<T>) return *result->value;
    }

    std::shared_ptr<TaskResult<T>> result;
};

/// The other end of a task that is no coroutine: somebody completes it by hand, once.
template <class T = void>
class TaskSource {
public:
    Task<T> Result() const { return Task<T>(end->result); }
    template <class... Value>
    void SetResult(Value&&... value) const {
        if constexpr (!std::is_void_v<T>) end->result->value.emplace(std::forward<Value>(value)...);
        end->result->Complete();
    }
    void SetException(std::exception_ptr failure) const { end->result->Complete(std::move(failure)); }

private:
    struct End {
        ~End() { result->Abandon(); }
        std::shared_ptr<TaskResult<T>> result = std::make_shared<TaskResult<T>>();
    };
    std::shared_ptr<End> end = std::make_shared<End>();
};

/// What the compiler asks of a coroutine that returns a task, apart from how it returns its value.
template <class T>
class TaskPromiseBase {
public:
    ~TaskPromiseBase() { result->Abandon(); }
    Task<T> get_return_object() const { return Task<T>(result); }
    std::suspend_never initial_suspend() const noexcept { return {}; }
    void unhandled_exception() { failure = std::current_exception(); }
    // The task completes here and not with its value: the coroutine's locals have ended by now.
    std::suspend_never final_suspend() noexcept {
        result->Complete(std::move(failure));
        return {};
    }

protected:
    std::shared_ptr<TaskResult<T>> result = std::make_shared<TaskResult<T>>();

private:
    std::exception_ptr failure;
};

template <class T>
class TaskPromise : public TaskPromiseBase<T> {
public:
    template <class Value>
    void return_value(Value&& value) {
        this->result->value.emplace(std::forward<Value>(value));
    }
};

template <>
class TaskPromise<void> : public TaskPromiseBase<void> {
public:
    void return_void() {}
};

template <class T>
Task<T> CompletedTask(T value) {
    TaskSource<T> source;
    source.SetResult(std::move(value));
    return source.Result();
}
Task<> CompletedTask();

/// Queues work for the process's few worker threads, which are joined before static objects go. An InvalidOperationException
/// when the system gives it no thread.
void PostToThreadPool(std::function<void()> function);

/// Hands the function to whoever runs it later. What fails, the handing over included, reaches those who await the task.
template <class Post, class Function, class T = std::invoke_result_t<Function>>
Task<T> RunLater(Post post, Function function) {
    TaskSource<T> source;
    try {
        post([source, function = std::move(function)]() mutable {
            try {
                if constexpr (std::is_void_v<T>) {
                    function();
                    source.SetResult();
                } else {
                    source.SetResult(function());
                }
            } catch (...) {
                source.SetException(std::current_exception());
            }
        });
    } catch (...) {
        source.SetException(std::current_exception());
    }
    return source.Result();
}

/// Runs the function on a worker thread. To cancel it, give it a std::stop_token.
template <class Function>
auto RunOnThreadPool(Function function) {
    return RunLater(PostToThreadPool, std::move(function));
}

}  // namespace veltramond::base
