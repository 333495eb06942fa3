/*
 * Shows the weekly table of merge points page by page, hands out what points and places have
 * earned, and runs the button for it over the city. The state lives in the controller behind
 * Board(), and the views subscribe to its values for as long as they show. In the screen, Prepare
 * syncs with the server, picks the player's page and calls SetPage, which cancels the page before
 * and starts ShowPage. When a week is over, the open screen or the city button collects what the
 * points still bring, and the button also offers the rewards for places.
 */
#include "game/screens/merge/MergeLeaderboard.h"

#include "engine/canvas/Canvas.h"
#include "engine/frame/Timing.h"
#include "engine/tasks/Script.h"
#include "engine/text/Markup.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/Unasked.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/values/UIHelper.h"
#include "game/merge/MergeScreenIds.h"
#include "game/merge/MergeTwoService.h"
#include "game/ui/NoInternetPopup.h"
#include "game/ui/Pointer.h"

namespace dawn {

// Needs an account, as the result of Get() is used without a check. The city button tests for one
// before it comes here.
static MergeLeaderboardController& Board() { return ServerUserController::Get()->MergeLeaderboard(); }

// ---- rows ----

void MergeLeaderboardUnitPanel::OnShow(const LeaderboardUserData& row) {
    const ServerLeaderboardUnit unit(row);
    place->SetText(UIHelper::FormatRaiting(row.pos));
    avatar.LoadImmediate(unit.Avatar().Portrait());
    nickname->SetText(Literal(unit.Avatar().Name()));
    points->SetText(UIHelper::FormatNumber(row.value));
    const auto rewards = row.pos > 0 ? Board().GetPlaceRewards(row.pos) : std::vector<RewardInfo>();
    if (rewards.empty()) rewardContent->Hide(TransitionMode::Force);
    else rewardContent->ShowAll(AsRewardInfos(rewards));
    // Places 1, 2 and 3 give the skins 0, 1 and 2, and places from 4 on give 3. The player's own
    // row gets 4 even when he is first.
    placeSkinSwitcher->ActivateSkin(row.uid == Board().Player().id ? 4 : std::clamp(row.pos - 1, 0, 3));
}

void MergeLeaderboardUnitPanel::Describe(Fields& fields) {
    FIELDS(place, avatar, nickname, points, rewardContent, placeSkinSwitcher);
}

// Take fromPlace 101 and amount 100, with rows from place 100 on. A player at place 120 gets index
// 20 and is numbered 101 + 20 - 1 = 120, and row 0 is dropped. If he has risen to place 90, his
// index of -10 is clamped to 0, so he is the row that is dropped, and the one who was 100th opens
// the page as 101st.
std::vector<LeaderboardUserData> FormatUsers(std::vector<LeaderboardUserData> rows, const LeaderboardUserData& player,
                                             int fromPlace, int amount) {
    // His row from the server goes first, so that he can't stand in the list twice.
    std::erase_if(rows, [&](const LeaderboardUserData& row) { return row.uid == player.uid; });
    const int extra = fromPlace > 1, at = player.pos + extra - fromPlace;
    // Without a place, or with one past this page, he is left out. The clamp also covers a list
    // that is shorter than his place.
    if (player.pos > 0 && at < amount + extra)
        rows.insert(rows.begin() + std::clamp(at, 0, static_cast<int>(rows.size())), player);
    for (int i = extra; i < static_cast<int>(rows.size()); ++i)
        rows[static_cast<size_t>(i)].pos = fromPlace + i - extra;
    if (extra && !rows.empty()) rows.erase(rows.begin());
    if (rows.size() > static_cast<size_t>(amount)) rows.resize(static_cast<size_t>(amount));
    return rows;
}

void PointsRewardPanel::OnShow(const PointsReward& reward) {
    picture.LoadImmediate(reward.picture);
    glow->SetActive(reward.waits);
}

void PointsRewardPanel::Describe(Fields& fields) { FIELDS(picture, glow); }

// ---- the table ----

// Gives the player what the points of the week that is over had still to bring.
static void TakeWhatIsLeft() {
    if (Rewards earned; Board().TryReset(earned) && !earned.empty())
        UiManager::Get().ShowUiElement(UiElementInfo::Of<MergeWeekOverPopup>(), earned, {.force = true});
}

void MergeLeaderboardScreen::OnShow() {
    timerText->Follow(showing, [] { return Board().ResetTimer().Get(); });
    // Another week has another table. About the same one, answers differ by moments.
    const auto followWeek = [this, end = DateTime()](const std::shared_ptr<SimpleTimer>& timer) mutable {
        if (!timer) return;
        // The first finish time is only noted, since OnShow calls Prepare itself. After that a
        // shift of seven days loads the table again, and one of a few seconds doesn't.
        const DateTime before = std::exchange(end, timer->FinishTime());
        if (before != DateTime() && end - before > TimeSpan::FromDays(1)) Prepare();
    };
    Board().ResetTimer().Subscribe(showing, followWeek);
    // So has it other rewards on the way. The new points come in the same frame.
    Board().ShouldReset().Subscribe(showing, [this](bool isOver) {
        if (isOver) Frame::Get().Next(showing, TakeWhatIsLeft);
    });
    NowAndEvery(1, TimeKind::Unscaled).Subscribe(showing, [this] {
        const auto& timer = Board().ResetTimer().Get();
        timerProgress->SetValue(timer ? 1 - timer->Progress() : 0);
    });
    Merge(Board().LocalPoints().Stream().AsUnit(), Board().LastReceivedRewardIndex().Stream().AsUnit(),
          Board().LastCollectedRewardIndex().Stream().AsUnit())
        .Subscribe(showing, [this] { ShowReward(); });
    firstButton->Clicks().Subscribe(showing, [this] { SetPage(1, false); });
    prevButton->Clicks().Subscribe(showing, [this] { SetPage(std::max(currentPageNumber - 1, 1), false); });
    nextButton->Clicks().Subscribe(showing, [this] { SetPage(std::min(currentPageNumber + 1, LastPage()), false); });
    claimButton->Clicks().Subscribe(showing, [] { Board().ClaimReward(); });
    goButton->Clicks().Subscribe(showing, [this] {
        Hide();
        if (auto* service = MergeTwoService::Get()) service->OpenMergeScreen();
    });
    Prepare();
}

// Shows the next reward on the way, or one that waits.
void MergeLeaderboardScreen::ShowReward() {
    // When no reward is left this is null: name and picture become empty, and the container isn't
    // filled anew.
    const RewardContainerConfig* next = Board().GetNextReward();
    containerName->SetText(next ? next->name.Localize() : "");
    if (next) container->ShowAll(AsRewardInfos(next->rewards));
    const int points = Board().LocalPoints()->AsInt(), target = Board().GetNextPointsTarget();
    pointsProgressbar->SetValue(target > 0 ? static_cast<float>(points) / static_cast<float>(target) : 0);
    pointsProgress->SetText(Format("{0} / {1}", UIHelper::FormatNumber(points), UIHelper::FormatNumber(target)));
    // With 5 received and 3 collected, 2 are waiting: the claim button replaces the go button and
    // "×2" appears. A single one is shown without a number.
    const int waiting = Board().LastReceivedRewardIndex() - Board().LastCollectedRewardIndex();
    containerPicture->Show(PointsReward{next ? next->picture : SpriteSource(), waiting > 0});
    claimButton->Owner().SetActive(waiting > 0);
    goButton->Owner().SetActive(waiting <= 0);
    rewardsAmount->SetText(waiting > 1 ? "×" + std::to_string(waiting) : "");
}

void MergeLeaderboardScreen::Prepare() {
    player->Show(Board().Player().AsUserData());
    Start(showing, [this](CancellationToken cancel) -> Task<> {
        const auto response = co_await WaitFor(ServerUserController::Get()->Sync(), cancel);
        if (!response.isValid) {
            // The popup may outlive the screen, so the retry holds a handle and runs only if the
            // screen still shows.
            NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<MergeLeaderboardScreen>(this)] {
                if (self && self->IsShowing()) self->Prepare();
            });
            co_return;
        }
        player->Show(Board().Player().AsUserData());
        // Rounds up to the page that holds his place: with 100 rows a page, place 100 is on page
        // 1, 101 on page 2 and 250 on page 3. Without a place the result 0 is raised to 1.
        SetPage(std::clamp((Board().Player().place + usersPerPage - 1) / usersPerPage, 1, LastPage()), true);
    });
}

