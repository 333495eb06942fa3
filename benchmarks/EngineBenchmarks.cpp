/*
 * Measures the parts of the engine that run constantly: events, observed values, and whole frames
 * loaded with subscribers, timers, components, tweens or animators. Each function sets up its load
 * first and then repeats one small action, an emit, an assignment or a Frame::Run. Lifetimes
 * declared at the top of a function hold its subscriptions for as long as it runs. BENCHMARK_MAIN
 * at the end supplies the main function that runs the registered benchmarks.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SceneTweens.h"
#include "engine/reactive/Property.h"
#include "engine/scene/World.h"

// What the game does all the time. Each function is one line of the output: to measure something else, write it here or
// in a file of its own beside this one.
namespace dawn {
namespace {

constexpr double FrameTime = 1.0 / 60;

void PublishingToTenSubscribers(benchmark::State& state) {
    Lifetime life;
    Subject<int> subject;
    int sum = 0;
    for (int i = 0; i < 10; ++i) subject.Subscribe(life, [&sum](int value) { sum += value; });
    for (auto _ : state) subject.Emit(1);
    // Uses the sum, so that the compiler cannot drop the subscribers' work as useless.
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(PublishingToTenSubscribers);

void SettingAnObservedValue(benchmark::State& state) {
    Lifetime life;
    Property<int> level;
    int sum = 0;
    // Adds just the lowest bit, so the sum grows by one in two assignments and not by the ever
    // larger values themselves.
    level.Subscribe(life, [&sum](int value) { sum += value & 1; });
    int next = 0;
    // The value differs each time, so a comparison with the old one could not cut the work short.
    for (auto _ : state) level = ++next;
    benchmark::DoNotOptimize(sum);
}
BENCHMARK(SettingAnObservedValue);

void FrameWithAThousandSubscribersAnd200Timers(benchmark::State& state) {
    Frame frame;
    Lifetime life;
    int calls = 0;
    for (int i = 0; i < 1000; ++i) frame.On(FrameStep::Update).Subscribe(life, [&calls] { ++calls; });
    // The intervals run from 0.5 to 2.49 s, so the timers fall due in different frames and not all
    // together.
    for (int i = 0; i < 200; ++i) frame.Every(life, 0.5 + i * 0.01, [&calls] { ++calls; });
    for (auto _ : state) frame.Run(FrameTime);
    benchmark::DoNotOptimize(calls);
}
BENCHMARK(FrameWithAThousandSubscribersAnd200Timers);

void FrameWithAThousandComponentsAnd200Timers(benchmark::State& state) {
    struct Counter : Behaviour, IUpdated {
        void Update() override { ++calls; }
        int calls = 0;
    };
    Frame frame;
    World world;
    Lifetime life;
    int calls = 0;
    for (int i = 0; i < 1000; ++i) SceneObject::Create("counter").Add<Counter>();
    for (int i = 0; i < 200; ++i) frame.Every(life, 0.5 + i * 0.01, [&calls] { ++calls; });
    for (auto _ : state) frame.Run(FrameTime);
    benchmark::DoNotOptimize(calls);
}
BENCHMARK(FrameWithAThousandComponentsAnd200Timers);

void FrameWith200TweensAnd120Figures(benchmark::State& state) {
    Frame frame;
    World world;
    Lifetime life;
    AnimatorController controller;
    controller.states = {{{.name = "Move", .loop = true, .events = {{0.5f}}}, ""}};
    // Ten equal transitions for every figure, all tied to a parameter that nothing here sets.
    controller.transitions.resize(10, {.to = "Action", .parameter = "Action"});
    for (int i = 0; i < 200; ++i) {
        Sequence bounce;
        bounce.Append(MoveTo(&SceneObject::Create("ball"), {0, 1, 0}, 0.5f));
        // Endless loops keep the load the same however many iterations the library chooses; a
        // tween of half a second would otherwise be over after about 30 frames.
        bounce.SetLoops(Endless, LoopMode::BackAndForth).Play(life);
    }
    for (int i = 0; i < 120; ++i) SceneObject::Create("figure").Add<Animator>().SetController(&controller);
    for (auto _ : state) frame.Run(FrameTime);
}
BENCHMARK(FrameWith200TweensAnd120Figures);

}  // namespace
}  // namespace dawn

BENCHMARK_MAIN();
