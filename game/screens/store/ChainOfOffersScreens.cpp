#include "game/screens/store/ChainOfOffersScreens.h"

#include "engine/canvas/Layout.h"
#include "engine/frame/Timing.h"
#include "engine/motion/SceneTweens.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "game/modes/EventsMode.h"
#include "game/offers/OfferScreenIds.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- any price ----

namespace {

class PaidByAd : public IRewardedAdHandler {
public:
    PaidByAd(dawn::AdSource source, Callback<void()> onPaid) : source(source), onPaid(std::move(onPaid)) {}
    dawn::AdSource AdSource() const override { return source; }
    void OnSuccess() override { onPaid(); }

private:
    const dawn::AdSource source;
    const Callback<void()> onPaid;
};

}  // namespace

void AnyPricePanel::OnShow(const AnyPrice& any) {
    // That pays a video that was watched, after which the panel may stand for something else already.
    const CancellationToken thisTime(showing);
    adsButton->Hide(TransitionMode::Force);
    if (thisTime.IsCancelled()) return;
    purchaseButton->Hide(TransitionMode::Force);
    priceButton->Hide(TransitionMode::Force);
    freeButton->Owner().SetActive(false);
    if (auto* money = dynamic_cast<InAppPrice*>(any.price.get())) {
        purchaseButton->Show(money->purchaseConfig.Get());
        purchaseButton->button->SetInteractable(!any.isLocked);
    } else if (auto* currency = dynamic_cast<CurrencyPrice*>(any.price.get())) {
        priceButton->Show(PriceInfo(currency->price, any.onPaid));
        priceButton->SetBlocked(any.isLocked);
    } else if (dynamic_cast<AdPrice*>(any.price.get()) && !any.isLocked) {
        adsButton->Show(std::make_shared<PaidByAd>(any.adSource, any.onPaid));
    } else {
        freeButton->Owner().SetActive(true);
        freeButton->SetText(
            LocalizableText{dynamic_cast<AdPrice*>(any.price.get()) ? "{ui.watch}" : "{chain.free}"}.Localize());
        freeButton->SetInteractable(!any.isLocked);
        freeButton->Clicks().Subscribe(showing, any.onPaid);
    }
}

void AnyPricePanel::Describe(Fields& fields) { FIELDS(purchaseButton, priceButton, adsButton, freeButton); }

// ---- one of them ----

void ChainOfOffersBlockView::OnShow(const ChainOfOffersBlockViewParams& shown) {
    const auto& block = shown.offer->Config().rewards[static_cast<size_t>(shown.index)];
    const int current = shown.offer->CurrentBlockIndex();
    Owner().SetLocalScale({1, 1, 1});
    Owner().SetLocalRotation({});
    rewards->ShowAll(AsRewardInfos(block.rewards));
    additionalRewardIcon->SetActive(block.additionalReward);
    lockedState->SetActive(shown.index > current);
    lockedState->SetLocalScale({1, 1, 1});
    arrow->SetActive(shown.index > current);
    arrow->SetLocalScale({1, 1, 1});
    price->Show(AnyPrice{block.price, shown.index != current, [offer = shown.offer, index = shown.index, &block] {
                             if (offer->CurrentBlockIndex() == index) offer->TryBuy();
                             // The chain began anew while the video ran.
                             else if (dynamic_cast<AdPrice*>(block.price.get()))
                                 GiveBought(block.rewards, *block.price);
                         }});
}

void ChainOfOffersBlockView::Describe(Fields& fields) {
    FIELDS(rewards, additionalRewardIcon, lockedState, arrow, price);
}

void ChainOfOffersRewardPopup::OnShow(IRewardInfo&) {
    rewardPanel->Show(Context());
    itemSound.Play();
}
void ChainOfOffersRewardPopup::Describe(Fields& fields) { FIELDS(rewardPanel, itemSound); }

// ---- all of them ----