void MergeLeaderboardScreen::SetPage(int number, bool focusOnPlayer) {
    currentPageNumber = number;
    currentPageText->SetText(Format("{0} / {1}", number, LastPage()));
    firstButton->SetInteractable(number > 1);
    prevButton->SetInteractable(number > 1);
    nextButton->SetInteractable(number < LastPage());
    // Cancels the loading of the page before, so that its late answer can't fill the list. It must
    // come before Start, which runs on the renewed lifetime.
    showingPage.Renew();
    Start(showingPage, [=, this](CancellationToken cancel) { return ShowPage(number - 1, focusOnPlayer, cancel); });
}

Task<> MergeLeaderboardScreen::ShowPage(int index, bool focusOnPlayer, CancellationToken cancel) {
    users->Empty();
    if (auto* view = users->Owner().GetAbove<ScrollView>()) view->SetNormalizedPosition({0, 1});
    loadingText->Owner().SetActive(true);
    const double since = Frame::Get().UnscaledTime();
    // One snapshot serves the whole page, so the list and the player's own panel agree even if his
    // points change during the wait.
    const LeaderboardUserData me = Board().Player().AsUserData();
    const int fromPlace = index * usersPerPage + 1, extra = index > 0;
    // Index 1 asks for 101 rows from place 100 on. FormatUsers uses up the one in front when the
    // player has moved to an earlier page.
    auto page = co_await WaitFor(Board().GetUsers(fromPlace - extra, usersPerPage + extra, cancel), cancel);
    // With the default of 0.5, an answer after 0.2 seconds is held back for 0.3 more, so the
    // loading text doesn't just flash.
    const double rest = minTransitionTime - (Frame::Get().UnscaledTime() - since);
    if (rest > 0) co_await UnscaledSeconds(rest, cancel);

    const auto rows = page.isValid ? FormatUsers(std::move(page.data), me, fromPlace, usersPerPage)
                                   : std::vector<LeaderboardUserData>();
    loadingText->Owner().SetActive(false);
    users->ShowAll(rows);
    player->Show(me);
    // Gives the new rows a frame to be laid out before the list scrolls to one of them.
    co_await NextFrame(cancel);
    const auto row = std::ranges::find(rows, me.uid, &LeaderboardUserData::uid);
    // Who has something to take sees that first.
    const bool isRewardWaiting = Board().LastReceivedRewardIndex() > Board().LastCollectedRewardIndex();
    if (focusOnPlayer && !isRewardWaiting && row != rows.end())
        ScrollToItem(*users, static_cast<size_t>(row - rows.begin()), true);
    BeckonAtEnds(*users, prevButton, nextButton, showingPage);
}

