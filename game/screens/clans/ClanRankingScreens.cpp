/*
 * Fills the ranking of clans, page by page below the three best, and the ranking of the members in
 * the running clash event. For clans, Prepare syncs and picks the page of the player's clan, and
 * SetPage starts ShowPage, which loads the three best and then the page. FormatClans sorts the
 * player's clan into both by its local value, since the server's list may lag behind. The members'
 * list is instead read from the clash event after ClanController has updated it.
 */
#include "game/screens/clans/ClanRankingScreens.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/frame/Frame.h"
#include "engine/text/Markup.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/lists/Scrolling.h"
#include "framework/ui/values/UIHelper.h"
#include "game/account/Avatars.h"
#include "game/clans/ClanScreenIds.h"
#include "game/ui/NoInternetPopup.h"
#include "game/ui/Pointer.h"

namespace dawn {

// Places 1, 2 and 3 give skins 0, 1 and 2. All later places give 3, and so does 0 or less, which
// means no place.
static int SkinOfPlace(int place) { return place > 0 ? std::min(place - 1, 3) : 3; }

// ---- clans ----

void ClansLeaderboardUnitPanel::OnShow(const LeaderboardClanData& clan) {
    const bool isMine = clan.clanId == ClanController::Get()->Id().Get();
    place->SetText(UIHelper::FormatRaiting(clan.pos));
    banner->Show(ClanBanner::Parse(clan.icon));
    nickname->SetText(Literal(clan.name));
    points->SetText(UIHelper::FormatNumber(clan.value));
    // The player's own clan has skin 0, the others have 1. Only the others can be opened from
    // here.
    playerSkinSwitcher->ActivateSkin(!isMine);
    placeSkinSwitcher->ActivateSkin(SkinOfPlace(clan.pos));
    openClanInfoButton->Owner().SetActive(!isMine);
    openClanInfoButton->Clicks().Subscribe(
        showing, [id = clan.clanId] { UiManager::Get().ShowUiElement(Screens::ClanInfoScreen, id, {.force = true}); });
}
void ClansLeaderboardUnitPanel::Describe(Fields& fields) {
    FIELDS(place, banner, nickname, points, openClanInfoButton, playerSkinSwitcher, placeSkinSwitcher);
}

// Puts the player's clan where its value belongs in a list sorted downwards, numbers the rows,
// cuts the list to the amount and returns the clan's place. From a place after the first, the list
// must begin with one extra row, the clan just before the page. Example: fromPlace 3, amount 3,
// values 90, 80, 60, 50 and 70 for the player's clan. It goes before 60, the rows after 90 get
// places 4 to 7, and 80, 70, 60 remain. The result is 5.
int FormatClans(std::vector<LeaderboardClanData>& list, const LeaderboardClanData& mine, int fromPlace, int amount,
                bool isTop) {
    int place = mine.pos;
    const bool hasExtra = fromPlace > 1;
    // A clan without points isn't sorted in. Only the extra row goes, and the place stays as it
    // was.
    if (mine.value == 0) {
        if (hasExtra && !list.empty()) list.erase(list.begin());
        return place;
    }
    // The server's row for this clan may hold an older value, so it goes before the clan is put in
    // again. Otherwise it could appear twice.
    std::erase_if(list, [&](const LeaderboardClanData& clan) { return clan.clanId == mine.clanId; });
    // Putting the clan in again would push this page down by one place too many.
    const bool isOnEarlierPage = !isTop && mine.pos > 0 && mine.pos < fromPlace;  // where the server counts it already
    int index = hasExtra ? -1 : 0;
    // Clans with the same value stay ahead of the player's. If even the first row has less, the
    // clan goes to the front. On a page with an extra row it thereby takes that row's spot, and
    // the clan that was there moves onto the page.
    if (!list.empty() && list[0].value >= mine.value) {
        const auto below = std::ranges::find_if(list, [&](const auto& clan) { return clan.value < mine.value; });
        index = static_cast<int>(below - list.begin());
    }
    const size_t at = static_cast<size_t>(std::clamp(index, 0, static_cast<int>(list.size())));
    if (index < amount && !isOnEarlierPage) list.insert(list.begin() + static_cast<std::ptrdiff_t>(at), mine);
    // Row 0 stands for fromPlace, so row i has the place fromPlace + i. The extra row needs no
    // number, as it is removed next. If the player's clan sits there, its place stays the one it
    // came with.
    for (size_t i = hasExtra; i < list.size(); ++i) {
        list[i].pos = fromPlace + static_cast<int>(i);
        if (list[i].clanId == mine.clanId) place = list[i].pos;
    }
    if (hasExtra && !list.empty()) list.erase(list.begin());
    if (list.size() > static_cast<size_t>(amount)) list.resize(static_cast<size_t>(amount));
    return place;
}

void ClansLeaderboardScreen::OnShow() {
    myClan->Hide();
    for (const auto& clan : top3Clans) clan->Hide();
    firstPageArrow->Clicks().Subscribe(showing, [this] { SetPage(1, false); });
    previousArrow->Clicks().Subscribe(showing, [this] { SetPage(std::max(currentPageNumber - 1, 1), false); });
    nextArrow->Clicks().Subscribe(showing, [this] { SetPage(std::min(currentPageNumber + 1, LastPage()), false); });
    loadIndicator->Show();
    Prepare();
}

void ClansLeaderboardScreen::Prepare() {
    Start(showing, [this](CancellationToken cancel) -> Task<> {
        loadIndicator->SetState(ELoadIndicatorState::Loading);
        // The sync comes first because the choice of the page below depends on the clan's rating.
        const auto response = co_await WaitFor(ClanController::Get()->Sync(), cancel);
        if (!response.isValid) {
            NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<ClansLeaderboardScreen>(this)] {
                if (self && self->IsShowing()) self->Prepare();
            });
            co_return;
        }
        // The three best aren't on the pages, so page 1 begins with place 4. With 10 clans a page,
        // place 13 gives (10 + 9) / 10 = 1 and place 14 gives (11 + 9) / 10 = 2. A place among the
        // first three, or none, is clamped to page 1.
        const int place = ClanController::Get()->Raiting() - 3;
        SetPage(std::clamp((place + clansPerPage - 1) / clansPerPage, 1, LEADERBOARD_CLANS / clansPerPage), true);
    });
}

