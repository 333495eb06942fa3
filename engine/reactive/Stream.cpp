/*
 * Carries values as untyped pointers from sources to observers and builds the operators on that. A
 * subject walks its list of listeners for each value; one that ends during a walk keeps its place
 * until the outermost walk is over. An operator runs its build function anew for each subscriber,
 * with a fresh Link whose lifetime holds the subscriptions to the sources below. Values and
 * finishes travel up through the link to the observer, while an end travels down from the
 * subscriber to the sources.
 */
#include "engine/reactive/Stream.h"

#include "engine/base/Log.h"
#include "engine/reactive/Operator.h"

namespace dawn::detail {

struct SubjectSource::Listener : SubscriptionState {
    Observer observer;
    SubjectSource* source = nullptr;  // none once that is gone

    void OnEnd() override {
        if (source) source->Forget(*this);
    }
    bool IsIdle() const override { return !source; }
};

// A subscriber may hold the subscription that leads to it: that ring is cut here.
SubjectSource::~SubjectSource() {
    // All are detached before any observer is let go of: its captures may end other subscriptions,
    // whose OnEnd would otherwise call Forget on a source that is being destroyed.
    for (auto& listener : listeners) listener->source = nullptr;
    for (auto& listener : listeners) listener->observer = {};
}

Subscription SubjectSource::Subscribe(Observer observer) {
    // Whoever comes after the end is told of it inside this call and gets a blank subscription.
    if (ended) {
        if (observer.ended) observer.ended();
        return {};
    }
    auto listener = std::make_shared<Listener>();
    listener->observer = std::move(observer);
    listener->source = this;
    listeners.push_back(listener);
    return Subscription(std::move(listener));
}

// What it captured goes at once, unless it may be running; its place in the list when there are many such.
void SubjectSource::Forget(Listener& listener) {
    ++gone;
    // The observer may be the one that is running. The walk sees the count in gone and sweeps when
    // it is over.
    if (deliveries > 0) return;
    Observer released = std::exchange(listener.observer, {});
    // Sweeps when more than half are gone: of 10 listeners, at the sixth. The released observer is
    // destroyed only after that, when the list is in order again.
    if (gone * 2 > listeners.size()) Sweep();
}

void SubjectSource::Sweep() {
    std::vector<std::shared_ptr<Listener>> dropped;
    for (auto& listener : listeners) {
        if (listener->ended) dropped.push_back(std::move(listener));
    }
    std::erase(listeners, nullptr);
    gone = 0;
    // Last, for what they captured may end others in turn. Lifetimes may still list the subscriptions themselves.
    for (auto& listener : dropped) Observer released = std::exchange(listener->observer, {});
}

// Calls for the listeners as they are now. They stay in their places until the outermost walk is over, and so does
// this, whoever lets go of it.
template <class Call>
void SubjectSource::ForEach(Call call) {
    if (listeners.empty()) return;
    struct Walk {
        std::shared_ptr<SubjectSource> source;
        explicit Walk(SubjectSource& source) : source(source.shared_from_this()) { ++source.deliveries; }
        ~Walk() {
            if (--source->deliveries == 0 && source->gone > 0) source->Sweep();
        }
    } walk(*this);
    // The count is fixed at the start, so a listener added by a callback does not get this value.
    // An index stays good when such an addition makes the vector grow.
    for (size_t i = 0, count = listeners.size(); i < count; ++i) {
        Listener& listener = *listeners[i];
        if (!listener.ended) call(listener);
    }
}

void SubjectSource::Emit(const void* value) {
    ForEach([=, this](Listener& listener) {
        // Asked for each listener, because a callback run by End may emit while later listeners
        // are not yet marked as ended.
        if (!ended) listener.observer.next(value);
    });
}

void SubjectSource::EmitGuarded(const void* value, std::string_view where) {
    ForEach([=, this](Listener& listener) {
        if (!ended) Guarded(where, [&] { listener.observer.next(value); });
    });
}

void SubjectSource::End() {
    // Set before the walk, so a second End does nothing and a subscriber who comes during it is
    // told at once instead of being listed.
    if (std::exchange(ended, true)) return;
    ForEach([this](Listener& listener) {
        listener.ended = true;
        // Marked here without OnEnd, so Forget does not count it; the sweep after the walk depends
        // on this count.
        ++gone;
        if (listener.observer.ended) listener.observer.ended();
    });
}

Source::Source(const Source& other) = default;
Source::Source(Source&& other) noexcept = default;
Source& Source::operator=(Source other) noexcept {
    source.swap(other.source);
    return *this;
}
Source::~Source() = default;

Subscription SubscribeFor(Lifetime& life, StreamSource& source, Observer observer) {
    if (life.HasEnded()) return {};
    // The first value may come inside the call and end the lifetime, or renew it for others.
    CancellationToken showing(life);
    Subscription subscription = source.Subscribe(std::move(observer));
    showing.Add(subscription);
    return subscription;
}

namespace {
struct FunctionSource : StreamSource {
    explicit FunctionSource(Callback<Subscription(Observer)> subscribe) : subscribe(std::move(subscribe)) {}
    Subscription Subscribe(Observer observer) override { return subscribe(std::move(observer)); }
    Callback<Subscription(Observer)> subscribe;
};
}  // namespace

Source MakeSource(Callback<Subscription(Observer)> subscribe) {
    return Source(std::make_shared<FunctionSource>(std::move(subscribe)));
}

Source Never() {
    static const Source never = MakeSource([](Observer) { return Subscription(); });
    return never;
}

Source Empty() {
    static const Source empty = MakeSource([](Observer observer) {
        if (observer.ended) observer.ended();
        return Subscription();
    });
    return empty;
}

// ---- operators ----

void Link::Finish() {
    if (ended) return;
    auto self = shared_from_this();
    // Everything below ends before the observer hears of it. The local pointer keeps the link
    // alive, since the callbacks that held it may go with their subscriptions.
    Subscription(self).End();
    if (observer.ended) observer.ended();
}

void Link::FinishWith(const void* value) {
    if (ended) return;
    auto self = shared_from_this();
    Subscription(self).End();
    // Calls the observer directly, because Next hands on nothing once the link has ended.
    observer.next(value);
    if (observer.ended) observer.ended();
}

void Link::Attach(const Source& source, Receiver next, Callback<void()> finished) {
    if (ended) return;
    auto self = shared_from_this();
    // Only a stream without a callback of its own counts towards the finish. It is counted before
    // subscribing, for it may end inside that call.
    if (!finished) {
        Hold();
        finished = [this] { Release(); };
    }
    // Both callbacks own the link, which is why operators may capture a plain reference to it in
    // what they attach.
    SubscribeFor(below, *source,
                 {[self, next = std::move(next)](const void* value) {
                      if (!self->ended) next(value);
                  },
                  [self, finished = std::move(finished)] {
                      if (!self->ended) finished();
                  }});
}

void Link::Attach(const Source& source) {
    Attach(source, [this](const void* value) { Next(value); });
}

Source Operator(Callback<void(Link&)> build) {
    return MakeSource([build = std::move(build)](Observer observer) {
        auto link = std::make_shared<Link>(std::move(observer));
        Subscription subscription(link);
        try {
            build(*link);
        } catch (...) {
            // Some sources may be attached already when build throws; this lets go of them.
            subscription.End();
            throw;
        }
        return subscription;
    });
}

Source Filter(Source source, Callback<bool(const void*)> accepts) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, accepts](const void* value) {
            if (accepts(value)) link.Next(value);
        });
    });
}

