#pragma once

#include <coroutine>
#include <exception>
#include <list>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"
#include "engine/reactive/Stream.h"

// Work that waits without blocking: loads, answers, moments of the game.
//
//     Task<int> Count(CancellationToken cancel) {
//         co_await Seconds(2, cancel);
//         co_return 5;
//     }
//
// A task begins inside the call and runs to its first real wait. Awaiting one that is finished goes on at once; others
// go on in the Update step of a frame. What it raises reaches whoever awaits it. Parameters are taken by value, for
// they must outlive the call.
//
// Whoever will finish a task keeps those alive that wait for it. When that is dropped unfinished (a game that ends, an
// answer nobody will send), their variables are destroyed and they never go on.
namespace dawn {

template <class T = void>
class Task;

// Drops all tasks that wait, before the game around them goes. Some would stay: those that keep the very object alive
// whose lifetime would cancel them.
void DropAllThatWait();

namespace detail {

class Waiting {
public:
    explicit Waiting(std::coroutine_handle<> handle) : handle(handle) {}
    Waiting(Waiting&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    ~Waiting() {
        if (handle) handle.destroy();
    }
    void GoOn() { std::exchange(handle, nullptr).resume(); }

private:
    std::coroutine_handle<> handle;
};

// Held by all who may ask for the result.
struct OutcomeBase {
    bool done = false;
    std::exception_ptr error;
    std::vector<Waiting>* waiting = nullptr;  // none: nobody will finish it

    void RaiseError() const;
};
template <class T>
struct Outcome : OutcomeBase {
    std::optional<T> value;
};
template <>
struct Outcome<void> : OutcomeBase {};

// Held by whoever finishes the task.
template <class T>
struct Producer {
    std::shared_ptr<Outcome<T>> outcome = std::make_shared<Outcome<T>>();
    std::vector<Waiting> waiting;

    Producer() { outcome->waiting = &waiting; }
    Producer(const Producer&) = delete;
    ~Producer() { outcome->waiting = nullptr; }
};

void GoOn(std::vector<Waiting> waiting);
void GoOnLater(std::vector<Waiting> waiting);

// Those who wait for one thing from outside the tasks, in the list that the running loop has of them.
struct Listed {
    using List = std::list<std::vector<Waiting>*>;

    explicit Listed(std::vector<Waiting>& waiting);
    Listed(const Listed&) = delete;
    ~Listed();

    std::shared_ptr<List> all;
    List::iterator place;
};

// The end of a coroutine: its variables go first, then whoever waited goes on.
struct EndOfTask {
    bool await_ready() noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) noexcept {
        Promise& promise = handle.promise();
        promise.outcome->done = true;
        std::vector<Waiting> waiting = std::move(promise.waiting);
        handle.destroy();
        GoOn(std::move(waiting));
    }
    void await_resume() noexcept {}
};

template <class T>
struct PromiseBase : Producer<T> {
    // Called with the object and the arguments of the coroutine.
    template <class... Arguments>
    explicit PromiseBase(Arguments&... arguments) {
        (Keep(arguments), ...);
    }
    Task<T> get_return_object() { return Task<T>(this->outcome); }
    std::suspend_never initial_suspend() noexcept { return {}; }
    EndOfTask final_suspend() noexcept { return {}; }
    void unhandled_exception() { this->outcome->error = std::current_exception(); }

private:
    template <class Argument>
    void Keep(Argument& argument) {
        if constexpr (requires { argument.weak_from_this(); }) {
            if (auto shared = argument.weak_from_this().lock()) kept.push_back(std::move(shared));
        }
    }
    std::vector<std::shared_ptr<const void>> kept;
};
template <class T>
struct Promise : PromiseBase<T> {
    using PromiseBase<T>::PromiseBase;
    template <class U>
    void return_value(U&& value) {
        this->outcome->value.emplace(std::forward<U>(value));
    }
};
template <>
struct Promise<void> : PromiseBase<void> {
    using PromiseBase<void>::PromiseBase;
    void return_void() {}
};

}  // namespace detail

// Copies are the same task; any number may await it.
template <class T>
class [[nodiscard]] Task {
public:
    using promise_type = detail::Promise<T>;

    explicit Task(std::shared_ptr<detail::Outcome<T>> outcome) : outcome(std::move(outcome)) {}
    // Makes a task that is finished already.
    template <class... Value>
    static Task From(Value&&... value) {
        auto outcome = std::make_shared<detail::Outcome<T>>();
        if constexpr (!std::is_void_v<T>) outcome->value.emplace(std::forward<Value>(value)...);
        outcome->done = true;
        return Task(std::move(outcome));
    }

    bool IsDone() const { return outcome->done; }
    bool HasFailed() const { return outcome->done && outcome->error; }
    // Raises what the task raised, and an error when it is not done yet.
    T Result() const {
        if (!outcome->done || outcome->error) outcome->RaiseError();
        if constexpr (!std::is_void_v<T>) return *outcome->value;
    }

