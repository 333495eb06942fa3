#include "game/screens/events/EventProgress.h"

#include "engine/canvas/ScrollView.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Markup.h"
#include "framework/ui/UIHelper.h"
#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

constexpr float MovingTime = 3;  // from one place to any other

// What the popup says is over with the event's status.
void CloseWithStatus(UIElementBase& popup, const BaseEventController& event) {
    event.Status().Changes().Subscribe(popup.Showing(), [&popup] { popup.Hide(); });
}

}  // namespace

// ---- milestones ----

void EventMilestoneStatePanel::OnShow(MilestoneController& milestone) {
    ordinalNumber->SetText(std::to_string(milestone.index + 1));
    requirement->SetText(milestone.info.requirement.amount.ToString());
    reward->Show(milestone.info.reward.AsRewardInfo());
    Merge(milestone.IsCompleted().Stream(), milestone.IsClaimed().Stream()).Subscribe(showing, [this, &milestone] {
        skin->ActivateSkin(milestone.IsClaimed() ? 3 : milestone.IsCompleted() ? 2 : 0);
        claimButton->Owner().SetActive(milestone.HasReward() && BaseEventController::Current());
    });
    claimButton->Clicks().Subscribe(showing, [&milestone] { milestone.Claim(); });
}

void EventMilestoneStatePanel::Describe(Fields& fields) {
    fields.Add("ordinalNumber", ordinalNumber);
    fields.Add("requirement", requirement);
    fields.Add("reward", reward);
    fields.Add("claimButton", claimButton);
    fields.Add("skin", skin);
}

void MilestoneRewards::OnShow(int eventIndex) {
    const BaseEventController* event = BaseEventController::At(eventIndex);
    if (!event) return;
    milestonePanels->ShowAll(event->MilestoneControllers());
    event->MilestonesCompleted().Subscribe(showing, [this](int completed) {
        const auto panels = milestonePanels->Panels();
        if (completed < static_cast<int>(panels.size())) panels[static_cast<size_t>(completed)]->skin->ActivateSkin(1);
    });
}

// ---- the table ----

void LeaderboardUnitPanel::OnShow(const LeaderboardRow& row) {
    const int place = row.place;
    placeNumberText->SetText(std::to_string(place));
    nameText->SetText(Literal(row.unit->Avatar().Name()));
    icon.LoadImmediate(row.unit->Avatar().Portrait());
    resourceText->SetText(row.unit->points->ToString());
    rewardContent->ShowAll(AsRewardInfos(row.event->RewardsOfPlace(place)));
    angleSkinSwitcher->ActivateSkin(row.unit->IsPlayer() ? 4 : std::min(place - 1, 3));
}

void LeaderboardUnitPanel::Describe(Fields& fields) {
    fields.Add("placeNumberText", placeNumberText);
    fields.Add("icon", icon);
    fields.Add("nameText", nameText);
    fields.Add("resourceText", resourceText);
    fields.Add("rewardContent", rewardContent);
    fields.Add("angleSkinSwitcher", angleSkinSwitcher);
}

void LeaderboardTab::OnShow(const LeaderboardArgs& args) {
    moving.Renew();
    Frame::Get().On(FrameStep::Layout).Subscribe(showing, [this] { KeepInSight(); });
    BaseEventController* event = BaseEventController::At(args.eventIndex);
    LeaderboardController* table = event ? event->Leaderboard() : nullptr;
    if (!table) return;
    table->RecalculateUnitProgress();
    if (!table->Loaded()) return;
    rows.clear();
    for (EventRankedUnit* unit : table->SortedUnits()) rows.push_back({event, unit, static_cast<int>(rows.size()) + 1});
    const auto mine = static_cast<size_t>(std::ranges::find(rows, &table->Player(), &LeaderboardRow::unit) - rows.begin());
    const int before = table->LastPlayerPlace();
    const size_t from = before < 0 ? rows.size() - 1 : std::min(static_cast<size_t>(before), rows.size() - 1);
    table->SetLastPlayerPlace();
    if (args.animationType == LeaderboardMoveType::Long && from != mine) return Move(from, mine);
    ShowRows(mine);
    if (args.animationType == LeaderboardMoveType::None) content->Reveal(0);
}

void LeaderboardTab::ShowRows(size_t player) {
    for (size_t i = 0; i < rows.size(); ++i) rows[i].place = static_cast<int>(i) + 1;
    mine = player;
    playerPlace->SetText(UIHelper::FormatRaiting(static_cast<int>(player) + 1));
    playerRow->Show(rows[player]);
    content->ShowAll(rows);
    content->Reveal(player);
}

