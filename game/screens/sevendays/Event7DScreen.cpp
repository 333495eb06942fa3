#include "game/screens/sevendays/Event7DScreen.h"

#include "engine/frame/Timing.h"
#include "framework/scenarios/Unasked.h"
#include "framework/ui/ScreenParts.h"
#include "framework/ui/popups/Notifications.h"
#include "game/quests/QuestsUiConfig.h"
#include "game/screens/quests/QuestsScreen.h"
#include "game/sevendays/SevenDaysScreenIds.h"
#include "game/ui/GameViewPanels.h"

namespace dawn {

// ---- a day ----

void DayOfEventPanel::OnShow(const DayOfEvent& day) {
    dayText->SetText(std::to_string(day.index + 1));
    stateSwitcher->ActivateSkin(!day.isOpen ? 0 : day.isSelected ? 2 : 1);
    badge->Owner().SetActive(day.hasSomethingToTake && day.isOpen);
    button->Clicks().Subscribe(showing, [this, index = day.index] { SendHierarchy(*this, DayOfEventChosen{index}); });
}
void DayOfEventPanel::Describe(Fields& fields) { FIELDS(button, dayText, stateSwitcher, badge); }

// ---- a quest ----

void MultiplyRewardQuestPanel::OnShow(const MultiplyRewardQuest& shown) {
    const auto quest = shown.quest;
    const QuestsUiConfig& config = QuestsUiConfig::Get();
    const bool isPossible = quest->Info().CreationConditionMet();
    icon.LoadImmediate(config.GetNormalIcon(*quest));
    description->SetText(isPossible ? config.GetDescription(*quest) : config.GetLockedDescription(*quest));
    rewardLayout->ShowAll(AsRewardInfos(shown.rewards));
    quest->CurrentValue().Subscribe(showing, [this, quest](BigNumber value) {
        progressValue->SetText(Format("{0}/{1}", value, quest->RequiredValue()));
        progressBar->SetValue(quest->RequiredValue() > 0 ? (value / quest->RequiredValue()).AsFloat() : 1);
    });
    quest->State().Subscribe(showing, [this, quest, isPossible](QuestState state) {
        goButton->Owner().SetActive(state == QuestState::Active && isPossible && quest->Info().HelperAction());
        claimButton->Owner().SetActive(state == QuestState::AwaitingForClaim);
        const bool isPaid = state == QuestState::None || state == QuestState::RewardTaken;
        stateSwitcher->ActivateSkin(!isPossible ? 3 : isPaid ? 2 : static_cast<int>(state) - 1);
    });
    goButton->Clicks().Subscribe(showing, [this, quest] {
        if (IsGoToQuestBlockedTutorial()) return;
        const Callback<void()> go = quest->Info().HelperAction();
        SendHierarchy(*this, HideIntentionMessage{TransitionMode::Force});
        if (go) go();
    });
    claimButton->Clicks().Subscribe(showing, [this, quest] {
        quest->Claim(&rewardLayout->Owner());
        SendHierarchy(*this, PeriodicQuestClaimed{});
    });
}
void MultiplyRewardQuestPanel::Describe(Fields& fields) {
    FIELDS(icon, description, progressBar, progressValue, rewardLayout, goButton, claimButton, stateSwitcher);
}

// ---- a pack ----

void Event7dPackPanel::OnShow(PackConfig& pack) {
    PackController& packs = Event7DService::Get()->Packs();
    description->SetText(pack.packName.Localize());
    stateSwitcher->ActivateSkin(0);  // rewards that are made on one that was bought would get cards of their own
    rewardLayout->ShowAll(AsRewardInfos(pack.rewards));
    const CancellationToken thisTime(showing);
    price->Show(AnyPrice{.price = pack.price,
                         .onPaid = [&packs, &pack] { packs.ProcessPurchase(pack); },
                         .adSource = AdSource::Event7D});
    if (thisTime.IsCancelled()) return;  // a video was paid, and the list is filled anew
    const auto refresh = [this, &packs, &pack] {
        const int count = packs.PurchasedCount(pack);
        progress->SetText(std::to_string(count) + "/1");
        stateSwitcher->ActivateSkin(count < 1 ? 0 : 2);
        if (count > 0) price->Hide(TransitionMode::Force);
    };
    refresh();
    packs.OnPackPurchased().Subscribe(showing, refresh);
}
void Event7dPackPanel::Describe(Fields& fields) { FIELDS(description, progress, rewardLayout, price, stateSwitcher); }

// ---- the screen ----

// Whoever plays on past its end still finds all there.
static void ShowTimeLeft(Lifetime& showing, TimerText& text) {
    NowAndEvery(1, TimeKind::Unscaled).Subscribe(showing, [&text] {
        const TimeSpan left = Event7DService::Get()->GetTimeLeft();
        text.Owner().SetActive(left > TimeSpan());
        text.SetTime(left);
    });
}

void Event7DScreen::OnShow() {
    auto* event = Event7DService::Get();
    if (!event) return Hide();
    selectedDay = event->GetEventDayIndex();
    event->SetShow();
    event->OnSomethingToTakeChanged().Subscribe(showing, [this] { NameTabs(); });
    event->Packs().OnPackPurchased().Subscribe(showing, [this] { UpdateView(); });
    tabs->OnRadioButtonSelected().Subscribe(showing, [this](int tab) {
        selectedTab = tab;
        UpdateView();
    });
    progressPanel->Show(event->Milestones());
    ShowTimeLeft(showing, *eventTimeLeftText);
    NameTabs();
    UpdateView();
    NowAndEvery(1, TimeKind::Unscaled).Subscribe(showing, [this, event, day = event->GetEventDayIndex()]() mutable {
        // Midnight opens another one.
        const int today = event->GetEventDayIndex();
        if (std::exchange(day, today) == today) return;
        NameTabs();
        UpdateView();
    });
}

void Event7DScreen::NameTabs() {
    const auto* event = Event7DService::Get();
    const int today = event->GetEventDayIndex();
    tabs->SetCaptions(
        {LocalizableText{"{sevenDays.quests}"}.Localize(), LocalizableText{"{sevenDays.packs}"}.Localize()});
    tabs->SetBadges({event->Quests().GetAwaitingForTheClaim(today) > 0, event->Packs().GetFreePackCount(today) > 0});
    tabs->SetActiveButton(selectedTab);
}

void Event7DScreen::UpdateView() {
    const auto* event = Event7DService::Get();
    const bool areQuests = selectedTab == 0;
    std::vector<DayOfEvent> all;
    for (int day = 0; day < event->GetRewardDaysCount(); ++day) {
        const auto& ofDay = event->Quests().OfDay(day);
        const bool isQuestDone = std::ranges::any_of(
            ofDay, [](const auto& one) { return one.quest->State() == QuestState::AwaitingForClaim; });
        const bool isPackFree = event->Packs().GetFreePackCount(day) > event->Packs().GetFreePackCount(day - 1);
        all.push_back(
            {day, day <= event->GetEventDayIndex(), day == selectedDay, areQuests ? isQuestDone : isPackFree});
    }
    days->ShowAll(all);
    quests->Owner().SetActive(areQuests);
    packs->Owner().SetActive(!areQuests);
    if (areQuests) quests->ShowAll(QuestsOfDay());
    else packs->ShowAll(PacksOfDay());
}

// What can be claimed first, then what there is to do, what is paid, and what is not possible yet.
std::vector<MultiplyRewardQuest> Event7DScreen::QuestsOfDay() const {
    std::vector<MultiplyRewardQuest> all = Event7DService::Get()->Quests().OfDay(selectedDay);
    std::ranges::stable_sort(all, {}, [](const MultiplyRewardQuest& one) {
        const QuestState state = one.quest->State();
        if (!one.quest->Info().CreationConditionMet()) return 3;
        return state == QuestState::AwaitingForClaim ? 0 : state == QuestState::Active ? 1 : 2;
    });
    return all;
}

std::vector<PackConfig*> Event7DScreen::PacksOfDay() const {
    const auto* event = Event7DService::Get();
    std::vector<PackConfig*> all;
    if (selectedDay >= static_cast<int>(event->PacksConfig().size())) return all;
    for (const auto& pack : event->PacksConfig()[static_cast<size_t>(selectedDay)]->packs) all.push_back(pack.Get());
    std::ranges::stable_sort(all, {},
                             [event](const PackConfig* pack) { return event->Packs().PurchasedCount(*pack) > 0; });
    return all;
}

void Event7DScreen::OnMessage(const DayOfEventChosen& day) {
    if (day.index > Event7DService::Get()->GetEventDayIndex()) return ShowWarning(dayNotOpenText.Localize());
    selectedDay = day.index;
    UpdateView();
}

void Event7DScreen::Describe(Fields& fields) {
    FIELDS(eventTimeLeftText, progressPanel, tabs, days, quests, packs, dayNotOpenText);
}

// ---- the way to it ----

void Event7dPanel::OnShow() {
    const auto* event = Event7DService::Get();
    if (!event) return Owner().SetActive(false);
    ScreenButton::OnShow();
    event->EventStatus().Subscribe(showing, [this] { Refresh(); });
    ShowTimeLeft(showing, *timerText);
    ShowUnasked(Screens::Event7dScreen, {},
                {
                    .priority = UiPriorities::Highest,
                    .condition = [this, event] { return Owner().IsActiveSelf() && !event->IsShowToday(); },
                    .cancel = CancellationToken(showing),
                });
}
void Event7dPanel::Describe(Fields& fields) {
    ScreenButton::Describe(fields);
    FIELDS(timerText);
}

void Event7dIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    const auto* event = Event7DService::Get();
    if (!event) return tell(false);
    const auto ask = [event, tell] { tell(event->IsEventRunning() && event->HasSomethingToTake()); };
    ask();
    event->OnSomethingToTakeChanged().Subscribe(showing, ask);
}

void RegisterSevenDaysScreens(Types& types) {
    types.Add<Event7dIndicator>();
    AddScreen<Event7DScreen>(types, Screens::Event7dScreen);
    AddGameViewPanel<Event7dPanel>(types, GameViewPlace::Token, GameViewPriorities::Event);
}

}  // namespace dawn
