#pragma once

#include <array>

#include "engine/motion/SkeletalAnimation.h"
#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/motions/Motions.h"
#include "game/events/ChipGames.h"
#include "game/events/EventMessages.h"
#include "game/screens/city/GameView.h"
#include "game/screens/events/EventInfoScreen.h"
#include "game/ui/PriceButton.h"

// The games of chance. What is won arrives when the player sees it.
namespace dawn {

// One of the two bets: once or several times the usual one. The chosen one stays down.
class ChipMechanicModifierButton : public UIElement<> {
public:
    bool modified = false;  // this is the raised bet
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // 1: this bet is chosen
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void UpdateState(bool isRaised);
    void Sink(float depth);
    float sunk = 0;
    Tween tween;
};

// Quests that pay in chips are claimed here at once, the others on their screen.
class ChipMechanicQuestsButton : public QuestsButton {
public:
    AudioClipPlayback rewardSound;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnTap() override;
};

// Shows what the player has, and what a game costs. The building in which it is played can be seen above it.
class ChipsPanel : public UIElement<> {
public:
    SpriteLoader costIcon;
    Handle<Label> cost;
    Handle<ChipMechanicQuestsButton> questsButton;
    // Has to be called when the bet has changed.
    void Refresh();
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
};

// The base of all these screens: the price, the bet, and a game that is shown from its first move to its last. A tap
// hurries it on.
class ChanceScreen : public UIElement<> {
public:
    Handle<Label> resultText;
    Handle<ChipsPanel> chipsPanel;
    Handle<ChipMechanicModifierButton> x1ModifierButton, x2ModifierButton;
    Handle<PriceButton> priceButton;
    Handle<Button> skipButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
    // Plays a game, and says how it is shown.
    virtual Sequence Play() = 0;
    virtual EventID Event() const = 0;
    // Called when the game is over, whether or not the player has seen all of it.
    virtual void OnFinished() {}
    // Lets the next prize arrive, and shows it. None when nothing is won.
    void ShowResult(const SingleCurrencyInstance* reward);

private:
    void UpdateCost();
    void Block(bool isPlaying);
    void Roll();
    void Finish();
    TweenAccelerator accelerator;
    bool isPlaying = false;
};

class BlackjackSoundsConfig : public Asset {
public:
    AudioClipPlayback firstCardAppears, secondCardAppears, thirdCardAppears;
    AudioClipPlayback firstCardReveals, secondCardReveals, thirdCardReveals;
    AudioClipPlayback comboReveals, reward, roundFinished;

    const AudioClipPlayback& GetCardAppears(size_t card) const;
    const AudioClipPlayback& GetCardReveals(size_t card) const;
    void Describe(Fields& fields) override;
};

struct BlackjackCardFace {
    SpriteSource suit, back;
    Vector2 place;  // on the table, from its middle
};
// A card lies on the deck, face down, until it is dealt.
class BlackjackCardView : public UIElement<BlackjackCardFace> {
public:
    SpriteLoader icon;
    Handle<SkinSwitcher> skin;  // 0: face down, 1: open, 2: a card that wins

    Tween Deal();
    Tween Turn(bool isUp);
    Tween Win();
    // Lets a card that stands in for another suit show that one from now on.
    void SetSuit(const SpriteSource& other);
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BlackjackCardFace& face) override;

private:
    Tween Move(float& value, float to);
    void Put();
    void ShowFace(int look);
    SpriteSource suit;
    float way = 0, turned = 0, size = 1;
    int shown = -1;
    bool isWinning = false;
};

// Shows what a combination pays. A suit that doesn't matter is a question mark.
class BlackjackTipPanel : public UIElement<int> {
public:
    SpriteLoader first, second, third;
    Handle<RewardPanel> reward;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int combination) override;
};
// Lists what all combinations pay.
class BlackjackRewardTipsPopup : public UIElement<> {
public:
    Handle<PanelsGrid<BlackjackTipPanel>> panels;
    void Describe(Fields& fields) override { FIELDS(panels); }

protected:
    void OnShow() override;
};

class EventBlackjackScreen : public ChanceScreen {
public:
    Handle<PanelsLayout<BlackjackCardView>> cards;  // the hand, and what is left of the deck
    Handle<PanelsGrid<BlackjackTipPanel>> tips;     // the combinations of three alike
    Handle<Button> tipsButton;
    Handle<SkeletalAnimation> dealer;
    Handle<SkinSwitcher> blackRewardSkin;  // 1: all else lies in the dark while a reward is shown
    Handle<const BlackjackSoundsConfig> sounds;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    Sequence Play() override;
    EventID Event() const override { return EventID::Ranch; }
    void OnFinished() override;

private:
    void Gather(const std::vector<const BlackjackCardInfo*>& hand);
};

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
