/*
 * Fills the drifter list, the popup of the one who trades, and the smaller panels both use. The
 * popup picks one of three exchange panels by the type of the drifter's exchange, then waits for a
 * DrifterExchangeMessage about him. Its rewards are kept in two fields until they are shown, at
 * once or when the wheel has stopped, and a timed sequence then closes the popup. Opening takes an
 * interaction lock on the drifter and hiding gives it back, so OnShow and OnHide must stay a pair.
 */
#include "game/screens/drifters/DrifterScreens.h"

#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/drifters/DrifterCenter.h"
#include "game/drifters/DrifterScreenIds.h"
#include "game/screens/drifters/DriftersCarousel.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

// ---- friendship ----

void DrifterRelationshipPanel::OnShow(DrifterController& drifter) {
    const DrifterRelationship& relationship = drifter.Relationship();
    // The counts are copies, so a trade made while the panel is open does not move the bar until
    // IncreaseByOne is called. They must be set before IsProgressVisible is asked, because it
    // reads required.
    completed = relationship.ExchangesCompleted();
    required = relationship.ExchangesRequired();
    levelText->SetText(std::to_string(relationship.CurrentLevel()));
    levelText->Owner().SetActive(relationship.IsAvailable());
    finalLevelState->Owner().SetActive(relationship.IsAvailable() && relationship.IsFinalLevel());
    progressText->Owner().SetActive(IsProgressVisible());
    const auto next = relationship.RewardForUp();
    reward->Owner().SetActive(next != nullptr);
    if (next) reward->Show(next);
    // With nothing required there is no fraction to show: the bar is then full for an available
    // relationship and empty for one that is not.
    if (IsProgressVisible()) Refresh(false);
    else progressBar->SetValue(relationship.IsAvailable() ? 1 : 0);
}

void DrifterRelationshipPanel::IncreaseByOne() {
    if (!IsProgressVisible()) return;
    ++completed;
    Refresh(true);
}

void DrifterRelationshipPanel::Refresh(bool animated) {
    progressText->SetText(Format("{0}/{1}", completed, required));
    // The casts matter: 2 of 5 gives 0.4 here, while integer division would give 0. Both callers
    // check IsProgressVisible first, so required is above 0.
    progressBar->SetValue(static_cast<float>(completed) / static_cast<float>(required), animated);
}

void DrifterRelationshipPanel::Describe(Fields& fields) {
    FIELDS(levelText, progressBar, progressText, reward, finalLevelState);
}

// ---- what they may bring ----

void DrifterRewardTip::OnShow(const DrifterRewardTipData& tip) {
    icon.LoadImmediate(tip.sprite);
    title->SetText(tip.title);
    // The chance is a fraction, so 0.25 becomes 25 before the percent sign is added.
    chance->SetText(UIHelper::FormatFloat(tip.chance * 100, "#.#") + "%");
    bubbleInvoker->Show(ResourceBubble(tip.resourceSkin.get()));
}
void DrifterRewardTip::Describe(Fields& fields) { FIELDS(icon, title, chance, bubbleInvoker); }

void DrifterRewardSetPanel::OnShow(const DrifterRewardSetData& set) {
    if (auto* image = As<Behaviour>(legendIcon.image.Get())) image->Owner().SetActive(!set.priceIcon.IsEmpty());
    if (!set.priceIcon.IsEmpty()) legendIcon.LoadImmediate(set.priceIcon);
    legendText->SetText(set.priceText);
    rewards->ShowAll(set.tips);
}
void DrifterRewardSetPanel::Describe(Fields& fields) { FIELDS(legendIcon, legendText, rewards); }

void DrifterTipsInvoker::OnShow(DrifterController& drifter) {
    // A drifter who never appeared gets no button even when his rewards are known, which keeps
    // them a secret until he is met.
    Owner().SetActive(drifter.EverAppeared() && !drifter.Exchange().RewardsData().empty());
    button->Clicks().Subscribe(showing, [shown = Handle<DrifterController>(&drifter)] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<DrifterRewardTipsPopup>(), shown, {.force = true});
    });
}

// ---- all of them ----

void DrifterPanel::OnShow(DrifterController& drifter) {
    const bool isKnown = drifter.EverAppeared(), isHere = drifter.IsReadyForExchange();
    const DrifterConfig& config = drifter.Config();
    picture.LoadImmediate(config.picture);
    title->SetText(isKnown ? config.drifterName.Localize() : LocalizableText{"{drifters.unknown}"}.Localize());
    description->SetText(isKnown ? config.description.Localize()
                                 : LocalizableText{"{drifters.unknown.about}"}.Localize());
    relationshipPanel->Owner().SetActive(isKnown);
    if (isKnown) relationshipPanel->Show(&drifter);
    tipsInvoker->Show(&drifter);
    tradeButton->Owner().SetActive(isHere);
    tradeButton->Clicks().Subscribe(showing, [shown = Handle<DrifterController>(&drifter)] {
        // The panel may have been shown long before the click, so the drifter is checked again: he
        // may have left since.
        if (!shown || !shown->IsReadyForExchange()) return;
        UiManager::Get().HideUiElement(Screens::DrifterScreen);
        shown->StartInteraction();
    });
    // Being here is tested first, so skin 0 wins whether or not he counts as known.
    skinSwitcher->ActivateSkin(isHere ? 0 : isKnown ? 1 : 2);
}

void DrifterPanel::Describe(Fields& fields) {
    FIELDS(picture, title, description, relationshipPanel, tipsInvoker, tradeButton, skinSwitcher);
}

