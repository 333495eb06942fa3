/*
 * Shows clan events: a panel with progress and claiming, a raid variant that animates the power of
 * an army, the list of all rewards, the screens for what was received, and the screen from which
 * armies are sent. An event panel binds to the running event through Follow and binds again when
 * the event's id changes. Two lifetimes matter here: showing lasts as long as the element is
 * shown, while following is renewed inside it for each event and each count of the raid bar.
 * Events are looked up anew in later callbacks, as they may have ended meanwhile.
 */
#include "game/screens/clans/ClanEventScreens.h"

#include <algorithm>

#include "engine/frame/Frame.h"
#include "engine/motion/SceneTweens.h"
#include "engine/text/Markup.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/account/Avatars.h"
#include "game/clans/ClanScreenIds.h"
#include "game/clans/RaidsForClans.h"
#include "game/screens/rewards/RewardsClaimedScreen.h"
#include "game/ui/NoInternetPopup.h"
#include "game/ui/Triumph.h"

namespace dawn {

// ---- the player in it ----

void ClanEventMyProgressPanel::OnShow(ClanEventType type) {
    // Portrait and name do not depend on the event, so they are set before the check that may
    // return.
    const PlayerAvatar me;
    avatar.LoadImmediate(me.Portrait());
    nameText->SetText(Literal(me.Name()));
    GenericClanEvent* event = ClanEventsController::Get()->TryGetClanEventForType(type);
    if (!event) return;
    event->LocalValue().Subscribe(showing,
                                  [this](int points) { currentPointText->SetText(UIHelper::FormatNumber(points)); });
    event->UsersChanged().Subscribe(showing, [this, event] {
        const auto& users = event->Users();
        const auto me =
            std::ranges::find_if(users, [](const auto& user) { return ClanController::Get()->IsMe(user.uid); });
        // The index in the event's user list serves as the rank, so the first user is shown as 1.
        int position = static_cast<int>(me - users.begin());
        if (me == users.end())
            position = std::clamp(position + 1, 0, std::max(ClanController::Get()->MembersCount() - 1, 0));
        positionText->SetText(UIHelper::FormatRaiting(position + 1));
    });
}
void ClanEventMyProgressPanel::Describe(Fields& fields) { FIELDS(avatar, nameText, positionText, currentPointText); }

// ---- an event ----

void ClanEventPanel::OnShow(ClanEventType type) {
    // Subscribed here and not in Follow, which may run many times in one showing and would add one
    // more claim for each click.
    claimButton->Clicks().Subscribe(showing, [this, type] { ClaimReward(type); });
    Follow(type);
    // The server answers while an army is still being counted.
    ClanEventsController::Get()->OnEventsChanged().Subscribe(showing, [this, type] {
        const GenericClanEvent* event = Event(type);
        // An id of -1 stands for no event. Comparing ids lets updates of the same event pass
        // without a new Follow, which would break off a count in progress.
        if ((event ? event->EventId : -1) != followed) Follow(type);
    });
}

void ClanEventPanel::Follow(ClanEventType type) {
    // Drops the subscriptions to the event before, or a running count. The next line makes the new
    // ones end with the panel at the latest.
    following.Renew();
    following.EndWith(showing);
    GenericClanEvent* event = Event(type);
    followed = event ? event->EventId : -1;
    runningState->SetActive(event != nullptr);
    noEventText->Owner().SetActive(!event);
    rewardIndicator->SetActive(event && event->HasRewards());
    // Without an event the texts below keep their old values, which is why the running state was
    // switched off first.
    if (!event) return myProgressPanel->Hide();
    const ClanEventSettings& settings = event->Settings();
    icon.LoadImmediate(settings.icon);
    nameText->SetText(settings.name.Localize());
    descriptionText->SetText(settings.description.Localize());
    // The event is looked up at each call instead of being captured, so the timer gets null once
    // it is gone.
    ShowTimeLeft(following, *timeLeftText, *timeLeftProgress, [type] {
        const GenericClanEvent* running = Event(type);
        return running ? running->LastTime().Get() : nullptr;
    });
    // ShowEvent is virtual, so in the raid panel each change of progress refreshes the stage too.
    event->Progress().Subscribe(following, [this, event] { ShowEvent(*event); });
    myProgressPanel->Show(type);
}

void ClanEventPanel::ShowEvent(GenericClanEvent& event) {
    const int value = event.GetLocalClanValue(), target = event.GetNextPointsTarget();
    ShowProgress(value, target);
    // Without a next reward the picture stays as it is.
    if (const auto& next = event.GetNextReward().reward) rewardPicture.LoadImmediate(next->picture);
    rewardIndicator->SetActive(event.HasRewards());
    claimButton->SetText(
        LocalizableText{event.HasRewards() ? "{clanEvents.claim}" : "{clanEvents.rewards}"}.Localize());
}

void ClanEventPanel::ShowProgress(int value, int target) {
    // A target of 0 gives a full bar and avoids the division. With 150 of 200 the bar stands at
    // 0.75. With 250 it stops at 1, and the text reads 200 of 200.
    currentProgress->SetValue(target > 0 ? std::min(static_cast<float>(value) / static_cast<float>(target), 1.0f) : 1);
    currentPointText->SetText(
        Format("{0} / {1}", UIHelper::FormatNumber(std::min(value, target)), UIHelper::FormatNumber(target)));
    progressBarSkin->ActivateSkin(value >= target);
}

void ClanEventPanel::ClaimReward(ClanEventType type) {
    GenericClanEvent* event = Event(type);
    if (!event) return;
    // The button has two uses, as its label says: with nothing to collect it opens the list of
    // rewards.
    if (!event->HasRewards())
        return UiManager::Get().ShowUiElement(Screens::ClanEventRewardsPopup, type, {.force = true});
    // The triumph is announced after the claim, with an index that counts from 0, so index 2 is
    // told as stage 3.
    event->ClaimReward(&claimButton->Owner());
    ShowTriumph(
        LocalizableText{"{clanRaid.stageDone}"}.Localize({Tokens::Level(event->LastCollectedRewardIndex() + 1)}));
}
void ClanEventPanel::Describe(Fields& fields) {
    FIELDS(runningState, noEventText, icon, nameText, descriptionText, timeLeftText, timeLeftProgress, currentProgress,
           currentPointText, progressBarSkin, rewardPicture, rewardIndicator, claimButton, myProgressPanel);
}

// ---- the raid ----

void OpenClanRaid() {
    LocalizableText reason;
    // The check fills in the reason that the warning shows.
    if (!ClanRaidController::Get()->IsRaidAvailable(reason)) return ShowWarning(reason.Localize());
    UiManager::Get().ShowUiElement(Screens::ClanRaidEventScreen, {}, {.force = true});
}

void ClanRaidEventPanel::OnShow(ClanEventType type) {
    ClanEventPanel::OnShow(type);
    Message::Receive<RaidEventProgressAnimation>().Subscribe(
        showing, [this](const auto& sent) { AnimateAddPlayerPower(sent.PlayerPower); });
    raidButton->Clicks().Subscribe(showing, [] { OpenClanRaid(); });
}

void ClanRaidEventPanel::ShowEvent(GenericClanEvent& event) {
    // The base comes first, since ShowStage then sets the reward picture for the stage it is
    // given.
    ClanEventPanel::ShowEvent(event);
    ShowStage(event.Settings(), event.LastCollectedRewardIndex() + 1);
}

// The index is passed in and not read from the event, so that CountUp can show the next stage
// before its reward index has moved.
void ClanRaidEventPanel::ShowStage(const ClanEventSettings& settings, int index) {
    const ClanEventReward& next = settings.GetReward(index);
    if (next.reward) rewardPicture.LoadImmediate(next.reward->picture);
    stageNumText->SetText(LocalizableText{"{clanRaid.stage}"}.Localize({Tokens::Level(index + 1)}));
    if (!next.stage) return;
    stagePicture.LoadImmediate(next.stage->picture);
    stageText->SetText(next.stage->text.Localize());
}

void ClanRaidEventPanel::AnimateAddPlayerPower(int power) {
    const GenericClanEvent* event = Event(ClanEventType::RaidEvent);
    // The count begins at the value the clan has when the message arrives, and at the first stage
    // not yet collected.
    if (event) CountUp(event->GetLocalClanValue(), power, event->LastCollectedRewardIndex() + 1);
}

// What an army has left when a stage is done goes on in the next one's bar.
void ClanRaidEventPanel::CountUp(int from, int power, int index) {
    // Ends the subscription to the event's progress, so that live updates do not redraw the bar
    // during the count. Follow brings it back at the end.
    following.Renew();
    following.EndWith(showing);
    const GenericClanEvent* event = Event(ClanEventType::RaidEvent);
    if (!event) return Follow(ClanEventType::RaidEvent);
    const int target = event->Settings().GetRequiredPointsForReward(index);
    // Only as much as still fits into this stage is counted. From 80 with power 50 and a target of
    // 100 that is 20, and the other 30 go on in the next round from 100. The power must not be
    // negative, as the clamp needs its bounds in order.
    const int counted = std::clamp(target - from, 0, power);
    // Runs on unscaled time, so it goes on while the game's time is slowed or stopped.
    const auto count = [this, from, power, index, target, counted, since = Frame::Get().UnscaledTime()] {
        constexpr float duration = 1;
        const float share = std::min(static_cast<float>(Frame::Get().UnscaledTime() - since) / duration, 1.0f);
        // The share ends at exactly 1, so the last step shows the full sum whatever the frame
        // rate.
        ShowProgress(from + static_cast<int>(static_cast<float>(counted) * share), target);
        if (share < 1) return;
        const GenericClanEvent* running = Event(ClanEventType::RaidEvent);
        // The count ends when the event is gone, when nothing was added or when the target was not
        // reached. If the power exactly fills a stage, one more round with 0 leaves the next stage
        // in view for a second before Follow shows the event's own values.
        if (!running || counted == 0 || from + counted < target) return Follow(ClanEventType::RaidEvent);
        // Bound to showing, because the renewal in the next CountUp would cut the pulse short.
        ScaleTo(&claimButton->Owner(), 1.1f, 0.25f).SetLoops(4, LoopMode::BackAndForth).Play(showing);
        ShowStage(running->Settings(), index + 1);
        // Has to stay last, as it renews the very subscription that this lambda runs in. Its
        // arguments are values worked out before that.
        CountUp(target, power - counted, index + 1);
    };
    Frame::Get().On(FrameStep::Update).Subscribe(following, count);
}
void ClanRaidEventPanel::Describe(Fields& fields) {
    ClanEventPanel::Describe(fields);
    FIELDS(stagePicture, stageText, stageNumText, raidButton);
}

// ---- all rewards ----

void ClanEventRewardPanel::OnShow(const ClanEventRewardContext& reward) {
    skinSwitcher->ActivateSkin(reward.state);
    pointIcon.LoadImmediate(reward.pointIcon);
    targetText->SetText((reward.isRepeated ? "+" : "") + UIHelper::FormatNumber(reward.target));
    progressText->SetText(
        reward.isRepeated ? LocalizableText{"{clanEvents.again}"}.Localize()
                          : Format("{0} / {1}", UIHelper::FormatNumber(std::min(reward.currentProgress, reward.target)),
                                   UIHelper::FormatNumber(reward.target)));
    // The lower bound of 1 keeps a target of 0 from dividing by zero.
    progressBar->SetValue(static_cast<float>(reward.currentProgress) / static_cast<float>(std::max(reward.target, 1)));
    rewardItemLayout->ShowAll(AsRewardInfos(reward.rewards));
}
void ClanEventRewardPanel::Describe(Fields& fields) {
    FIELDS(pointIcon, targetText, progressText, progressBar, rewardItemLayout, skinSwitcher);
}

void ClanEventRewardsPopup::OnShow(ClanEventType type) {
    const GenericClanEvent* event = ClanEventsController::Get()->TryGetClanEventForType(type);
    if (!event) return Hide();
    const ClanEventSettings& settings = event->Settings();
    const int next = event->LastCollectedRewardIndex() + 1, count = static_cast<int>(settings.tableReward.size());
    std::vector<ClanEventRewardContext> rewards;
    // Goes one past the table on purpose: index count stands for the reward that can be earned
    // again and again.
    for (int i = 0; i <= count; ++i) {
        const ClanEventReward& row = settings.GetReward(i);
        const bool isRepeated = i == count;
        // State 2 is collected, 0 is the next one and 1 is still ahead. With three rewards in the
        // table and one collected, the states are 2, 0, 1, 1. The repeated reward does not become
        // 2, however many were collected.
        rewards.push_back({.state = i < next && !isRepeated ? 2
                                    : next >= i             ? 0
                                                            : 1,
                           .target = isRepeated ? settings.extraRequiredPointsPerRepeatableReward : row.requiredPoints,
                           // What the clan had reached stays, though members may leave with their points.
                           .currentProgress = i < next ? row.requiredPoints : event->GetLocalClanValue(),
                           .pointIcon = settings.pointsIcon,
                           .rewards = row.reward ? row.reward->rewards : std::vector<RewardInfo>(),
                           .isRepeated = isRepeated});
    }
    rewardLayout->ShowAll(rewards);
}
void ClanEventRewardsPopup::Describe(Fields& fields) { FIELDS(rewardLayout); }

// ---- what it brought ----

void ClanEventRewardsClaimedScreen::OnShow(const ClanEventRewardsClaimedContext& event) {
    // Kept as they came, because OnHide has to tell each single reward, while the grid shows them
    // combined.
    rewards = event.Rewards;
    dates->SetText(Format("{0:dd.MM} - {1:dd.MM}", event.StartDate, event.FinishDate));
    panel->Show(event.ClanData);
    // Places 1 to 3 get the looks 0 to 2, and all places from the fourth on share 3.
    skins->ActivateSkin(std::clamp(event.ClanData.pos - 1, 0, 3));
    RewardInfos all = CombineRewards(rewards);
    // Taking the smaller number first keeps the unsigned subtraction from wrapping. With 9 rewards
    // and a limit of 6, more is 3, the grid gets 6 and the label says +3. With 4 rewards it is 0
    // and the label is hidden.
    const size_t more = all.size() - std::min(all.size(), itemLimit);
    all.resize(all.size() - more);
    grid->ShowAll(all);
    limitText->Owner().SetActive(more > 0);
    limitText->SetText("+" + std::to_string(more));
    // Needs the filled grid, as it takes the panels to animate from there.
    Open();
    // While the opening runs, a click goes to the accelerator. After that it closes the screen.
    okButton->Clicks().Subscribe(showing, [this] {
        if (opening.IsActive()) accelerator.OnClick();
        else Hide();
    });
}

// The clan steps forward, and the rewards come one after the other.
void ClanEventRewardsClaimedScreen::Open() {
    constexpr float step = 0.3f;
    opening = {};
    const auto appear = [this](SceneObject& object) {
        // Everything is shrunk at once, before its turn comes, so that nothing is seen early. The
        // clan and 6 rewards take 7 steps of 0.3, about 2.1 seconds at normal speed.
        object.SetLocalScale({0, 0, 1});
        opening.Append(ScaleTo(&object, 1, step).SetEase(Ease::OutBack));
    };
    appear(panel->Owner());
    for (const auto& reward : grid->Panels()) appear(reward->Owner());
    accelerator.Setup(opening).SetTime(TimeKind::Unscaled).Play(showing);
    accelerator.OnShow(*this);
}
void ClanEventRewardsClaimedScreen::OnHide() {
    accelerator.OnHide();
    // The list is emptied before the first call, so a reward is not told twice if the screen is
    // hidden again.
    for (const auto& reward : std::exchange(rewards, {})) reward->OnAfterClaimed();
}
void ClanEventRewardsClaimedScreen::Describe(Fields& fields) { FIELDS(dates, panel, grid, limitText, okButton, skins); }

void ClanRewardsScreen::OnShow(const Rewards& given) {
    rewards = given;
    // Combined for the eye alone. The single rewards stay in the member until OnHide tells them.
    grid->ShowAll(CombineRewards(rewards));
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}
void ClanRewardsScreen::OnHide() {
    for (const auto& reward : std::exchange(rewards, {})) reward->OnAfterClaimed();
}
void ClanRewardsScreen::Describe(Fields& fields) { FIELDS(grid, okButton); }

// ---- joining the raid ----

void ClanRaidEventScreen::OnShow() {
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
    Message::Receive<ClanEventCloseMessage>().Subscribe(showing, [this] { Hide(); });
    sendArmyButton->Clicks().Subscribe(showing, [] {
        if (auto* raids = ServicesRegistry::Get<IRaidsForClans>()) raids->GatherArmyForClan();
    });
    loadIndicator->Show();
    Prepare();
}

// Separate from OnShow so that a retry loads again without subscribing to the messages and the
// button a second time.
void ClanRaidEventScreen::Prepare() {
    Start(showing, [this](CancellationToken cancel) { return Load(cancel); });
}

Task<> ClanRaidEventScreen::Load(CancellationToken cancel) {
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    const auto response = co_await WaitFor(ClanController::Get()->UpdateMyClanInfo(), cancel);
    if (!response.isValid) {
        // The popup may outlast this screen, so it holds a handle and asks whether the screen is
        // still there and showing before it loads again.
        NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<ClanRaidEventScreen>(this)] {
            if (self && self->IsShowing()) self->Prepare();
        });
        co_return;
    }
    const ClanRaidController& raid = *ClanRaidController::Get();
    // Asked after the update from the server, since the raid may have ended by then.
    if (!raid.TryGetRaidClanEvent()) {
        Hide();
        co_return;
    }
    raidPanel->Show(ClanEventType::RaidEvent);
    raidPanel->raidButton->Owner().SetActive(false);  // it leads here
    // Subscribed after a valid answer, so a failed attempt leaves nothing behind that a retry
    // would double. The controller is held by reference and has to outlive the showing.
    raid.RaidSendCount().Subscribe(showing, [this, &raid](int count) {
        countText->SetText(Format("{0}/{1}", count, raid.MaxSendCount()));
        // With a count of 0 no army is left to send, and the button is locked.
        sendArmyButton->SetInteractable(count > 0);
    });
    ShowTimeLeft(showing, *timerText, *timeProgress, [&raid] { return raid.ResetTimer().Get(); });
    loadIndicator->SetState(ELoadIndicatorState::None);
}
void ClanRaidEventScreen::Describe(Fields& fields) {
    FIELDS(loadIndicator, raidPanel, countText, timerText, timeProgress, sendArmyButton);
}

}  // namespace dawn
