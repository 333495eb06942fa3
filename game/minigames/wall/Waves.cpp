/*
 * Turns the settings of a wall game into one timed list of arrivals, then plays that list. Each
 * wave yields its own shuffled part, and the parts are joined in wave order, so delays never
 * decrease as long as durations aren't negative. StartSpawning fills the list and counts the
 * enemies, Update places what is due, and Spawn watches each enemy's health until the count
 * reaches zero.
 */
#include "game/minigames/wall/Waves.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/frame/Seen.h"
#include "engine/random/Picks.h"
#include "engine/templates/Template.h"
#include "game/minigames/Damage.h"

namespace dawn {

void WaveEnemySettings::Describe(Fields& fields) {
    FIELD(enemy, Required());
    FIELD(amount, AtLeast(0));
    FIELDS(spawnType);
}

std::vector<SpawnInfo> WaveSettings::GenerateSpawnSequence(float timeOffset, int waveIndex) const {
    std::vector<SpawnInfo> all;
    for (const WaveEnemySettings& entry : enemies) {
        for (int i = 0; i < entry.amount; ++i) {
            all.push_back({entry.enemy, waveIndex, 0, RollPositionX(entry.spawnType), healthMod});
        }
    }
    ShuffleFromStart(all);
    // With 12 seconds and 8 arrivals the step is 1.5, so the last comes at 10.5 and the next wave
    // starts at 12. The max keeps an empty wave from dividing by zero.
    const float step = duration / static_cast<float>(std::max<size_t>(all.size(), 1));
    for (size_t i = 0; i < all.size(); ++i) all[i].delay = timeOffset + step * static_cast<float>(i);
    return all;
}

void WaveSettings::Describe(Fields& fields) {
    FIELD(duration, AtLeast(0));
    FIELDS(healthMod, enemies);
}

std::vector<SpawnInfo> WavesConfig::GenerateSpawnSequence(float timeOffset) const {
    std::vector<SpawnInfo> all;
    for (size_t i = 0; i < waves.size(); ++i) {
        for (SpawnInfo& info : waves[i].GenerateSpawnSequence(timeOffset, static_cast<int>(i)))
            all.push_back(std::move(info));
        timeOffset += waves[i].duration;
    }
    return all;
}

void WavesConfig::Describe(Fields& fields) { FIELDS(waves); }

// ---- who comes ----

void WallDefenceEnemySpawnBehaviour::StartSpawning(const WavesConfig& settings) {
    // Drops the watches on an earlier game's enemies, whose deaths would otherwise lower the new
    // count.
    spawnSubs.Renew();
    waveIndex = -1;
    coming = settings.GenerateSpawnSequence(0);
    next = 0;
    elapsed = 0;
    // Barrels and gates without an IEnemyBehaviour aren't counted, so they needn't fall for the
    // game to finish.
    totalEnemies = static_cast<int>(std::ranges::count_if(
        coming, [](const SpawnInfo& info) { return info.source->Original().Get<IEnemyBehaviour>() != nullptr; }));
    totalEnemies.Subscribe(spawnSubs, [this](int left) {
        if (left == 0) onFinished.Emit();
    });
}

void WallDefenceEnemySpawnBehaviour::Update() {
    elapsed += static_cast<double>(SeenStep());
    while (next < coming.size() && static_cast<double>(coming[next].delay) <= elapsed) Spawn(SpawnInfo(coming[next++]));
}

void WallDefenceEnemySpawnBehaviour::Spawn(const SpawnInfo& info) {
    if (auto* enemy = Place(*info.source, info.normalizedPositionX).Get<IEnemyBehaviour>()) {
        enemy->SetHealthMod(info.healthMod);
        // First lets one death count once, even if the health changes again below zero.
        enemy->CurrentHealth().Stream().First([](float health) { return health <= 0; }).Subscribe(spawnSubs, [this] {
            totalEnemies = totalEnemies - 1;
        });
    }
    if (info.waveIndex <= waveIndex) return;
    waveIndex = info.waveIndex;
    onWaveStarted.Emit(info.waveIndex);
}

}  // namespace dawn