void DrifterScreen::OnShow() {
    if (!DrifterMechanic::Get()) return;
    layout->ShowAll(DrifterMechanic::Get()->DisplayedDrifters());
    Message::Receive<DrifterStatusMessage>().Subscribe(showing, [this](const DrifterStatusMessage& message) {
        for (DrifterPanel* panel : layout->Panels()) {
            // Showing the panel again reads everything anew, the skin and the trade button
            // included, and leaves the panels of other drifters alone.
            if (panel->Context() == Value(message.drifter)) panel->Show(message.drifter);
        }
    });
}

// ---- one who is here ----

void DrifterPopup::OnShow(DrifterController& shown) {
    // This leaves before the drifter is stored and locked, so there is no lock for OnHide to give
    // back.
    if (shown.Status() == DrifterCenterStatus::NotPresent) return Hide();  // he has nothing with him
    drifter = &shown;
    shown.SetInteractionLock(true);
    title->SetText(shown.Config().drifterName.Localize());
    picture.LoadImmediate(shown.Config().picture);
    phraseText->SetText(shown.Config().RandomGreetings());
    relationshipPanel->Show(&shown);
    tipsInvoker->Show(&shown);

    // At most one of the three casts is expected to succeed, and its panel is made active before
    // it is shown. The trade panel gets the drifter and not the exchange, because it also asks him
    // whether ads are available. An exchange of another type throws.
    const auto exchange = shown.SharedExchange();
    const auto free = As<FreeDrifterExchange>(exchange);
    const auto wheel = As<RouletteDrifterExchange>(exchange);
    const bool isTrade = As<TradeDrifterExchange>(exchange) != nullptr;
    freePanel->Owner().SetActive(free != nullptr);
    tradePanel->Owner().SetActive(isTrade);
    roulettePanel->Owner().SetActive(wheel != nullptr);
    if (free) freePanel->Show(free);
    else if (wheel) roulettePanel->Show(wheel);
    else if (isTrade) tradePanel->Show(&shown);
    else throw ArgumentOutOfRange("exchange");

    Message::Receive<DrifterExchangeMessage>().Subscribe(showing,
                                                         [this, &shown](const DrifterExchangeMessage& message) {
                                                             if (message.Drifter != &shown) return;
                                                             // The rewards are stored before the wheel is asked
                                                             // about. If it is spinning they wait in the fields
                                                             // until OnStopped calls ShowRewards; a present or a
                                                             // trade goes on at once.
                                                             exchangeReward = message.ExchangeReward;
                                                             relationshipReward = message.RelationshipReward;
                                                             if (!roulettePanel->IsHideBlocked()) ShowRewards();
                                                         });
    roulettePanel->OnStopped().Subscribe(showing, [this] { ShowRewards(); });
}

void DrifterPopup::ShowRewards() {
    SceneObject* from = freePanel->IsShowing()    ? &freePanel->reward->Owner()
                        : tradePanel->IsShowing() ? tradePanel->ExchangeTarget()
                                                  : roulettePanel->ExchangeTarget();
    // Taking the reward out of the field first keeps OnHide from showing it a second time. The
    // object passed along belongs to the panel that is showing, with the wheel as the last choice.
    if (const auto shown = std::exchange(exchangeReward, nullptr)) shown->OnAfterClaimed(from);
    rewardSound.Play();

    // With the default times, a trade that moves the progress and brings a relationship reward
    // closes after 1 + 0.6 + 0.6 = 2.2 seconds. Without both it closes after 1 second.
    Sequence closing;
    closing.AppendInterval(relationshipStartIncreasingDelay);
    if (relationshipPanel->IsProgressVisible()) {
        closing.AppendCallback([this] { relationshipPanel->IncreaseByOne(); });
        closing.AppendInterval(relationshipIncreaseTime);
    }
    if (relationshipReward) {
        // The reward stays in its field until this callback runs, so a popup closed earlier still
        // finds it in OnHide.
        closing.AppendCallback([this] {
            std::exchange(relationshipReward, nullptr)->OnAfterClaimed(&relationshipPanel->reward->Owner());
            rewardSound.Play();
        });
        closing.AppendInterval(relationshipIncreaseTime);
    }
    closing.AppendCallback([this] { Hide(); });
    closing.SetTime(TimeKind::Unscaled).Play(showing);
}

void DrifterPopup::OnMessage(const HideIntentionMessage& message) {
    // A spinning wheel refuses to be closed. The back button comes through here too, so it obeys
    // the same rule.
    if (!roulettePanel->IsHideBlocked()) Hide(message.mode);
}

void DrifterPopup::OnHide() {
    // The panels are hidden while the drifter is still locked. Closing the trade panel can still
    // make a trade for a video that was watched, and that path asks whether he is present.
    tradePanel->Hide();
    roulettePanel->Hide();
    freePanel->Hide();
    // Shows what there was no time to show.
    for (auto* reward : {&exchangeReward, &relationshipReward}) {
        if (const auto missed = std::exchange(*reward, nullptr)) missed->OnAfterClaimed();
    }
    // Released last, and just when OnShow got as far as taking the lock. Emptying the handle keeps
    // a second hide from releasing it again.
    if (const auto left = std::exchange(drifter, nullptr)) left->SetInteractionLock(false);
}

void DrifterPopup::Describe(Fields& fields) {
    FIELDS(title, picture, phraseText, freePanel, tradePanel, roulettePanel, relationshipPanel, tipsInvoker,
           rewardSound);
}

void RegisterDrifterScreens(Types& types) {
    AddScreen<DrifterScreen>(types, Screens::DrifterScreen);
    AddScreen<DrifterPopup>(types, Screens::DrifterPopup);
    RegisterDriftersCarousel(types);
}

}  // namespace dawn
