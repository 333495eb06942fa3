/*
 * Fights campaign battles in batches of a thousand inside one initialized game and reports the
 * number fought as a rate. The battle index picks both the enemies and the team that meets them.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/host/Host.h"
#include "engine/random/Random.h"
#include "game/app/App.h"
#include "game/battles/UnseenBattle.h"
#include "game/battles/campaign/BattleTable.h"
#include "game/battles/campaign/BattlerController.h"

namespace dawn {
namespace {

// A thousand battles of the campaign that nobody watches: the program prints how many are fought in a second.
void ThousandUnseenBattles(benchmark::State& state) {
    SetLogLevel(LogLevel::Error);
    const std::string folder = std::filesystem::temp_directory_path() / ("bench" + NewGuid());
    int64_t fought = 0;
    {
        // The host lives in a block of its own, so it is gone before remove_all deletes its data
        // folder.
        Host host({.dataFolder = folder, .seed = 1});
        App::Initialize({.skipTutorials = true});
        host.Pass(10);
        const BattlerMode& campaign = *BattlerMode::Get();
        for (auto _ : state) {
            for (int i = 0; i < 1000; ++i, ++fought) {
                // Wraps round after the last battle: if LastBattleIndex() were 59, i = 60 would
                // begin again at 0.
                const int index = i % (campaign.LastBattleIndex() + 1);
                benchmark::DoNotOptimize(
                    UnseenBattle().Fight(UsualTeam(index, index + 1), EnemiesOf(campaign.GetBattle(index))));
            }
        }
    }
    state.counters["battles"] = benchmark::Counter(static_cast<double>(fought), benchmark::Counter::kIsRate);
    std::filesystem::remove_all(folder);
}
BENCHMARK(ThousandUnseenBattles);

}  // namespace
}  // namespace dawn
