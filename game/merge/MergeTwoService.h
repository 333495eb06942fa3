#pragma once

#include "framework/entities/EntityController.h"
#include "game/merge/ClientOrders.h"
#include "game/merge/MergeBoard.h"
#include "game/modules/Center.h"
#include "game/server/ServerUserController.h"

namespace dawn {

struct MergeTwoSettings : SettingsComponent {
    Handle<const LevelConfig> config;
    int maxEnergy = 50;
    float energyRestoreTime = 120;  // in seconds, for each point
    LocalizableText lockedText;     // what players read before they have met the board
    void Describe(Fields& fields) override;
};

struct MergeTwoStatus : Component, ClientOrdersStatus {
    std::unique_ptr<LevelData> levelData;         // what was loaded, until the board is made from it
    std::function<void(MergeTwoStatus&)> update;  // fills the status before it is saved

    float energyTimeLeft = 0;  // only for older games, without MergeEnergyStatus: when energy comes back
    int sessionCount = 0, mergesCount = 0;

    void Save(SaveStream& s) override;
};

// Saved beside MergeTwoStatus. Energy was counted up to that moment, wherever the player has been since.
struct MergeEnergyStatus : Component {
    DateTime next;  // when one more comes back
    void Save(SaveStream& s) override { s(next); }
};

// Most spawners cost energy. It comes back by itself up to the cap, also while nobody plays.
class MergeTwoEnergy {
public:
    // `remainingTime` is how long it takes until the first point comes back.
    MergeTwoEnergy(int maxCount, float restoreTime, float remainingTime);

    const Property<BigNumber>& Count() const;
    int SoftCap() const { return maxCount; }
    bool IsEmpty() const { return Count() == 0; }
    // The time until some energy comes back; zero while none does.
    TimeSpan TimeLeft() const { return restoreTimer ? restoreTimer->TimeLeft() : TimeSpan(); }
    void Add(int count);
    void SpendOne();

    // How many came back in that time, and when the next one does.
    static std::pair<int, float> CalculateOffline(float offline, float restoreTime, float timeLeft);

private:
    void Follow(BigNumber amount);

    const int maxCount;
    const float restoreTime;
    float remainingTime;
    std::shared_ptr<SimpleTimer> restoreTimer;
    Lifetime life, restoring;
};

// The merge board: a game beside the city, in which things come out of others, two of one kind make a better one, and
// clients pay for some of them. Clients and energy are there while a regular city is loaded, the board always.
class MergeTwoService : public EntityController, public ICenterPart, public IMergeCounter {
public:
    static MergeTwoService* Get() { return ServicesRegistry::Get<MergeTwoService>(); }

    LevelModel& Level() { return *level; }
    MergeBoard& Board() { return *board; }
    MergeTwoEnergy* Energy() const { return energy.get(); }
    ClientOrdersModel* ClientOrders() const { return clientOrders.get(); }

    // Opens the board, or tells the player that it is too early.
    void OpenMergeScreen(const std::string& context = "");
    bool IsUnlocked() const;

    int MergesCount() const override { return status->mergesCount; }
    Stream<Unit> Merged() const override { return merged.Stream(); }

    // What the player has done since he last opened the board.
    struct VisitCounters {
        int merges = 0, spawnedSeeds = 0, spawnedTools = 0, ordersCompleted = 0;
        double since = 0;  // unscaled time
    };
    const VisitCounters& Visit() const { return visit; }
    void BeginVisit();
    int SessionIndex() const { return status->sessionCount; }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;
    void Disable() override;
    void Activate() override;
    void Deactivate() override;

private:
    void ListRewards();
    void RestoreEnergy(const ICenter& center);
    void RememberEnergy();
    void AddMustHaveElements(int centerNumber);
    bool IsHeld(const MustHaveElementConfig& needed, ElementModel& element) const;

    const MergeTwoSettings* settings = nullptr;
    MergeTwoStatus* status = nullptr;
    MergeEnergyStatus* energyStatus = nullptr;
    std::unique_ptr<LevelModel> level;
    std::unique_ptr<MergeBoard> board;
    std::unique_ptr<MergeTwoEnergy> energy;
    std::unique_ptr<ClientOrdersModel> clientOrders;
    VisitCounters visit;
    Subject<Unit> merged;
    Lifetime life;
};

void RegisterMerge(Types& types);

}  // namespace dawn
