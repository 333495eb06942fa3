#pragma once

#include "framework/ui/values/TimerText.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/Storehouse.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/city/ScreenButton.h"
#include "game/screens/events/EventInfoScreen.h"
#include "game/screens/store/AdsOfferScreens.h"
#include "game/screens/store/CumulativeAdsPanel.h"
#include "game/screens/store/OfferPanels.h"
#include "game/ui/AdsButton.h"
#include "game/ui/PriceButton.h"
#include "game/ui/ResourcePanels.h"

// What the player sees in the city of an event: over it, and behind its storehouse.
namespace dawn {

// Shows the player's place among his rivals. A tap leads to them once he has reached a milestone, and else tells so.
class LeaderboardInfoPanel : public UIElement<> {
public:
    Handle<Button> button;
    Handle<Label> position;
    Handle<SkinSwitcher> skin;  // 1: he has not reached a milestone yet
    LocalizableText bubbleText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void OpenTable() const;
};

// Shows the next milestone, its reward, the time that is left and the player's place.
class EventGameViewProgressPanel : public UIElement<> {
public:
    Handle<ProgressBar> objectiveProgress;
    Handle<Label> objectiveRequirement;
    Handle<LeaderboardInfoPanel> leaderboardInfo;
    Handle<Image> objectiveIcon;
    SpriteLoader rewardIcon;
    Handle<Label> rewardAmount;
    Handle<SceneObject> rewardsEarnedCheckmark;  // shown when all are reached
    Handle<Label> timeLeft;
    Handle<Button> button;
    Handle<SceneObject> alertIndicator;  // shown when a milestone's reward can be taken
    LocalizableText allCompletedText;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    // Whether this panel is for the loaded event. The run has another one.
    virtual bool CanBeShown() const;
    virtual std::string GetRequirementTextFormat(BigNumber amount, BigNumber requirement) const;
    virtual void OpenProgress() const;

private:
    void ShowProgress();
    SpriteLoader objectiveLoader;
};

// Leads back to where the player lives.
class EventHomeButton : public UIElement<> {
public:
    Handle<Button> button;
    Handle<Image> icon;
    Handle<Label> text;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// The base of buttons that open screens of the event's city.
class EventScreenButton : public ScreenButton {
protected:
    void OnShow() override;
};
class EventSkillsButton : public EventScreenButton {
protected:
    void OnShow() override;
};
// Opens the store where the event's own things lie.
class EventStoreButton : public EventScreenButton {
protected:
    void OnTap() override;
};
class EventGamblingButton : public EventScreenButton {
protected:
    void OnShow() override;
};

// These three tell that a skill can be paid, that a game can be played, and that there are chips for nothing.
class EventSkillResourceIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};
class EventChipMechanicIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};
class FreeChipsIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

// ---- skills ----

// Pays for something that is learnt or opened with the first tap, and gets better with each later one.
class EventSkillUpgradeButton : public PriceButton {
public:
    LocalizableText unlockTitle, upgradeTitle;
    void ShowFor(bool isUpgrade, PriceInfo price);
    void ShowFor(SkillController& skill);  // hides at the skill's highest level
    void Describe(Fields& fields) override;
};

class EventSkillPanel : public UIElement<int> {
public:
    SpriteLoader icon;
    Handle<Label> nameText, level, description;
    Handle<EventSkillUpgradeButton> upgradeButton;
    Handle<SkinSwitcher> skin;  // 0 locked, 1 unlocked
    void Describe(Fields& fields) override;

protected:
    void OnShow(int index) override;

private:
    void Refresh(SkillController& skill);
};
class EventSkillsScreen : public UIElement<> {
public:
    Handle<Label> aboutText;
    Handle<OfferAdditionalPlacement> offer;
    Handle<PanelsLayout<EventSkillPanel>> panels;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// ---- the store ----

// Sells chips, stars or books in the event's part of the store.
class EventOfferPanel : public UIElement<EventOfferType> {
public:
    Handle<RewardPanel> reward;
    Handle<Label> titleText, limitText;
    Handle<TimerText> timerLeft;
    Handle<Button> openButton;  // has their price on it
    Appearance priceButton, freeButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(EventOfferType type) override;

private:
    void Refresh(EventOfferType type);
};

// Asks before the player takes chips, stars or books: for nothing, for gems or for a video.
class StoreCurrencyPopup : public UIElement<EventOfferType> {
public:
    Handle<CumulativeAdsPanel> cumulativeAdsPanel;
    Handle<NoAdsSubscriptionOfferPanel> subscriptionPanel;
    Handle<RewardPanel> rewardPanel;
    Handle<Button> freeButton;
    Handle<PriceButton> priceButton;
    Handle<AdsButton> adsButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(EventOfferType type) override;

private:
    void Purchase(EventOfferType type);
};

// ---- the storehouse ----

class GatePanel : public UIElement<StorehouseGate> {
public:
    SpriteLoader icon, incomeIcon;
    Handle<Label> nameText, resourceAmount, sizeText, incomeText;
    Handle<BubbleInvoker> incomeBubbleInvoker;
    Handle<Toggle> toggle;
    Handle<EventSkillUpgradeButton> upgradeButton;
    Handle<SkinSwitcher> skin;  // 0 locked, 1 open
    void Describe(Fields& fields) override;

protected:
    void OnShow(StorehouseGate& gate) override;

private:
    void Refresh(StorehouseGate& gate);
};
class StorehouseScreen : public UIElement<StorehouseModuleController>, public IQuestHelper {
public:
    SpriteLoader picture;
    Handle<Label> trucksText;
    Handle<PriceButton> truckButton;
    Handle<PanelsLayout<GatePanel>> gates;
    void ShowHelper(QuestContext context) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(StorehouseModuleController& storehouse) override;
};

}  // namespace dawn
