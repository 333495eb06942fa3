/*
 * Measures what walking costs: a frame with many walkers among houses, and the new navigation mesh
 * after a house appears or goes. In the first, each walker gets its next target from the callback
 * of its last walk, so they keep moving for as long as frames run. In the second, asking for the
 * mesh's version after each change brings the work into the measured time.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/frame/Frame.h"
#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "framework/movement/MovementBehaviour.h"

namespace dawn {
namespace {

// 120 figures on their ways between houses, whose doors notice them. Some avoid each other, as in battles.
void FrameWith120Walkers(benchmark::State& state, bool avoiding) {
    Frame frame;
    World world;
    SceneObject::Create("ground").Add<NavMeshSource>([](NavMeshSource& ground) { ground.size = {80, 80}; });
    for (int i = 0; i < 36; ++i) {
        SceneObject& house = SceneObject::Create("house");
        // Six rows of six, 12 apart: house 8 stands at x = 2 * 12 - 30 = -6 and z = 1 * 12 - 30 =
        // -18.
        house.SetPosition({i % 6 * 12.0f - 30, 0, i / 6 * 12.0f - 30});
        house.Add<NavMeshObstacle>([](NavMeshObstacle& obstacle) { obstacle.size = {5, 3, 5}; });
        house.Add<BoxCollider>([](BoxCollider& door) {
            door.size = {6, 3, 6};
            door.isTrigger = door.isStill = true;
        });
    }
    int sent = 0;
    std::function<void(MovementBehaviour&)> send = [&](MovementBehaviour& walker) {
        ++sent;
        // Walk 1 leads to (1, 0, 36), walk 2 to (-34, 0, 0). With z at -36, 0 or 36, targets lie
        // between or beyond the rows of houses, never inside one.
        const Vector3 target{sent * 37 % 72 - 36.0f, 0, sent * 53 % 12 < 6 ? -36.0f + sent % 2 * 72 : 0};
        walker.MoveTo(target, 3.5f, [&] { send(walker); });
    };
    for (int i = 0; i < 120; ++i) {
        SceneObject& figure = SceneObject::Create("figure");
        // Each starts 3 from the middle of a house along both axes, outside its walls, which end
        // at 2.5.
        figure.SetPosition({i % 12 * 6.0f - 33, 0, i / 12 * 6.0f - 27});
        figure.Add<NavMeshAgent>([=](NavMeshAgent& agent) { agent.avoidsOthers = avoiding; });
        figure.Add<CapsuleCollider>();
        send(figure.Add<MovementBehaviour>());
    }
    for (auto _ : state) frame.Run(1.0 / 60);
    state.counters["walks"] = sent;
}
BENCHMARK_CAPTURE(FrameWith120Walkers, throughEachOther, false);
BENCHMARK_CAPTURE(FrameWith120Walkers, aroundEachOther, true);

// A house is built in a large city: the ground around it is made anew.
void BuildingAHouseOnTheNavMesh(benchmark::State& state) {
    Frame frame;
    World world;
    SceneObject::Create("ground").Add<NavMeshSource>([](NavMeshSource& ground) { ground.size = {200, 200}; });
    SceneObject& house = SceneObject::Create("house");
    house.Add<NavMeshObstacle>([](NavMeshObstacle& obstacle) { obstacle.size = {8, 3, 8}; });
    const auto start = std::chrono::steady_clock::now();
    int version = NavMesh::Get().Version();
    state.counters["whole city, ms"] =
        std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    for (auto _ : state) {
        // Rounds take turns at removing the house and putting it back.
        house.SetActive(!house.IsActive());
        version += NavMesh::Get().Version();
    }
    benchmark::DoNotOptimize(version);
}
BENCHMARK(BuildingAHouseOnTheNavMesh);

}  // namespace
}  // namespace dawn
