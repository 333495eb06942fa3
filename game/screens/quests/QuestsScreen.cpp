/*
 * Shows the city's active quests with their progress and puts the next quest in place of each
 * claimed one after a pause. A QuestClaimedMessage starts that cycle: OnClaimed hides the panel
 * and reserves its next quest, KeepRoomOf holds the space, and ShowNext brings the panel back at
 * the end of the row. The panels' Quest fields are the shared record of what is taken, and NextFor
 * reads them to avoid showing a quest twice. The flag isShowingClaim lasts from a claim until
 * TellOfAllCompleted, which asks for the reward if all is done. A scenario trigger listens to the
 * message that QuestPanel publishes when it shows a quest.
 */
#include "game/screens/quests/QuestsScreen.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/frame/Frame.h"
#include "framework/scenarios/ScenarioStep.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "game/effects/RewardFlight.h"
#include "game/events/EventScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/quests/QuestLists.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/quests/QuestsUiConfig.h"
#include "game/resources/CurrencyProviders.h"
#include "game/screens/quests/PeriodicQuestScreen.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckScreenIds.h"
#include "game/ui/GameViewPanels.h"
#include "game/ui/ResourcePanels.h"

namespace dawn {

bool IsGoToQuestBlockedTutorial() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // Without a tutorial service nothing is blocked. A running scenario blocks the way only if it
    // restricts activation as well.
    return tutorial && tutorial->IsAnyScenarioActive() && tutorial->IsActivationRestricted();
}

// ---- one quest ----

void QuestPanel::OnWake() {
    smallLoader.image = smallIcon.Get();
    normalLoader.image = normalIcon.Get();
    // These subscriptions last until the panel is destroyed, not just while it shows, so both
    // handlers have to cope with an empty Quest.
    goButton->Clicks().Subscribe(UntilDestroyed(), [this] { OnGoButton(); });
    claimButton->Clicks().Subscribe(UntilDestroyed(), [this] {
        // The local copy keeps the quest alive during Claim, since OnClaimed replaces the field
        // when it hears of a claim.
        if (const auto claimed = Quest) claimed->Claim();
    });
}

void QuestPanel::OnShow(dawn::Quest& quest) {
    Quest = quest.shared_from_this();
    // QuestShownTrigger waits for this message and compares the quest's info with its own.
    Message::Publish(QuestShownMessage{Quest});
    const QuestsUiConfig& config = QuestsUiConfig::Get();
    smallLoader.Load(config.GetCategoryIcon(quest));
    // ShowPreview both fills the image and tells whether there was something to fill it with. The
    // normal icon is loaded only when there was not.
    const bool hasPreview = quest.Info().ShowPreview(*previewIcon);
    previewIcon->Owner().SetActive(hasPreview);
    normalIcon->Owner().SetActive(!hasPreview);
    if (!hasPreview) normalLoader.LoadImmediate(config.GetNormalIcon(quest));
    description->SetText(config.GetDescription(quest));
    rewardPanel->Show(quest.Info().reward.AsRewardInfo());
    const bool isSurprise = dynamic_cast<const HiddenListQuestProvider*>(&quest.Parent());
    // The mark for Gears needs a truck, a city that is not completed, and a quest that does not
    // come from a hidden list.
    gearsReward->SetActive(CenterTravelTruckController::Current() && !isSurprise && !ICenter::Current()->IsCompleted());

    quest.CurrentValue().Subscribe(showing, [this, &quest](BigNumber value) {
        const BigNumber required = quest.RequiredValue();
        progressValue->SetText(Format("{0}/{1}", WholePieces(value), required));
        progressBar->SetValue((value / required).AsFloat());
    });
    quest.State().Subscribe(showing, [this, &quest](QuestState state) {
        goButton->Owner().SetActive(state == QuestState::Active && quest.Info().HelperAction());
        claimButton->Owner().SetActive(state == QuestState::AwaitingForClaim);
        skin->ActivateSkin(state == QuestState::AwaitingForClaim ? 1 : 0);
    });
}

