/*
 * Shows a stash that fills with a resource until it can be bought, as a popup with an animated pig
 * and as a button that opens it. Both read StashVirodaController and redraw on its OnChanged. The
 * flag isPigThere carries the popup's state: it is set when the pig comes and cleared when it
 * breaks or leaves, and it decides who closes the popup and whether the pig walks off. The button
 * can also bring up the popup by itself through Introduce.
 */
#include "game/screens/store/StashScreens.h"

#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/localization/Tokens.h"
#include "framework/scenarios/Unasked.h"
#include "game/city/CenterController.h"
#include "game/offers/OfferScreenIds.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

void StashVirodaPopup::OnShow() {
    auto* stash = StashVirodaController::Current();
    // Hiding this early plays nothing, because isPigThere is still false.
    if (!stash || !stash->CurrentOffer()) return Hide();
    const auto* event = EventsMode::Get()->CurrentEvent();
    subtitle->Owner().SetActive(event != nullptr);
    if (event)
        subtitle->SetText(
            ICenter::Current()->CenterEntity().GetStaticComponent<CenterCommonSettings>()->name.Localize());
    skinSwitcher->ActivateSkin(EventsMode::SkinOfPlace());
    const int fill = stash->IsFull() ? 2 : stash->CanBuyCurrentOffer() ? 1 : 0;
    // Subscribed before Play, so that no event of the first animation is missed. The fill is
    // copied, so the sound matches the animation chosen here even if the stash changes meanwhile.
    pig->Events().Subscribe(showing, [this, fill] {
        (fill == 2 ? spawnSoundFillMax : fill == 1 ? spawnSoundFillMin : spawnSoundNoFill).Play();
    });
    pig->Play(fill == 2 ? "ComesFull" : fill == 1 ? "ComesHeavy" : "ComesHungry");
    pig->Queue("Idle", true);
    // Must be set before the subscription to OnChanged below, whose first call comes at once and
    // may already have to hide the popup.
    isPigThere = true;
    timerText->Follow(showing, [stash] { return stash->DeathTimer(); });
    stash->OnFinishBuy().Subscribe(showing, [this, stash] { OnBought(*stash); });
    stash->OnChanged().StartWith({}).Subscribe(showing, [this, stash] {
        // If the offer is gone after a purchase, isPigThere is false and the popup stays open;
        // OnBought closes it when the pig has broken.
        if (stash->CurrentOffer()) Update(*stash);
        else if (isPigThere) Hide();
    });
}

// The pig goes with its popup, unless it was broken.
void StashVirodaPopup::OnHide() {
    if (!std::exchange(isPigThere, false)) return;
    pig->Play("Goes");
    disappearSound.Play();
}

// Needs a current offer; the caller checks that there is one.
void StashVirodaPopup::Update(const StashVirodaController& stash) {
    const StashVirodaConfig& offer = *stash.CurrentOffer();
    const BigNumber now = stash.AmountOfResources(), least = offer.minThresholdForPurchase,
                    most = offer.maxThresholdForPurchase;
    rewardIcon.LoadImmediate(Icon(offer.resourcesType));
    currentAmount->SetText(now.ToString());
    minAmount->SetText(LocalizableText{"{stash.from}"}.Localize({Tokens::Amount(least.ToString())}));
    maxAmount->SetText(LocalizableText{"{stash.upTo}"}.Localize({Tokens::Amount(most.ToString())}));
    const float p = progressPositionForMinReward;
    // The bar has two parts that meet at p. With p = 0.6, a least of 100 and a most of 500, an
    // amount of 50 gives 0.3, 100 gives 0.6 and 300 gives 0.6 + 0.4 * 0.5 = 0.8. The most has to
    // be above the least.
    progressBar->SetValue(now < least ? p * (now / least).AsFloat()
                                      : p + (1 - p) * ((now - least) / (most - least)).AsFloat());
    barView->GetOrAdd<SkinSwitcher>().ActivateSkin(stash.IsFull() ? 2 : stash.CanBuyCurrentOffer() ? 1 : 0);
    description->SetText(
        stash.IsFull()
            ? offer.letsSaveDescription.Localize({Tokens::Amount(now.ToString())})
            : (stash.CanBuyCurrentOffer() ? offer.letsOpenDescription : offer.contributeDescription).Localize());
    infoText->SetText(offer.infoDescription1.Localize({Tokens::Amount(offer.amountOfResourcesForAction.ToString())}));
    purchaseButton->Show(offer.purchaseConfig.Get());
    purchaseButton->button->SetInteractable(stash.CanBuyCurrentOffer());
}