void ClansLeaderboardScreen::SetPage(int number, bool focusOnPlayer) {
    currentPageNumber = number;
    currentPageText->SetText(Format("{0} / {1}", number, LastPage()));
    firstPageArrow->SetInteractable(number > 1);
    previousArrow->SetInteractable(number > 1);
    nextArrow->SetInteractable(number < LastPage());
    // Ends the work for the former page. A late answer for it would otherwise fill the list after
    // the player has moved on.
    showingPage.Renew();
    Start(showingPage, [=, this](CancellationToken cancel) { return ShowPage(number - 1, focusOnPlayer, cancel); });
}

Task<> ClansLeaderboardScreen::ShowPage(int index, bool focusOnClan, CancellationToken cancel) {
    ClanController& clan = *ClanController::Get();
    clansLayout->Empty();
    if (auto* view = clansLayout->Owner().GetAbove<ScrollView>()) view->SetNormalizedPosition({0, 1});
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    const double since = Frame::Get().UnscaledTime();
    LeaderboardClanData mine = clan.GetClanAsData();

    // The three best are loaded before the page because the place found here goes into the second
    // FormatClans, which must know whether the clan already stands further up.
    auto top = co_await WaitFor(clan.GetClanPointsLeaderboard(1, 3, cancel), cancel);
    if (top.isValid) {
        mine.pos = FormatClans(top.data, mine, 1, 3, true);
        for (size_t i = 0; i < std::min(top.data.size(), top3Clans.size()); ++i) top3Clans[i]->Show(top.data[i]);
    }
    // Asks for one row more, beginning just before the page, as FormatClans needs. With 10 clans a
    // page, index 0 asks for places 3 to 13 and shows 4 to 13.
    const int fromPlace = index * clansPerPage + 3;
    auto page = co_await WaitFor(clan.GetClanPointsLeaderboard(fromPlace, clansPerPage + 1, cancel), cancel);
    if (page.isValid) {
        mine.pos = FormatClans(page.data, mine, fromPlace, clansPerPage, false);
        if (clan.InClan()) clan.SetRating(mine.pos);
    }
    // Keeps the loading state for at least minTransitionTime, so a quick answer doesn't make it
    // flicker. With 0.5 seconds and an answer after 0.2, it waits another 0.3.
    const double rest = minTransitionTime - (Frame::Get().UnscaledTime() - since);
    if (rest > 0) co_await UnscaledSeconds(rest, cancel);

    clansLayout->ShowAll(page.data);
    loadIndicator->SetState(ELoadIndicatorState::None);
    // Gives the new rows a frame to be laid out before the list scrolls to one of them.
    co_await NextFrame(cancel);
    const auto row = std::ranges::find(page.data, mine.clanId, &LeaderboardClanData::clanId);
    const bool isOnTop = std::ranges::count(top.data, mine.clanId, &LeaderboardClanData::clanId) > 0;
    // The separate row is left out when the clan already shows among the three best, when the page
    // failed to load, or when the player has no clan.
    if (isOnTop || !page.isValid || !clan.InClan()) myClan->Hide();
    else myClan->Show(mine);
    // Only the first page after Prepare scrolls to the clan. Turning pages by the arrows leaves
    // the list at its top.
    if (focusOnClan && row != page.data.end())
        ScrollToItem(*clansLayout, static_cast<size_t>(row - page.data.begin()), true);
    BeckonAtEnds(*clansLayout, previousArrow, nextArrow, showingPage);
}
void ClansLeaderboardScreen::Describe(Fields& fields) {
    FIELDS(clansPerPage, minTransitionTime, loadIndicator);
    FIELD(top3Clans, AtLeast(3));
    FIELDS(clansLayout, myClan, firstPageArrow, previousArrow, currentPageText, nextArrow);
}

