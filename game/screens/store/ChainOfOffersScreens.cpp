#include "game/screens/store/ChainOfOffersScreens.h"

#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- any price ----

namespace {

class PaidByAd : public IRewardedAdHandler {
public:
    PaidByAd(dawn::AdSource source, Callback<void()> onPaid, Callback<void()> onFail)
        : source(source), onPaid(std::move(onPaid)), onFail(std::move(onFail)) {}
    dawn::AdSource AdSource() const override { return source; }
    void OnSuccess() override { onPaid(); }
    void OnFail() override { onFail(); }

private:
    const dawn::AdSource source;
    const Callback<void()> onPaid, onFail;
};

}  // namespace

void AnyPricePanel::OnShow(const AnyPrice& any) {
    purchaseButton->Hide(TransitionMode::Force);
    priceButton->Hide(TransitionMode::Force);
    adsButton->Hide(TransitionMode::Force);
    freeButton->Owner().SetActive(false);
    if (auto* money = dynamic_cast<InAppPrice*>(any.price.get())) {
        purchaseButton->Show(money->purchaseConfig.Get());
        purchaseButton->button->SetInteractable(!any.isLocked);
    } else if (auto* currency = dynamic_cast<CurrencyPrice*>(any.price.get())) {
        priceButton->Show(PriceInfo(currency->price, any.onPaid).WithHelp());
        priceButton->SetBlocked(any.isLocked);
    } else if (dynamic_cast<AdPrice*>(any.price.get()) && !any.isLocked) {
        // Another video may do.
        auto tryAgain = [this, alive = CancellationToken(showing), again = Context()] {
            if (!alive.IsCancelled()) Show(again);
        };
        adsButton->Show(std::make_shared<PaidByAd>(any.adSource, any.onPaid, tryAgain));
    } else {
        freeButton->Owner().SetActive(true);
        freeButton->SetText(LocalizableText{dynamic_cast<AdPrice*>(any.price.get()) ? "{ui.watch}" : "{chain.free}"}.Localize());
        freeButton->SetInteractable(!any.isLocked);
        freeButton->Clicks().Subscribe(showing, any.onPaid);
    }
}

void AnyPricePanel::Describe(Fields& fields) {
    fields.Add("purchaseButton", purchaseButton);
    fields.Add("priceButton", priceButton);
    fields.Add("adsButton", adsButton);
    fields.Add("freeButton", freeButton);
}

// ---- one of them ----

void ChainOfOffersBlockView::OnShow(const ChainOfOffersBlockViewParams& shown) {
    const auto& block = shown.offer->Config().rewards[static_cast<size_t>(shown.index)];
    const bool isLocked = shown.index != shown.offer->CurrentBlockIndex();
    rewards->ShowAll(AsRewardInfos(block.rewards));
    additionalRewardIcon->SetActive(block.additionalReward);
    lockedState->SetActive(isLocked);
    price->Show(AnyPrice{block.price, isLocked, [offer = shown.offer, index = shown.index] {
                             if (offer->CurrentBlockIndex() == index) offer->TryBuy();
                         }});
}

void ChainOfOffersBlockView::Describe(Fields& fields) {
    fields.Add("rewards", rewards);
    fields.Add("additionalRewardIcon", additionalRewardIcon);
    fields.Add("lockedState", lockedState);
    fields.Add("price", price);
}

// ---- all of them ----

void ChainOfOffersPopup::OnShow(const ChainOfOffersPopupParams& params) {
    const auto& offer = params.offerInstance;
    const ChainOfOffersConfig& config = offer->Config();
    offer->OnShownFirstTime();
    title->SetText(config.title.Localize());
    subTitle->SetText(config.subTitle.Localize());
    bar->SetActive(config.enableAdditionalReward);
    if (config.enableAdditionalReward) rewardPanel->Show(config.additionalReward.AsRewardInfo());
    timer->SetTimer(offer->Timer());
    ShowBlocks(offer, false);
    offer->OnBuyBlock().Subscribe(showing, [this, offer] { ShowBlocks(offer, true); });
    offer->OnFinished().Subscribe(showing, [this] { Hide(); });
    Message::Publish(ChainOfferOpenMessage(config.Name(), offer->CurrentBlockIndex(), params.openPlace));
}

