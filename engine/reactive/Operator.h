#pragma once

#include "engine/reactive/Stream.h"

// For those who write sources and operators of their own.
namespace dawn::detail {

// What an operator knows of one subscriber.
class Link final : public SubscriptionState, public std::enable_shared_from_this<Link> {
public:
    explicit Link(Observer observer) : observer(std::move(observer)) {}

    // Everything the operator subscribes to or waits for on behalf of this subscriber.
    Lifetime below;

    // Hands a value on. The subscriber may end here, and this with it.
    void Next(const void* value) const {
        if (ended) return;
        const Receiver running = observer.next;
        running(value);
    }
    // Tells the subscriber that nothing more will come.
    void Finish();
    // Hands the last value on. All below ends first: what the subscriber emits in turn must not come back.
    void FinishWith(const void* value);

    // Listens to a stream below. Unless told otherwise, the subscriber is finished when all that were attached are.
    void Attach(const Source& source, Receiver next, Callback<void()> finished = {});
    // Hands every value on.
    void Attach(const Source& source);
    // Holds back the finish while more streams are being attached.
    void Hold() { ++open; }
    void Release() {
        if (--open == 0) Finish();
    }

    void OnEnd() override { below.End(); }
    bool IsIdle() const override { return below.IsIdle(); }

private:
    Observer observer;
    int open = 0;
};

// An operator is what it does with each new subscriber's link. State that belongs to one subscriber is captured by the
// callbacks made there.
Source Operator(Callback<void(Link&)> build);

// A copy of a value whose type only the caller knows.
using Kept = std::shared_ptr<const void>;
using KeepValue = Kept (*)(const void* value);
template <class T>
Kept Keep(const void* value) {
    return Kept(new T(*static_cast<const T*>(value)));
}

}  // namespace dawn::detail
