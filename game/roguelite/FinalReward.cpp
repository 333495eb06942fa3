/*
 * Keeps the pending reward in a component that is saved with its entity, and derives an observable
 * status from it. AddReward starts a timer whose end calls UpdateStatus, and ClaimReward hands the
 * reward over and empties the slot. SetEntity must run first, because the other methods work on
 * the component it looks up.
 */
#include "game/roguelite/FinalReward.h"

#include "framework/entities/EntityRx.h"

namespace dawn {

void RogueliteFinalReward::Save(SaveStream& s) {
    s(type, difficultyNumber);
    s.ObjectIfExists(claimTimer);
    s.Object(spinnerCount);
}

void RogueliteFinalRewardStatus::Save(SaveStream& s) {
    bool isThere = reward != nullptr;
    s(isThere);
    // A flag goes ahead of the reward so that loading knows whether one follows. When it says no,
    // a reward still in memory is dropped.
    if (!isThere) return reward.reset();
    if (!reward) reward = std::make_shared<RogueliteFinalReward>();
    s(*reward);
}

void RogueliteFinalRewardController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<RogueliteFinalRewardStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    // A loaded timer needs its callback again. IsReady() is true without a timer, so claimTimer is
    // set whenever this branch is taken.
    if (status->reward && !status->reward->IsReady())
        status->reward->claimTimer->Restart(waiting, [this] { UpdateStatus(); });
    UpdateStatus();
}

const RogueliteFinalReward* RogueliteFinalRewardController::GetRewardForDifficulty(int difficulty) const {
    return status->reward && status->reward->difficultyNumber == difficulty ? status->reward.get() : nullptr;
}

void RogueliteFinalRewardController::AddReward(int difficulty, FinalRewardType type, DateTime startTime,
                                               DateTime claimTime, BigNumber spinnerCount) {
    // Timer callbacks are tied to this lifetime, so it is renewed before the next timer is tied to
    // it.
    waiting.Renew();
    status->reward = std::make_shared<RogueliteFinalReward>();
    status->reward->difficultyNumber = difficulty;
    status->reward->type = type;
    status->reward->spinnerCount = spinnerCount;
    status->reward->claimTimer = TimeSystem::Get().AddTimer(waiting, startTime, claimTime, [this] { UpdateStatus(); });
    UpdateStatus();
}

std::shared_ptr<RogueliteFinalReward> RogueliteFinalRewardController::ClaimReward(int difficulty) {
    if (!GetRewardForDifficulty(difficulty)) return nullptr;
    waiting.Renew();
    // The slot is emptied before UpdateStatus, which therefore arrives at Empty.
    auto reward = std::exchange(status->reward, nullptr);
    UpdateStatus();
    return reward;
}

void RogueliteFinalRewardController::UpdateStatus() {
    using enum FinalRewardControllerStatus;
    rewardStatus = !status->reward ? Empty : status->reward->IsReady() ? NeedClaim : WaitTimer;
}

}  // namespace dawn
