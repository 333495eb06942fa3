#pragma once

#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// Gives each kind of reward once, with what is in chests counted in.
RewardInfos CombineRewards(const Rewards& rewards);

// Lists what was just claimed. It all flies to its place when the player closes the list:
//
//     UiManager::Get().ShowUiElement(UiElementInfo::Of<RewardsClaimedScreen>(), rewards, {.force = true});
class RewardsClaimedScreen : public UIElement<Rewards> {
public:
    Handle<PanelsGrid<ShownRewardPanel>> grid;
    Handle<Button> okButton;
    void Describe(Fields& fields) override { FIELDS(grid, okButton); }

protected:
    void OnShow(const Rewards& rewards) override;
    void OnHide() override;

private:
    Rewards shown;
};

}  // namespace dawn
