#include "engine/reactive/Lifetime.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"

namespace dawn {

namespace {
struct CallAtEnd : detail::SubscriptionState {
    explicit CallAtEnd(std::function<void()> callback) : callback(std::move(callback)) {}
    void OnEnd() override {
        auto running = std::exchange(callback, nullptr);
        if (running) running();
    }
    std::function<void()> callback;
};
}  // namespace

Subscription::Subscription(std::function<void()> onEnd) : state(std::make_shared<CallAtEnd>(std::move(onEnd))) {}

void Subscription::End() const {
    if (!state || state->ended) return;
    auto keep = state;
    keep->ended = true;
    keep->OnEnd();
}

struct CancellationToken::Life {
    std::vector<Subscription> subscriptions;
    size_t cleanAt = 16;
    int showing = 0;  // grows with every end, so that old tokens stay cancelled after a renewal
    bool ended = false;

    void EndAll() {
        ++showing;
        // One that ends may add others; those belong to the time after.
        auto ending = std::exchange(subscriptions, {});
        cleanAt = 16;
        for (const Subscription& subscription : ending) subscription.End();
    }
    void Add(Subscription subscription) {
        if (ended) {
            subscription.End();
            return;
        }
        if (subscriptions.size() >= cleanAt) {
            std::erase_if(subscriptions, [](const Subscription& s) { return s.HasEnded(); });
            cleanAt = std::max<size_t>(16, subscriptions.size() * 2);
        }
        subscriptions.push_back(std::move(subscription));
    }
};

CancellationToken::CancellationToken(const Lifetime& owner) : life(owner.state), showing(owner.state->showing) {}

bool CancellationToken::IsCancelled() const { return life && (life->ended || life->showing != showing); }

void CancellationToken::ThrowIfCancelled() const {
    if (IsCancelled()) throw Cancelled();
}

void CancellationToken::Add(Subscription subscription) const {
    if (IsCancelled()) subscription.End();
    else if (life) life->Add(std::move(subscription));
}

Lifetime::Lifetime() : state(std::make_shared<CancellationToken::Life>()) {}
Lifetime::~Lifetime() { End(); }

void Lifetime::End() {
    auto keep = state;
    keep->ended = true;
    keep->EndAll();
}

void Lifetime::Renew() {
    auto keep = state;
    keep->EndAll();
    keep->ended = false;
}

bool Lifetime::HasEnded() const { return state->ended; }

void Lifetime::Add(Subscription subscription) { state->Add(std::move(subscription)); }

void Lifetime::EndWith(Lifetime& outer) {
    outer.Add(Subscription([weak = std::weak_ptr(state)] {
        if (auto inner = weak.lock()) {
            inner->ended = true;
            inner->EndAll();
        }
    }));
}

Lifetime& Lifetime::Forever() {
    static Lifetime* forever = new Lifetime;
    return *forever;
}

}  // namespace dawn
