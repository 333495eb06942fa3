#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <optional>

namespace dawn {

// Calls for each number below `count`, on all processors, and returns when all are done.
void Share(size_t count, const std::function<void(size_t)>& work);

// Shares work for that time only: what has begun by then is finished, the rest is left out.
void ShareFor(std::chrono::microseconds time, size_t count, const std::function<void(size_t)>& work);

// Why something is made beside the game. What is needed most is made first.
enum class Need {
    None,    // nobody waits for it
    Finer,   // something like it is seen already
    World,   // nothing is seen in its place
    Window,  // nothing is seen in its place in a window that the player has opened
};
struct Urgency {
    Need need = Need::None;
    float size = 0;  // of two that are needed alike the larger one is missed more
};

// Whoever waits for something says so again and again. What nobody has asked for lately goes behind all others.
class Wish {
public:
    void Ask() { lastTime = std::chrono::steady_clock::now(); }
    bool IsAlive(std::chrono::steady_clock::time_point now) const {
        return now - lastTime.load() < std::chrono::milliseconds(300);
    }

private:
    std::atomic<std::chrono::steady_clock::time_point> lastTime{};
};

// Does some work soon, while no more than half of the processors are busy with such things.
void Later(std::function<void()> work, Urgency urgency = {}, std::shared_ptr<const Wish> wish = nullptr);

// The next large window needs much memory at once, and to get that from the system takes as long as to fill it. Called
// now and then while nobody waits.
void KeepMemoryReady();

// Is called between two steps of something long. If that was given to Later, it first helps those who wait for what
// they share.
void HelpOthers();

// Something that is being made while the game goes on. When this object goes before, it is made for nobody.
template <class T>
class Coming {
public:
    // `make` brings all that it needs with it.
    template <class Make>
    void Begin(Make make, Urgency urgency = {}) {
        place = std::make_shared<Place>();
        place->Ask();
        Later(
            [to = place, make = std::move(make)] {
                if (to.use_count() == 1) return;
                to->thing = make();
                to->isThere = true;
            },
            urgency, place);
    }
    explicit operator bool() const { return place != nullptr; }
    // Gives the thing once, when it is there. Whoever needs it asks in each frame.
    std::optional<T> Take() {
        if (place) place->Ask();
        if (!place || !place->isThere) return std::nullopt;
        return std::move(std::exchange(place, nullptr)->thing);
    }
    void Forget() { place = nullptr; }

private:
    struct Place : Wish {
        T thing;
        std::atomic<bool> isThere = false;
    };
    std::shared_ptr<Place> place;
};

}  // namespace dawn