void ChainOfOffersPopup::ShowBlocks(const std::shared_ptr<ChainOfferInstance>& offer, bool animated) {
    std::vector<ChainOfOffersBlockViewParams> next;
    const int count = static_cast<int>(offer->Config().rewards.size());
    for (int i = offer->CurrentBlockIndex(); i < count && static_cast<int>(next.size()) < numberOfBlocks; ++i) next.push_back({offer, i});
    if (next.empty()) return;
    blocks->ShowAll(next);
    if (animated) {
        SceneObject& first = blocks->Panels()[0]->Owner();
        first.SetLocalScale({0.85f, 0.85f, 1});
        ScaleTo(&first, 1, 0.3f).SetEase(Ease::OutBack).SetTime(TimeKind::Unscaled).Play(showing);
    }
    const int all = offer->Config().NumberOfAdditionalRewards(), done = offer->AdditionalRewardProgress();
    if (all > 0) progressBar->SetValue(static_cast<float>(done) / static_cast<float>(all), animated);
    progressText->SetText(std::to_string(done) + "/" + std::to_string(all));
    rewardClaimed->SetActive(all > 0 && done == all);
}

void ChainOfOffersPopup::Describe(Fields& fields) {
    fields.Add("title", title);
    fields.Add("subTitle", subTitle);
    fields.Add("timer", timer);
    fields.Add("bar", bar);
    fields.Add("progressBar", progressBar);
    fields.Add("progressText", progressText);
    fields.Add("rewardPanel", rewardPanel);
    fields.Add("rewardClaimed", rewardClaimed);
    fields.Add("blocks", blocks);
    fields.Add("numberOfBlocks", numberOfBlocks);
}

// ---- the way to them ----

ChainOfferScope* ChainOfOffersViewPanel::GetChainOfferScope() const {
    const auto* chains = ChainOfOffersController::Current();
    return chains ? chains->MainOfferScope() : nullptr;
}

void ChainOfOffersViewPanel::OnShow() {
    ChainOfferScope* scope = GetChainOfferScope();
    if (!scope) return Owner().SetActive(false);
    button->Clicks().Subscribe(showing, [this] { ShowScreen("player_opened"); });
    auto showOnce = [this, scope] {
        if (scope->activeOffer.Get() && !scope->activeOffer.Get()->EverShown()) ShowScreen("popped_up");
    };
    scope->activeOffer.Subscribe(showing, [this, showOnce](const std::shared_ptr<ChainOfferInstance>& offer) {
        Owner().SetActive(offer != nullptr);
        timerText->SetTimer(offer ? offer->Timer() : nullptr);
        showOnce();
    });
    DelayedFrames(1, UiManager::Get().OnAfterHide().AsUnit()).Subscribe(showing, showOnce);
}

void ChainOfOffersViewPanel::ShowScreen(const std::string& place) const {
    const ChainOfferScope* scope = GetChainOfferScope();
    if (!scope || !scope->activeOffer.Get() || UiManager::Get().LockedOrPreparing()) return;
    UiManager::Get().ShowUiElement(UiElementType::ChainOfOffersPopup, ChainOfOffersPopupParams{scope->activeOffer, place},
                                   {.priority = GetAutoShowPriority(), .condition = IsPlayerFree});
}

void ChainOfOffersViewPanel::Describe(Fields& fields) {
    fields.Add("button", button);
    fields.Add("timerText", timerText);
}

void RegisterChainScreens(Types& types) {
    AddScreen<ChainOfOffersPopup>(types, UiElementType::ChainOfOffersPopup);
    AddGameViewPanel<ChainOfOffersViewPanel>(types, GameViewSide::Left);
}

}  // namespace dawn