void QuestPanel::OnHide() {
    rewardPanel->Hide();
    // Empties the place for NextFor. Whoever reserves a quest for a hidden panel must set the
    // field after Hide, as OnClaimed does.
    Quest = nullptr;
}

void QuestPanel::OnGoButton() {
    if (!Quest) return;
    // Taken before the screen closes: hiding QuestsScreen hides its panels too, and OnHide then
    // sets Quest to null.
    const Callback<void()> go = Quest->Info().HelperAction();
    UiManager& ui = UiManager::Get();
    ui.HideUiElement(Screens::Quests);
    // While a tutorial blocks the way, the quests screen is closed but the event screens stay and
    // the action is dropped.
    if (IsGoToQuestBlockedTutorial()) return;
    ui.HideUiElement(Screens::EventBlackjackScreen);
    ui.HideUiElement(Screens::EventRouletteScreen);
    if (go) go();
}

void QuestPanel::Describe(Fields& fields) {
    FIELDS(smallIcon, normalIcon, previewIcon, description, progressBar, progressValue, gearsReward, rewardPanel,
           goButton, claimButton, skin);
}

// ---- the city ----

void QuestsCenterPanel::OnShow(CenterController& center) {
    auto* truck = CenterTravelTruckController::Current();
    if (!truck) return Owner().SetActive(false);
    const QuestSystem& quests = QuestsController::Current()->Quests();
    nameText->SetText(center.Name());
    const float progress = quests.Progress();
    // A first show passes a start 0.2 below the progress, but not below 0: for 0.5 it is 0.3, for
    // 0.1 it is 0. A repeated show, such as the one after a claim, passes -1 instead.
    questsProgress->SetValue(progress, true, IsShowing() ? -1 : std::max(0.0f, progress - 0.2f));
    questsProgressValues->SetText(Format("{0}/{1}", quests.Completed(), quests.Total()));

    const GigaQuest& bonus = quests.GigaQuest();
    // Once the bonus quests are all completed there is no reward left to name, so the panel is
    // hidden and its text emptied.
    const auto reward = bonus.Completed() < bonus.Total() ? bonus.CurrentRewardInfo() : nullptr;
    if (reward) bonusPanel->Show(reward);
    else bonusPanel->Hide(TransitionMode::Force);
    bonusText->SetText(reward ? Format("{0}/{1}", bonus.Completed(), bonus.Total()) : "");

    Data(Currency::Gears)->Amount().Subscribe(showing, [this, truck](BigNumber gears) {
        gearsProgressText->SetText(
            ICenter::Current()->IsCompleted() ? "" : Format("{0}/{1}", gears, truck->NextUpgradeCost()));
        truckButtonSkin->ActivateSkin(truck->CanUpgrade() ? 1 : 0);
    });
    truckButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().HideUiElement(Screens::Quests);  // it would stand before the truck
        UiManager::Get().ShowUiElement(Screens::TravelTruckScreen, {}, {.force = true});
    });
    FlyRewardsTo(showing, TargetType::Gears, truckButton->Owner());
}

void QuestsCenterPanel::Describe(Fields& fields) {
    FIELDS(nameText, questsProgress, questsProgressValues, bonusPanel, bonusText, truckButton, gearsProgressText,
           truckButtonSkin);
}

// ---- all of it ----

void QuestsScreen::Describe(Fields& fields) {
    FIELDS(questsCenterPanel);
    // NextFor serves one quest to a panel, so the layout has to bring at least as many panels as
    // quests can be active.
    FIELD(questPanels, AtLeast(QuestSystem::MaxActiveQuests));
    FIELDS(questsNotCompletedState, questsCompletedState, questHideTime);
}

