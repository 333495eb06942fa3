/*
 * Lists the quests of the day and of the week on two tabs, with a row of boxes that their coins
 * open, and counts for the city button what waits there. The screen passes one of the two services
 * to its quests panel, which in turn shows the boxes and the sorted quests. The panels subscribe
 * to their models with the showing scope, so the subscriptions go with the display. A claim
 * travels up the hierarchy as PeriodicQuestClaimed, and the list then sorts itself anew. Tabs,
 * badges and captions share one order: service 0 is the day and service 1 the week.
 */
#include "game/screens/quests/PeriodicQuestScreen.h"

#include "framework/ui/ScreenParts.h"
#include "framework/ui/UiManager.h"
#include "game/effects/RewardFlight.h"
#include "game/quests/QuestScreenIds.h"
#include "game/quests/QuestsUiConfig.h"
#include "game/screens/quests/QuestsScreen.h"
#include "game/sevendays/Event7D.h"
#include "game/ui/Pointer.h"
#include "game/ui/Triumph.h"

namespace dawn {

int DailyTasksPanel::AwaitingForClaim() const {
    int waiting = 0;
    for (const PeriodicQuestsService* service : AllPeriodicQuests())
        waiting += service->AwaitingForClaim() + service->UnclaimedRewards();
    return waiting;
}

void DailyTasksPanel::OnShow() {
    QuestsButton::OnShow();
    // IsOfUse depends on whether the event runs, so a change of its status has to bring a refresh.
    // Without the event service the answer stays true and there is nothing to follow.
    if (const auto* event = Event7DService::Get())
        event->EventStatus().Changes().Subscribe(showing, [this] { Refresh(); });
}
bool DailyTasksPanel::IsOfUse() const { return !Event7DService::Get() || !Event7DService::Get()->IsEventRunning(); }

// ---- one quest ----

void PeriodicQuestPanel::OnShow(Quest& quest) {
    const QuestsUiConfig& config = QuestsUiConfig::Get();
    const bool isPossible = quest.Info().CreationConditionMet();
    icon.LoadImmediate(config.GetNormalIcon(quest));
    description->SetText(isPossible ? config.GetDescription(quest) : config.GetLockedDescription(quest));
    rewardPanel->Show(quest.Info().reward.AsRewardInfo());
    quest.CurrentValue().Subscribe(showing, [this, &quest](BigNumber value) {
        const BigNumber required = quest.RequiredValue();
        // A quest that requires nothing gets no text and a full bar, which also avoids a division
        // by zero. With 3 of 10 the text is "3/10" and the bar stands at 0.3.
        progressValue->SetText(required > 0 ? Format("{0}/{1}", value, required) : "");
        progressBar->SetValue(required > 0 ? (value / required).AsFloat() : 1);
    });
    quest.State().Subscribe(showing, [this, &quest, isPossible](QuestState state) {
        goButton->Owner().SetActive(state == QuestState::Active && isPossible && quest.Info().HelperAction());
        claimButton->Owner().SetActive(state == QuestState::AwaitingForClaim);
        // The skin is the state's number less one, so the order of QuestState matters here. A
        // quest that is not possible yet gets skin 3 whatever its state, and None leaves the skin
        // as it was.
        if (state != QuestState::None) skin->ActivateSkin(isPossible ? static_cast<int>(state) - 1 : 3);
    });
    // The handler holds the quest by shared pointer and takes the action before any screen closes,
    // so nothing in it reads this panel once that is hidden.
    goButton->Clicks().Subscribe(showing, [quest = quest.shared_from_this()] {
        const Callback<void()> go = quest->Info().HelperAction();
        UiManager::Get().HideUiElement(Screens::Quests);
        if (IsGoToQuestBlockedTutorial()) return;
        UiManager::Get().HideUiElement(Screens::DailyQuestsScreen);
        if (go) go();
    });
    claimButton->Clicks().Subscribe(showing, [this, quest = quest.shared_from_this()] {
        // The claim comes before the message, because the list that receives it sorts by the
        // quests' states.
        quest->Claim(&rewardPanel->Owner());
        SendHierarchy(*this, PeriodicQuestClaimed{});
    });
}

void PeriodicQuestPanel::Describe(Fields& fields) {
    FIELDS(icon, description, progressBar, progressValue, rewardPanel, goButton, claimButton, skin);
}

// ---- the boxes ----

void PeriodicQuestsRewardPanel::OnShow(const QuestBox& box) {
    const auto reward = box.reward;
    requiredText->SetText(std::to_string(reward->RequiredCoins()));
    // The box is captured by value: the row that it comes from is built in a local vector, while
    // these subscriptions last as long as the panel shows.
    const auto refresh = [this, box] {
        const float coins = Data(box.currency)->Amount().Get().AsFloat();
        // The bar covers just the stretch between two boxes. With 20 coins before and 50 required,
        // 35 coins give (35 - 20) / (50 - 20) = 0.5; fewer than 20 stay at 0 and more than 50 at
        // 1. A stretch of no length counts as full.
        const float all = static_cast<float>(box.reward->RequiredCoins() - box.coinsBefore);
        progressBar->SetValue(all > 0 ? Clamp01((coins - static_cast<float>(box.coinsBefore)) / all) : 1,
                              progressBar->Value() > 0);
        skin->ActivateSkin(box.reward->Claimed() ? 2 : box.reward->CanClaim() ? 1 : 0);
    };
    Data(box.currency)->Amount().Subscribe(showing, refresh);
    reward->OnClaim().Subscribe(showing, refresh);
    button->Clicks().Subscribe(showing, [this, reward] {
        // A box that can be claimed pays at once. One that is still closed or already empty opens
        // the bubble with its contents instead.
        if (reward->CanClaim()) return reward->Claim(&Owner());
        UiManager::Get().ShowUiElement(
            UiElementInfo::Of<PeriodicQuestRewardBubble>({.allowOther = true, .closesOnBack = true}), reward,
            {.force = true, .align = AlignSettings(*button)});
    });
}

void PeriodicQuestsRewardPanel::Describe(Fields& fields) { FIELDS(progressBar, button, requiredText, skin); }

void PeriodicQuestRewardBubble::OnShow(PeriodicQuestsRewardsModel& reward) {
    content->ShowAll(AsRewardInfos(reward.Rewards()));
    claimedText->Owner().SetActive(reward.Claimed());
}

void PeriodicQuestProgressPanel::OnShow(IPeriodicQuestsService& service) {
    coins->Show(service.QuestCurrency());
    std::vector<QuestBox> boxes;
    for (const auto& reward : service.Rewards()) {
        // Each stretch begins where the box before it ends, and the first at 0. Boxes at 20, 50
        // and 100 coins thus start from 0, 20 and 50, which needs the rewards in rising order.
        boxes.push_back({reward, service.QuestCurrency(), boxes.empty() ? 0 : boxes.back().reward->RequiredCoins()});
    }
    rewardsLayout->ShowAll(boxes);
    FlyRewardsTo(showing, TargetType::DailyQuestsCoin, coins->Owner());
}

void PeriodicQuestProgressPanel::Describe(Fields& fields) { FIELDS(coins, rewardsLayout); }

// ---- a day, or a week ----

void PeriodicQuestsPanel::OnShow(PeriodicQuestsService& service) {
    timer->Follow(showing, [&service] { return service.TimerUntilReset(); });
    const auto refresh = [this] {
        progressPanel->Show(Context());
        ShowQuests();
    };
    refresh();
    service.OnQuestsChanged().Subscribe(showing, refresh);
}

void PeriodicQuestsPanel::OnMessage(const PeriodicQuestClaimed&) {
    ShowQuests();
    const Quests quests = Context().Get<PeriodicQuestsService>()->All();
    const auto isDone = [](const auto& quest) { return quest->State() == QuestState::RewardTaken; };
    // The triumph belongs to the claim and not to ShowQuests, so opening a list that is already
    // done does not celebrate it again.
    if (std::ranges::all_of(quests, isDone)) ShowTriumph(LocalizableText{"{daily.allDone}"}.Localize());
}

// Shows first what can be claimed, and last what is done with.
void PeriodicQuestsPanel::ShowQuests() {
    Quests quests = Context().Get<PeriodicQuestsService>()->All();
    // False sorts before true, so the order is: to be claimed, to be done, not possible yet, paid.
    // The stable sort keeps the service's order among equals and works on a local copy.
    std::ranges::stable_sort(quests, {}, [](const auto& quest) {
        return std::tuple(quest->State() == QuestState::RewardTaken, !quest->Info().CreationConditionMet(),
                          quest->State() == QuestState::Active);
    });
    questsLayout->ShowAll(quests);
}

void PeriodicQuestsPanel::Describe(Fields& fields) { FIELDS(timer, progressPanel, questsLayout); }

// ---- the screen ----

void PeriodicQuestScreen::OnShow() {
    const auto services = AllPeriodicQuests();
    // The tabs, the badges and the choice below read services 0 and 1, so the screen closes before
    // it would reach past the end.
    if (services.size() < 2) return Hide();
    ServicesRegistry::Register<IQuestHelper>(showing, *this);
    NameTabs();
    Message::Receive<QuestIndicatorMessage>().Subscribe(showing, [this] { NameTabs(); });
    tabs->OnRadioButtonSelected().Subscribe(showing, [this](int tab) { ShowTab(tab); });
    // Only finished quests count here, not boxes, though the badges count both. With none in the
    // day and 2 in the week the week opens; a tab number in the context goes before this choice.
    const bool isWeekFirst = services[0]->AwaitingForClaim() == 0 && services[1]->AwaitingForClaim() > 0;
    ShowTab(Context().Is<int>() ? Context().Get<int>() : isWeekFirst ? 1 : 0);
}

void PeriodicQuestScreen::NameTabs() {
    const auto waits = [](const auto& quests) {
        return quests->UnclaimedRewards() > 0 || quests->AwaitingForClaim() > 0;
    };
    const auto services = AllPeriodicQuests();
    tabs->SetCaptions({LocalizableText{"{daily.day}"}.Localize(), LocalizableText{"{daily.week}"}.Localize()});
    tabs->SetBadges({waits(services[0]), waits(services[1])});
}

void PeriodicQuestScreen::ShowTab(int tab) {
    tabs->SetActiveButton(tab);
    // Any number but 1 means the day, so an odd one from the context cannot lead outside the
    // services.
    questsPanel->Show(AllPeriodicQuests()[tab == 1 ? 1 : 0]);
}

void PeriodicQuestScreen::ShowHelper(QuestContext context) {
    if (context != QuestContext::DailyQuestReward) return;
    for (PeriodicQuestsRewardPanel* box : questsPanel->progressPanel->rewardsLayout->Panels()) {
        // Points at the first box that is not yet claimed, even if its coins are still missing.
        // When all are claimed nothing is pointed at.
        if (!box->Context().Get<QuestBox>().reward->Claimed()) return PointAtControl(box->button.Get());
    }
}

void PeriodicQuestScreen::Describe(Fields& fields) { FIELDS(tabs, questsPanel); }

}  // namespace dawn
