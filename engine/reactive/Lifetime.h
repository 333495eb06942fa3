#pragma once

#include <memory>

#include "engine/base/Callback.h"

namespace dawn {

namespace detail {
struct SubscriptionState {
    virtual ~SubscriptionState() = default;
    // Called once, at the first End.
    virtual void OnEnd() = 0;
    // Whether nothing can come of it any more, though nobody ended it.
    virtual bool IsIdle() const { return false; }
    bool ended = false;
};
}  // namespace detail

// Something that goes on until it is ended: a subscription, a timer, a tween. Copies are the same subscription.
// Letting go of it ends nothing; ending twice is harmless.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<detail::SubscriptionState> state) : state(std::move(state)) {}
    explicit Subscription(Callback<void()> onEnd);
    Subscription(const Subscription& other);
    Subscription(Subscription&& other) noexcept;
    Subscription& operator=(Subscription other) noexcept;
    ~Subscription();

    void End() const;
    bool HasEnded() const { return !state || state->ended || state->IsIdle(); }

private:
    std::shared_ptr<detail::SubscriptionState> state;
};

class Lifetime;

// Tells work that waits whether whoever asked for it is still there. A blank one is never cancelled.
class CancellationToken {
public:
    CancellationToken() = default;
    CancellationToken(const Lifetime& life);

    bool IsCancelled() const;
    // Raises Cancelled.
    void ThrowIfCancelled() const;
    // Ends a subscription when this is cancelled, or at once if it is already.
    void Add(Subscription subscription) const;

private:
    struct Life;
    friend class Lifetime;
    std::shared_ptr<Life> life;
    int showing = 0;
};

// How long the callbacks last that somebody asked for: a showing of a screen, a component, a city, a session.
// Its owner keeps it as a member; when it ends or is destroyed, all that was added to it ends, in that order.
//
//     coins.Subscribe(showing, [this](BigNumber amount) { ... });
//
// One that is renewed before each use is a place for a single subscription, whose next ends the last.
class Lifetime {
public:
    Lifetime() = default;
    ~Lifetime();
    Lifetime(const Lifetime&) = delete;
    Lifetime& operator=(const Lifetime&) = delete;

    // Ends everything. What is added later ends at once.
    void End();
    // Ends everything, and is ready for more.
    void Renew();
    bool HasEnded() const;
    // Whether nothing in it goes on.
    bool IsIdle() const;

    void Add(Subscription subscription);
    // Lets it end at the latest when `outer` does.
    void EndWith(Lifetime& outer);

    // A lifetime that never ends, for what lasts as long as the program, and for tests.
    static Lifetime& Forever();

private:
    friend class CancellationToken;
    const std::shared_ptr<CancellationToken::Life>& State() const;
    // None until somebody needs it: most lifetimes of widgets never have anything in them.
    mutable std::shared_ptr<CancellationToken::Life> state;
};

}  // namespace dawn
