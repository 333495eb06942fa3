#pragma once

#include "framework/ui/values/ProgressBar.h"
#include "game/screens/city/GameView.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

class Quest;

class QuestBoardRewardPanel : public RewardPanel {};

// Shows one quest of the city: one that can be claimed, right here, else the one that is nearest to its end. Without
// anything to claim it folds to a line. A tap shows all quests.
class QuestBoard : public QuestsButton {
public:
    Handle<Label> questText, progressText;
    Handle<ProgressBar> questProgress;
    SpriteLoader questIcon;
    Handle<QuestBoardRewardPanel> reward;  // the reward of a quest that can be claimed
    Handle<Button> claimButton;
    Handle<SkinSwitcher> skin;  // 0: a line, 1: there is something to claim

    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    SceneObject& Beating() override { return claimButton->Owner(); }
    void OnHide() override;

private:
    std::shared_ptr<Quest> Choose() const;
    void Follow();
    void Present(Quest& quest);
    Lifetime following;
};

}  // namespace dawn