void ChainOfOffersPopup::OnShow(const ChainOfOffersPopupParams& params) {
    const auto& offer = params.offerInstance;
    const ChainOfOffersConfig& config = offer->Config();
    offer->OnShownFirstTime();
    title->SetText(config.title.Localize());
    subTitle->SetText(config.subTitle.Localize());
    bar->SetActive(config.enableAdditionalReward);
    if (config.enableAdditionalReward) rewardPanel->Show(config.additionalReward.AsRewardInfo());
    timer->Follow(showing, [offer] { return offer->Timer(); });
    moving.Renew();
    moving.EndWith(showing);
    ShowBlocks(offer);
    ShowProgress(*offer, false);
    if (!blocks->Panels().empty())
        PunchScale(&blocks->Panels()[0]->Owner(), {0.03f, 0.06f, 0}, 0.6f, 5).SetTime(TimeKind::Unscaled).Play(moving);
    offer->OnBuyBlock().Subscribe(showing, [this, offer] { OnBought(offer); });
    offer->OnFinished().Subscribe(showing, [this] { Hide(); });
    Message::Publish(ChainOfferOpenMessage(config.Name(), offer->CurrentBlockIndex(), params.openPlace));
}

void ChainOfOffersPopup::ShowBlocks(const std::shared_ptr<ChainOfferInstance>& offer) {
    std::vector<ChainOfOffersBlockViewParams> next;
    const int count = static_cast<int>(offer->Config().rewards.size());
    for (int i = offer->CurrentBlockIndex(); i < count && static_cast<int>(next.size()) < numberOfBlocks; ++i)
        next.push_back({offer, i});
    if (auto* places = blocks->Owner().Get<LayoutGroup>()) places->SetEnabled(true);
    blocks->ShowAll(next);
}

void ChainOfOffersPopup::ShowProgress(const ChainOfferInstance& offer, bool animated) {
    const int all = offer.Config().NumberOfAdditionalRewards(), done = offer.AdditionalRewardProgress();
    if (all > 0) progressBar->SetValue(static_cast<float>(done) / static_cast<float>(all), animated);
    progressBarGlow->SetActive(done > 0);
    progressText->SetText(std::to_string(done) + "/" + std::to_string(all));
    rewardClaimed->SetActive(all > 0 && done == all);
}

// The first block goes, the others move up one after the other, and then the next one can be bought.
void ChainOfOffersPopup::OnBought(const std::shared_ptr<ChainOfferInstance>& offer) {
    const auto& all = offer->Config().rewards;
    const size_t current = static_cast<size_t>(offer->CurrentBlockIndex());
    const bool isMoving = !moving.IsIdle();
    moving.Renew();
    if (current >= all.size()) return;  // the popup closes
    ShowProgress(*offer, true);
    if (const auto gift = offer->TakeGift()) {
        const auto announced = [gift](UIElementBase* popup) {
            if (!popup) return gift->OnAfterClaimed();
            popup->Purges().First().Subscribe(popup->UntilDestroyed(), [gift] { gift->OnAfterClaimed(); });
        };
        UiManager::Get().ShowUiElement(UiElementInfo::Of<ChainOfOffersRewardPopup>(),
                                       offer->Config().additionalReward.AsRewardInfo(),
                                       {.force = true, .callback = announced});
    }
    const auto views = blocks->Panels();
    auto* places = blocks->Owner().Get<LayoutGroup>();
    if (isMoving || views.size() < 2 || !places) return ShowBlocks(offer);

    constexpr float goes = 0.3f, tilt = 2.5f;
    SceneObject& bought = views[0]->Owner();
    const Vector2 up{0, bought.Rect()->Size().y + places->spacing.y};
    views[0]->Show(views[0]->Context());  // nobody pays for it twice
    places->SetEnabled(false);
    Sequence steps;
    steps.Append(ScaleTo(&bought, 0, goes).SetEase(Ease::InBack));
    for (size_t i = 1; i < views.size(); ++i) {
        SceneObject& view = views[i]->Owner();
        const float start = goes + static_cast<float>(i - 1) * moveAnimationDelayTime;
        steps.Insert(0, ScaleTo(views[i]->arrow, 0, goes / 2));
        steps.Insert(start, RectTo(&view, &RectTransform::anchoredPosition, view.Rect()->anchoredPosition + up,
                                   moveAnimationTime)
                                .SetEase(Ease::OutBack));
        if (i % 2 == 0) continue;
        const float side = i / 2 % 2 == 0 ? tilt : -tilt;
        steps.Insert(start, RotateLocalTo(&view, {0, 0, side}, moveAnimationTime / 3));
        steps.Insert(start + moveAnimationTime / 3, RotateLocalTo(&view, {}, moveAnimationTime / 3));
    }
    steps.Append(ScaleTo(views[1]->lockedState, 0, 0.25f).SetEase(Ease::InBack));
    steps.AppendCallback([this, offer, before = views.size()] {
        ShowBlocks(offer);
        const auto shown = blocks->Panels();
        Sequence arrows;
        if (shown.size() == before) {
            SceneObject& isNew = shown.back()->Owner();
            isNew.SetLocalScale({0, 0, 1});
            arrows.Append(ScaleTo(&isNew, 1, 0.3f).SetEase(Ease::OutBack));
        }
        for (size_t i = 1; i < shown.size(); ++i) {
            shown[i]->arrow->SetLocalScale({0, 0, 1});
            arrows.Insert(static_cast<float>(i) * 0.07f, ScaleTo(shown[i]->arrow, 1, 0.2f).SetEase(Ease::OutBack));
        }
        arrows.SetTime(TimeKind::Unscaled).Play(showing);
    });
    steps.SetTime(TimeKind::Unscaled).Play(moving);
}

