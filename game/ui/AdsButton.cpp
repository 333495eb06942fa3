/*
 * Runs a rewarded video from the tap to the payment. GetReady wraps the feature's handler in a
 * fresh Attempt, Tap hands that to the ads controller, and the answer comes back through OnSuccess
 * or OnFail. A watched video leaves the button in Success until Claim, or until PayWhatWasWatched
 * when the button is hidden, the game quits or another button is tapped. Handlers may show or hide
 * the button in the middle of a call, so the code compares attempts to tell whether it still deals
 * with the same showing.
 */
#include "game/ui/AdsButton.h"

#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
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

    // While shown, this only moves the button to Success and leaves the attempt unanswered, so
    // that the claim can still pay. Otherwise nobody is left to tap, and it pays at once.
    void OnSuccess() override {
        if (IsShown()) button->OnWatched();
        else Grant();
    }
    void OnFail() override {
        if (std::exchange(isAnswered, true)) return;
        if (IsShown()) button->SetState(State::Fail);
        handler->OnFail();
        // Asked again, because the handler may have hidden the button or shown it anew, and a
        // newer attempt must not be replaced.
        if (IsShown()) button->GetReady();
    }
    void Grant() {
        if (std::exchange(isAnswered, true)) return;
        handler->OnSuccess();
        Message::Publish(AdRewardClaimedMessage{});
    }

private:
    // A living button is not enough: after a new showing it holds another attempt, and late
    // answers to the old one must leave its state alone.
    bool IsShown() const { return button && button->attempt.get() == this; }

    std::shared_ptr<IRewardedAdHandler> handler;
    Handle<AdsButton> button;
    bool isAnswered = false;
};

// Holds the attempt whose reward waits for its second tap. There is never another.
struct UnclaimedVideo {
    Handle<AdsButton> button;
};

void AdsButton::OnShow(IRewardedAdHandler& handler) {
    // The showing before this one is over. What that pays may show or hide the button once more.
    const CancellationToken thisTime(showing);
    OnHide();
    if (thisTime.IsCancelled()) return;
    button->Clicks().Subscribe(showing, [this] { Tap(); });
    GetReady();
    if (const auto* ads = ServicesRegistry::Get<IAdsController>()) {
        ads->NoAdsStatus().Changes().Subscribe(showing, [this] {
            // Only the states before a video follow the change. Resetting Success would lose the
            // claim that is still to come.
            if (state == State::Ready || state == State::NoAds) SetState(StateBeforeVideo());
        });
    }
    if (handler.IsAvailable()) Message::Publish(AdPopupOpenedAnalyticMessage{handler.AdSource()});
}

bool NeedsNoVideos() {
    const auto* ads = ServicesRegistry::Get<IAdsController>();
    return ads && ads->NoAdsStatus();
}

std::string VideoCaption() { return LocalizableText{NeedsNoVideos() ? "{ui.claim}" : "{ui.watch}"}.Localize(); }

// Needs an attempt, so GetReady creates one first.
AdsButton::State AdsButton::StateBeforeVideo() const {
    return attempt->ForceNoAds() || NeedsNoVideos() ? State::NoAds : State::Ready;
}

void AdsButton::GetReady() {
    attempt = std::make_shared<Attempt>(Context().GetShared<IRewardedAdHandler>(), *this);
    SetState(StateBeforeVideo());
}

void AdsButton::OnHide() {
    if (state == State::Success || state == State::RewardProgress) PayWhatWasWatched();  // and may be shown once more
    else attempt = nullptr;
}

void AdsButton::PayWhatWasWatched() {
    // In RewardProgress the panel has already been told by Claim, so only Success tells it here.
    // The state is read again afterwards, as the panel may have changed it.
    if (state == State::Success && cumulativeAdsPanel) cumulativeAdsPanel->OnAdRewardReadyToClaim(*this, {});
    if (state == State::Success || state == State::RewardProgress) Grant();
}

void AdsButton::ShowCaption(bool isClaim, bool interactable) {
    viewAdsText->Owner().SetActive(!isClaim);
    claimText->Owner().SetActive(isClaim);
    button->SetInteractable(interactable);
}

void AdsButton::SetState(State next) {
    state = next;
    // Ends the subscription made in Ready, which could otherwise switch the button on or off in a
    // later state.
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
    if (state == State::Success) return Claim();
    auto* ads = ServicesRegistry::Get<IAdsController>();
    const auto tried = attempt;
    if (!tried || !ads || (state != State::Ready && state != State::NoAds)) return;
    // Paying for the other video can use up what this button offers or show it anew, hence the
    // check that follows.
    if (const auto other = Frame::Get().Own<UnclaimedVideo>().button) other->PayWhatWasWatched();
    if (attempt != tried || !tried->IsAvailable()) return;  // it was for the same
    // Read before the start, since the answer may arrive within the call and change the state.
    // With skipSecondClick the reward is then already claimed, and the state is no longer Success.
    const bool needsNoVideo = state == State::NoAds;
    ads->TryStartAdsOrGrantReward(tried);
    if (needsNoVideo && state == State::Success) Claim();
}

void AdsButton::OnWatched() {
    SetState(State::Success);
    Frame::Get().Own<UnclaimedVideo>().button = this;
    if (const auto* cycle = ServicesRegistry::Get<IGameCycle>())
        cycle->OnApplicationQuit().Subscribe(showing, [this] { PayWhatWasWatched(); });
    if (skipSecondClick) Claim();
}

void AdsButton::Claim() {
    if (!cumulativeAdsPanel) return Grant();
    SetState(State::RewardProgress);
    // The panel may call back after the button has moved on. The captured attempt then gets paid
    // directly, and its isAnswered flag stops a second payment.
    cumulativeAdsPanel->OnAdRewardReadyToClaim(*this, [this, claimed = attempt] {
        if (attempt == claimed) Grant();
        else if (claimed) claimed->Grant();
    });
}

void AdsButton::Grant() {
    SetState(State::RewardGranted);
    // The attempt is taken out before the handler runs, so one that a new showing sets meanwhile
    // stays in place.
    if (const auto granted = std::exchange(attempt, nullptr)) granted->Grant();
}

void AdsButton::Describe(Fields& fields) { FIELDS(button, viewAdsText, claimText, skipSecondClick); }

}  // namespace dawn
