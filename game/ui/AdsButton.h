#pragma once

#include "engine/canvas/Controls.h"
#include "framework/ui/UIElement.h"
#include "game/ads/RewardedAds.h"

namespace dawn {

class AdsButton;

// Counts the videos that the player has watched, and has something of its own to give for them.
class ICumulativeAdsPanel {
public:
    virtual ~ICumulativeAdsPanel() = default;
    // Shows that one more video was watched. Then it calls `callback`, if there is one.
    virtual void OnAdRewardReadyToClaim(AdsButton& button, Callback<void()> callback) = 0;
};

// Gives a reward for watching a video, or at once to players without ads:
//
//     adsButton->Show(std::make_shared<FreeChestAd>(chest));
//
// After the video the player claims the reward with a second tap. Whoever closes the screen before that, or while the
// video still runs, gets it all the same; so does who goes on to another video, which may be for the same thing. After
// one that could not be shown, the button is ready again.
class AdsButton : public UIElement<IRewardedAdHandler> {
public:
    enum class State { NotResolved, Ready, NoAds, Success, Fail, RewardProgress, RewardGranted };

    Handle<Button> button;
    Handle<Label> viewAdsText, claimText;
    bool skipSecondClick = false;
    Handle<ICumulativeAdsPanel> cumulativeAdsPanel;

    AdsButton::State CurrentState() const { return state; }
    bool IsBlocked() const { return !button->IsInteractable(); }
    void SetBlocked(bool blocked) { button->SetInteractable(!blocked); }

    void Describe(Fields& fields) override;

protected:
    void OnShow(IRewardedAdHandler& handler) override;
    void OnHide() override;

private:
    class Attempt;
    void SetState(State next);
    void ShowCaption(bool isClaim, bool interactable);
    State StateBeforeVideo() const;
    void GetReady();
    void Tap();
    void OnWatched();
    void Claim();
    void PayWhatWasWatched();
    void Grant();

    State state = State::NotResolved;
    std::shared_ptr<Attempt> attempt;  // none once the reward for the video was given
    Lifetime watchingVideos;
};

// Whether the player gets without a video what others watch one for.
bool NeedsNoVideos();
// What is written on the way to such a button: who needs no videos doesn't read that he is to watch one.
std::string VideoCaption();

}  // namespace dawn
