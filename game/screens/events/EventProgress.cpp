#include "game/screens/events/EventProgress.h"

#include "engine/text/Markup.h"
#include "framework/ui/UIHelper.h"
#include "framework/ui/UiManager.h"

namespace dawn {

namespace {

// A list this long is read from the top, and then around the player.
constexpr int FirstPlaces = 3, Neighbours = 4;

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
    const int place = row.unit->place;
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

void LeaderboardTab::OnShow(int eventIndex) {
    BaseEventController* event = BaseEventController::At(eventIndex);
    LeaderboardController* table = event ? event->Leaderboard() : nullptr;
    if (!table) return;
    table->RecalculateUnitProgress();
    if (!table->Loaded()) return;
    const int mine = table->Player().place;
    std::vector<LeaderboardRow> rows;
    for (EventRankedUnit* unit : table->SortedUnits()) {
        if (unit->place <= FirstPlaces || std::abs(unit->place - mine) <= Neighbours) rows.push_back({event, unit});
    }
    playerPlace->SetText(UIHelper::FormatRaiting(mine));
    content->ShowAll(rows);
    table->SetLastPlayerPlace();
}

void LeaderboardTab::Describe(Fields& fields) {
    fields.Add("playerPlace", playerPlace);
    fields.Add("content", content);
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
    const bool wantsTable = Context().Is<ProgressPopupData>() && Context().Get<ProgressPopupData>().tabIndex == 0;
    SelectTab(hasTable && wantsTable ? 0 : 1);
}

void EventProgressPopup::SelectTab(int index) {
    const int event = BaseEventController::Current()->Index();
    (index == 0 ? static_cast<UIElementBase&>(*milestonesTab) : *leaderboardTab).Hide(TransitionMode::Force);
    (index == 0 ? static_cast<UIElementBase&>(*leaderboardTab) : *milestonesTab).Show(event);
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
    leaderboardTab->Show(eventIndex);
    if (const auto* event = BaseEventController::At(eventIndex)) CloseWithStatus(*this, *event);
}

void EventMilestonePopup::OnShow(int eventIndex) {
    milestoneRewards->Show(eventIndex);
    if (const auto* event = BaseEventController::At(eventIndex)) CloseWithStatus(*this, *event);
}

}  // namespace dawn