Source Map(Source source, Callback<void(const void*, const Receiver&)> convert) {
    return Operator([=](Link& link) {
        Receiver next = [&link](const void* converted) { link.Next(converted); };
        link.Attach(source, [convert, next](const void* value) { convert(value, next); });
    });
}

Source Merge(std::vector<Source> sources) {
    return Operator([=](Link& link) {
        // Keeps a source that has already ended from finishing the merge before the rest are
        // attached. With no sources, Release finishes it at once.
        link.Hold();
        for (const Source& source : sources) link.Attach(source);
        link.Release();
    });
}

Source Take(Source source, int count) {
    return Operator([=](Link& link) {
        if (count <= 0) return link.Finish();
        link.Attach(source, [&link, left = count](const void* value) mutable {
            // With a count of 3 the first two values leave 2 and 1 and go through Next; the third
            // leaves 0, and the source is let go of before it is handed on.
            if (--left > 0) link.Next(value);
            else link.FinishWith(value);
        });
    });
}

Source Skip(Source source, int count) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, left = count](const void* value) mutable {
            if (left > 0) --left;
            else link.Next(value);
        });
    });
}

Source TakeWhile(Source source, Callback<bool(const void*)> accepts) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, accepts](const void* value) {
            if (accepts(value)) link.Next(value);
            else link.Finish();
        });
    });
}

Source TakeUntil(Source source, Source end) {
    return Operator([=](Link& link) {
        // Attached first: if it gives a value at once, as a property does, the link is finished
        // and the next Attach does nothing. The empty callback keeps the mere end of this stream
        // from finishing anything.
        link.Attach(end, [&link](const void*) { link.Finish(); }, [] {});
        link.Attach(source);
    });
}

Source StartWith(Source source, Callback<void(const Receiver&)> first) {
    return Operator([=](Link& link) {
        // The source is attached before the first values go out, so what they set off in it is not
        // missed. The hold lets them through even if the source has already ended.
        link.Hold();
        link.Attach(source);
        first([&link](const void* value) { link.Next(value); });
        link.Release();
    });
}

}  // namespace dawn::detail