void MergeLeaderboardScreen::Describe(Fields& fields) {
    FIELDS(usersPerPage, minTransitionTime, timerProgress, timerText, containerPicture, containerName, container,
           pointsProgressbar, pointsProgress, goButton, claimButton, rewardsAmount, player, loadingText, users,
           firstButton, prevButton, currentPageText, nextButton);
}

// ---- the end of a week ----

void MergeLeaderboardRewardPopup::OnShow(const LeaderboardRewardActionData& data) {
    rewardData = data;
    avatar.LoadImmediate(Board().Player().Avatar().Portrait());
    nickname->SetText(Literal(Board().Player().Avatar().Name()));
    place->SetText(UIHelper::FormatRaiting(data.place));
    rewardContent->ShowAll(AsRewardInfos(Board().RewardsOf(data)));
    // Only closes the popup. The claim is made in OnHide, so closing it in another way pays as
    // well.
    claimButton->Clicks().Subscribe(showing, [this] { Hide(); });
}

void MergeLeaderboardRewardPopup::OnHide() {
    // Emptied before the claim, so a second OnHide claims nothing.
    if (const auto data = std::exchange(rewardData, {})) Board().ClaimPlaceRewards(*data);
}

void MergeLeaderboardRewardPopup::Describe(Fields& fields) {
    FIELDS(avatar, nickname, place, rewardContent, claimButton);
}

