/*
 * Rebuilds the rewards from the blueprint whenever the controller is created, and keeps only
 * points and claimed indices in the saved status. An index is a place in the settings'
 * progression, so reordering that list changes which rewards an old save counts as claimed.
 */
#include "framework/legacy/LegacyBattlePass.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace dawn::utilities {

void BattlePassRewardSettings::Describe(Fields& fields) { FIELDS(points, reward); }

void BattlePassController::OnCreate() {
    status = &GetEntity().GetOrAddComponent<BattlePassStatus>();
    const auto* settings = GetEntity().GetBlueprintComponent<BattlePassSettings>();
    if (!settings) return;
    for (const auto& entry : settings->progression)
        progression.push_back({entry.points, ItemInstanceData(entry.reward)});
}

bool BattlePassController::IsClaimed(int index) const {
    return std::ranges::count(status->claimedIndices.Get(), index) > 0;
}

void BattlePassController::Claim(int index) {
    if (index < 0 || index >= std::ssize(progression)) return LogError("this battle pass has no such reward");
    if (IsClaimed(index)) return;
    // Granting comes first, so a reward that raises stays unclaimed.
    progression[static_cast<size_t>(index)].reward.Grant();
    std::vector<int> claimed = status->claimedIndices;
    claimed.push_back(index);
    status->claimedIndices = std::move(claimed);
}

int BattlePassController::GetReadyToClaimAmount() const {
    int ready = 0;
    // With 10 points, rewards at 5, 10 and 20 and index 0 claimed, only index 1 counts, which
    // gives 1.
    for (int i = 0; i < std::ssize(progression); ++i)
        ready += progression[static_cast<size_t>(i)].points <= status->points && !IsClaimed(i);
    return ready;
}

Stream<int> BattlePassController::ReadyToClaimAmount() const {
    // Both sources only prompt a recount. It runs on this controller, which must outlive whoever
    // listens.
    return Merge(status->points.Stream().AsUnit(), status->claimedIndices.Changes().AsUnit()).Select([this](Unit) {
        return GetReadyToClaimAmount();
    });
}

void BattlePassController::Reset() {
    status->points = 0;
    status->claimedIndices = std::vector<int>();
}

}  // namespace dawn::utilities
