#include "engine/tasks/Task.h"

#include "engine/frame/Frame.h"

namespace dawn {

namespace detail {

void OutcomeBase::RaiseError() const {
    if (error) std::rethrow_exception(error);
    throw InvalidOperation("the task is not finished");
}

void GoOn(std::vector<Waiting> waiting) {
    for (Waiting& one : waiting) one.GoOn();
}

void GoOnLater(std::vector<Waiting> waiting) {
    if (waiting.empty()) return;
    struct Ready {
        std::vector<Waiting> waiting;
        Listed listed{waiting};
    };
    auto ready = std::make_shared<Ready>(std::move(waiting));
    Frame::Get().Post([ready] { GoOn(std::exchange(ready->waiting, {})); });
}

namespace {

struct AllThatWait {
    std::shared_ptr<Listed::List> list = std::make_shared<Listed::List>();
};

// A task finished by the callback that `ask` hands to the frame loop.
template <class Ask>
Task<> WhenCalledBack(const CancellationToken& cancel, Ask ask) {
    TaskSource<> source;
    source.FailWhenCancelled(cancel);
    ask([source] { source.Complete(); });
    return source.Task();
}

}  // namespace

Listed::Listed(std::vector<Waiting>& waiting)
    : all(Frame::Get().Own<AllThatWait>().list), place(all->insert(all->end(), &waiting)) {}
Listed::~Listed() { all->erase(place); }

}  // namespace detail

void DropAllThatWait() {
    std::vector<detail::Waiting> dropped;
    for (std::vector<detail::Waiting>* each : *Frame::Get().Own<detail::AllThatWait>().list) {
        for (detail::Waiting& one : std::exchange(*each, {})) dropped.push_back(std::move(one));
    }
}

Task<> NextFrame(CancellationToken cancel) { return Frames(1, cancel); }

Task<> Frames(int n, CancellationToken cancel) {
    if (n <= 0) return Task<>::From();
    return detail::WhenCalledBack(
        cancel, [n](Callback<void()> done) { Frame::Get().AfterFrames(Lifetime::Forever(), n, std::move(done)); });
}

namespace {
Task<> After(double seconds, TimeKind kind, const CancellationToken& cancel) {
    return detail::WhenCalledBack(cancel, [=](Callback<void()> done) {
        Frame::Get().After(Lifetime::Forever(), seconds, std::move(done), kind);
    });
}
}  // namespace

Task<> Seconds(double seconds, CancellationToken cancel) { return After(seconds, TimeKind::Game, cancel); }
Task<> UnscaledSeconds(double seconds, CancellationToken cancel) { return After(seconds, TimeKind::Unscaled, cancel); }

Task<> Until(Callback<bool()> condition, CancellationToken cancel) {
    while (!condition()) co_await NextFrame(cancel);
}

}  // namespace dawn