    auto operator co_await() const {
        struct Awaiter {
            std::shared_ptr<detail::Outcome<T>> outcome;
            bool await_ready() const { return outcome->done; }
            void await_suspend(std::coroutine_handle<> handle) const {
                detail::Waiting waiting(handle);
                if (outcome->waiting) outcome->waiting->push_back(std::move(waiting));
            }
            T await_resume() const { return Task(outcome).Result(); }
        };
        return Awaiter{outcome};
    }

private:
    std::shared_ptr<detail::Outcome<T>> outcome;
};

// A task that is finished by hand, when an answer arrives. Only the first answer counts. Copies finish the same task.
// Make it in a plain function that returns its Task(): a coroutine that awaits a source of its own stays to the end of
// the game when nobody finishes it.
template <class T = void>
class TaskSource {
public:
    dawn::Task<T> Task() const { return dawn::Task<T>(producer->outcome); }
    bool IsDone() const { return producer->outcome->done; }

    template <class... Value>
    void Complete(Value&&... value) const {
        if (IsDone()) return;
        if constexpr (!std::is_void_v<T>) producer->outcome->value.emplace(std::forward<Value>(value)...);
        Finish();
    }
    template <class E>
    void Fail(E error) const {
        if (IsDone()) return;
        producer->outcome->error = std::make_exception_ptr(std::move(error));
        Finish();
    }
    // Raises Cancelled in the wait when the token is cancelled first; `abort` then ends the work behind it.
    void FailWhenCancelled(const CancellationToken& cancel, Callback<void()> abort = {}) const {
        auto cancelling = std::make_shared<Cancelling>();
        cancelling->source = *this;
        cancelling->abort = std::move(abort);
        producer->cancelling = cancelling;
        cancel.Add(Subscription(cancelling));
    }

private:
    struct Cancelling : detail::SubscriptionState {
        std::optional<TaskSource> source;
        Callback<void()> abort;

        void OnEnd() override {
            auto ending = std::exchange(source, {});
            auto aborting = std::exchange(abort, {});
            if (ending->IsDone()) return;
            ending->Fail(Cancelled());
            if (aborting) aborting();
        }
    };
    struct Producer : detail::Producer<T> {
        std::weak_ptr<Cancelling> cancelling;
        detail::Listed listed{this->waiting};
    };

    void Finish() const {
        producer->outcome->done = true;
        // The token may last long: it need not remember this wait.
        if (auto cancelling = producer->cancelling.lock()) Subscription(cancelling).End();
        detail::GoOnLater(std::exchange(producer->waiting, {}));
    }
    std::shared_ptr<Producer> producer = std::make_shared<Producer>();
};

// ---- waits; each raises Cancelled when its token is ----

Task<> NextFrame(CancellationToken cancel = {});
// No wait at all for n <= 0.
Task<> Frames(int n, CancellationToken cancel = {});
// Waits for game time, for one frame at least.
Task<> Seconds(double seconds, CancellationToken cancel = {});
Task<> UnscaledSeconds(double seconds, CancellationToken cancel = {});
// Tests the condition at once and then in every frame.
Task<> Until(Callback<bool()> condition, CancellationToken cancel = {});

namespace detail {
template <class T>
Task<> Tell(Task<T> task, TaskSource<> done) {
    try {
        co_await task;
    } catch (...) {}
    done.Complete();
}
template <class T>
Task<> DoneOrCancelled(Task<T> task, const CancellationToken& cancel) {
    TaskSource<> source;
    source.FailWhenCancelled(cancel);
    (void)Tell(task, source);
    return source.Task();
}
}  // namespace detail

// Gives the result of a task that others may need too: being cancelled ends this wait, not the task.
template <class T>
Task<T> WaitFor(Task<T> task, CancellationToken cancel) {
    cancel.ThrowIfCancelled();
    if (!task.IsDone()) co_await detail::DoneOrCancelled(task, cancel);
    co_return task.Result();
}

namespace detail {
template <class T>
Task<> DoneOrLate(Task<T> task, double seconds) {
    TaskSource<> source;
    (void)Tell(task, source);
    (void)Tell(UnscaledSeconds(seconds), source);
    return source.Task();
}
}  // namespace detail

// Gives the result, or nothing when it takes longer than that. The task itself goes on.
template <class T>
Task<std::optional<T>> WithinSeconds(Task<T> task, double seconds) {
    if (!task.IsDone()) co_await detail::DoneOrLate(task, seconds);
    if (!task.IsDone()) co_return std::nullopt;
    co_return task.Result();
}

// Gives the first value from now on.
template <class T>
Task<T> FirstOf(const Stream<T>& stream, CancellationToken cancel = {}) {
    TaskSource<T> source;
    Subscription first = stream.First().Untyped()->Subscribe(
        {[source](const void* value) { source.Complete(*static_cast<const T*>(value)); }, {}});
    source.FailWhenCancelled(cancel, [first] { first.End(); });
    return source.Task();
}

// Waits for all tasks, whatever becomes of each; then raises the first error in their order.
template <class T>
Task<> WhenAll(std::vector<Task<T>> tasks) {
    for (const Task<T>& task : tasks) {
        try {
            co_await task;
        } catch (...) {}
    }
    for (const Task<T>& task : tasks) (void)task.Result();
}

namespace detail {
template <class Work>
Task<> RunLogged(std::shared_ptr<Work> work, CancellationToken cancel) {
    try {
        co_await (*work)(cancel);
    } catch (...) {
        LogCurrentException("task");
    }
}
}  // namespace detail

// Work that nobody awaits. It gets a token that is cancelled when the lifetime ends; its errors are logged.
//
//     Start(showing, [this](CancellationToken cancel) -> Task<> { ... });
template <class Work>
void Start(Lifetime& life, Work work) {
    (void)detail::RunLogged(std::make_shared<Work>(std::move(work)), CancellationToken(life));
}

}  // namespace dawn
