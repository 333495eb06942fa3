/*
 * Loads one clan or its list of members from the server and lets the player join, send a member
 * away or hand over the leadership. A screen clears what it showed before, then starts a coroutine
 * that belongs to its `showing` lifetime and writes either the data or an error. A wish from a
 * member's row takes a longer way: the row opens a bubble, the bubble's choice goes up the
 * hierarchy as a message, and the members screen asks for a confirmation before it calls
 * ClanController. After each such request the list is loaded again.
 */
#include "game/screens/clans/ClanInfoScreens.h"

#include <algorithm>

#include "engine/text/Markup.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "game/account/Avatars.h"
#include "game/ui/NoInternetPopup.h"

namespace dawn {

// ---- one clan ----

void ClanInfoScreen::OnShow(const std::string& clanId) {
    // The answer comes later, so everything that could still show a former clan is emptied or
    // hidden first.
    loadIndicator->Show();
    cityRestrictionsPanel->Hide();
    clanJoinTimer->Owner().SetActive(false);
    clanBannerPanel->Hide();
    for (Label* text :
         {clanName.Get(), clanLeader.Get(), clanMembers.Get(), clanDescription.Get(), clanJoinRestrictions.Get()})
        text->SetText("");
    joinButton->Owner().SetActive(false);
    // JoinToClan turns the button off while it waits. If that wait ended together with an earlier
    // showing, the button could still be off.
    joinButton->SetInteractable(true);
    viewMembersButton->Clicks().Subscribe(
        showing, [clanId] { UiManager::Get().ShowUiElement(Screens::ClanMembersScreen, clanId, {.force = true}); });
    joinButton->Clicks().Subscribe(showing, [this, clanId] {
        Start(showing, [this, clanId](CancellationToken cancel) { return JoinToClan(clanId, cancel); });
    });
    Start(showing, [this, clanId](CancellationToken cancel) { return LoadInfo(clanId, cancel); });
}

// The id is taken by value because the coroutine goes on after its first wait, when the caller's
// string may be gone. JoinToClan does the same.
Task<> ClanInfoScreen::LoadInfo(std::string clanId, CancellationToken cancel) {
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    const auto response = co_await WaitFor(ClanController::Get()->ClanInfo(clanId), cancel);
    if (!response.isValid) {
        loadIndicator->SetState(ELoadIndicatorState::Error);
        clanJoinRestrictions->SetText(ServerErrorText(response.errorCode));
        co_return;
    }
    const ClanInfoResponse& clan = response.data;
    // The answer names the leader only by his uid, so his name is looked up among the members. If
    // he isn't among them, the label stays empty.
    const auto leader = std::ranges::find(clan.users, clan.leaderId, &ClanInfoUserData::uid);
    loadIndicator->SetState(ELoadIndicatorState::None);
    clanBannerPanel->Show(ClanBanner::Parse(clan.icon));
    clanName->SetText(Literal(clan.name));
    clanLeader->SetText(leader == clan.users.end() ? "" : Literal(leader->companyName));
    clanMembers->SetText(Format("{0} / {1}", clan.users.size(), clan.maxClanSize));
    clanDescription->SetText(Literal(clan.description));
    UpdateRestrictions(clan);
}

// Decides between three states. While the player must wait, only the timer shows, even for a full
// clan. Without a wait, a full clan shows the refusal text. Otherwise the city panel appears, and
// the join button too if the player has no clan. With 50 of 50 members and a wait of a minute, the
// timer runs first and the refusal takes its place afterwards.
void ClanInfoScreen::UpdateRestrictions(const ClanInfoResponse& clan) {
    const TimeSpan wait = ClanController::Get()->CanCreateOrJoinClanIn();
    const bool mustWait = wait > TimeSpan(), isFull = static_cast<int>(clan.users.size()) >= clan.maxClanSize;
    clanJoinTimer->Owner().SetActive(mustWait);
    if (mustWait) {
        // When the wait is over, the method runs again and chooses the next state. The callback
        // holds its own copy of the clan, since the response it came from ends with LoadInfo. The
        // number of members is therefore still the one that was loaded.
        const auto timer = TimeSystem::Get().AddTimer(showing, wait, [this, clan] { UpdateRestrictions(clan); });
        clanJoinTimer->Follow(showing, [timer] { return timer; });
    }
    if (mustWait || isFull) cityRestrictionsPanel->Hide();
    else cityRestrictionsPanel->Show(clan.recruitment_level);
    clanJoinRestrictions->SetText(isFull && !mustWait ? ServerErrorDescription(static_cast<int>(ServerError::ClanFull))
                                                      : "");
    // The server decides about the player's city.
    joinButton->Owner().SetActive(!ClanController::Get()->InClan() && !mustWait && !isFull);
}

Task<> ClanInfoScreen::JoinToClan(std::string clanId, CancellationToken cancel) {
    // A second tap during the wait would start a second request.
    joinButton->SetInteractable(false);
    const auto response = co_await WaitFor(ClanController::Get()->JoinClan(clanId), cancel);
    joinButton->SetInteractable(true);
    if (!response.isValid) {
        clanJoinRestrictions->SetText(ServerErrorText(response.errorCode));
        co_return;
    }
    // This must come before the next line, because the clan's own screen is among those that get
    // closed. It hides this screen as well, so nothing after it touches the widgets here.
    CloseAllClanScreens();
    UiManager::Get().ShowUiElement(Screens::MyClanInfoScreen, {}, {.force = true});
}

void ClanInfoScreen::Describe(Fields& fields) {
    FIELDS(loadIndicator, clanBannerPanel, clanName, clanLeader, clanMembers, clanDescription, cityRestrictionsPanel,
           clanJoinTimer, clanJoinRestrictions, viewMembersButton, joinButton);
}

// ---- its members ----

void ClanMemberActionBubble::OnShow(const ClanMemberActions& actions) {
    for (const auto& [button, action] :
         {std::pair(kickMember.Get(), actions.kick), std::pair(makeLeader.Get(), actions.makeLeader)}) {
        // The action is copied because the list of pairs lives only as long as the loop, while the
        // click comes later.
        button->Clicks().Subscribe(showing, [this, action = action] {
            Hide();
            action();
        });
    }
}
void ClanMemberActionBubble::Describe(Fields& fields) { FIELDS(kickMember, makeLeader); }

void ClanMemberInfoElem::OnShow(const ClanMemberInfo& member) {
    avatar.LoadImmediate(CustomizableAvatar(member.companyName, member.avatarId).Portrait());
    memberName->SetText(Literal(member.companyName));
    memberCityIndex->SetText(LocalizableText{"{clans.city}"}.Localize({Tokens::Level(member.level)}));
    clanPoints->SetText(BigNumber(member.ClanPoints).ToString());
    isMeSkinSwitcher->ActivateSkin(member.IsMe);
    settingsButton->Owner().SetActive(member.ShowAdminLayer);
    settingsButton->Clicks().Subscribe(showing, [this, member] {
        // Turns a message into a callback that sends it upwards from this row. The bubble may
        // outlast the row, so the callback holds a handle and does nothing once the row is gone.
        const auto tell = [self = Handle(this)](auto wish) {
            return [self, wish] {
                if (self) SendHierarchy(*self, wish);
            };
        };
        const ClanMemberActions actions{tell(KickMemberMessage{member.uid, member.companyName}),
                                        tell(MakeLeaderMessage{member.uid, member.companyName})};
        UiManager::Get().ShowUiElement(UiElementInfo::Of<ClanMemberActionBubble>(), actions,
                                       {.force = true, .align = AlignSettings(*settingsButton, AlignMode::Bottom)});
    });
}
void ClanMemberInfoElem::Describe(Fields& fields) {
    FIELDS(avatar, memberName, memberCityIndex, clanPoints, isMeSkinSwitcher, settingsButton);
}

void ClanMembersScreen::OnShow(const std::string& id) {
    // Kept for later: each reload asks for this id, and GetClanMemberInfo compares it with the
    // player's own clan.
    clanId = id;
    errorText->SetText("");
    loadIndicator->Show();
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
    Message::Receive<ClanEventCloseMessage>().Subscribe(showing, [this] { Hide(); });
    Update();
}

void ClanMembersScreen::Update() {
    Start(showing, [this](CancellationToken cancel) { return UpdateMembersList(cancel); });
}

ClanMemberInfo ClanMembersScreen::GetClanMemberInfo(const ClanInfoUserData& member, bool isLeader) const {
    const ClanController& mine = *ClanController::Get();
    const bool isMe = mine.IsMe(member.uid);
    // Three things must hold for the settings button: this member isn't the leader, the player is
    // a leader, and the list is that of his own clan. A leader who looks at another clan gets no
    // buttons.
    return {.ShowAdminLayer = !isLeader && mine.IsLeader() && clanId == mine.Id().Get(),
            .IsMe = isMe,
            .uid = member.uid,
            .companyName = member.companyName,
            .level = member.level,
            .avatarId = member.avatarId,
            .ClanPoints = member.allClanPoints + (isMe ? mine.GetEventLocalPoints() : 0)};
}

Task<> ClanMembersScreen::UpdateMembersList(CancellationToken cancel) {
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    const auto response = co_await WaitFor(ClanController::Get()->ClanInfo(clanId), cancel);
    if (!response.isValid) {
        // The popup can call back after the screen was closed or destroyed, so the retry checks
        // both before it loads again.
        NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<ClanMembersScreen>(this)] {
            if (self && self->IsShowing()) self->Update();
        });
        co_return;
    }
    std::vector<ClanInfoUserData> users = response.data.users;
    // Sorts downwards by points and then by level: 500 points at level 3 come before 500 at level
    // 2, and both before 400 at level 9. Members who are equal in both keep the server's order.
    std::ranges::stable_sort(users, [](const auto& a, const auto& b) {
        return std::pair(a.allClanPoints, a.level) > std::pair(b.allClanPoints, b.level);
    });
    std::vector<ClanMemberInfo> members;
    for (const ClanInfoUserData& user : users) {
        const bool isLeader = user.uid == response.data.leaderId;
        // The leader has a panel of his own and is left out of the list below it.
        if (isLeader) clanLeadInfoElem->Show(GetClanMemberInfo(user, true));
        else members.push_back(GetClanMemberInfo(user, false));
    }
    // The hint is only for the player's own clan, when he is alone in it.
    noMembersText->Owner().SetActive(clanId == ClanController::Get()->Id().Get() && users.size() < 2);
    clanMemberElemsLayout->ShowAll(members);
    loadIndicator->SetState(ELoadIndicatorState::None);
}