void QuestsScreen::OnWake() {
    // ShowNext changes the order of the vector, so each panel remembers its first place.
    // OrderPanels sorts by it, and the choice of a quest gets it as well.
    for (size_t i = 0; i < questPanels.size(); ++i) questPanels[i]->Index = static_cast<int>(i);
}

void QuestsScreen::OnShow() {
    TellOfAllCompleted();
    // Closing the screen between a claim and ShowNext cancels the delayed call, and a panel
    // without a next quest keeps its placeholder. Both leave rooms that have to go before the
    // panels return.
    FreeRooms();
    auto* center = As<CenterController>(ICenter::Current());
    if (!center || !QuestsController::Current()) return;
    // The exchange stores the new city and compares the old one. The first show finds -1 and
    // sorts; opening the same city again keeps the order that the claims have left.
    if (std::exchange(lastLoadedCenter, center->UniqueID()) != center->UniqueID()) OrderPanels();
    questsCenterPanel->Show(center);
    if (QuestsController::Current()->Quests().AllQuestsCompleted()) return ShowAllCompleted();

    questsNotCompletedState->SetActive(true);
    questsCompletedState->Owner().SetActive(false);
    Message::Receive<QuestClaimedMessage>().Subscribe(
        showing, [this](const QuestClaimedMessage& message) { OnClaimed(message.quest); });
    // All fields are emptied first, because NextFor would take quests from the last showing as
    // taken. Then each Show fills its own field, which keeps that quest from the panels after it.
    for (const auto& panel : questPanels) panel->Quest = nullptr;
    for (const auto& panel : questPanels) {
        if (const auto quest = NextFor(*panel)) panel->Show(quest);
        else panel->Hide(TransitionMode::Force);
    }
}

void QuestsScreen::OnHide() {
    TellOfAllCompleted();
    questsCenterPanel->Hide();
    for (const auto& panel : questPanels) panel->Hide();
}

void QuestsScreen::OrderPanels() {
    std::ranges::stable_sort(questPanels, {}, [](const auto& panel) { return panel->Index; });
    // Moving the panels to the front one after another leaves the last of them foremost, so the
    // scene has the same order as the vector.
    for (const auto& panel : questPanels) panel->Owner().MoveToFront();
}

// Finds the next quest for this panel, but none that another one shows.
std::shared_ptr<Quest> QuestsScreen::NextFor(const QuestPanel& panel) const {
    Quests except;
    // The panel's own quest is in the list too, so its field must be empty if the same quest may
    // be chosen again. Empty panels add null entries.
    for (const auto& other : questPanels) except.push_back(other->Quest);
    return QuestsController::Current()->Quests().GetMostPriorityQuest(panel.Index, except);
}

void QuestsScreen::OnClaimed(const std::shared_ptr<Quest>& quest) {
    // Shows the same city again to bring its counts and bonus up to date, also when no panel holds
    // the claimed quest.
    questsCenterPanel->Show(questsCenterPanel->Context());
    const auto found = std::ranges::find_if(questPanels, [&](const auto& panel) { return panel->Quest == quest; });
    if (found == questPanels.end()) return;
    // This refers to the panel itself and not to its slot in the vector, so the delayed call still
    // finds it after other claims have changed the order.
    QuestPanel& panel = **found;
    // Must come before Hide, which changes the panel's active state: the size is taken while the
    // panel still stands.
    KeepRoomOf(panel);
    panel.Hide(TransitionMode::Inner3);
    panel.Quest = NextFor(panel);  // it is taken from now on
    isShowingClaim = true;
    // Bound to the showing, so a closed screen brings no late panel. Two quick claims run side by
    // side, each with its own delay, room and reserved quest.
    Frame::Get().After(showing, questHideTime, [this, &panel] { ShowNext(panel); });
}

