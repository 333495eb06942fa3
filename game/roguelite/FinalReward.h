#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/TimeSystem.h"
#include "game/numbers/BigNumber.h"

// What a run has earned comes hours later. At most one such reward waits, over restarts and further events.
namespace dawn {

#define FINAL_REWARD_TYPES(X) X(Bronze, 0) X(Silver, 1) X(Gold, 2)
NAMED_ENUM(FinalRewardType, int32_t, FINAL_REWARD_TYPES)

#define FINAL_REWARD_STATUSES(X) X(Empty, 0) X(WaitTimer, 1) X(NeedClaim, 2)
NAMED_ENUM(FinalRewardControllerStatus, int32_t, FINAL_REWARD_STATUSES)

struct RogueliteFinalReward {
    int difficultyNumber = 0;
    FinalRewardType type = FinalRewardType::Bronze;
    std::shared_ptr<SimpleTimer> claimTimer;  // none: it can be claimed
    BigNumber spinnerCount;                   // what the city goes on making until then

    bool IsReady() const { return !claimTimer || claimTimer->IsExpired(); }
    void Save(SaveStream& s);
};
struct RogueliteFinalRewardStatus : Component {
    std::shared_ptr<RogueliteFinalReward> reward;
    void Save(SaveStream& s) override;
};

class RogueliteFinalRewardController : public EntityController {
public:
    void SetEntity(Entity& e) override;

    const Property<FinalRewardControllerStatus>& FinalRewardStatus() const { return rewardStatus; }
    const std::shared_ptr<RogueliteFinalReward>& CurrentReward() const { return status->reward; }
    // Gives none when no reward from that difficulty waits.
    const RogueliteFinalReward* GetRewardForDifficulty(int difficulty) const;

    void AddReward(int difficulty, FinalRewardType type, DateTime startTime, DateTime claimTime,
                   BigNumber spinnerCount);
    // Takes the reward away, ready or not. None where none waits from that difficulty.
    std::shared_ptr<RogueliteFinalReward> ClaimReward(int difficulty);

private:
    void UpdateStatus();
    RogueliteFinalRewardStatus* status = nullptr;
    Property<FinalRewardControllerStatus> rewardStatus;
    Lifetime waiting;
};

}  // namespace dawn