// Runs a request of any answer type and then loads the list again, even after a failure, so that
// the rows show what the server has now. The error is written first and outlasts the reload,
// because UpdateMembersList leaves errorText alone.
template <class T>
Task<> ClanMembersScreen::Do(Task<ResponseData<T>> work, CancellationToken cancel) {
    const auto response = co_await WaitFor(work, cancel);
    errorText->SetText(response.isValid ? "" : ServerErrorText(response.errorCode));
    co_await UpdateMembersList(cancel);
}

void ClanMembersScreen::OnMessage(const KickMemberMessage& message) {
    // Nothing is sent until the player confirms. The uid is copied because the message is only a
    // reference, which needn't live as long as the question.
    const auto kick = [this, uid = message.Uid] {
        Start(showing,
              [this, uid](CancellationToken cancel) { return Do(ClanController::Get()->ClanUserDelete(uid), cancel); });
    };
    kickMemberConfirmation.Show(kick, {}, {Tokens::Name(message.CompanyName)});
}
void ClanMembersScreen::OnMessage(const MakeLeaderMessage& message) {
    // Goes the same way as sending a member away. The reload in Do then puts whoever the server
    // names as leader into the leader's panel.
    const auto makeLeader = [this, uid = message.Uid] {
        Start(showing, [this, uid](CancellationToken cancel) {
            return Do(ClanController::Get()->MakeNewClanLeader(uid), cancel);
        });
    };
    makeLeaderConfirmation.Show(makeLeader, {}, {Tokens::Name(message.CompanyName)});
}

void ClanMembersScreen::Describe(Fields& fields) {
    FIELDS(loadIndicator, errorText, clanLeadInfoElem, noMembersText, clanMemberElemsLayout, kickMemberConfirmation,
           makeLeaderConfirmation);
}

// ---- news of the player's own ----

void ClanNotificationPopup::OnShow(const ClanNotice& notice) {
    clanBanner->Show(ClanBanner::Parse(notice.banner));
    clanName->SetText(Literal(notice.name));
    description->SetText(notice.text.Localize());
    // Good news uses skin 0, bad news skin 1.
    styleSwitcher->ActivateSkin(notice.isBad);
    okButton->Clicks().Subscribe(showing, [this] { Hide(); });
}
void ClanNotificationPopup::Describe(Fields& fields) {
    FIELDS(clanBanner, clanName, description, okButton, styleSwitcher);
}

}  // namespace dawn