void QuestsScreen::KeepRoomOf(QuestPanel& panel) {
    // The size is stored now, but the placeholder is made at the next change of the active state.
    // It then takes the panel's place among its siblings, with that size as its least, so the
    // layout does not close up.
    panel.Owner().ActiveChanges().First().Subscribe(showing, [this, &panel, size = panel.Owner().Rect()->Size()] {
        SceneObject& room = SceneObject::Create("room", panel.Owner().Parent());
        room.MakeRect();
        room.Add<LayoutElement>().least = size;
        room.SetSiblingIndex(panel.Owner().SiblingIndex());
        rooms[&panel] = &room;
    });
}

void QuestsScreen::FreeRooms() {
    for (const auto& [panel, room] : std::exchange(rooms, {})) Destroy(room);
}

void QuestsScreen::ShowNext(QuestPanel& panel) {
    std::erase(questPanels, &panel);
    questPanels.push_back(&panel);
    panel.Owner().MoveToFront();
    // The lookup adds an empty entry if the panel has no room, and then there is nothing to do. A
    // panel with a next quest takes the space back itself; otherwise the room moves to the end and
    // goes on filling the window.
    if (const Handle<SceneObject> room = rooms[&panel]) {
        if (panel.Quest) Destroy(room);
        else room->MoveToFront();
    }
    if (QuestsController::Current()->Quests().AllQuestsCompleted()) {
        // Comes here because the last claim has now been on view for its full time. The flag is
        // used up, so closing the screen later does not ask for the reward a second time.
        TellOfAllCompleted();
        ShowAllCompleted();
    } else if (panel.Quest) {
        panel.Show(panel.Quest, TransitionMode::Inner4);
    } else {
        panel.Hide(TransitionMode::Force);
    }
}

void QuestsScreen::ShowAllCompleted() {
    FreeRooms();
    questsNotCompletedState->SetActive(false);
    questsCompletedState->Owner().SetActive(true);
    const VirodaMode* cities = VirodaMode::Get();
    // The text that sends the player on needs a truck and a city that can be completed now. In any
    // other case it is the one for staying.
    const bool isTimeToGo = CenterTravelTruckController::Current() && cities && cities->CanCompleteCurrentCenter();
    questsCompletedState->SetKey(isTimeToGo ? "{quests.allDone}" : "{quests.allDoneStay}");
    for (const auto& panel : questPanels) panel->Hide(TransitionMode::Force);
}

// Tells that all quests are done, after the last claim and also when the screen closes before it has shown that.
void QuestsScreen::TellOfAllCompleted() {
    auto quests = QuestsController::Current();
    // The exchange clears the flag whatever the other conditions say. Calls from OnShow, OnHide
    // and ShowNext can therefore follow each other, and one claim leads to at most one request.
    if (std::exchange(isShowingClaim, false) && quests && quests->Quests().AllQuestsCompleted())
        quests->TryGrantReward();
}

namespace {

// Fires when the player has seen the quest.
struct QuestShownTrigger : ScenarioTrigger {
    void Describe(Fields& fields) override { FIELD(quest, Required()); }
    void OnEnable(Entity*) override {
        // Without a quest, or with one already completed, there is no showing to wait for, so the
        // scenario goes on at once.
        if (!quest || QuestsController::Current()->Quests().IsCompleted(*quest)) return InvokeOnTrigger();
        Message::Receive<QuestShownMessage>().Subscribe(enabled, [this](const QuestShownMessage& message) {
            // Compares the address of the info, so it is the quest's definition that must match
            // and not one particular Quest object.
            if (&message.quest->Info() == quest.Get()) InvokeOnTrigger();
        });
    }
    Handle<const QuestInfo> quest;
};

}  // namespace

void RegisterQuestsScreens(Types& types) {
    types.Add<PeriodicQuestRewardBubble>();
    types.Add<QuestShownTrigger>();
    AddScreen<QuestsScreen>(types, Screens::Quests);
    AddScreen<PeriodicQuestScreen>(types, Screens::DailyQuestsScreen);
    AddGameViewPanel<DailyTasksPanel>(types, GameViewPlace::Token, GameViewPriorities::Feature + 10);
}

}  // namespace dawn
