/*
 * Runs the screen of one event and the parts it is built from. The screen looks the event up by
 * its index and follows its status, which decides whether the main part, the claim part or nothing
 * is shown. Those parts don't act on the game when their main button is tapped: they send a
 * message up the hierarchy, and the screen loads the event's city or claims the rewards.
 * Subscriptions are tied to the showing of their element, and the parts keep references to the
 * event, so it has to outlive that showing.
 */
#include "game/screens/events/EventInfoScreen.h"

#include "engine/canvas/Layout.h"
#include "engine/frame/Timing.h"
#include "engine/scene/RectTransform.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"
#include "game/city/CenterOfflineController.h"
#include "game/events/EventScreenIds.h"
#include "game/screens/rewards/RewardsClaimedScreen.h"
#include "game/ui/Pointer.h"

namespace dawn {

namespace {

constexpr const char* TimeColor = "#44FF60";
constexpr size_t BestMilestones = 4;

// Of 10 milestones with a limit of 4 this gives those at 6 to 9. The smaller number is taken
// because with 3 milestones the start would otherwise lie before the list.
std::vector<std::shared_ptr<MilestoneController>> LastOf(const BaseEventController& event, size_t most) {
    const auto& all = event.MilestoneControllers();
    return {all.end() - static_cast<ptrdiff_t>(std::min(all.size(), most)), all.end()};
}

std::string ProgressOf(const BaseEventController& event) {
    return Format("{0}/{1}", event.MilestonesCompleted().Get(), event.MilestonesAmount());
}

MilestonesOnTheWay WayOf(const BaseEventController& event) {
    MilestonesOnTheWay way{.eventIndex = event.Index(), .reached = event.MilestonesCompleted()};
    // The mark is the last milestone reached, counted from 0: with 3 reached it is 2, and the
    // marker reads "3". With none reached it stays unset, which hides the marker.
    if (way.reached > 0) way.marked = way.reached - 1;
    for (const auto& milestone : event.MilestoneControllers())
        way.rewards.push_back(milestone->info.reward.AsRewardInfo());
    way.count = static_cast<int>(way.rewards.size());
    return way;
}

}  // namespace

// ---- parts ----

void EventCycleTimerPanel::OnShow(BaseEventController& event) {
    // The cycle has to be there before the subscription, whose callback reads it. The panel owns
    // it until OnHide.
    cycle = event.GetEventCycle();
    NowAndEveryFrames(5).Subscribe(showing, [this, &event](int) {
        // A run that has begun goes on after the days of the event.
        const bool goesOn = !cycle->IsActive() && event.Status() == EventStatus::Active;
        const bool isOn = goesOn || cycle->IsActive();
        // Time and progress must come from the same source: the event's own timer for a run that
        // outlasts the cycle, else the cycle.
        const TimeSpan time = goesOn ? event.TimeLeft() : cycle->TimeLeft();
        const std::string left = TwoSectionsTime(time);
        const LocalizableText& words = isOn ? ends : begins;
        const bool hasTime = time > TimeSpan();
        const bool isOver = event.Status() == EventStatus::WaitingForComplete;
        if (!hasTime) timeText->SetText((isOver ? results : notYet).Localize());
        else timeText->SetText(words.IsEmpty() ? left : words.Localize({Tokens::Time(left)}));
        cycleSkins->ActivateSkin(isOn ? 0 : 1);
        const auto timer = goesOn ? event.Timer() : cycle->ProgressTimer();
        // Without a notYet text the panel vanishes as soon as there is no time to show.
        Owner().SetActive(hasTime || !notYet.IsEmpty());
        // The bar shows what is left: progress of 0.25 fills it to 0.75. With no timer it is
        // empty.
        timeProgress->SetValue(timer ? 1 - timer->Progress() : 0);
    });
}

void EventCycleTimerPanel::Describe(Fields& fields) {
    FIELDS(cycleSkins, timeProgress, timeText, ends, begins, notYet, results);
}

void EventInfoRewardPanel::OnShow(MilestoneController& milestone) {
    reward->Show(milestone.info.reward.AsRewardInfo());
    colorStyleSkin->ActivateSkin(milestone.eventIndex);
    const BaseEventController* event = BaseEventController::At(milestone.eventIndex);
    // Read once and copied into the callback below, so a change of status shows here after the
    // panel is shown again. An unknown event counts as not over.
    const bool isOver = event && event->Status() == EventStatus::WaitingForComplete;
    Merge(milestone.IsCompleted().Stream(), milestone.IsClaimed().Stream()).Subscribe(showing, [=, this, &milestone] {
        // What was of use only there doesn't come home.
        const bool stays = isOver && milestone.IsCompleted() && !milestone.CanClaim();
        // The order decides: once the event is over, a completed milestone that can still be
        // claimed gets 1, one that can't gets 2, and one never completed gets 3.
        rewardSkin->ActivateSkin(milestone.IsClaimed() || stays ? 2 : milestone.IsCompleted() ? 1 : isOver ? 3 : 0);
        reachedState->SetActive(milestone.IsClaimed() || milestone.IsCompleted());
    });
}

void EventInfoRewardPanel::Describe(Fields& fields) { FIELDS(reward, reachedState, rewardSkin, colorStyleSkin); }

// ---- the way ----

void EventMilestoneProgressElem::OnShow(const EventMilestoneProgressData& milestone) {
    if (milestone.reward) reward->Show(milestone.reward);
    else reward->Hide(TransitionMode::Force);
    styleSwitcher->ActivateSkin(milestone.eventIndex);
    reachedPanel->SetActive(milestone.isComplete);
}

void EventMilestoneProgressElem::Describe(Fields& fields) { FIELDS(reward, reachedPanel, styleSwitcher); }

void MilestoneMarker::OnShow(int milestone) {
    text->SetText(std::to_string(milestone + 1));
    // Milestone 7 reads "8" and gets skin 1; 22 would give 4 and is held at 2. The test for -1 is
    // needed because -1 / 5 is 0 in C++, the skin of the first five.
    skin->ActivateSkin(milestone < 0 ? 3 : std::min(milestone / 5, 2));
}

void MilestoneMarker::Describe(Fields& fields) { FIELDS(text, skin); }

void EventMilestoneProgressLayout::OnShow(const MilestonesOnTheWay& milestones) {
    std::vector<EventMilestoneProgressData> items;
    for (int i = 0; i < milestones.count; ++i) {
        // The rewards must be empty or hold at least count entries, as they are read by the same
        // index.
        items.push_back({milestones.eventIndex, i < milestones.reached,
                         milestones.rewards.empty() ? nullptr : milestones.rewards[static_cast<size_t>(i)]});
    }
    // As many columns as milestones keep the way in a single row.
    progressPanelItems->Owner().GetOrAdd<LayoutGroup>().columns = milestones.count;
    progressPanelItems->ShowAll(items);
    if (!milestones.marked) return currentProgressItem->Hide(TransitionMode::Force);
    currentProgressItem->Show(*milestones.marked);
    // Placing the marker needs the segments' rectangles, so it waits for the layout step. The
    // number is copied, since the callback runs after this call has returned.
    Frame::Get().On(FrameStep::Layout).Subscribe(showing, [this, marked = *milestones.marked] { PlaceMarker(marked); });
}

void EventMilestoneProgressLayout::PlaceMarker(int milestone) {
    const auto panels = progressPanelItems->Panels();
    if (panels.empty()) return;
    // A marker of -1 stands at the first segment. Any other must be below the number of panels.
    const RectTransform& segment = *panels[static_cast<size_t>(std::max(milestone, 0))]->Owner().Rect();
    RectTransform& marker = currentProgressItem->Owner().MakeRect();
    // The distance runs from this element's left edge to the segment's centre, corrected for the
    // pivot. With the centre at 300, the edge at 100 and a marker 40 wide, a pivot of 0.5 gives
    // 200 and a pivot of 0 gives 180; the marker's middle is at 200 both times.
    marker.anchoredPosition.x =
        segment.WorldRect().Center().x - Owner().Rect()->WorldRect().x + (marker.pivot.x - 0.5f) * marker.Size().x;
}

void EventMilestoneProgressLayout::Describe(Fields& fields) { FIELDS(progressPanelItems, currentProgressItem); }

// ---- what it is about ----

void EventInfoMain::OnShow(BaseEventController& event) {
    cycleTimerPanel->Show(&event);
    aboutText->SetText(event.CenterSettings().description.Localize());
    milestoneProgress->SetText(ProgressOf(event));
    milestoneTrack->Show(WayOf(event));
    styledRewards->ShowAll(LastOf(event, BestMilestones));
    const RewardInfos first = AsRewardInfos(event.RewardsOfPlace(1));
    leaderboardTitle->Owner().SetActive(!first.empty());
    leaderboardRewards->ShowAll(first);
    offlineTimeDescription->SetText(StateText(event));
    goButton->Owner().SetActive(event.IsActive());
    waitText->Owner().SetActive(!event.IsActive());
    goButton->Clicks().Subscribe(showing, [this, &event] { SendHierarchy(*this, EventRunMessage{&event}); });
    const auto opens = [this, index = event.Index()](Button& button, UiElementType screen) {
        // Index and screen are copied, as the tap comes long after this helper and its arguments
        // are gone.
        button.Clicks().Subscribe(showing,
                                  [index, screen] { UiManager::Get().ShowUiElement(screen, index, {.force = true}); });
    };
    opens(*milestonesButton, Screens::EventMilestonesPopup);
    opens(*leaderboardInfoButton, Screens::EventLeaderboardPopup);
    // Hidden first, so that an event without a prize for the first place leaves it so. Otherwise
    // it appears with the first milestone reached, which requires the event to have at least one.
    leaderboardInfoButton->Owner().SetActive(false);
    if (first.empty()) return;
    event.MilestoneControllers().front()->IsCompleted().Subscribe(
        showing, [this](bool isReached) { leaderboardInfoButton->Owner().SetActive(isReached); });
}

std::string EventInfoMain::StateText(const BaseEventController& event) const {
    if (event.Status() == EventStatus::ReadyToStart) return startEventText.Localize();
    const auto* offline =
        event.Center() ? event.Center()->GetEntity().GetExistingController<CenterOfflineController>() : nullptr;
    // An event that isn't active, has no centre or has no offline controller yields an empty text.
    if (!event.IsActive() || !offline) return "";
    const float away = offline->AwayTimeNow(), limit = offline->OfflineLimit();
    if (away < 60) return "";  // whoever has just left knows
    const auto marked = [](const std::string& time) { return UIHelper::Colorize(time, TimeColor); };
    // With a limit of 3600, an absence of 7200 takes the capped text and reports 3600 as offline
    // time; 1800 takes the other and reports 1800. An absence equal to the limit isn't capped.
    return (limit < away ? offlineTimeCappedText : offlineTimeNotCappedText)
        .Localize({Tokens::AwayTime(marked(UIHelper::FormatTime(away))),
                   Tokens::OfflineTime(marked(UIHelper::FormatTime(std::min(away, limit)))),
                   Tokens::OfflineLimit(marked(UIHelper::FormatWeightedTime(limit)))});
}

void EventInfoMain::Describe(Fields& fields) {
    FIELDS(cycleTimerPanel, aboutText, milestoneProgress, milestoneTrack, styledRewards, milestonesButton,
           leaderboardTitle, leaderboardRewards, leaderboardInfoButton, offlineTimeDescription, waitText, goButton,
           startEventText, offlineTimeNotCappedText, offlineTimeCappedText);
}

// ---- what the player has earned ----

void EventInfoClaimReward::OnShow(BaseEventController& event) {
    milestoneProgress->SetText(ProgressOf(event));
    styledRewards->ShowAll(event.MilestoneControllers());
    const int place = event.PlayerPlace();
    leaderboardPositionText->SetText(place > 0 ? UIHelper::FormatRaiting(place) : "");
    // Places 1, 2 and 3 give skins 0, 1 and 2; place 50 gives 3.
    leaderboardRewardsSkin->ActivateSkin(std::clamp(place - 1, 0, 3));
    leaderboardRewards->ShowAll(AsRewardInfos(event.RewardsOfPlace(place)));
    claimButton->Clicks().Subscribe(showing, [this, &event] { SendHierarchy(*this, EventClaimRewardMessage{&event}); });
}

void EventInfoClaimReward::Describe(Fields& fields) {
    FIELDS(overText, milestoneProgress, styledRewards, leaderboardPositionText, leaderboardRewards);
    fields.Add("leaderboardPositionSkin", leaderboardRewardsSkin);
    FIELDS(claimButton);
}

// ---- the screen ----

void EventInfoScreen::OnShow(const EventInfoScreenArgs& args) {
    event = Handle<BaseEventController>(BaseEventController::At(args.EventIndex));
    if (!event) return Hide();
    event->LookAt(showing);
    colorSkinSwitcher->ActivateSkin(event->Index());
    titleText->SetText(event->Name());
    icon.LoadImmediate(event->Settings().icon);
    picture.LoadImmediate(event->Settings().picture);
    // Nothing else in OnShow fills the content, so this relies on being told the current status at
    // once. The event must be set before, as the handler shows it.
    event->Status().Subscribe(showing, [this](EventStatus status) { ShowStateContent(status); });
    if (args.Animation != EventInfoScreenAnimation::HighlightButtons) return;
    PointAtControl(eventInfoMain->cycleTimerPanel.Get());
    Frame::Get().After(showing, 3, [this] { PointAtControl(eventInfoMain->goButton.Get()); });
}

void EventInfoScreen::ShowStateContent(EventStatus status) {
    if (status == EventStatus::Finished) return Hide();
    const bool isOver = status == EventStatus::WaitingForComplete;
    // While rewards wait the close button is gone, and OnBackButton refuses as well; the two
    // conditions must agree. The casts below give both parts a common type, which the choice
    // between them needs.
    closeButton->Owner().SetActive(!isOver);
    (isOver ? static_cast<UIElementBase&>(*eventInfoMain) : *eventInfoClaimReward).Hide();
    (isOver ? static_cast<UIElementBase&>(*eventInfoClaimReward) : *eventInfoMain).Show(event.Get());
}

void EventInfoScreen::OnHide() {
    // The parts go first, since their callbacks use the event that is let go last.
    eventInfoMain->Hide();
    eventInfoClaimReward->Hide();
    event = nullptr;
}

// What was earned can't be waved away.
void EventInfoScreen::OnBackButton() {
    if (!event || event->Status() != EventStatus::WaitingForComplete) Hide();
}

void EventInfoScreen::OnMessage(const EventRunMessage& message) {
    EventsMode::Get()->LoadEvent(message.EventController->Index());
}

void EventInfoScreen::OnMessage(const EventClaimRewardMessage& message) {
    // The rewards are kept here because claiming may finish the event, and on Finished this screen
    // hides itself and drops its event. With nothing claimed no further screen opens.
    const Rewards claimed = message.EventController->ClaimAndComplete();
    if (!claimed.empty())
        UiManager::Get().ShowUiElement(UiElementInfo::Of<RewardsClaimedScreen>(), claimed, {.force = true});
}

void EventInfoScreen::Describe(Fields& fields) {
    FIELDS(colorSkinSwitcher, titleText, icon, picture, closeButton, eventInfoMain, eventInfoClaimReward);
}

// ---- popups ----

void EventOverPopup::OnShow(BaseEventController& event) {
    aboutText->SetText(LocalizableText("{event.overHere}").Localize({Tokens::Event(event.Name())}));
    // The button takes the same path as the back button, so both leave for the same place.
    homeButton->Clicks().Subscribe(showing, [this] { OnBackButton(); });
}

void EventOverPopup::Describe(Fields& fields) { FIELDS(aboutText, homeButton); }

}  // namespace dawn
