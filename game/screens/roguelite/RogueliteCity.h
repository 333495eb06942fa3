#pragma once

#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/screens/city/StatusPanels.h"
#include "game/screens/events/ChanceScreens.h"
#include "game/screens/events/EventCity.h"
#include "game/screens/rewards/ChestView.h"

// What the player sees in the city of a run: over it, and on its screens.
namespace dawn {

// ---- cards out of the run's chest ----

std::string RarityName(EGamblingRewardRarity rarity);
// How often each rarity comes, in whole per cent.
std::vector<int> RarityChances(const std::vector<float>& weights);

struct RarityChance {
    EGamblingRewardRarity rarity{};
    int percent = 0;
};
class CardRarityInfo : public UIElement<RarityChance> {
public:
    Handle<Label> nameText, current;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RarityChance& chance) override;
};

// Shows what a card of a rarity brings, and how often it comes.
class RogueliteGamblingTipPanel : public UIElement<RarityChance> {
public:
    Handle<Label> stars, amountText, chanceText;
    Handle<SkinSwitcher> containerSkins;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RarityChance& chance) override;
};
class RogueliteGamblingTipsPopup : public UIElement<> {
public:
    Handle<PanelsLayout<RogueliteGamblingTipPanel>> layout;
    void Describe(Fields& fields) override { FIELDS(layout); }

protected:
    void OnShow() override;
};

struct RogueliteGamblingCardParam {
    RogueliteGamblingRewardRarityInfo info;
    int index = 0;
};
// Sent up by a card: the player looks at it closely, or takes it.
struct GamblingCardTapped {
    int index;
    bool isTaken;
};
class RogueliteGamblingCard : public UIElement<RogueliteGamblingCardParam>, public IPointerClickHandler {
public:
    enum class State { Unfocused, Focused, Disabled };
    Handle<Button> pickButton;
    SpriteLoader picture;
    Handle<Label> stars, rewardLabel, currentLevelText, descriptionText;
    Handle<SceneObject> effect;  // plays as the card arrives
    Handle<SkinSwitcher> raritySkins;
    void OnPointerClick(PointerEvent&) override;
    // Lets the card fly to its place among the others. Until then it can't be seen.
    Tween FlyOutOf(const SceneObject& chest);
    void SetState(State state);
    State GetState() const { return state; }
    void Describe(Fields& fields) override;

protected:
    void OnShow(const RogueliteGamblingCardParam& card) override;

private:
    State state = State::Disabled;
};

// Draws cards, of which the player may take one. The chips are paid before anything is drawn. Whoever leaves has none.
class EventGamblingScreen : public UIElement<>, public IHierarchyHandler<GamblingCardTapped> {
public:
    Handle<Label> hintText;
    Handle<ChestView> container;
    std::vector<Handle<ChestConfig>> containers;  // by the rarity of the best card in it
    Handle<PanelsGrid<RogueliteGamblingCard>> cardLayout;
    Handle<ChipsPanel> chipsPanel;
    Handle<PriceButton> priceButton;
    Handle<Button> skipButton, tipsButton;
    Handle<Label> skillsTitle, resourcesTitle;
    Handle<PanelsGrid<CardRarityInfo>> skillRarityInfo, resourceRarityInfo;
    AudioClipPlayback tryOpeningSound, openedSound, claimSkillSound;
    LocalizableText idleText, pickText;

    // The card that a tutorial points at; none while there is no draw.
    RogueliteGamblingCard* GetTutorialCard() const;
    void OnMessage(const GamblingCardTapped& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    void OnHide() override;

private:
    void ResetGamble();
    void ShowTable();
    void Roll();
    void DealCards();
    void OpenContainer();
    void LetChoose();
    void Take(int index);

    RogueliteGamblingResult result;
    bool areCardsThere = false;
    TweenAccelerator accelerator;
    Lifetime drawing;
};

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
