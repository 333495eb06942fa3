#include "game/ui/AdsButton.h"

#include "engine/base/Fields.h"
#include "framework/core/MessageService.h"
#include "framework/session/IGameCycle.h"

namespace dawn {

// What the ads know of one showing of the button. It answers the feature once, also after the button is gone.
class AdsButton::Attempt : public IRewardedAdHandler {
public:
    Attempt(std::shared_ptr<IRewardedAdHandler> handler, AdsButton& button)
        : handler(std::move(handler)), button(&button) {}

    dawn::AdSource AdSource() const override { return handler->AdSource(); }
    bool IsAvailable() const override { return handler->IsAvailable(); }
    Gain Brings() const override { return handler->Brings(); }
    bool ForceNoAds() const override { return handler->ForceNoAds(); }

    void OnSuccess() override {
        if (IsShown()) button->OnWatched();
        else Grant();
    }
    void OnFail() override {
        if (IsShown()) {
            button->SetState(State::Fail);
            button->attempt = nullptr;
        }
        if (!std::exchange(isAnswered, true)) handler->OnFail();
    }
    void Grant() {
        if (!std::exchange(isAnswered, true)) handler->OnSuccess();
    }

private:
    bool IsShown() const { return button && button->attempt.get() == this; }

    std::shared_ptr<IRewardedAdHandler> handler;
    Handle<AdsButton> button;
    bool isAnswered = false;
};

void AdsButton::OnShow(IRewardedAdHandler& handler) {
    // The showing before this one is over. What that pays may show or hide the button once more.
    const CancellationToken thisTime(showing);
    OnHide();
    if (thisTime.IsCancelled()) return;
    SetState(State::NotResolved);
    isViewStarted = false;
    attempt = std::make_shared<Attempt>(Context().GetShared<IRewardedAdHandler>(), *this);
    button->Clicks().Subscribe(showing, [this] { Tap(); });
    auto* ads = ServicesRegistry::Get<IAdsController>();
    if (handler.ForceNoAds() || !ads) {
        SetState(handler.ForceNoAds() ? State::NoAds : State::Ready);
    } else {
        ads->NoAdsStatus().Subscribe(showing, [this](bool hasNoAds) {
            const bool isOpen = state == State::NotResolved || state == State::Ready || state == State::NoAds;
            if (isOpen && !isViewStarted) SetState(hasNoAds ? State::NoAds : State::Ready);
        });
    }
    if (handler.IsAvailable()) Message::Publish(AdPopupOpenedAnalyticMessage{handler.AdSource()});
}

void AdsButton::OnHide() {
    if (state == State::Success && cumulativeAdsPanel) cumulativeAdsPanel->OnAdRewardReadyToClaim(*this, {});
    if (state == State::Success || state == State::RewardProgress) Grant();
    else attempt = nullptr;
}

void AdsButton::ShowCaption(bool isClaim, bool interactable) {
    viewAdsText->Owner().SetActive(!isClaim);
    claimText->Owner().SetActive(isClaim);
    button->SetInteractable(interactable);
}

void AdsButton::SetState(State next) {
    state = next;
    watchingVideos.Renew();
    switch (state) {
        case State::Ready: {
            ShowCaption(false, false);
            auto* provider = ServicesRegistry::Get<IRewardedAdsProvider>();
            if (!provider) break;
            provider->RewardedVideoReady().Subscribe(watchingVideos, [this](bool isReady) {
                button->SetInteractable(isReady && attempt && attempt->IsAvailable());
            });
            break;
        }
        case State::NoAds:
        case State::Success: ShowCaption(true, true); break;
        case State::Fail: ShowCaption(false, true); break;
        case State::RewardProgress: button->SetInteractable(false); break;
        case State::NotResolved:
        case State::RewardGranted: break;
    }
}

void AdsButton::Tap() {
    auto* ads = ServicesRegistry::Get<IAdsController>();
    const auto tried = attempt;
    if (!tried || !tried->IsAvailable() || !ads) return;
    if (state == State::Ready && !isViewStarted) {
        isViewStarted = ads->TryStartAdsOrGrantReward(tried);
    } else if (state == State::NoAds) {
        ads->TryStartAdsOrGrantReward(tried);
        if (state == State::Success) Claim();
    } else if (state == State::Success) {
        Claim();
    }
}

void AdsButton::OnWatched() {
    SetState(State::Success);
    // Who leaves the program without claiming has it in his last save.
    if (const auto* cycle = ServicesRegistry::Get<IGameCycle>()) {
        cycle->OnApplicationDisable().Subscribe(showing, [this, watched = attempt] {
            if (attempt == watched) OnHide();
        });
    }
    if (skipSecondClick) Claim();
}

void AdsButton::Claim() {
    if (!cumulativeAdsPanel) return Grant();
    SetState(State::RewardProgress);
    cumulativeAdsPanel->OnAdRewardReadyToClaim(*this, [this, claimed = attempt] {
        if (attempt == claimed) Grant();
        else if (claimed) claimed->Grant();
    });
}

void AdsButton::Grant() {
    SetState(State::RewardGranted);
    if (const auto granted = std::exchange(attempt, nullptr)) granted->Grant();
}

void AdsButton::Describe(Fields& fields) { FIELDS(button, viewAdsText, claimText, skipSecondClick); }

}  // namespace dawn