void ChainOfOffersPopup::Describe(Fields& fields) {
    FIELDS(title, subTitle, timer, bar, progressBar, progressBarGlow, progressText, rewardPanel, rewardClaimed, blocks,
           numberOfBlocks, moveAnimationTime, moveAnimationDelayTime);
}

// ---- the way to them ----

ChainOfferScope* ChainOfOffersViewPanel::GetChainOfferScope() const {
    const auto* chains = ChainOfOffersController::Current();
    return chains ? chains->MainOfferScope() : nullptr;
}

void ChainOfOffersViewPanel::OnShow() {
    ChainOfferScope* scope = GetChainOfferScope();
    if (!scope) return Owner().SetActive(false);
    skinSwitcher->ActivateSkin(EventsMode::SkinOfPlace());
    button->Clicks().Subscribe(showing, [this] { ShowScreen(); });
    scope->activeOffer.Subscribe(showing, [this, scope](const std::shared_ptr<ChainOfferInstance>& offer) {
        Owner().SetActive(offer != nullptr);
        timerText->Follow(showing, [offer] { return offer ? offer->Timer() : nullptr; });
        if (!offer || offer->EverShown()) return;
        ShowUnasked(
            offer->Config().popup, ChainOfOffersPopupParams{offer, "popped_up"},
            {
                .priority = GetAutoShowPriority(),
                .condition = [scope, offer] { return scope->activeOffer.Get() == offer && !offer->EverShown(); },
                .cancel = CancellationToken(showing),
            });
    });
}

void ChainOfOffersViewPanel::ShowScreen() const {
    const ChainOfferScope* scope = GetChainOfferScope();
    if (!scope || !scope->activeOffer.Get() || UiManager::Get().LockedOrPreparing()) return;
    UiManager::Get().ShowUiElement(scope->activeOffer.Get()->Config().popup,
                                   ChainOfOffersPopupParams{scope->activeOffer, "player_opened"},
                                   {.condition = IsPlayerFree});
}

void ChainOfOffersViewPanel::Describe(Fields& fields) { FIELDS(button, timerText, skinSwitcher); }

void RegisterChainScreens(Types& types) {
    AddScreen<ChainOfOffersPopup>(types, Screens::ChainOfOffersPopup);
    types.Add<ChainOfOffersRewardPopup>();
    AddGameViewPanel<ChainOfOffersViewPanel>(types, GameViewPlace::Token, GameViewPriorities::Offer);
}

}  // namespace dawn
