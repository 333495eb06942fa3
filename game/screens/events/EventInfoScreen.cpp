#include "game/screens/events/EventInfoScreen.h"

#include "engine/frame/Timing.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UIHelper.h"
#include "framework/ui/UiManager.h"
#include "game/city/CenterOfflineController.h"
#include "game/ui/Pointer.h"

namespace dawn {

namespace {

constexpr const char* TimeColor = "#44FF60";
constexpr size_t BestMilestones = 4;

std::vector<std::shared_ptr<MilestoneController>> LastOf(const BaseEventController& event, size_t most) {
    const auto& all = event.MilestoneControllers();
    return {all.end() - static_cast<ptrdiff_t>(std::min(all.size(), most)), all.end()};
}

std::string ProgressOf(const BaseEventController& event) {
    return Format("{0}/{1}", event.MilestonesCompleted().Get(), event.MilestonesAmount());
}

// What was claimed, as it was when it was claimed.
class ClaimedRewardInfo : public IRewardInfo {
public:
    explicit ClaimedRewardInfo(const RewardClaimedSkin& skin) : skin(skin) {}
    SpriteSource Icon() const override { return skin.sprite; }
    std::string Name() const override { return ""; }
    std::string Amount() const override { return skin.amount.ToString(); }

private:
    const RewardClaimedSkin skin;
};

}  // namespace

// ---- parts ----

void EventCycleTimerPanel::OnShow(BaseEventController& event) {
    cycle = event.GetEventCycle();
    NowAndEveryFrames(5).Subscribe(showing, [this](int) {
        timeText->SetText(TwoSectionsTime(cycle->TimeLeft()));
        cycleSkins->ActivateSkin(cycle->IsActive() ? 0 : 1);
        const auto timer = cycle->ProgressTimer();
        timeProgress->SetValue(timer ? 1 - timer->Progress() : 0);
    });
}

void EventCycleTimerPanel::Describe(Fields& fields) {
    fields.Add("cycleSkins", cycleSkins);
    fields.Add("timeProgress", timeProgress);
    fields.Add("timeText", timeText);
}

void EventInfoRewardPanel::OnShow(MilestoneController& milestone) {
    reward->Show(milestone.info.reward.AsRewardInfo());
    Merge(milestone.IsCompleted().Stream(), milestone.IsClaimed().Stream()).Subscribe(showing, [this, &milestone] {
        skin->ActivateSkin(milestone.IsClaimed() ? 2 : milestone.IsCompleted() ? 1 : 0);
    });
}

void EventInfoRewardPanel::Describe(Fields& fields) {
    fields.Add("reward", reward);
    fields.Add("skin", skin);
}

// ---- what it is about ----

void EventInfoMain::OnShow(BaseEventController& event) {
    cycleTimerPanel->Show(&event);
    aboutText->SetText(event.CenterSettings().description.Localize());
    milestoneProgress->SetText(ProgressOf(event));
    styledRewards->ShowAll(LastOf(event, BestMilestones));
    const RewardInfos first = AsRewardInfos(event.RewardsOfPlace(1));
    leaderboardTitle->Owner().SetActive(!first.empty());
    leaderboardRewards->ShowAll(first);
    offlineTimeDescription->SetText(StateText(event));
    goButton->Owner().SetActive(event.IsActive());
    waitText->Owner().SetActive(!event.IsActive());
    goButton->Clicks().Subscribe(showing, [this, &event] { SendHierarchy(*this, EventRunMessage{&event}); });
    const auto opens = [this, index = event.Index()](Button& button, UiElementType screen) {
        button.Clicks().Subscribe(showing, [index, screen] { UiManager::Get().ShowUiElement(screen, index, {.force = true}); });
    };
    opens(*milestonesButton, UiElementType::EventMilestonesPopup);
    opens(*leaderboardInfoButton, UiElementType::EventLeaderboardPopup);
    leaderboardInfoButton->Owner().SetActive(false);
    if (first.empty()) return;
    event.MilestoneControllers().front()->IsCompleted().Subscribe(showing, [this](bool isReached) { leaderboardInfoButton->Owner().SetActive(isReached); });
}

std::string EventInfoMain::StateText(const BaseEventController& event) const {
    if (event.Status() == EventStatus::ReadyToStart) return startEventText.Localize();
    const auto* offline = event.Center() ? event.Center()->GetEntity().GetExistingController<CenterOfflineController>() : nullptr;
    if (!event.IsActive() || !offline) return "";
    const float away = offline->AwayTimeNow(), limit = offline->OfflineLimit();
    const auto marked = [](const std::string& time) { return UIHelper::Colorize(time, TimeColor); };
    return (limit < away ? offlineTimeCappedText : offlineTimeNotCappedText)
        .Localize({Tokens::AwayTime(marked(UIHelper::FormatTime(away))), Tokens::OfflineTime(marked(UIHelper::FormatTime(std::min(away, limit)))),
                   Tokens::OfflineLimit(marked(UIHelper::FormatWeightedTime(limit)))});
}

void EventInfoMain::Describe(Fields& fields) {
    fields.Add("cycleTimerPanel", cycleTimerPanel);
    fields.Add("aboutText", aboutText);
    fields.Add("milestoneProgress", milestoneProgress);
    fields.Add("styledRewards", styledRewards);
    fields.Add("milestonesButton", milestonesButton);
    fields.Add("leaderboardTitle", leaderboardTitle);
    fields.Add("leaderboardRewards", leaderboardRewards);
    fields.Add("leaderboardInfoButton", leaderboardInfoButton);
    fields.Add("offlineTimeDescription", offlineTimeDescription);
    fields.Add("waitText", waitText);
    fields.Add("goButton", goButton);
    fields.Add("startEventText", startEventText);
    fields.Add("offlineTimeNotCappedText", offlineTimeNotCappedText);
    fields.Add("offlineTimeCappedText", offlineTimeCappedText);
}

// ---- what the player has earned ----

void EventInfoClaimReward::OnShow(BaseEventController& event) {
    milestoneProgress->SetText(ProgressOf(event));
    styledRewards->ShowAll(event.MilestoneControllers());
    const int place = event.PlayerPlace();
    leaderboardPositionText->SetText(place > 0 ? UIHelper::FormatRaiting(place) : "");
    leaderboardRewardsSkin->ActivateSkin(std::clamp(place - 1, 0, 3));
    leaderboardRewards->ShowAll(AsRewardInfos(event.RewardsOfPlace(place)));
    claimButton->Clicks().Subscribe(showing, [this, &event] { SendHierarchy(*this, EventClaimRewardMessage{&event}); });
}

void EventInfoClaimReward::Describe(Fields& fields) {
    fields.Add("overText", overText);
    fields.Add("milestoneProgress", milestoneProgress);
    fields.Add("styledRewards", styledRewards);
    fields.Add("leaderboardPositionText", leaderboardPositionText);
    fields.Add("leaderboardRewards", leaderboardRewards);
    fields.Add("leaderboardRewardsSkin", leaderboardRewardsSkin);
    fields.Add("claimButton", claimButton);
}

// ---- the screen ----

void EventInfoScreen::OnShow(const EventInfoScreenArgs& args) {
    event = BaseEventController::At(args.EventIndex);
    if (!event) return Hide();
    event->LookAt(showing);
    titleText->SetText(event->Name());
    picture.LoadImmediate(event->Settings().picture);
    event->Status().Subscribe(showing, [this](EventStatus status) { ShowStateContent(status); });
    if (args.Animation != EventInfoScreenAnimation::HighlightButtons) return;
    PointAtControl(eventInfoMain->cycleTimerPanel.Get());
    Frame::Get().After(showing, 3, [this] { PointAtControl(eventInfoMain->goButton.Get()); });
}

void EventInfoScreen::ShowStateContent(EventStatus status) {
    if (status == EventStatus::Finished) return Hide();
    const bool isOver = status == EventStatus::WaitingForComplete;
    closeButton->Owner().SetActive(!isOver);
    (isOver ? static_cast<UIElementBase&>(*eventInfoMain) : *eventInfoClaimReward).Hide();
    (isOver ? static_cast<UIElementBase&>(*eventInfoClaimReward) : *eventInfoMain).Show(event.Get());
}

void EventInfoScreen::OnHide() {
    eventInfoMain->Hide();
    eventInfoClaimReward->Hide();
    event = nullptr;
}

// What was earned can't be waved away.
void EventInfoScreen::OnBackButton() {
    if (!event || event->Status() != EventStatus::WaitingForComplete) Hide();
}

void EventInfoScreen::OnMessage(const EventRunMessage& message) { EventsMode::Get()->LoadEvent(message.EventController->Index()); }

void EventInfoScreen::OnMessage(const EventClaimRewardMessage& message) {
    const Rewards claimed = message.EventController->ClaimAndComplete();
    if (!claimed.empty()) UiManager::Get().ShowUiElement(UiElementInfo::Of<RewardsClaimedPopup>(), claimed, {.force = true});
}

void EventInfoScreen::Describe(Fields& fields) {
    fields.Add("titleText", titleText);
    fields.Add("picture", picture);
    fields.Add("closeButton", closeButton);
    fields.Add("eventInfoMain", eventInfoMain);
    fields.Add("eventInfoClaimReward", eventInfoClaimReward);
}

// ---- popups ----

void RewardsClaimedPopup::OnShow(const Rewards& claimed) {
    RewardInfos infos;
    for (const auto& reward : claimed) {
        for (const RewardClaimedSkin& skin : reward->ClaimedSkin()) {
            infos.push_back(skin.rewardInfo ? skin.rewardInfo : std::make_shared<ClaimedRewardInfo>(skin));
        }
    }
    rewards->ShowAll(infos);
    continueButton->Clicks().Subscribe(showing, [this, claimed] {
        for (const auto& reward : claimed) reward->OnAfterClaimed(&rewards->Owner());
        Hide();
    });
}

void RewardsClaimedPopup::Describe(Fields& fields) {
    fields.Add("rewards", rewards);
    fields.Add("continueButton", continueButton);
}

void EventOverPopup::OnShow(BaseEventController& event) {
    aboutText->SetText(LocalizableText("{event.overHere}").Localize({Tokens::Event(event.Name())}));
    homeButton->Clicks().Subscribe(showing, [] { Game::LoadGameMode(*VirodaMode::Get()); });
}

void EventOverPopup::Describe(Fields& fields) {
    fields.Add("aboutText", aboutText);
    fields.Add("homeButton", homeButton);
}

}  // namespace dawn
