#pragma once

#include <vector>

#include "engine/content/Asset.h"
#include "engine/reactive/Property.h"
#include "game/minigames/SpawnPosition.h"

namespace dawn {

// Something that comes towards the wall, and when.
struct SpawnInfo {
    Handle<Template> source;
    int waveIndex = 0;
    float delay = 0;  // seconds from the beginning
    float normalizedPositionX = 0.5f;
    float healthMod = 1;
};

// What comes in a wave: enemies, barrels and gates.
struct WaveEnemySettings {
    Handle<Template> enemy;
    int amount = 1;
    SpawnPositionType spawnType = SpawnPositionType::Random;

    void Describe(Fields& fields);
};

struct WaveSettings {
    float duration = 10;  // seconds; then the next one comes, whatever is left of this one
    float healthMod = 1;
    std::vector<WaveEnemySettings> enemies;

    // Puts the enemies into a random order, at equal distances in time.
    std::vector<SpawnInfo> GenerateSpawnSequence(float timeOffset, int waveIndex) const;
    void Describe(Fields& fields);
};

// One game at the wall:
//
//     WavesConfig: { FirstRaid: { waves: [{ duration: 12, enemies: [["Raider", 6], ["PowerBarrel", 1, "Center"]] }] } }
class WavesConfig : public Asset {
public:
    std::vector<WaveSettings> waves;

    std::vector<SpawnInfo> GenerateSpawnSequence(float timeOffset) const;
    void Describe(Fields& fields) override;
};

// Lets the waves come, and knows how many enemies there are still to beat.
class WallDefenceEnemySpawnBehaviour : public SpawnLineBehaviour, public IUpdated {
public:
    void StartSpawning(const WavesConfig& settings);
    void Update() override;

    const Property<int>& TotalEnemies() const { return totalEnemies; }
    // Tells the index of each wave, when the first enemy of it has come.
    Stream<int> OnWaveStarted() const { return onWaveStarted.Stream(); }
    // Tells when all enemies are beaten.
    Stream<Unit> OnFinished() const { return onFinished.Stream(); }

protected:
    void OnDisable() override {
        spawnSubs.Renew();
        coming.clear();
    }

private:
    void Spawn(const SpawnInfo& info);

    std::vector<SpawnInfo> coming;  // all of the game
    size_t next = 0;
    double elapsed = 0;
    Lifetime spawnSubs;
    Property<int> totalEnemies{0};
    int waveIndex = -1;
    Subject<int> onWaveStarted;
    Subject<Unit> onFinished;
};

}  // namespace dawn
