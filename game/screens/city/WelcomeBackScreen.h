#pragma once

#include "engine/canvas/Controls.h"
#include "framework/presentation/DecorPreview.h"
#include "framework/ui/GiveWay.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/lists/PanelsLayout.h"
#include "framework/ui/values/ProgressBar.h"
#include "game/city/AbsenceNews.h"
#include "game/city/CenterController.h"
#include "game/screens/city/PremiumAdvPanel.h"
#include "game/screens/city/WorthDoing.h"
#include "game/screens/rewards/RewardPanel.h"

namespace dawn {

// What a city earned of one currency while the player was away. Less than nothing for what it used up.
struct OfflineIncome {
    Currency type;
    BigNumber amount;
};
class OfflineResourcePanel : public UIElement<OfflineIncome> {
public:
    Handle<Image> icon;
    Handle<Label> positiveValue, negativeValue;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const OfflineIncome& income) override;

private:
    SpriteLoader iconLoader;
};

// Shows how much of an absence counted. The end is left free for what the premium subscription would add.
class OfflineProgressBar : public ProgressBar {
public:
    float notSubscribedProgressMax = 0.7f, subscribedProgressMax = 1;  // how far it can fill
    // Has to be called before the bar is filled.
    void SetSubscribed(bool isSubscribed);
    void Describe(Fields& fields) override;

protected:
    float ConvertToRange(float value) const override { return value * most; }

private:
    Handle<SceneObject> rest;
    float most = 1;
};

class NewsFace : public UIElement<SpriteSource> {
public:
    SpriteLoader picture;
    void Describe(Fields& fields) override { FIELDS(picture); }

protected:
    void OnShow(const SpriteSource& face) override { picture.LoadImmediate(face); }
};
class NewsRewardPanel : public RewardPanel {};
class NewsPanel : public UIElement<AbsenceNews> {
public:
    Handle<PanelsLayout<NewsFace>> who;
    Handle<Label> what;
    Handle<PanelsLayout<NewsRewardPanel>> brings;
    void Describe(Fields& fields) override { FIELDS(who, what, brings); }

protected:
    void OnShow(const AbsenceNews& news) override;
};

// Tells the same news to somebody who was there all the time.
class NewsPopup : public UIElement<> {
public:
    Handle<PanelsLayout<NewsPanel>> newsLayout;
    Handle<Button> okButton;
    void Describe(Fields& fields) override { FIELDS(newsLayout, okButton); }

protected:
    void OnShow() override;
    void OnHide() override;

private:
    std::vector<AbsenceNews> news;
};

// Stands before a city that was left alone for long: what it earned meanwhile, how it fared, and what can be done now.
class WelcomeBackScreen : public UIElement<CenterController>,
                          public IBackButtonHandler,
                          public IGroundScreen,
                          public IHierarchyHandler<WorthDoingChosen> {
public:
    Handle<Image> heroPortrait;
    Handle<TargetImage> billboard;  // the place as it looks today
    Handle<Label> offlineTime, offlineTimeDescription, offlineLimit;
    Handle<OfflineProgressBar> offlineProgress;
    Handle<PanelsLayout<OfflineResourcePanel>> resources;
    Handle<SceneObject> worked, noResourcesLabel;  // the heading of the resources, or what stands there instead
    Handle<PanelsLayout<NewsPanel>> newsLayout;
    Handle<Label> populationValue, fakeEscapedAgents, fakeDiedAgents;
    Handle<PremiumAdvPanel> advPanel;  // says that the subscription makes longer absences count
    Handle<Label> worthText;
    Handle<PanelsLayout<WorthDoingPanel>> worthDoing;
    Handle<Button> continueButton;
    LocalizableText offlineLimitText, offlineTimeNotCappedText, offlineTimeCappedText, offlineTimeSeveralText;

    // Pays what was earned, and opens the city.
    void Continue(Callback<void()> then = {});
    void LetThrough(Callback<void()> then) override { Continue(std::move(then)); }
    void OnMessage(const WorthDoingChosen& chosen) override { Continue(chosen.go); }
    void Describe(Fields& fields) override;

protected:
    void OnWake() override;
    void OnShow(CenterController& center) override;
    // The back key does the same, as there is no way back from here.
    void OnBackButton() override { Continue(); }

private:
    void ShowPlace(const CenterController& center);
    void Refresh(CenterOfflineController& offline);
    void LeaveRoomForTheHero();
    void ShowTimes(const CenterOfflineController& offline);
    SpriteLoader portraitLoader;
    std::vector<AbsenceNews> news;
};

// The times are in minutes.
struct BackOnlineAnalyticMessage : IEverywhereAnalyticsMessage {
    BackOnlineAnalyticMessage(float awaySeconds, float limitSeconds)
        : Offline(static_cast<int>(awaySeconds) / 60), MaxOffline(static_cast<int>(limitSeconds) / 60) {}
    std::string Id() const override { return "back_online"; }
    void FillInParameters(EventParameters& parameters) const override;
    const int Offline, MaxOffline;
};

}  // namespace dawn
