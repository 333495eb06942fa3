#pragma once

#include "framework/ui/ScreenParts.h"
#include "framework/ui/buttons/RadioButtons.h"
#include "framework/ui/values/TimerText.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/screens/events/EventInfoScreen.h"

// Where the player chooses how far out he goes, and takes home what he has earned. Most parts show a difficulty by its
// number.
namespace dawn {

inline RogueliteEventController& Run() { return *RogueliteEventController::Get(); }

// ---- what a difficulty is like ----

struct RogueliteMutatorContext {
    const RogueliteMutatorConfig* config = nullptr;  // none leaves its place empty
    bool isActive = true;
};
class RogueliteMutatorPanel : public UIElement<RogueliteMutatorContext> {
public:
    SpriteLoader icon;
    Handle<Label> title, description;
    Handle<SkinSwitcher> skin;  // 0: it doesn't hold here, 1: good, 2: bad, 3: none
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RogueliteMutatorContext& mutator) override;
};
// Shows a mutator as a small picture. A tap explains it.
class RogueliteMutatorChip : public UIElement<RogueliteMutatorContext> {
public:
    SpriteLoader icon;
    Handle<Label> title;
    Handle<BubbleInvoker> bubble;
    Handle<SkinSwitcher> skin;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RogueliteMutatorContext& mutator) override;
};
// A mutator that helps and one that doesn't, side by side. Either may be missing.
struct MutatorPair {
    RogueliteMutatorContext positive, negative;
    bool IsActive() const { return positive.isActive || negative.isActive; }
};
class UniversalMutatorPanel : public UIElement<MutatorPair> {
public:
    Handle<RogueliteMutatorPanel> positive, negative;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const MutatorPair& pair) override;
};
class RogueliteMutatorSetPanel : public UIElement<MutatorSetConfig> {
public:
    SpriteLoader setIcon;
    Handle<Label> setName, setDescription;
    Handle<PanelsLayout<UniversalMutatorPanel>> mutators;
    void Describe(Fields& fields) override;

protected:
    void OnShow(MutatorSetConfig& set) override;
};

// Lists the rules of one difficulty, and of all.
class RogueliteMutatorsScreen : public UIElement<int> {
public:
    Handle<RadioButtonsGroup> tabs;
    Handle<SceneObject> setPanel;  // says what the rules of this difficulty have in common
    SpriteLoader setIcon;
    Handle<Label> setName, setDescription;
    Handle<PanelsLayout<UniversalMutatorPanel>> activeSet;  // those of this difficulty come first
    Handle<PanelsLayout<RogueliteMutatorSetPanel>> allSets;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int difficulty) override;

private:
    void ShowPanel(int tab);
};

class RogueliteCardPanel : public UIElement<CharacterCard> {
public:
    SpriteLoader picture, faction, role;
    Handle<Label> level;
    Handle<SceneObject> guest;  // shown when the player doesn't have this hero
    Handle<SkinSwitcher> skin;  // by rarity
    void Describe(Fields& fields) override;

protected:
    void OnShow(CharacterCard& card) override;
};

class RogueliteDifficultyPanel : public UIElement<int> {
public:
    SpriteLoader icon;
    Handle<Label> label, duration;
    Handle<SkinSwitcher> saturateSkin;  // 1: it can't be played yet
    void Describe(Fields& fields) override;

protected:
    void OnShow(int difficulty) override;
};

// ---- what a difficulty brings ----

// What is in a reward for a run.
struct RogueliteRewardContent {
    std::string title;
    RewardInfos rewards;
};
class RogueliteRewardBubble : public UIElement<RogueliteRewardContent> {
public:
    Handle<Label> title;
    Handle<RewardLayout> content;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RogueliteRewardContent& reward) override;
};

struct FinalRewardContext {
    int difficulty = 0;
    FinalRewardType type = FinalRewardType::Gold;
    bool isReached = false;
};
class RogueliteFinalRewardPanel : public UIElement<FinalRewardContext>, public IPointerClickHandler {
public:
    Handle<Label> title, requirementText;
    Handle<SkinSwitcher> typeSkinSwitcher;
    Handle<SceneObject> reachedState;
    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const FinalRewardContext& context) override;
};

