#include "game/screens/events/EventProgress.h"

#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Markup.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/values/UIHelper.h"

namespace dawn {

namespace {

constexpr float MovingTime = 3;  // from one place to any other
constexpr float ScrollingTime = 0.5f;

// Closes the popup with the event's status, as what it says is over then.
void CloseWithStatus(UIElementBase& popup, const BaseEventController& event) {
    event.Status().Changes().Subscribe(popup.Showing(), [&popup] { popup.Hide(); });
}

}  // namespace

// ---- milestones ----

void EventProgressPanel::OnShow() {
    const BaseEventController* event = BaseEventController::Current();
    if (!event) return;
    icon.LoadImmediate(event->Settings().icon);
    Merge(event->EventProgress().Stream().AsUnit(), event->MilestonesCompleted().Stream().AsUnit())
        .Subscribe(showing, [this, event] {
            const ObjectiveInfo* next = event->CurrentObjective();
            milestoneProgress->SetText(
                next ? Format("{0}/{1}", event->MilestonesCompleted().Get(), event->MilestonesAmount())
                     : maxText.Localize());
            objectiveProgress->SetValue(
                (event->EventProgress().Get() / (next ? *next : event->LastObjective()).requirement.amount).AsFloat());
        });
}

void EventProgressPanel::Describe(Fields& fields) { FIELDS(icon, milestoneProgress, objectiveProgress, maxText); }

void EventMilestoneStatePanel::OnShow(MilestoneController& milestone) {
    const BaseEventController& event = *BaseEventController::At(milestone.eventIndex);
    icon.LoadImmediate(event.Settings().smallIcon);
    ordinalNumber->SetText(std::to_string(milestone.index + 1));
    requirementIcon.LoadImmediate(Icon(milestone.info.requirement.type));
    requirement->SetText(milestone.info.requirement.amount.ToString());
    reward->Show(milestone.info.reward.AsRewardInfo());
    Merge(milestone.IsCompleted().Stream().AsUnit(), milestone.IsClaimed().Stream().AsUnit(),
          event.MilestonesCompleted().Stream().AsUnit())
        .Subscribe(showing, [this, &milestone, &event] {
            skin->ActivateSkin(milestone.IsClaimed()                            ? 3
                               : milestone.IsCompleted()                        ? 2
                               : event.MilestonesCompleted() == milestone.index ? 1
                                                                                : 0);
            claimButton->Owner().SetActive(milestone.CanClaim());
            placeText->Owner().SetActive(milestone.HasReward() && !milestone.CanClaim() &&
                                         event.Status() == EventStatus::Active);
        });
    claimButton->Clicks().Subscribe(showing, [&milestone] { milestone.Claim(); });
}

void EventMilestoneStatePanel::Describe(Fields& fields) {
    FIELDS(icon, ordinalNumber, requirementIcon, requirement, reward, claimButton, placeText, skin);
}

void MilestoneRewards::OnShow(int eventIndex) {
    if (const BaseEventController* event = BaseEventController::At(eventIndex))
        milestonePanels->ShowAll(event->MilestoneControllers());
}

void MilestoneTab::OnShow(int eventIndex) {
    progress->Show();
    milestoneRewards->Show(eventIndex);
    const BaseEventController* event = BaseEventController::At(eventIndex);
    if (!event) return;
    event->MilestonesCompleted().Subscribe(showing, [this, event] {
        const ObjectiveInfo* next = event->CurrentObjective();
        nextReward->Show((next ? *next : event->LastObjective()).reward.AsRewardInfo());
    });
}

void MilestoneTab::Describe(Fields& fields) { FIELDS(progress, nextReward, milestoneRewards); }

// ---- the table ----

void LeaderboardUnitPanel::OnShow(const LeaderboardRow& row) {
    const int place = row.place;
    placeNumberText->SetText(std::to_string(place));
    nameText->SetText(Literal(row.unit->Avatar().Name()));
    icon.LoadImmediate(row.unit->Avatar().Portrait());
    resourceIcon.LoadImmediate(Icon(Currency::EventCash));
    resourceText->SetText(row.unit->points->ToString());
    rewardContent->ShowAll(AsRewardInfos(row.event->RewardsOfPlace(place)));
    angleSkinSwitcher->ActivateSkin(std::min(place - 1, 3));
    playerFrame->SetActive(row.unit->IsPlayer());
}

void LeaderboardUnitPanel::Describe(Fields& fields) {
    FIELDS(placeNumberText, icon, nameText, resourceIcon, resourceText, rewardContent, angleSkinSwitcher);
    fields.Add("playerOutline", playerFrame);
}

void LeaderboardTab::OnShow(const LeaderboardArgs& args) {
    StopMoving();
    // All rows are in their places then.
    Frame::Get().On(FrameStep::End).Subscribe(showing, [this] { isMoving ? StayOnTheWay() : StayInSight(); });
    playerRow->taps.Stream().Subscribe(showing, [this] { ScrollToPlayer(); });
    if (const auto* account = ServicesRegistry::Get<PersonalAccountController>()) {
        Merge(account->PlayerName().Changes().AsUnit(), account->PlayerPortraitIndex().Changes().AsUnit())
            .Subscribe(showing, [this] {
                if (!rows.empty()) ShowRows(mine);
            });
    }
    BaseEventController* event = BaseEventController::At(args.eventIndex);
    LeaderboardController* table = event ? event->Leaderboard() : nullptr;
    if (!table) return;
    table->RecalculateUnitProgress();
    if (!table->Loaded()) return;
    rows.clear();
    for (EventRankedUnit* unit : table->SortedUnits()) rows.push_back({event, unit, static_cast<int>(rows.size()) + 1});
    const auto player =
        static_cast<size_t>(std::ranges::find(rows, &table->Player(), &LeaderboardRow::unit) - rows.begin());
    const int before = table->LastPlayerPlace();
    const size_t from = before < 0 ? rows.size() - 1 : std::min(static_cast<size_t>(before), rows.size() - 1);
    table->Player().place.Subscribe(showing, [table] { table->SetLastPlayerPlace(); });
    if (args.animationType == LeaderboardMoveType::Long && from != player) return Move(from, player);
    ShowRows(player);
    if (args.animationType == LeaderboardMoveType::None) content->Reveal(0);
    else ScrollToPlayer();
}

void LeaderboardTab::ShowRows(size_t player) {
    for (size_t i = 0; i < rows.size(); ++i) rows[i].place = static_cast<int>(i) + 1;
    mine = player;
    playerPlace->SetText(UIHelper::FormatRaiting(static_cast<int>(player) + 1));
    playerRow->Show(rows[player]);
    content->ShowAll(rows);
}

LeaderboardUnitPanel* LeaderboardTab::OwnPanel() const {
    const auto panels = content->Panels();
    const auto own = std::ranges::find(panels, static_cast<int>(mine) + 1, [](const LeaderboardUnitPanel* panel) {
        return panel->Context().Get<LeaderboardRow>().place;
    });
    return own == panels.end() ? nullptr : *own;
}

static void PutAt(LeaderboardUnitPanel& row, const RectTransform& tab, float height) {
    RectTransform& rect = row.Owner().MakeRect();
    rect.anchoredPosition = {0, height - tab.WorldRect().Top() + (rect.pivot.y - 0.5f) * rect.Size().y};
}

// Keeps the player's row at the edge, while his own place is beyond it.
void LeaderboardTab::StayInSight() {
    const auto* view = Owner().GetAbove<ScrollView>();
    const auto panels = content->Panels();
    if (!view || panels.empty()) return;
    const Rect seen = view->Owner().Rect()->WorldRect();
    const LeaderboardUnitPanel* own = OwnPanel();
    const Rect row = own ? own->Owner().Rect()->WorldRect() : Rect();
    const bool isAbove = own ? row.Center().y > seen.Center().y
                             : panels.front()->Context().Get<LeaderboardRow>().place > static_cast<int>(mine) + 1;
    const bool isSeen = own && row.y >= seen.y && row.Top() <= seen.Top();
    playerRow->Owner().SetActive(!isSeen);
    const float half = playerRow->Owner().MakeRect().Size().y / 2;
    if (!isSeen) PutAt(*playerRow, *Owner().Rect(), isAbove ? seen.Top() - half : seen.y + half);
}

// Scrolls the player's row to the middle, as far as the table goes.
void LeaderboardTab::ScrollToPlayer() {
    content->Reveal(mine);
    auto* view = Owner().GetAbove<ScrollView>();
    const LeaderboardUnitPanel* own = OwnPanel();
    if (!view || !own) return;
    const float hidden = view->content->Rect()->Size().y - view->Owner().Rect()->Size().y;
    const float way = view->Owner().Rect()->WorldRect().Center().y - own->Owner().Rect()->WorldRect().Center().y;
    if (hidden <= 0) return;
    const float end = Clamp01(view->NormalizedPosition().y - way / hidden);
    To([view] { return view->NormalizedPosition().y; }, [view](float now) { view->SetNormalizedPosition({0, now}); },
       end, ScrollingTime)
        .SetEase(Ease::OutQuad)
        .SetTime(TimeKind::Unscaled)
        .SetTarget(view)
        .Play(moving);
}

// ---- past one rival after the other ----

void LeaderboardTab::Move(size_t from, size_t to) {
    const LeaderboardRow player = rows[to];
    rows.erase(rows.begin() + static_cast<ptrdiff_t>(to));
    rows.insert(rows.begin() + static_cast<ptrdiff_t>(from), player);
    ShowRows(from);
    content->Reveal(from);
    isMoving = true;
    at = static_cast<float>(from);
    if (auto* view = Owner().GetAbove<ScrollView>()) view->movement = ScrollMovement::Unlimited;
    To([this] { return at; },
       [this](float now) {
           at = now;
           PassRivals();
       },
       static_cast<float>(to), MovingTime)
        .SetEase(Ease::InOutSine)
        .SetTime(TimeKind::Unscaled)
        .OnComplete([this] { StopMoving(); })
        .Play(moving);
}

void LeaderboardTab::PassRivals() {
    const auto next = static_cast<size_t>(std::lround(at));
    if (next == mine) return;
    const auto from = rows.begin() + static_cast<ptrdiff_t>(mine), to = rows.begin() + static_cast<ptrdiff_t>(next);
    if (to > from) std::rotate(from, from + 1, to + 1);
    else std::rotate(to, from, from + 1);
    ShowRows(next);
}

// The player is in the middle. His place in the list is empty, and the rival next to it comes towards it.
void LeaderboardTab::StayOnTheWay() {
    auto* view = Owner().GetAbove<ScrollView>();
    if (view && !OwnPanel()) content->Reveal(mine);
    const LeaderboardUnitPanel* own = OwnPanel();
    if (!view || !own) return;
    const float line = own->Owner().Rect()->Size().y + content->Owner().GetOrAdd<LayoutGroup>().spacing.y;
    const float way = at - static_cast<float>(mine), slot = own->Owner().Rect()->anchoredPosition.y;
    for (LeaderboardUnitPanel* panel : content->Panels()) {
        const int below = panel->Context().Get<LeaderboardRow>().place - 1 - static_cast<int>(mine);
        panel->Owner().GetOrAdd<CanvasGroup>().alpha = below == 0 ? 0 : 1;
        if (std::abs(below) == 1)
            panel->Owner().Rect()->anchoredPosition.y =
                slot - line * (static_cast<float>(below) - (below * way > 0 ? way : 0));
    }
    const float middle = view->Owner().Rect()->WorldRect().Center().y;
    view->content->Rect()->anchoredPosition.y += middle - (own->Owner().Rect()->WorldRect().Center().y - way * line);
    playerRow->Owner().SetActive(true);
    PutAt(*playerRow, *Owner().Rect(), middle);
}

void LeaderboardTab::StopMoving() {
    moving.Renew();
    if (!std::exchange(isMoving, false)) return;
    for (LeaderboardUnitPanel* panel : content->Panels()) panel->Owner().GetOrAdd<CanvasGroup>().alpha = 1;
    if (auto* view = Owner().GetAbove<ScrollView>()) view->movement = ScrollMovement::Elastic;
}

void LeaderboardTab::Describe(Fields& fields) { FIELDS(playerPlace, content, playerRow); }

// ---- popups ----

void EventProgressPopup::OnShow() {
    BaseEventController* event = BaseEventController::Current();
    if (!event) return Hide();
    timer->Show(event);
    const bool hasTable = event->Leaderboard() && event->IsAnyMilestoneReached();
    tabs->Owner().SetActive(hasTable);
    tabs->SetCaptions({LocalizableText{"{event.table}"}.Localize(), LocalizableText{"{event.milestones}"}.Localize()});
    for (const auto& milestone : event->MilestoneControllers()) {
        Merge(milestone->IsCompleted().Stream(), milestone->IsClaimed().Stream()).Subscribe(showing, [this, event] {
            tabs->SetBadges({false, std::ranges::any_of(event->MilestoneControllers(),
                                                        [](const auto& one) { return one->HasReward(); })});
        });
    }
    tabs->OnRadioButtonSelected().Subscribe(showing, [this](int tab) { SelectTab(tab); });
    const ProgressPopupData wanted =
        Context().Is<ProgressPopupData>() ? Context().Get<ProgressPopupData>() : ProgressPopupData{.tabIndex = 1};
    const bool wasAway = wanted.openPlace == ProgressPopupOpenPlace::AfterStartGame;
    SelectTab(hasTable && wanted.tabIndex == 0 ? 0 : 1,
              wasAway ? LeaderboardMoveType::Long : LeaderboardMoveType::Short);
}

void EventProgressPopup::SelectTab(int index, LeaderboardMoveType animation) {
    const int event = BaseEventController::Current()->Index();
    (index == 0 ? static_cast<UIElementBase&>(*milestonesTab) : *leaderboardTab).Hide(TransitionMode::Force);
    if (index == 0) leaderboardTab->Show(LeaderboardArgs{event, animation});
    else {
        milestonesTab->Show(event);
        // The table may have been scrolled to its end.
        if (auto* view = milestonesTab->Owner().GetAbove<ScrollView>()) view->SetNormalizedPosition({0, 1});
    }
    tabs->SetActiveButton(index);
}

void EventProgressPopup::Describe(Fields& fields) { FIELDS(timer, tabs, leaderboardTab, milestonesTab); }

void EventLeaderboardPopup::OnShow(int eventIndex) {
    leaderboardTab->Show(LeaderboardArgs{eventIndex, LeaderboardMoveType::Short});
    if (const BaseEventController* event = BaseEventController::At(eventIndex)) CloseWithStatus(*this, *event);
}

void EventMilestonePopup::OnShow(int eventIndex) {
    milestoneRewards->Show(eventIndex);
    if (const BaseEventController* event = BaseEventController::At(eventIndex)) CloseWithStatus(*this, *event);
}

}  // namespace dawn
