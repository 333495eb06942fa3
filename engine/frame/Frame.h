#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/reactive/Stream.h"

namespace dawn {

// What happens in one frame, in this order.
enum class FrameStep {
    Begin,      // the clocks have moved
    Events,     // focus, pause, keys, pointer, answers of loads and requests
    Physics,    // fixed steps: may run several times or not at all
    Update,     // components, frame streams, timers, routines, waiting tasks
    Animation,  // tweens, animators, particles
    Late,       // what must follow all movement: camera, effects
    Screens,    // the screen manager's pass
    Layout,     // sizes and places of widgets
    End,        // end-of-frame streams, the picture, then destroyed objects go
    Count
};

enum class TimeKind {
    Game,      // stands still or runs faster with the time scale
    Unscaled,  // for screens and cameras
};

// The one loop that runs the game, and its clocks. Everything is on one thread, and an error in a callback is logged
// without stopping the frame.
class Frame {
public:
    static constexpr float LongestStep = 0.25f;
    static constexpr float PhysicsStep = 0.02f;

    Frame();
    ~Frame();
    // The loop that runs now. There is one in the program, and one a test.
    static Frame& Get();

    // Runs one frame, `seconds` of real time after the last.
    void Run(double seconds);

    int64_t Number() const { return number; }
    double GameTime() const { return gameTime; }
    float Step() const { return step; }
    double UnscaledTime() const { return unscaledTime; }
    float UnscaledStep() const { return unscaledStep; }
    double Time(TimeKind kind) const { return kind == TimeKind::Game ? gameTime : unscaledTime; }
    float Step(TimeKind kind) const { return kind == TimeKind::Game ? step : unscaledStep; }

    float TimeScale() const { return timeScale; }
    void SetTimeScale(float scale) { timeScale = scale; }

    // Tells of that step in each frame.
    dawn::Stream<Unit> On(FrameStep step) const { return dawn::Stream<Unit>(steps[static_cast<size_t>(step)]); }

    // All of these call back in the Update step, those due in one frame in the order in which they were asked for.
    Subscription Next(Lifetime& life, Callback<void()> callback) { return AfterFrames(life, 1, std::move(callback)); }
    Subscription AfterFrames(Lifetime& life, int frames, Callback<void()> callback);
    // Calls back after that time, and in the next frame at the earliest.
    Subscription After(Lifetime& life, double seconds, Callback<void()> callback, TimeKind kind = TimeKind::Game);
    // Calls back for each period that has gone by, several times a frame if need be. A period of 0 never goes by.
    Subscription Every(Lifetime& life, double period, Callback<void()> callback, TimeKind kind = TimeKind::Game);
    // Calls back the first time after `seconds`, and from then on as Every does.
    Subscription AfterAndEvery(Lifetime& life, double seconds, double period, Callback<void()> callback,
                               TimeKind kind = TimeKind::Game);

    // Calls back in the next Update step, or in the running one, for work that something outside has finished.
    void Post(Callback<void()> callback);

    // What a library keeps once in a running game: made when first asked for, gone with the loop.
    template <class T>
    T& Own() {
        static char key;
        void* object = FindOwned(&key);
        return *static_cast<T*>(object ? object : AddOwned(&key, std::make_shared<T>()));
    }

    // Lets an object live until the lifetime ends, or the loop.
    void Keep(Lifetime& life, std::shared_ptr<const void> object);
    // Lets an object live to the end of the frame although its owner is done with it: control may still return into it.
    void Bury(std::shared_ptr<const void> object) { buried.push_back(std::move(object)); }

private:
    struct Timer;
    void* FindOwned(const void* key) const;
    void* AddOwned(const void* key, std::shared_ptr<void> object);
    Subscription Add(Lifetime& life, std::shared_ptr<Timer> timer);
    static void Drop(std::vector<std::shared_ptr<Timer>> dropped);
    void DropEndedTimers();
    void Do(FrameStep step);
    void RunTimers();
    void RunPosted();

    std::array<std::shared_ptr<detail::SubjectSource>, static_cast<size_t>(FrameStep::Count)> steps;
    std::vector<std::shared_ptr<Timer>> timers;
    std::shared_ptr<detail::SubjectSource> kept;
    std::vector<std::shared_ptr<const void>> buried;
    std::vector<Callback<void()>> posted;
    std::vector<std::pair<const void*, std::shared_ptr<void>>> owned;
    Frame* previous;
    int64_t number = 0;
    double gameTime = 0, unscaledTime = 0, physicsTime = 0;
    float step = 0, unscaledStep = 0, timeScale = 1;
};

// Seconds since the machine started, including its sleep. Tests and unseen runs move it by hand.
class RealTime {
public:
    static double Now();
    static void SetSource(std::function<double()> source);
    static void UseDeviceClock();
};

}  // namespace dawn