// Shows the milestones of a run, what was found in it, and what its end would bring.
class RogueliteDifficultyRewardsPanel : public UIElement<int> {
public:
    Handle<Label> milestoneProgress, extraRewardsLabel;
    Handle<EventInfoRewardLayout> reached;  // those that the present run has reached
    Handle<RewardLayout> rewards, extraRewards;
    Handle<SceneObject> extraPanel;
    Handle<EventMilestoneProgressLayout> milestoneProgressPanel;
    Handle<RogueliteFinalRewardPanel> finalReward;
    LocalizableText foundText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int difficulty) override;

private:
    void Refresh(int difficulty);
};

// Shows the reward that is on its way home.
class RogueliteFinalRewardProgressPanel : public UIElement<int> {
public:
    Handle<RogueliteFinalRewardPanel> finalReward;
    Handle<RewardPanel> spinnerSlot;
    Handle<Label> spinnerProduceSpeed, stateText, milestoneProgress;
    Handle<TimerText> cooldownTime;
    Handle<ProgressBar> cooldownProgress;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int difficulty) override;
};

// ---- the way to a run ----

class RogueliteDifficultyStartPanel : public UIElement<int> {
public:
    Handle<Label> hintText;
    Handle<TimerText> cooldownTime;
    Handle<ProgressBar> cooldownProgress;
    Handle<Button> startButton, continueButton, technologyButton;
    Handle<SkinSwitcher> technologySkins;  // 0: no technology is known yet
    LocalizableText lockedText, waitText, scheduledText, readyText, otherText, technologyLockedText;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int difficulty) override;

private:
    void Refresh(int difficulty);
    std::string Hint(int difficulty) const;
};

class RogueliteMapScreen : public UIElement<> {
public:
    Handle<Label> titleText;
    SpriteLoader icon;
    Handle<Button> previousButton, nextButton, infoButton, mutatorsButton;
    Handle<RogueliteDifficultyPanel> switchPanel;
    Handle<Label> setName;
    Handle<PanelsGrid<RogueliteMutatorChip>> mutators;
    Handle<PanelsGrid<RogueliteCardPanel>> cardsLayout;
    Handle<RogueliteDifficultyRewardsPanel> rewardsPanel;
    Handle<RogueliteFinalRewardProgressPanel> finalRewardProgressPanel;
    Handle<RogueliteDifficultyStartPanel> startFooter;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowAnotherDifficulty(int step);
    void UpdateView();
    void OpenWhatWaits();
    bool IsOnTop() const;
    int currentDifficulty = 0;
};

// Shows how the run goes. It stays until the player has taken what a run that is over has earned.
class RogueliteDifficultyPopup : public UIElement<int>, public IBackButtonHandler {
public:
    Handle<Button> closeButton;
    Handle<RogueliteDifficultyPanel> difficultyPanel;
    Handle<EventCycleTimerPanel> timerPanel;  // shows the days of the event
    Handle<TimerText> runTime;                // shown in their place, while there is a run
    Handle<Label> titleText, stateText;
    Handle<RogueliteFinalRewardProgressPanel> finalRewardProgressPanel;
    Handle<RogueliteDifficultyRewardsPanel> rewardsPanel;
    Handle<Button> claimButton, continueButton;
    LocalizableText title, overTitle, overText, nothingText;
    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int difficulty) override;

private:
    void UpdateState(int difficulty);
    void Claim();
};

// Tells that the run is over: the water came while the player was there, or he has built all that there was to build.
class RogueliteFinishedPopup : public EventOverPopup {
public:
    Handle<Label> titleText;
    Handle<SceneObject> winPicture;
    LocalizableText victoryTitle, victoryDes, defeatTitle, defeatDes;
    void Describe(Fields& fields) override;

protected:
    void OnShow(BaseEventController& event) override;
};

// Shows what a run was worth. The player gets it when the popup closes.
class RogueliteFinalRewardPopup : public UIElement<int> {
public:
    Handle<RewardLayout> rewards;
    Handle<Button> claimButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int newDifficulty) override;
    void OnHide() override;

private:
    int difficulty = -1;
};

}  // namespace dawn
