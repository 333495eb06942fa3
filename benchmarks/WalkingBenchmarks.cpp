#include <benchmark/benchmark.h>

#include "engine/frame/Frame.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

// 120 walkers on their ways between houses. With `avoiding`, all look out for each other.
void FrameWith120Walkers(benchmark::State& state, bool avoiding) {
    Frame frame;
    World world;
    SceneObject::Create("ground").Add<NavMeshSource>([](NavMeshSource& ground) { ground.size = {80, 80}; });
    for (int i = 0; i < 36; ++i) {
        SceneObject& house = SceneObject::Create("house");
        house.SetPosition({i % 6 * 12.0f - 30, 0, i / 6 * 12.0f - 30});
        house.Add<NavMeshObstacle>([](NavMeshObstacle& obstacle) { obstacle.size = {5, 3, 5}; });
    }
    std::vector<NavMeshAgent*> walkers;
    for (int i = 0; i < 120; ++i) {
        SceneObject& object = SceneObject::Create("walker");
        object.SetPosition({i % 12 * 6.0f - 33, 0, i / 12 * 6.0f - 27});
        walkers.push_back(&object.Add<NavMeshAgent>([=](NavMeshAgent& agent) { agent.avoidsOthers = avoiding; }));
    }
    int sent = 0;
    for (auto _ : state) {
        for (NavMeshAgent* walker : walkers) {
            if (walker->RemainingDistance() > 0.1f) continue;
            ++sent;
            walker->SetDestination({sent * 37 % 72 - 36.0f, 0, sent * 53 % 12 < 6 ? -36.0f + sent % 2 * 72 : 0});
        }
        frame.Run(1.0 / 60);
    }
}
BENCHMARK_CAPTURE(FrameWith120Walkers, ghosts, false);
BENCHMARK_CAPTURE(FrameWith120Walkers, avoiding, true);

}  // namespace
}  // namespace dawn
