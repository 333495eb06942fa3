#pragma once

#include "framework/legacy/Items.h"

// Rewards in a row, each from so many points on. An entity has one where its blueprint names the controller.
namespace dawn::utilities {

struct BattlePassRewardSettings {
    int points = 0;
    ItemData reward;
    void Describe(Fields& fields);
};
struct BattlePassSettings : Component {
    std::vector<BattlePassRewardSettings> progression;
    void Describe(Fields& fields) override { FIELDS(progression); }
};
struct BattlePassStatus : EntityComponent {
    Property<int> points{0};
    Property<std::vector<int>> claimedIndices;
    void Save(SaveStream& s) override { s(points, claimedIndices); }
};

class BattlePassController : public EntityController {
public:
    struct RewardEntry {
        int points;
        ItemInstanceData reward;
    };

    void OnCreate() override;
    const Property<int>& Points() const { return status->points; }
    void AddPoints(int value) { status->points = status->points + value; }
    bool IsClaimed(int index) const;
    // Each reward can be claimed once. Whether there are enough points is up to the caller.
    void Claim(int index);
    int GetReadyToClaimAmount() const;
    // Tells the amount at once, and whenever it changes.
    Stream<int> ReadyToClaimAmount() const;
    void Reset();

private:
    BattlePassStatus* status = nullptr;
    std::vector<RewardEntry> progression;
};

}  // namespace dawn::utilities
