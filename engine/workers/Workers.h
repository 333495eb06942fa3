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

// Does it some time soon, while no more than half of the processors are busy with such things.
void Later(std::function<void()> work);

// The next large window needs much memory at once, and to get that from the system takes as long as to fill it. Called
// now and then while nobody waits.
void KeepMemoryReady();

// Is called between two steps of something long. If that was given to Later, it first helps those who wait for what
// they share.
void HelpOthers();

// Something that is being made while the game goes on. It is made for nobody when this goes before.
template <class T>
class Coming {
public:
    // `make` has all that it needs with it.
    template <class Make>
    void Begin(Make make) {
        place = std::make_shared<Place>();
        Later([to = place, make = std::move(make)] {
            if (to.use_count() == 1) return;
            to->thing = make();
            to->isThere = true;
        });
    }
    explicit operator bool() const { return place != nullptr; }
    // Once, when it is there.
    std::optional<T> Take() {
        if (!place || !place->isThere) return std::nullopt;
        return std::move(std::exchange(place, nullptr)->thing);
    }
    void Forget() { place = nullptr; }

private:
    struct Place {
        T thing;
        std::atomic<bool> isThere = false;
    };
    std::shared_ptr<Place> place;
};

}  // namespace dawn
