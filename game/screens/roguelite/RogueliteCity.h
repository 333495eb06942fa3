#pragma once

#include "game/roguelite/RogueliteEvent.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/events/EventCity.h"

// What the player sees in the city of a run: over it, and on its screens.
namespace dawn {

// ---- milestones ----

struct RogueliteMilestonePanelModel {
    std::shared_ptr<MilestoneController> milestone;
    BigNumber next;  // what the milestone after this one asks for
    FinalRewardType type = FinalRewardType::Bronze;
    bool isCurrent = false;  // the city's income lies between this milestone and the next one
};
class RogueliteMilestonePanel : public UIElement<RogueliteMilestonePanelModel> {
public:
    Handle<Label> ordinalNumber, progressText, currentProgressText;
    Handle<ProgressBar> progressBar;
    Handle<RewardPanel> reward;
    Handle<Button> claimButton;
    Handle<SkinSwitcher> typeSkin;
    Handle<SkinSwitcher> rewardSkin;  // 0 to come, 1 reached, 2 taken
    Handle<SceneObject> takenState;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RogueliteMilestonePanelModel& model) override;
};

class RogueliteFinalRewardPanel;
struct FinalRewardContext;

class EventRogueliteMilestonesScreen : public UIElement<> {
public:
    Handle<TimerText> timeLeft;
    Handle<Label> incomeText;
    Handle<PanelsGrid<RogueliteFinalRewardPanel>> finalRewards;
    Handle<PanelsLayout<RogueliteMilestonePanel>> milestonesLayout;
    Handle<ProgressBar> startProgressBar, endProgressBar;  // up to the first milestone, and past the last one
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void Refresh();
};

// ---- skills ----

struct RunSkill {
    SpriteSource icon;
    std::string name, level, description;
    int look = 0;                      // 0: not known yet, 1: a skill, 2: a good rule, 3: a bad one
    SkillController* skill = nullptr;  // none for a rule
};
class EventRogueliteSkillPanel : public UIElement<RunSkill> {
public:
    SpriteLoader icon;
    Handle<Label> label, level, description;
    Handle<EventSkillUpgradeButton> upgradeButton;
    Handle<SkinSwitcher> cardSkin;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RunSkill& skill) override;
};
class RogueliteSkillStorePanel : public UIElement<int> {
public:
    Handle<RewardPanel> reward;
    Handle<Label> nameText, limitText;
    Handle<PriceButton> buyButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int index) override;
};
class EventRogueliteSkillsScreen : public UIElement<> {
public:
    Handle<Label> skillCount, noSkillText, mutatorsTitle, storeTitle;
    Handle<PanelsLayout<EventRogueliteSkillPanel>> mutatorLayout, skillLayout;
    Handle<CurrencyInfoPanel> storeMoney;
    Handle<PanelsGrid<RogueliteSkillStorePanel>> store;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;

private:
    void ShowSkills(const IEventSkillController& skills);
};

// ---- over the city ----

class RogueliteGameViewProgressPanel : public EventGameViewProgressPanel {
public:
    Handle<SkinSwitcher> tierSkinSwitcher;  // by what the run has earned so far
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    bool CanBeShown() const override { return ICenter::IsRoguelite(); }
    std::string GetRequirementTextFormat(BigNumber amount, BigNumber requirement) const override;
    void OpenProgress() const override;
};

// Shows what there is of a resource, and whether it grows.
class RogueliteResourceGameViewPanel : public UIElement<Currency> {
public:
    SpriteLoader icon;
    Handle<Label> amount, balanceText;
    Handle<SkinSwitcher> consumptionSkin;  // 0 less and less, 1 more
    void Describe(Fields& fields) override;

protected:
    void OnShow(Currency currency) override;
};
// Shows the best resources that the city makes, and the one for buildings.
class RogueliteResourcesPanel : public UIElement<> {
public:
    Handle<PanelsLayout<RogueliteResourceGameViewPanel>> resources;
    void Describe(Fields& fields) override { FIELDS(resources); }

protected:
    void OnShow() override;
};

// Shows the rules of the run.
class GameViewMutatorSetPanel : public ScreenButton {
protected:
    void OnShow() override;
    void OnTap() override;
};
class RogueliteTechnologiesButton : public ScreenButton {};

// These tell that something can be learnt, and that what a run was worth has arrived.
class TechnologyButtonIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};
class RogueliteFinalRewardIndicator : public AttentionIndicator {
    void Follow(Lifetime& showing, Callback<void(bool)> tell) const override;
};

}  // namespace dawn
