#pragma once

#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/ui/motions/Motions.h"
#include "game/events/ChipGames.h"
#include "game/events/EventMessages.h"
#include "game/screens/city/GameView.h"
#include "game/screens/events/EventInfoScreen.h"
#include "game/ui/PriceButton.h"

// What all games of chance have on their screens. What is won arrives when the player sees it.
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

}  // namespace dawn
