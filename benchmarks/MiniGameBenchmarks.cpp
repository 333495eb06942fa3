/*
 * Measures one frame of the wall defence game under a load that is kept steady. The game is opened
 * through its screen, its own spawning is switched off, and raiders and bullets are placed by hand
 * from a fixed random seed. Before each measured frame the bullets are filled up again with the
 * clock stopped. The counters at the end tell how many raiders and bullets there really were.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/content/Assets.h"
#include "engine/host/Host.h"
#include "engine/random/Random.h"
#include "framework/ui/UiManager.h"
#include "game/app/App.h"
#include "game/city/WallDefenceContext.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/wall/WallDefenceBehaviour.h"

namespace dawn {
namespace {

// One frame without its picture, the city behind it included: 300 raiders come while 500 bullets fly. Below 4 ms, or
// the finger feels it.
void FrameOfACrowdedWall(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const std::string folder = std::filesystem::temp_directory_path() / ("bench" + NewGuid());
    {
        Host host({.dataFolder = folder, .seed = 1});
        App::Initialize({.skipTutorials = true});
        host.Pass(10);
        UiManager::Get().ShowUiElement(Screens::WallDefenceScreen, WallDefenceScreenContext{{}, {}, true, true});
        host.Pass(1);
        WallDefenceBehaviour& game = *WallDefenceBehaviour::Current();
        // Without its own spawner the game adds no raiders to the 300 placed here.
        game.spawnBehaviour->Owner().SetActive(false);
        Random random(5);
        for (int i = 0; i < 300; ++i) {
            SceneObject& raider =
                Assets::Get().Find<Template>("WallRaider")->Instantiate(&game.Owner(), [&](SceneObject& object) {
                    object.SetPosition(game.Owner().Position() + Vector3{random.Float(-6, 6), 0, random.Float(8, 40)});
                    object.SetRotation(Quaternion::Euler({0, 180, 0}));
                });
            // A very large health modifier, so that a raider that is hit all the same stays in the
            // crowd.
            raider.Get<WallDefenceEnemyBehaviour>()->SetHealthMod(1e6f);
        }
        // Beside them, so that all keep flying.
        GunBehaviour& gun = *game.hero->gun;
        // From here on bullets come from refill, not from the hero's own shooting.
        gun.StopShooting();
        auto pool = ServicesRegistry::Get<GameObjectPoolBehaviour>()->GetObjectPool<BulletBehaviour>(*gun.gun->bullet);
        // Tops the pool up to 500 bullets in use: with 480 flying, it fires 20. The spawn point
        // moves before each shot, to x between 9 and 15, while the raiders were placed between -6
        // and 6. The loop ends only if every shot takes its bullet from this very pool.
        const auto refill = [&] {
            while (pool->UsedCount() < 500) {
                gun.bulletSpawnPoint->SetPosition(game.Owner().Position() +
                                                  Vector3{random.Float(9, 15), 1, random.Float(0, 40)});
                gun.MakeShot();
            }
        };
        for (auto _ : state) {
            state.PauseTiming();
            refill();
            state.ResumeTiming();
            host.Pass(1.0 / 60);
        }
        state.counters["raiders"] =
            static_cast<double>(game.Owner().GetAllHereAndBelow<WallDefenceEnemyBehaviour>().size());
        state.counters["bullets"] = pool->UsedCount();
    }
    std::filesystem::remove_all(folder);
}
// The fixed count keeps the run to five seconds of the game, 300 frames of 1/60 s, so raiders and
// bullets have little time to leave their places.
BENCHMARK(FrameOfACrowdedWall)->Unit(benchmark::kMillisecond)->Iterations(300);

}  // namespace
}  // namespace dawn
