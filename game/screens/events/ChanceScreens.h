#pragma once

#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "game/events/ChipGames.h"
#include "game/screens/events/EventInfoScreen.h"
#include "game/ui/PriceButton.h"

// The games of chance. When one of these begins to show something, it has been paid out already.
namespace dawn {

// The bet: once or several times the usual one.
class ChipMechanicModifierButton : public UIElement<> {
public:
    Handle<Button> button;
    Handle<SkinSwitcher> skin;  // 1 while the bet is raised
    Handle<Label> text;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// What they have in common: the price, the bet, and a tap that goes on to the end.
class ChanceScreen : public UIElement<> {
public:
    Handle<Label> resultText;
    Handle<ChipMechanicModifierButton> modifierButton;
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
    void ShowResult(const SingleCurrencyInstance* reward);
    float stepTime = 0.5f;

private:
    void UpdateCost();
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
};

// What three of a kind pay.
class BlackjackTipPanel : public UIElement<int> {
public:
    SpriteLoader icon;
    Handle<Label> count;
    Handle<RewardPanel> reward;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int combination) override;
};

class EventBlackjackScreen : public ChanceScreen {
public:
    Handle<PanelsLayout<BlackjackCardView>> cards;
    Handle<PanelsGrid<BlackjackTipPanel>> tips;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    int Begin() override;
    void ShowStep(int step) override;
    EventID Event() const override { return EventID::Ranch; }

private:
    void ShowCards(int open, bool isOver);
    EventBlackjackController::Hand hand;
};

struct RouletteChamber {
    std::shared_ptr<IRewardInfo> reward;
    bool isAimedAt = false, isShot = false;
};
class RouletteRewardPanel : public UIElement<RouletteChamber> {
public:
    Handle<RewardPanel> reward;
    Handle<SkinSwitcher> skin;  // 1 aimed at, 2 shot
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RouletteChamber& chamber) override;
};

class EventRouletteScreen : public ChanceScreen {
public:
    Handle<PanelsGrid<RouletteRewardPanel>> cylinder;
    Handle<Label> luckText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    int Begin() override;
    void ShowStep(int step) override;
    EventID Event() const override { return EventID::Bullet; }

private:
    void ShowCylinder(int aimedAt, int shots);
    int RollOfFirst() const;
    EventRouletteController::Round round;
};

}  // namespace dawn
