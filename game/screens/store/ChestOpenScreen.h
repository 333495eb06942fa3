#pragma once

#include "engine/input/Handlers.h"
#include "engine/motion/Tween.h"
#include "framework/input/InputController.h"
#include "framework/ui/ScreenParts.h"
#include "game/screens/heroes/HeroParts.h"
#include "game/screens/rewards/ChestView.h"
#include "game/screens/store/ChestRewardGrid.h"

namespace dawn {

// Shows a thing out of a chest, with what there is to say of it: how many there are now, and how far a hero is.
class ChestRewardPanel : public UIElement<IRewardInfo> {
public:
    Handle<BigRewardPanel> reward;
    Handle<Label> label, rarity, shardsText;
    Handle<CardStarsProgress> starsProgress;
    Handle<ShardUnlockProgressBar> progressBar;

    void Describe(Fields& fields) override;

protected:
    void OnShow(IRewardInfo& reward) override;
};

class BigChestView : public ChestView {};

// Shows what the player got out of chests: the chest, each thing in it, and all of them together. A tap goes on to the
// next. Everything is the player's already, whether he looks or not.
class ChestOpenScreen : public UIElement<>,
                        public IPointerClickHandler,
                        public IBackButtonHandler,
                        public IHierarchyHandler<HideIntentionMessage> {
public:
    Handle<Label> titleText, counter;
    Handle<SceneObject> counterState;  // shown while something is left
    Handle<BigChestView> chest;
    Handle<ChestRewardPanel> rewardPanel;
    Handle<ChestRewardGrid> rewardGrid;
    Handle<Button> skipButton, continueButton;
    float chestOpeningTime = 1.3f, showInterval = 0.2f;  // until the first thing comes; between those in the grid

    void OnPointerClick(PointerEvent&) override;
    void OnBackButton() override;
    void OnMessage(const HideIntentionMessage& message) override { Hide(message.mode); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    enum class State { Opening, Appearing, Showing, Fading, Finished };

    void ShowNextResult();
    void ShowNextReward();
    void ShowCount(int left);
    void Reveal();
    void ShowAll();
    void Advance();
    void Play(Tween& next);

    State state = State::Opening;
    RewardInfos rewards, allRewards;
    int index = -1;
    Tween motion;
    double lastTap = 0;
};

}  // namespace dawn