// ---- members ----

void MembersLeaderboardUnitPanel::OnShow(const LeaderboardUserData& member) {
    place->SetText(UIHelper::FormatRaiting(member.pos));
    avatar.LoadImmediate(CustomizableAvatar(member.companyName, member.avatarId).Portrait());
    nickname->SetText(Literal(member.companyName));
    leader->Owner().SetActive(member.uid == ClanController::Get()->ClanLeaderId().Get());
    points->SetText(UIHelper::FormatNumber(member.value));
    const bool isMe = ClanController::Get()->IsMe(member.uid);
    memberSkinSwitcher->ActivateSkin(isMe);
    // The player's own row has skin 4, but a place among the first three counts for more: he gets
    // 1 in place 2 and 4 in place 7, where another member gets 3.
    placeSkinSwitcher->ActivateSkin(isMe && SkinOfPlace(member.pos) == 3 ? 4 : SkinOfPlace(member.pos));
}
void MembersLeaderboardUnitPanel::Describe(Fields& fields) {
    FIELDS(place, avatar, nickname, leader, points, memberSkinSwitcher, placeSkinSwitcher);
}

void MembersLeaderboardScreen::OnShow() {
    const ClanController& clan = *ClanController::Get();
    clanMembersCount->SetText(Format("{0}/{1}", clan.MembersCount().Get(), clan.Settings().maxPlayerCount));
    mePanel->Hide();
    myClanPanel->Hide();
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
    Message::Receive<ClanEventCloseMessage>().Subscribe(showing, [this] { Hide(); });
    tipsButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(UiElementInfo::Of<ClansLeaderboardTipsPopup>(), {}, {.force = true});
    });
    // Looks the event up at each call, because it can end or be replaced while the screen is open.
    const auto running = [] { return ClanEventsController::Get()->TryGetClanClashEvent(); };
    ShowTimeLeft(showing, *timeLeftText, *timeLeftProgress,
                 [running] { return running() ? running()->LastTime().Get() : nullptr; });
    GenericClanEvent* clash = running();
    const int shown = clash ? clash->EventId : -1;
    // Compares ids, so a change that leaves the same event running doesn't rebuild the screen.
    // With no event the id counts as -1, so the end of one also shows the screen anew, and the
    // subscriptions then fit what is running.
    ClanEventsController::Get()->OnEventsChanged().Subscribe(showing, [this, running, shown] {
        if ((running() ? running()->EventId : -1) != shown) Show(Context());  // the next one has begun
    });
    if (clash) {
        clash->Progress().Subscribe(showing, [this, clash] {
            LeaderboardClanData mine = ClanController::Get()->GetClanAsData();
            // The panel ranks the clan by what it has in this event, so the value from
            // GetClanAsData is replaced at each progress.
            mine.value = clash->GetLocalClanValue();
            myClanPanel->Show(mine);
        });
    }
    loadIndicator->Show();
    LoadMembers();
}

