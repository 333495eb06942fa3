#pragma once

#include "engine/motion/Tween.h"
#include "framework/audio/AudioClipConfig.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/screens/events/ChanceScreens.h"
#include "game/screens/rewards/ChestView.h"

// Cards out of the run's chest, of which the player takes one.
namespace dawn {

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

}  // namespace dawn