// ---- over the city ----

void MergeLeaderboardRewardIndicator::Follow(Lifetime& showing, Callback<void(bool)> tell) const {
    Merge(Board().LastReceivedRewardIndex().Stream(), Board().LastCollectedRewardIndex().Stream())
        .Subscribe(showing, [tell = std::move(tell)]() mutable {
            tell(Board().LastReceivedRewardIndex() > Board().LastCollectedRewardIndex());
        });
}

void MergeLeaderboardButton::OnShow() {
    const ICenter* city = ICenter::Current();
    if (!ServerUserController::Get() || !city || city->EventId()) return Owner().SetActive(false);
    ScreenButton::OnShow();
    Merge(Board().IsReady().Stream().AsUnit(), Board().LocalPoints().Stream().AsUnit()).Subscribe(showing, [this] {
        pointsText->SetText(Board().IsReady() ? UIHelper::FormatNumber(Board().LocalPoints()->AsInt()) : "");
    });
    timerText->Follow(showing, [] { return Board().IsReady() ? Board().ResetTimer().Get() : nullptr; });
    // TellOfRewards gives up while the player is busy and notes nothing as told, so it is tried
    // again whenever something has closed.
    Merge(Board().ShouldReset().Stream().AsUnit(),
          ServerUserController::Get()->UnresolvedLeaderboardRewards().Stream().AsUnit(),
          UiManager::Get().OnAfterHide().AsUnit())
        .Subscribe(showing, [this] { Frame::Get().Next(showing, [this] { TellOfRewards(); }); });
}

void MergeLeaderboardButton::TellOfRewards() {
    if (!IsPlayerFree() || !CanShowUnasked()) return;
    if (Rewards earned; Board().TryReset(earned) && !earned.empty()) {
        ShowUnasked(UiElementInfo::Of<MergeWeekOverPopup>(), earned, {.priority = UiPriorities::MergeLeaderboard});
    }
    // A copy, so a claim inside the loop can't change the list that is being walked.
    const auto open = ServerUserController::Get()->UnresolvedLeaderboardRewards().Get();
    std::erase_if(told, [&](const auto& one) { return !std::ranges::count(open, one); });
    for (const LeaderboardRewardActionData& one : open) {
        if (one.leaderboardId != Board().LeaderboardID() || std::ranges::count(told, one)) continue;
        // Noted before the claim or the popup, so that another run while the entry is still open
        // neither claims nor shows it again.
        told.push_back(one);
        if (Board().RewardsOf(one).empty()) {  // nobody wants to hear that
            Board().ClaimPlaceRewards(one);
            continue;
        }
        ShowUnasked(Screens::MergeLeaderboardRewardPopup, one,
                    {.priority = UiPriorities::MergeLeaderboardPlace, .condition = [one] {
                         // The popup may have to wait for its turn. By then the reward may be
                         // settled or the account gone, so both are looked up afresh.
                         const ServerUserController* account = ServerUserController::Get();
                         return account && std::ranges::count(account->UnresolvedLeaderboardRewards().Get(), one) > 0;
                     }});
    }
}

void MergeLeaderboardButton::Describe(Fields& fields) {
    ScreenButton::Describe(fields);
    FIELDS(pointsText, timerText);
}

}  // namespace dawn
