#pragma once

#include <functional>
#include <memory>

namespace dawn {

namespace detail {
struct SubscriptionState {
    virtual ~SubscriptionState() = default;
    // Called once, at the first End.
    virtual void OnEnd() = 0;
    bool ended = false;
};
}  // namespace detail

// Something that goes on until it is ended: a subscription, a timer, a tween. Copies are the same subscription.
// Letting go of it ends nothing; ending twice is harmless.
class Subscription {
public:
    Subscription() = default;
    explicit Subscription(std::shared_ptr<detail::SubscriptionState> state) : state(std::move(state)) {}
    explicit Subscription(std::function<void()> onEnd);

    void End() const;
    bool HasEnded() const { return !state || state->ended; }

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
    // Ended when this is cancelled; at once if it is already.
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
class Lifetime {
public:
    Lifetime();
    ~Lifetime();
    Lifetime(const Lifetime&) = delete;
    Lifetime& operator=(const Lifetime&) = delete;

    // Ends everything. What is added later ends at once.
    void End();
    // Ends everything, and is ready for more.
    void Renew();
    bool HasEnded() const;

    void Add(Subscription subscription);
    // Also ends when `outer` does.
    void EndWith(Lifetime& outer);

    // Never ends. For what lasts as long as the program, and for tests.
    static Lifetime& Forever();

private:
    friend class CancellationToken;
    std::shared_ptr<CancellationToken::Life> state;
};

}  // namespace dawn
