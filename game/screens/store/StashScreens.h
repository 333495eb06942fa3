#pragma once

#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/ProgressBar.h"
#include "framework/ui/TimerText.h"
#include "game/offers/StashViroda.h"
#include "game/ui/PriceButton.h"

// The piggy bank, near and from far.
namespace dawn {

class StashVirodaPopup : public UIElement<> {
public:
    float progressPositionForMinReward = 0.6f;  // of the bar: from there on it can be bought
    Handle<Label> piggyText, currentAmount, minAmount, maxAmount, description, infoText;
    SpriteLoader rewardIcon;
    Handle<ProgressBar> progressBar;
    Handle<SkinSwitcher> skinSwitcher;  // 0 too little, 1 can be bought, 2 full
    Handle<TimerText> timerText;
    Handle<PurchaseButton> purchaseButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Update(const StashVirodaController& stash);
    void OnBought(const StashVirodaController& stash);
};

class StashVirodaViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<Label> amountText;
    Handle<TimerText> timerText;
    Handle<SkinSwitcher> skinSwitcher;  // 1: full
    int secBetweenIdleAnimations = 120;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Wiggle();
};

void RegisterStashScreens(Types& types);

}  // namespace dawn
