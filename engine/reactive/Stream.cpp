#include "engine/reactive/Stream.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace dawn::detail {

struct SubjectSource::Listener : SubscriptionState {
    Observer observer;
    std::weak_ptr<SubjectSource> source;

    void OnEnd() override {
        if (auto from = source.lock()) from->DropEnded();
    }
};

// A subscriber may hold the subscription that leads to it: that ring is cut here.
SubjectSource::~SubjectSource() {
    for (auto& listener : listeners) listener->observer = {};
}

Subscription SubjectSource::Subscribe(Observer observer) {
    if (ended) {
        if (observer.ended) observer.ended();
        return {};
    }
    auto listener = std::make_shared<Listener>();
    listener->observer = std::move(observer);
    listener->source = weak_from_this();
    listeners.push_back(listener);
    return Subscription(listener);
}

// What ended during a delivery is kept to its end, for it may be the callback that is running.
void SubjectSource::DropEnded() {
    if (deliveries > 0) return;
    std::vector<std::shared_ptr<Listener>> dropped;
    auto firstEnded = std::stable_partition(listeners.begin(), listeners.end(), [](auto& l) { return !l->ended; });
    dropped.assign(std::make_move_iterator(firstEnded), std::make_move_iterator(listeners.end()));
    listeners.erase(firstEnded, listeners.end());
    for (auto& listener : dropped) {
        Observer observer = std::exchange(listener->observer, {});
    }
}

template <class Call>
void SubjectSource::Deliver(Call call) {
    if (ended) return;
    struct Delivery {
        SubjectSource& source;
        bool anyEnded = false;
        explicit Delivery(SubjectSource& source) : source(source) { ++source.deliveries; }
        ~Delivery() {
            if (--source.deliveries == 0 && anyEnded) source.DropEnded();
        }
    } delivery(*this);
    for (size_t i = 0, count = listeners.size(); i < count && !ended; ++i) {
        Listener* listener = listeners[i].get();
        if (!listener->ended) call(listener->observer.next);
        delivery.anyEnded |= listener->ended;
    }
}

void SubjectSource::Emit(const void* value) {
    Deliver([value](const Receiver& next) { next(value); });
}

void SubjectSource::EmitGuarded(const void* value, std::string_view where) {
    Deliver([=](const Receiver& next) { Guarded(where, [&] { next(value); }); });
}

void SubjectSource::End() {
    if (ended) return;
    ended = true;
    auto told = listeners;
    for (auto& listener : told) {
        if (listener->ended) continue;
        listener->ended = true;
        if (listener->observer.ended) listener->observer.ended();
    }
    DropEnded();
}

bool SubjectSource::HasSubscribers() const {
    return std::any_of(listeners.begin(), listeners.end(), [](auto& l) { return !l->ended; });
}

namespace {

struct FunctionSource : StreamSource {
    explicit FunctionSource(std::function<Subscription(Observer)> subscribe) : subscribe(std::move(subscribe)) {}
    Subscription Subscribe(Observer observer) override { return subscribe(std::move(observer)); }
    std::function<Subscription(Observer)> subscribe;
};

// What an operator knows of one subscriber. It ends the subscriptions below it together with itself, also when that
// is decided while those are still being made.
struct Link : std::enable_shared_from_this<Link> {
    explicit Link(Observer observer) : observer(std::move(observer)) {}

    Observer observer;
    std::vector<Subscription> below;
    int open = 0;  // streams below that have not ended
    int count = 0;
    bool ended = false;

    void Next(const void* value) {
        if (!ended) observer.next(value);
    }
    // Ends by itself: the subscriber is told.
    void Finish() {
        if (ended) return;
        Stop();
        if (observer.ended) observer.ended();
    }
    void Stop() {
        ended = true;
        for (const Subscription& subscription : std::exchange(below, {})) subscription.End();
    }
    void Attach(const Source& source, Receiver next, std::function<void()> finished = {}) {
        if (ended) return;
        auto self = shared_from_this();
        ++open;
        if (!finished) {
            finished = [this] {
                if (--open == 0) Finish();
            };
        }
        Subscription subscription = source->Subscribe(
            {[self, next = std::move(next)](const void* value) {
                 if (!self->ended) next(value);
             },
             [self, finished = std::move(finished)] {
                 if (!self->ended) finished();
             }});
        if (ended) subscription.End();
        else below.push_back(std::move(subscription));
    }
};

// An operator is what it does with each new subscriber's link.
Source Operator(std::function<void(Link&)> build) {
    return MakeSource([build = std::move(build)](Observer observer) {
        auto link = std::make_shared<Link>(std::move(observer));
        build(*link);
        return link->ended ? Subscription() : Subscription([link] { link->Stop(); });
    });
}

}  // namespace

Source MakeSource(std::function<Subscription(Observer)> subscribe) {
    return std::make_shared<FunctionSource>(std::move(subscribe));
}

Source Filter(Source source, std::function<bool(const void*)> accepts) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, accepts](const void* value) {
            if (accepts(value)) link.Next(value);
        });
    });
}

Source Map(Source source, std::function<void(const void*, const Receiver&)> convert) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, convert](const void* value) {
            convert(value, [&link](const void* converted) { link.Next(converted); });
        });
    });
}

Source Merge(std::vector<Source> sources) {
    return Operator([=](Link& link) {
        ++link.open;  // not finished before all are attached
        for (const Source& source : sources) link.Attach(source, [&link](const void* value) { link.Next(value); });
        if (--link.open == 0) link.Finish();
    });
}

Source Take(Source source, int count) {
    return Operator([=](Link& link) {
        if (count <= 0) return link.Finish();
        link.Attach(source, [&link, count](const void* value) {
            bool last = ++link.count >= count;
            if (!last) return link.Next(value);
            // Ended before the last value is delivered: what the subscriber emits in turn must not come back.
            link.Stop();
            link.observer.next(value);
            if (link.observer.ended) link.observer.ended();
        });
    });
}

Source Skip(Source source, int count) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, count](const void* value) {
            if (++link.count > count) link.Next(value);
        });
    });
}

Source TakeWhile(Source source, std::function<bool(const void*)> accepts) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link, accepts](const void* value) {
            if (accepts(value)) link.Next(value);
            else link.Finish();
        });
    });
}

Source TakeUntil(Source source, Source end) {
    return Operator([=](Link& link) {
        link.Attach(end, [&link](const void*) { link.Finish(); }, [] {});
        link.Attach(source, [&link](const void* value) { link.Next(value); }, [&link] { link.Finish(); });
    });
}

Source StartWith(Source source, std::function<void(const Receiver&)> first) {
    return Operator([=](Link& link) {
        link.Attach(source, [&link](const void* value) { link.Next(value); });
        first([&link](const void* value) { link.Next(value); });
    });
}

}  // namespace dawn::detail
