/*
 * Ends subscriptions in the order in which they were added. Lifetimes and their tokens share one
 * Life, made when first needed, which holds the list and a counter that grows with every end and
 * renewal. A token remembers the counter it saw and is cancelled once that differs. Whatever ends
 * may destroy the lifetime or add to it, so the Life is held by a local pointer while its list is
 * worked through.
 */
#include "engine/reactive/Lifetime.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace dawn {

namespace {
struct CallAtEnd : detail::SubscriptionState {
    explicit CallAtEnd(Callback<void()> callback) : callback(std::move(callback)) {}
    void OnEnd() override {
        // Taken out first, so that what the callback captured is let go of after this one run.
        auto running = std::exchange(callback, nullptr);
        if (running) running();
    }
    Callback<void()> callback;
};
}  // namespace

Subscription::Subscription(Callback<void()> onEnd) : state(std::make_shared<CallAtEnd>(std::move(onEnd))) {}

// Not inlined: they would stand wherever somebody subscribes.
Subscription::Subscription(const Subscription& other) = default;
Subscription::Subscription(Subscription&& other) noexcept = default;
Subscription& Subscription::operator=(Subscription other) noexcept {
    state.swap(other.state);
    return *this;
}
Subscription::~Subscription() = default;

void Subscription::End() const {
    if (!state || state->ended) return;
    auto keep = state;
    // Set before the call, so that an End from inside OnEnd returns at once.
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
        for (const Subscription& subscription : ending) Guarded("the end of a lifetime", [&] { subscription.End(); });
    }
    void Add(Subscription subscription) {
        if (ended) {
            subscription.End();
            return;
        }
        // Drops the dead ones now and then instead of at each Add. If 10 of 16 still go on, the
        // next sweep comes at 20; if 5 do, at 16 again.
        if (subscriptions.size() >= cleanAt) {
            std::erase_if(subscriptions, [](const Subscription& s) { return s.HasEnded(); });
            cleanAt = std::max<size_t>(16, subscriptions.size() * 2);
        }
        subscriptions.push_back(std::move(subscription));
    }
};

CancellationToken::CancellationToken(const Lifetime& owner) : life(owner.State()), showing(life->showing) {}

bool CancellationToken::IsCancelled() const { return life && (life->ended || life->showing != showing); }

void CancellationToken::ThrowIfCancelled() const {
    if (IsCancelled()) throw Cancelled();
}

void CancellationToken::Add(Subscription subscription) const {
    if (IsCancelled()) subscription.End();
    else if (life) life->Add(std::move(subscription));
}

Lifetime::~Lifetime() {
    if (state) End();
}

const std::shared_ptr<CancellationToken::Life>& Lifetime::State() const {
    if (!state) state = std::make_shared<CancellationToken::Life>();
    return state;
}

void Lifetime::End() {
    // Makes the state even if nothing was added yet, for it has to remember the end for later
    // calls of Add.
    auto keep = State();
    keep->ended = true;
    keep->EndAll();
}

void Lifetime::Renew() {
    if (!state) return;
    auto keep = state;
    keep->EndAll();
    // Last: what is added while an ended lifetime is being renewed still ends at once.
    keep->ended = false;
}

bool Lifetime::HasEnded() const { return state && state->ended; }

bool Lifetime::IsIdle() const { return !state || std::ranges::all_of(state->subscriptions, &Subscription::HasEnded); }

void Lifetime::Add(Subscription subscription) { State()->Add(std::move(subscription)); }

void Lifetime::EndWith(Lifetime& outer) {
    struct EndInner : detail::SubscriptionState {
        explicit EndInner(std::weak_ptr<CancellationToken::Life> inner) : inner(std::move(inner)) {}
        void OnEnd() override {
            if (auto life = inner.lock()) {
                life->ended = true;
                life->EndAll();
            }
        }
        // Lets the outer lifetime drop this entry in a sweep once the inner one is gone; the weak
        // pointer keeps nothing alive.
        bool IsIdle() const override { return inner.expired(); }
        std::weak_ptr<CancellationToken::Life> inner;
    };
    outer.Add(Subscription(std::make_shared<EndInner>(State())));
}

Lifetime& Lifetime::Forever() {
    // Never deleted, so its subscriptions do not end when the program exits.
    static Lifetime* forever = new Lifetime;
    return *forever;
}

}  // namespace dawn
