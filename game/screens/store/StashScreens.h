#pragma once

#include "engine/motion/SkeletalAnimation.h"
#include "framework/audio/AudioClipConfig.h"
#include "framework/purchases/PurchaseButton.h"
#include "framework/ui/values/ProgressBar.h"
#include "framework/ui/values/TimerText.h"
#include "game/offers/StashViroda.h"
#include "game/ui/PriceButton.h"

// The piggy bank: its popup, and its button over the city.
namespace dawn {

class StashVirodaPopup : public UIElement<> {
public:
    float progressPositionForMinReward = 0.6f;  // the part of the bar from which on it can be bought
    Handle<SkeletalAnimation> pig;
    Handle<Label> subtitle;             // names the event's city that it belongs to
    Handle<SkinSwitcher> skinSwitcher;  // see EventsMode::SkinOfPlace
    Handle<SceneObject> barView;        // its skins: 0 too little, 1 can be bought, 2 full
    Handle<Label> currentAmount, minAmount, maxAmount, description, infoText;
    SpriteLoader rewardIcon;
    Handle<ProgressBar> progressBar;
    Handle<TimerText> timerText;
    Handle<PurchaseButton> purchaseButton;
    AudioClipPlayback spawnSoundNoFill, spawnSoundFillMin, spawnSoundFillMax, disappearSound, buySound;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void Update(const StashVirodaController& stash);
    void OnBought(const StashVirodaController& stash);

    bool isPigThere = false;
};

class StashVirodaViewPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<Label> amountText;
    Handle<TimerText> timerText;
    Handle<SceneObject> glow;           // shown when it is full
    Handle<SkinSwitcher> skinSwitcher;  // see EventsMode::SkinOfPlace
    int secBetweenIdleAnimations = 120;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Introduce();
    void Wiggle();
};

void RegisterStashScreens(Types& types);

}  // namespace dawn