void LeaderboardTab::KeepInSight() {
    const auto* view = Owner().GetAbove<ScrollView>();
    const auto panels = content->Panels();
    if (!view || panels.empty()) return;
    const Rect seen = view->Owner().Rect()->WorldRect(), tab = Owner().Rect()->WorldRect();
    const int place = static_cast<int>(mine) + 1;
    const auto own = std::ranges::find(panels, place, [](const LeaderboardUnitPanel* panel) { return panel->Context().Get<LeaderboardRow>().place; });
    const Rect row = own == panels.end() ? Rect() : (*own)->Owner().Rect()->WorldRect();
    const bool isAbove = own == panels.end() ? panels.front()->Context().Get<LeaderboardRow>().place > place : row.Center().y > seen.Center().y;
    const bool isSeen = own != panels.end() && row.y >= seen.y && row.Top() <= seen.Top();
    RectTransform& edge = playerRow->Owner().MakeRect();
    playerRow->Owner().SetActive(!isSeen);
    if (isSeen) return;
    const float half = edge.Size().y / 2;
    edge.anchoredPosition = {0, (isAbove ? seen.Top() - half : seen.y + half) - tab.Top() + (edge.pivot.y - 0.5f) * 2 * half};
}

// Past one rival after the other.
void LeaderboardTab::Move(size_t from, size_t to) {
    const LeaderboardRow player = rows[to];
    rows.erase(rows.begin() + static_cast<ptrdiff_t>(to));
    rows.insert(rows.begin() + static_cast<ptrdiff_t>(from), player);
    ShowRows(from);
    const size_t steps = from > to ? from - to : to - from;
    Frame::Get().Every(moving, MovingTime / static_cast<float>(steps + 1), [this, at = from, to]() mutable {
        const size_t next = at > to ? at - 1 : at + 1;
        std::swap(rows[at], rows[next]);
        at = next;
        if (at == to) moving.Renew();
        ShowRows(at);
    }, TimeKind::Unscaled);
}

void LeaderboardTab::Describe(Fields& fields) {
    fields.Add("playerPlace", playerPlace);
    fields.Add("content", content);
    fields.Add("playerRow", playerRow);
}

// ---- popups ----

void EventProgressPopup::OnShow() {
    BaseEventController* event = BaseEventController::Current();
    if (!event) return Hide();
    timer->Show(event);
    const bool hasTable = event->Leaderboard() && event->IsAnyMilestoneReached();
    leaderboardButton->Owner().SetActive(hasTable);
    milestonesButton->Owner().SetActive(hasTable);
    leaderboardButton->Clicks().Subscribe(showing, [this] { SelectTab(0); });
    milestonesButton->Clicks().Subscribe(showing, [this] { SelectTab(1); });
    const ProgressPopupData wanted = Context().Is<ProgressPopupData>() ? Context().Get<ProgressPopupData>() : ProgressPopupData{.tabIndex = 1};
    const bool wasAway = wanted.openPlace == ProgressPopupOpenPlace::AfterStartGame;
    SelectTab(hasTable && wanted.tabIndex == 0 ? 0 : 1, wasAway ? LeaderboardMoveType::Long : LeaderboardMoveType::Short);
}

void EventProgressPopup::SelectTab(int index, LeaderboardMoveType animation) {
    const int event = BaseEventController::Current()->Index();
    (index == 0 ? static_cast<UIElementBase&>(*milestonesTab) : *leaderboardTab).Hide(TransitionMode::Force);
    if (index == 0) leaderboardTab->Show(LeaderboardArgs{event, animation});
    else milestonesTab->Show(event);
    leaderboardButton->SetInteractable(index != 0);
    milestonesButton->SetInteractable(index == 0);
}

void EventProgressPopup::Describe(Fields& fields) {
    fields.Add("timer", timer);
    fields.Add("leaderboardButton", leaderboardButton);
    fields.Add("milestonesButton", milestonesButton);
    fields.Add("leaderboardTab", leaderboardTab);
    fields.Add("milestonesTab", milestonesTab);
}

void EventLeaderboardPopup::OnShow(int eventIndex) {
    leaderboardTab->Show(LeaderboardArgs{eventIndex});
    if (const auto* event = BaseEventController::At(eventIndex)) CloseWithStatus(*this, *event);
}

void EventMilestonePopup::OnShow(int eventIndex) {
    milestoneRewards->Show(eventIndex);
    if (const auto* event = BaseEventController::At(eventIndex)) CloseWithStatus(*this, *event);
}

}  // namespace dawn
