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
    void Describe(Fields& fields) override { fields.Add("panels", panels); }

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

struct RouletteChamber {
    std::shared_ptr<IRewardInfo> reward;
    bool isShot = false;
};
class RouletteRewardPanel : public UIElement<RouletteChamber> {
public:
    Handle<RewardPanel> reward;
    Handle<SkinSwitcher> skin;  // 1 shot
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RouletteChamber& chamber) override;
};

// Chambers in a circle. The one at the top is fired.
class RouletteCylinderPanel : public PanelsLayout<RouletteRewardPanel> {
public:
    // The rewards come out of its middle into their chambers.
    void Load(float seconds);
    // Twice around, and on to that chamber; in no time it is there at once.
    void Roll(int chamber, float seconds, float delay = 0);
    void Recoil();

protected:
    void OnShow(const ItemsToShow& shown) override;

private:
    void Place();
    float turned = 0;  // by so many chambers
    float spread = 1;  // 0: all are in the middle
    Lifetime loading, rolling;
};

class EventRouletteScreen : public ChanceScreen {
public:
    Handle<RouletteCylinderPanel> cylinder;
    Handle<Label> luckText;
    Handle<SceneObject> shotEffect;
    AudioClipPlayback shotSound, blankSound;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    int Begin() override;
    void ShowStep(int step) override;
    EventID Event() const override { return EventID::Bullet; }
    void OnFinished() override { ChangeLuckText(Luck()); }

private:
    std::string Luck() const;
    void ChangeLuckText(std::string text);
    void Fire(bool isEmpty);
    void ShowCylinder(int shots);
    EventRouletteController::Round round;
};

}  // namespace dawn