void MembersLeaderboardScreen::LoadMembers() {
    Start(showing, [this](CancellationToken cancel) { return Load(cancel); });
}

Task<> MembersLeaderboardScreen::Load(CancellationToken cancel) {
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    const auto response =
        co_await WaitFor(ClanController::Get()->UpdateClanMemberLeaderboard(ClanEventType::ClashEvent), cancel);
    if (!response.isValid) {
        NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<MembersLeaderboardScreen>(this)] {
            if (self && self->IsShowing()) self->LoadMembers();
        });
        co_return;
    }
    loadIndicator->SetState(ELoadIndicatorState::None);
    const GenericClanEvent* clash = ClanEventsController::Get()->TryGetClanClashEvent();
    // The event can end while the answer is awaited. The response only tells whether the update
    // worked; the users come from the event.
    if (!clash) co_return;
    const auto& users = clash->Users();
    membersLayout->ShowAll(users);

    // Once more at the top, only for somebody who would have to scroll to find himself.
    const auto isMe = [](const LeaderboardUserData& user) { return ClanController::Get()->IsMe(user.uid); };
    const auto me = std::ranges::find_if(users, isMe);
    auto* view = membersLayout->Owner().GetAbove<ScrollView>();
    if (me == users.end() || !view) co_return;
    // The rows were only just added. Without a rebuild their positions wouldn't be right yet for
    // the test of what is in sight.
    RebuildLayout(Owner());
    const bool isInSight = std::ranges::any_of(membersLayout->Panels(), [&](const MembersLeaderboardUnitPanel* row) {
        return isMe(row->Context().Get<LeaderboardUserData>()) && IsElementVisible(*view, row->Owner());
    });
    if (!isInSight) mePanel->Show(*me);
}
void MembersLeaderboardScreen::Describe(Fields& fields) {
    FIELDS(loadIndicator, timeLeftText, timeLeftProgress, clanMembersCount, myClanPanel, mePanel, membersLayout,
           tipsButton);
}

void ClansLeaderboardTipsPopup::OnShow() {
    const GenericClanEvent* clash = ClanEventsController::Get()->TryGetClanClashEvent();
    // Without a running event there is nothing to explain, so the popup closes itself at once.
    if (!clash) return Hide();
    picture.LoadImmediate(clash->Settings().icon);
    name->SetText(clash->Settings().name.Localize());
    description->SetText(clash->Settings().description.Localize());
}
void ClansLeaderboardTipsPopup::Describe(Fields& fields) { FIELDS(picture, name, description); }

}  // namespace dawn
