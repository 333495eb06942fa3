/*
 * Declares the panels and screens of the arena, from the run and its rewards to the store. The
 * type given to UIElement is what OnShow receives: a controller for a whole screen, an index or an
 * offer for a panel in a list. A tapped UnitRewardPanel answers with UnitOfferChosen, which
 * travels up to the selector screen. Handles, pictures and texts are named in the Describe of
 * their class, and a new one belongs there too.
 */
#pragma once

#include "framework/ui/GiveWay.h"
#include "framework/ui/popups/Confirmation.h"
#include "framework/ui/values/TimerText.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/quests/QuestHelper.h"
#include "game/screens/battles/BattlePanels.h"
#include "game/screens/rewards/RewardPanel.h"
#include "game/ui/PriceButton.h"

namespace dawn {

// One stage of the run, by its index, and what only this stage has to give.
class StageInfoPanel : public UIElement<int> {
public:
    Handle<SkinSwitcher> skin;  // 0 ahead, 1 current, 2 passed
    // Empty for a stage without a unique reward.
    SpriteLoader rewardIcon;
    Handle<Label> number;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int index) override;
};

// Counts down the last seconds: 3, 2, 1.
class AdventureTimerPanel : public UIElement<int> {
public:
    Handle<Label> countText;
    // Takes the place of the number when the count reaches zero.
    LocalizableText fight;
    void Describe(Fields& fields) override;

protected:
    void OnShow(int seconds) override;
};

// The selection panel is shown only before a run and the health bars only during one, both by the
// state of AdventureMode.
class AdventureViewScreen : public UIElement<AdventureController>, public IBackButtonHandler, public IGroundScreen {
public:
    Handle<Label> stageLabel;
    // Pattern for stageLabel; takes the current stage number and the number of stages.
    LocalizableText stage;
    Handle<PanelsLayout<StageInfoPanel>> stages;
    Handle<SceneObject> health;  // of both sides, in a run
    Handle<ProgressBar> playerHealth, enemyHealth;
    Handle<CharacterSelectorPanel> selectionPanel;
    Handle<AdventureTimerPanel> timerPanel;
    Handle<Button> closeButton;

    // Gives null for an index that has no card.
    BattlerCardPanel* GetCardPanel(int index) const { return selectionPanel->GetCardPanel(index); }
    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(AdventureController& controller) override;
    void OnHide() override;
};

// Somebody who wants to join the player's units.
struct UnitOffer {
    // Shared ownership, so an offer keeps its unit alive for as long as the offer exists.
    std::shared_ptr<BattlerUnitInfo> unit;
    // Place among the selector's Options.
    int index;
};
class UnitRewardPanel : public UIElement<UnitOffer>, public IPointerClickHandler {
public:
    Handle<SkinSwitcher> skin;  // by rarity
    SpriteLoader picture;
    Handle<Label> name, power, skill;
    // Switched by the selector screen, as only one of the panels may be marked.
    Handle<SceneObject> selected;

    void OnPointerClick(PointerEvent&) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const UnitOffer& offer) override;
};
// Sent up the hierarchy by a tapped UnitRewardPanel.
struct UnitOfferChosen {
    int index;
};

// A tap only marks an offer and may be changed by another; nothing reaches the selector until
// confirmButton is clicked.
class UnitRewardSelectorScreen : public UIElement<UnitRewardSelector>,
                                 public IHierarchyHandler<UnitOfferChosen>,
                                 public IBackButtonHandler,
                                 public IGroundScreen {
public:
    Handle<PanelsLayout<BattlerCardPanel>> units;
    Handle<PanelsLayout<UnitRewardPanel>> options;
    Handle<Button> confirmButton;
    StylizableConfirmationContext exitConfirmation;

    void OnMessage(const UnitOfferChosen& chosen) override { Select(chosen.index); }
    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(UnitRewardSelector& selector) override;

private:
    void Select(int index);
    // -1 while nobody is chosen; from 0 up the confirm button can be clicked.
    int selectedOption = -1;
};

// Shows at the end of a run all that it has brought.
class AdventureRewardsPopup : public UIElement<>, public IBackButtonHandler, public IGroundScreen {
public:
    Handle<SceneObject> completedPicture;
    Handle<Label> finishedLabel;
    // Two wordings for finishedLabel, each given the current stage number.
    LocalizableText completed, died;
    Handle<RewardLayout> rewards;
    Handle<Button> homeButton;

    // The home button and the autopilot take this way out as well.
    void OnBackButton() override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

// One thing of the arena's store, by its index.
class ExchangePanel : public UIElement<int> {
public:
    Handle<RewardPanel> reward;
    Handle<Label> nameText, limitText;
    // Pattern for limitText; takes the number of exchanges left.
    LocalizableText limit;
    Handle<PriceButton> button;
    Handle<SkinSwitcher> skin;  // by rarity
    void Describe(Fields& fields) override;

protected:
    void OnShow(int index) override;
};
class ArenaStoreScreen : public UIElement<> {
public:
    Handle<TimerText> timerText;
    // The word class declares the type on the spot, so this header can do without the one that
    // defines it.
    Handle<class CurrencyInfoPanel> tickets;
    Handle<PanelsGrid<ExchangePanel>> exchangeLayout;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
