#pragma once

#include "engine/motion/SkeletalAnimation.h"
#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "game/events/ChipGames.h"
#include "game/events/EventMessages.h"
#include "game/screens/city/GameView.h"
#include "game/screens/events/EventInfoScreen.h"
#include "game/ui/PriceButton.h"

// The games of chance. When one of these begins to show something, it has been paid out already.
namespace dawn {

// One of the two bets: once or several times the usual one.
class ChipMechanicModifierButton : public UIElement<> {
public:
    bool modified = false;  // the raised one
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // 1: it is chosen
    Handle<Label> text;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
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

// What the player has, and what a game costs. The building in which it is played can be seen above it.
class ChipsPanel : public UIElement<> {
public:
    SpriteLoader costIcon;
    Handle<Label> cost;
    Handle<ChipMechanicQuestsButton> questsButton;
    // The bet has changed.
    void Refresh();
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
};

// What they have in common: the price, the bet, and a tap that goes on to the end.
class ChanceScreen : public UIElement<> {
public:
    Handle<Label> resultText;
    Handle<ChipsPanel> chipsPanel;
    Handle<ChipMechanicModifierButton> x1ModifierButton, x2ModifierButton;
    Handle<PriceButton> priceButton;
    Handle<Button> skipButton;
    AudioClipPlayback dealSound, winSound;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;
    // Plays a game and says how many steps it takes to show it.
    virtual int Begin() = 0;
    virtual void ShowStep(int step) = 0;
    virtual EventID Event() const = 0;
    // The game is over, and all of it was shown.
    virtual void OnFinished() {}
    void ShowResult(const SingleCurrencyInstance* reward);
    float stepTime = 0.5f;

private:
    void UpdateCost();
    void Block(bool isPlaying);
    void Roll();
    void Step();
    void Finish();
    int step = 0, steps = 0;
    Lifetime playing;
};

struct BlackjackCardFace {
    SpriteSource icon;
    bool isOpen = false, isWinning = false;
};
class BlackjackCardView : public UIElement<BlackjackCardFace> {
public:
    SpriteLoader icon;
    Handle<SkinSwitcher> skin;  // 0 face down, 1 open, 2 it wins
    void Describe(Fields& fields) override;

protected:
    void OnShow(const BlackjackCardFace& face) override;
    void OnHide() override { turning.Renew(); }

private:
    void ShowFace();
    bool isOpen = false;
    Lifetime turning;
};

// What a combination pays. A suit that doesn't matter is a question mark.
class BlackjackTipPanel : public UIElement<int> {
public:
    SpriteLoader first, second, third;
    Handle<RewardPanel> reward;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int combination) override;
};
// All of them.
class BlackjackRewardTipsPopup : public UIElement<> {
public:
    Handle<PanelsGrid<BlackjackTipPanel>> panels;
    void Describe(Fields& fields) override { FIELDS(panels); }

protected:
    void OnShow() override;
};

class EventBlackjackScreen : public ChanceScreen {
public:
    Handle<PanelsLayout<BlackjackCardView>> cards;
    Handle<PanelsGrid<BlackjackTipPanel>> tips;  // for three of a kind
    Handle<Button> tipsButton;
    Handle<SkeletalAnimation> dealer;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    int Begin() override;
    void ShowStep(int step) override;
    EventID Event() const override { return EventID::Ranch; }
    void OnFinished() override { Message::Publish(BlackjackFinished{}); }

private:
    // One that stands in for another suit is turned over, and comes back as that one.
    enum class Joker { Itself, Turned, StandsIn };
    void ShowCards(int open, Joker joker = Joker::Itself, bool isOver = false);
    EventBlackjackController::Hand hand;
};

struct RouletteReward {
    std::shared_ptr<IRewardInfo> reward;
    bool isShot = false;
};
class RouletteRewardPanel : public UIElement<RouletteReward> {
public:
    Handle<RewardPanel> reward;
    Handle<SkinSwitcher> skin;  // 1 shot
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RouletteReward& shown) override;
};

// Chambers in a circle, of which the one at the top is fired. All that can be won has its place on one side or the
// other, and goes from there into a chamber.
class RouletteCylinderPanel : public PanelsLayout<RouletteRewardPanel> {
public:
    // For each chamber, the number of what comes into it.
    void Load(const std::vector<size_t>& rewards);
    // Everything into a chamber of its own, at once.
    void LoadAll();
    void Unload(size_t reward);
    void Unload();
    // All are in their places at once.
    void Reset();
    // Twice around, and on to that chamber; in no time it is there at once.
    void Roll(int chamber, float seconds, float delay = 0);
    void Recoil();

protected:
    void OnShow(const ItemsToShow& shown) override;

private:
    struct Seat {
        int chamber = -1;  // none: in its place
        Vector2 from;
        float fromScale = 1;
    };
    void Move();
    void Place();
    std::vector<Seat> seats;
    size_t chambers = 1;
    float turned = 0;  // by so many chambers
    float moved = 1;   // the share of the way that those who change their seats have behind them
    Lifetime moving, rolling;
};

// How likely a second shot is, and that it comes.
class RouletteBonusSpinPanel : public UIElement<> {
public:
    Handle<Label> label;
    Handle<SceneObject> normalArrows, bonusArrows;
    SpriteLoader leftIcon, rightIcon;  // what the first shot brought
    Handle<SkinSwitcher> skin;         // 1: it comes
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
    Handle<SceneObject> shotEffect;
    AudioClipPlayback shotSound, blankSound;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    int Begin() override;
    void ShowStep(int step) override;
    EventID Event() const override { return EventID::Bullet; }
    void OnFinished() override;

private:
    void Fire(bool isEmpty);
    void ShowRewards(int shots);
    size_t RewardIn(int chamber) const;
    std::vector<RouletteRewardInfo> rewards;
    EventRouletteController::Round round;
};

}  // namespace dawn
