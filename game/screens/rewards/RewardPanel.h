#pragma once

#include "engine/input/Handlers.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/popups/Bubble.h"
#include "game/chests/Chests.h"

// The panel by which all screens show rewards.
namespace dawn {

class CharacterCard;

// Shows a reward: a picture and how much of it. A tap explains it, and shows what is in a chest.
//
//     rewardPanel->Show(quest.Info().reward.AsRewardInfo());
class RewardPanel : public UIElement<IRewardInfo>, public IPointerClickHandler {
public:
    Handle<Image> picture, portrait;          // the portrait is that of a hero, on his card
    Handle<SceneObject> temporaryRewardIcon;  // shown when the amount depends on the player's income
    Handle<Label> label;
    bool plusAmountSign = false;
    Callback<void()> onTap;  // called in the place of an explanation

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(IRewardInfo& reward) override;

private:
    SpriteLoader pictureLoader, portraitLoader;
};

using RewardLayout = PanelsLayout<RewardPanel>;

// Explains beside `shown` what a hero is, or what his shards are.
void ExplainHero(const CharacterCard& card, bool isWhole, const UIElementBase& shown);

// Shows a reward that is all there is to look at.
class BigRewardPanel : public RewardPanel {};
// Shows one of several rewards that are there to be looked at, not only counted.
class ShownRewardPanel : public RewardPanel {};

}  // namespace dawn