// What was in it is booked already. It is seen as it was until the pig is broken, and then it flies.
void StashVirodaPopup::OnBought(const StashVirodaController& stash) {
    // Cleared first, so that neither a change of the stash nor OnHide treats the pig as one that
    // is still whole.
    isPigThere = false;
    purchaseButton->button->SetInteractable(false);
    pig->Play("Breaks");
    buySound.Play();
    // Read now and copied into the callback, as the stash may hold another amount or no offer by
    // the time the animation ends.
    const SingleCurrencyInstance bought(stash.CurrentOffer()->resourcesType, stash.AmountOfResources());
    After(pig->Duration(), TimeKind::Unscaled).Subscribe(showing, [this, bought] {
        // Published before Hide, while the pig that the reward flies from is still on show.
        Message::Publish(RewardsClaimedMessage(&pig->Owner(), {ClaimedSkinOf(bought)}));
        Hide();
    });
}

void StashVirodaPopup::Describe(Fields& fields) {
    FIELDS(progressPositionForMinReward, subtitle, pig, rewardIcon, currentAmount, progressBar, minAmount, maxAmount,
           description, infoText, timerText, purchaseButton, skinSwitcher, barView, spawnSoundNoFill, spawnSoundFillMin,
           spawnSoundFillMax, disappearSound, buySound);
}

void StashVirodaViewPanel::OnShow() {
    auto* stash = StashVirodaController::Current();
    if (!stash) return Owner().SetActive(false);
    button->Clicks().Subscribe(showing, [] { UiManager::Get().ShowUiElement(Screens::StashVirodaPopup); });
    skinSwitcher->ActivateSkin(EventsMode::SkinOfPlace());
    // Set before the subscription below, whose first call then finds the button as it should be
    // and doesn't take it for one that has just appeared.
    Owner().SetActive(stash->NeedShowButton());
    Every(secBetweenIdleAnimations).Subscribe(showing, [this] { Wiggle(); });
    // Makes up for a popup that was held back earlier, which the check for a new appearance below
    // wouldn't notice.
    if (stash->NeedShowButton() && WasHeldBack(Screens::StashVirodaPopup)) Introduce();
    stash->OnChanged().StartWith({}).Subscribe(showing, [this, stash] {
        const bool wasThere = Owner().IsActiveSelf();
        Owner().SetActive(stash->NeedShowButton());
        amountText->SetText(stash->AmountOfResources().ToString());
        timerText->Follow(showing, [stash] { return stash->DeathTimer(); });
        // Without a timer its text shows the amount instead. This comes after Follow, so that the
        // amount is what remains.
        if (!stash->DeathTimer()) timerText->SetText(amountText->Text());
        glow->SetActive(stash->IsFull());
        // Only a change from absent to present introduces the stash, not each change of the
        // amount.
        if (!wasThere && stash->NeedShowButton()) Introduce();
    });
}
// Shows the player, the first time that it is there, what it is and where it is found from now on.
void StashVirodaViewPanel::Introduce() {
    // The condition looks the controller up again, since the popup may have to wait and the stash
    // may be gone by then. Hiding the button cancels the request.
    ShowUnasked(
        Screens::StashVirodaPopup, {},
        {
            .priority = UiPriorities::Offer,
            .condition =
                [] { return StashVirodaController::Current() && StashVirodaController::Current()->NeedShowButton(); },
            .cancel = CancellationToken(showing),
        });
    // When the popup closes, the button wiggles once to draw the eye to it. First ends the
    // subscription after that one match, so later closings don't set it off again.
    UiManager::Get()
        .OnAfterHide()
        .First(
            [](const Handle<UIElementBase>& hidden) { return hidden && hidden->Type() == Screens::StashVirodaPopup; })
        .Subscribe(showing, [this] { Wiggle(); });
}
void StashVirodaViewPanel::Wiggle() {
    // Runs on unscaled time, so it also plays while the game is paused or slowed.
    PunchScale(&Owner(), {0.2f, 0.2f, 0}, 0.8f, 6).SetTime(TimeKind::Unscaled).Play(showing);
}
void StashVirodaViewPanel::Describe(Fields& fields) {
    FIELDS(button, amountText, timerText, glow, skinSwitcher, secBetweenIdleAnimations);
}

void RegisterStashScreens(Types& types) {
    AddScreen<StashVirodaPopup>(types, Screens::StashVirodaPopup);
    AddGameViewPanel<StashVirodaViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Offer);
}

}  // namespace dawn
