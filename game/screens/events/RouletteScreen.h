#pragma once

#include <array>

#include "engine/motion/SkeletalAnimation.h"
#include "game/screens/events/ChanceScreens.h"

// The revolver, which fires what is won.
namespace dawn {

class RouletteSoundsConfig : public Asset {
public:
    AudioClipPlayback loadingBullets, unloadingBullets, cylinderRolling, shot, blankShot, rewardReceived, extraRoll;
    void Describe(Fields& fields) override;
};

struct RouletteReward {
    std::shared_ptr<IRewardInfo> reward;
    bool isShot = false;
};
class RoulettePrizePanel : public RewardPanel {};  // has large letters, as it is shown small
class RouletteRewardPanel : public UIElement<RouletteReward> {
public:
    Handle<RoulettePrizePanel> reward;
    Handle<SkinSwitcher> skin;  // 1: this chamber was fired
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RouletteReward& shown) override;
};

// Chambers in a circle, of which the one at the top is fired. All that can be won has its place on one side or the
// other, and goes from there into a chamber.
class RouletteCylinderPanel : public PanelsLayout<RouletteRewardPanel> {
public:
    // Puts every reward into a chamber of its own, at once.
    void LoadAll();
    // Puts all rewards back into their places, at once.
    void Reset();
    void Recoil();

    // ---- as the next steps of a sequence ----

    // Fills the chambers: `rewards` names the number of what comes into each.
    void Load(Sequence& game, const std::vector<size_t>& rewards);
    void Unload(Sequence& game, size_t reward);
    void UnloadAll(Sequence& game);
    // Turns the cylinder twice around, and on to that chamber.
    void Roll(Sequence& game, int chamber, float seconds);

protected:
    void OnShow(const ItemsToShow& shown) override;

private:
    struct Seat {
        int chamber = -1;  // -1: the reward is in its own place
        Vector2 from;
        float fromScale = 1;
    };
    void Move(Sequence& game, Callback<void()> change);
    void Place();
    std::vector<Seat> seats;
    size_t chambers = 1;
    float turned = 0;              // by so many chambers the cylinder has turned
    std::array<float, 4> stops{};  // the stops of the present roll
    float moved = 1;               // how far those are who change their seats, as a share of the way
};

// Shows how likely a second shot is, and that it comes.
class RouletteBonusSpinPanel : public UIElement<> {
public:
    Handle<Label> label;
    Handle<SceneObject> normalArrows, bonusArrows;
    SpriteLoader leftIcon, rightIcon;  // what the first shot brought
    Handle<SkinSwitcher> skin;         // 1: the second shot comes
    LocalizableText textWithPercent, textWithoutPercent;
    void ActivateBonusMode(const SpriteSource& won);
    void ActivateNormalMode() { Change(false); }
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Change(bool isBonus);
    void SetMode(bool isBonus);
    Lifetime changing;
};

class EventRouletteScreen : public ChanceScreen {
public:
    Handle<RouletteBonusSpinPanel> bonusSpinPanel;
    Handle<RouletteCylinderPanel> cylinder;
    Handle<SkeletalAnimation> revolver;
    Handle<SceneObject> shotEffect;
    Handle<const RouletteSoundsConfig> sounds;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    Sequence Play() override;
    EventID Event() const override { return EventID::Bullet; }

private:
    void Shoot(Sequence& game, int shot);
    void Fire(bool isEmpty);
    void ShowRewards(int shots);
    size_t RewardIn(int chamber) const;
    std::vector<RouletteRewardInfo> rewards;
    EventRouletteController::Round round;
};

}  // namespace dawn
