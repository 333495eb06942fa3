/*
 * Shows the player the clan he is in, lets its leader write the news, and lets him leave. Values
 * such as the name and the points flow from ClanController through subscriptions bound to the
 * lifetime showing, and requests run as coroutines started under that same lifetime. The info
 * screen shows its panels again when the role changes. It and the settings hide themselves on the
 * same two messages, so neither stays open over a clan that the player has left.
 */
#include "game/screens/clans/MyClanScreens.h"

#include <algorithm>

#include "engine/text/Markup.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "framework/ui/values/UIHelper.h"
#include "game/clans/ClanScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/screens/clans/CreateOrChangeClanScreen.h"
#include "game/ui/NoInternetPopup.h"

namespace dawn {

// ---- at a glance ----

void MyClanInfoPanel::OnShow() {
    const ClanController& clan = *ClanController::Get();
    clan.Name().Subscribe(showing, [this](const std::string& name) { nameText->SetText(Literal(name)); });
    clan.Points().Subscribe(showing, [this](int points) { pointsText->SetText(BigNumber(points).ToString()); });
    clan.Banner().Subscribe(showing, [this](const ClanBanner& banner) { bannerPanel->Show(banner); });
    // The limit is read when a count arrives: 7 members with a limit of 30 give "7/30", and a new
    // limit alone does not redraw the label.
    clan.MembersCount().Subscribe(showing, [this, &clan](int count) {
        memberText->SetText(Format("{0}/{1}", count, clan.Settings().maxPlayerCount));
    });
    clan.Raiting().Subscribe(showing, [this](int place) { clanRaitingText->SetText(UIHelper::FormatRaiting(place)); });
    loadIndicator->Show();
    // Hiding the panel in the middle of sending news can leave the input locked and the skin at 1,
    // so both are put back here.
    savingSkin->ActivateSkin(0);
    newsInputPanel->SetInteractable(true);
    editButton->Clicks().Subscribe(showing, [this] { newsInputPanel->textField->Focus(); });
    clan.News().Subscribe(showing, [this](const std::string& news) { ShowNews(news); });
    Prepare();
}

// The leader gets the input and the edit button, others the plain label. The role is asked for on
// the spot, so a new role takes effect with the next call.
void MyClanInfoPanel::ShowNews(const std::string& news) {
    const bool isLeader = ClanController::Get()->IsLeader();
    newsText->Owner().SetActive(!isLeader);
    editButton->Owner().SetActive(isLeader);
    newsText->SetText(news.empty() ? LocalizableText{"{clans.noNews}"}.Localize() : Literal(news));
    if (!isLeader) return newsInputPanel->Hide();
    // What the panel says of itself when it is shown is no news.
    editing.Renew();
    newsInputPanel->Show(TextInputParam{150, "", news, LocalizableText{"{clans.newsHint}"}});
    // Bound to editing instead of showing, because this method can run several times in one
    // showing. Otherwise old handlers would pile up, and one edit would send several requests.
    newsInputPanel->OnTextChanged().Subscribe(editing, [this](const std::string& text) {
        // Text that equals the stored news needs no request.
        if (text == ClanController::Get()->News().Get()) return;
        Start(showing, [this, text](CancellationToken cancel) { return UpdateClanNews(text, cancel); });
    });
}

// The news is taken by value, because the coroutine may need it after the caller's string is gone.
// The input is locked until the reply, so a second edit cannot overtake the first.
Task<> MyClanInfoPanel::UpdateClanNews(std::string news, CancellationToken cancel) {
    newsInputPanel->SetInteractable(false);
    savingSkin->ActivateSkin(1);
    const auto response = co_await WaitFor(ClanController::Get()->UpdateNews(news), cancel);
    savingSkin->ActivateSkin(response.isValid ? 2 : 3);
    // Unlocked before the pause, so the leader can write on while the outcome still shows for a
    // second.
    newsInputPanel->SetInteractable(true);
    co_await Seconds(1, cancel);
    savingSkin->ActivateSkin(0);
}

void MyClanInfoPanel::Prepare() {
    Start(showing, [this](CancellationToken cancel) { return UpdateClanInfo(cancel); });
}

// The indicator is used until the first success; later refreshes leave the old content in view. A
// first load that fails keeps isFirstLoad true, so a retry shows the loading state again.
Task<> MyClanInfoPanel::UpdateClanInfo(CancellationToken cancel) {
    if (isFirstLoad) loadIndicator->SetState(ELoadIndicatorState::Loading);
    const auto response = co_await WaitFor(ClanController::Get()->UpdateMyClanInfo(), cancel);
    if (!response.isValid) {
        if (isFirstLoad) loadIndicator->SetState(ELoadIndicatorState::Error);
        // The popup may outlive the panel, so it holds a handle and checks it before trying again.
        NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<MyClanInfoPanel>(this)] {
            if (self && self->IsShowing()) self->Prepare();
        });
        co_return;
    }
    isFirstLoad = false;
    loadIndicator->SetState(ELoadIndicatorState::None);
    const auto& users = response.data.users;
    // The reply names the leader by id, and the label stays empty if the list lacks him.
    const auto leader = std::ranges::find(users, response.data.leaderId, &ClanInfoUserData::uid);
    leaderText->SetText(leader == users.end() ? "" : Literal(leader->companyName));
}
void MyClanInfoPanel::Describe(Fields& fields) {
    FIELDS(loadIndicator, bannerPanel, nameText, leaderText, memberText, pointsText, clanRaitingText, newsText,
           newsInputPanel, editButton, savingSkin);
}

// ---- the whole ----

void MyClanInfoScreen::OnShow() {
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
    Message::Receive<ClanEventCloseMessage>().Subscribe(showing, [this] { Hide(); });
    // What only the leader has comes and goes.
    ClanController::Get()->Role().Changes().Subscribe(showing, [this](EClanRole role) {
        // ShowNews reads the role only when it runs, so the panels must be shown again for a new
        // one to count.
        if (role != EClanRole::None) ShowContent();
    });
    const std::pair<Button*, UiElementType> doors[] = {
        {chatButton.Get(), Screens::ClanChatScreen},
        {clanSupportButton.Get(), Screens::ClanSupportScreen},
        {rankingsButton.Get(), Screens::MembersLeaderboardScreen},
        {leaderboardButton.Get(), Screens::ClansLeaderboardScreen},
        {openSettingsButton.Get(), Screens::MyClanSettings},
    };
    for (const auto& [button, screen] : doors) {
        // The screen id is copied into the handler, as doors is gone when OnShow returns.
        button->Clicks().Subscribe(showing,
                                   [screen = screen] { UiManager::Get().ShowUiElement(screen, {}, {.force = true}); });
    }
    // Kept out of the table because this screen needs the clan id, which is read at the tap.
    openMembersButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(Screens::ClanMembersScreen, ClanController::Get()->Id().Get(), {.force = true});
    });
    ClanChatController::Get()->HasNewMessages().Subscribe(
        showing, [this](bool hasNew) { ShowBadge(chatButton->Owner(), hasNew); });
    ShowSupportBadge(clanSupportButton->Owner(), showing);
    ShowContent();
}
void MyClanInfoScreen::ShowContent() {
    infoPanel->Show();
    clashPanel->Show(ClanEventType::ClashEvent);
    raidPanel->Show(ClanEventType::RaidEvent);
}
void MyClanInfoScreen::Describe(Fields& fields) {
    FIELDS(infoPanel, clashPanel, raidPanel, chatButton, clanSupportButton, openMembersButton, rankingsButton,
           leaderboardButton, openSettingsButton);
}

// ---- settings ----

void MyClanSettings::OnShow() {
    const ClanController& clan = *ClanController::Get();
    // Checked first, so that no handler is attached for a player without a clan.
    if (!clan.InClan()) throw ArgumentError("clan", "Player is not in clan");
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
    Message::Receive<ClanEventCloseMessage>().Subscribe(showing, [this] { Hide(); });
    clanManagement->Owner().SetActive(clan.IsLeader());
    deleteClanButton->Owner().SetActive(clan.IsLeader());
    leaveClanButton->Owner().SetActive(!clan.IsLeader());
    clanListButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::SearchClansScreen, {}, {.force = true}); });
    clanManagement->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(Screens::CreateOrChangeClanScreen, EChangeClanScreenMode::Change,
                                       {.force = true});
    });
    leaveClanButton->Clicks().Subscribe(showing, [this] { leaveClanConfirmation.Show([this] { Leave(); }); });
    deleteClanButton->Clicks().Subscribe(showing, [this] { disbandClanConfirmation.Show([this] { Leave(); }); });
}

// A leader thereby closes the clan, and must be alone in it.
void MyClanSettings::Leave() {
    Start(showing, [this](CancellationToken cancel) -> Task<> {
        const auto response = co_await WaitFor(ClanController::Get()->LeaveClan(), cancel);
        if (response.isValid) Hide();
        else if (response.errorCode == static_cast<int>(ServerError::MembersRemain)) needKickMembers.Show({});
        else {
            LogError(Format("Error while leaving clan: {0}", response.errorCode));
            ShowWarning(ServerErrorText(response.errorCode));
        }
    });
}
void MyClanSettings::Describe(Fields& fields) {
    FIELDS(clanListButton, clanManagement, leaveClanButton, deleteClanButton, leaveClanConfirmation,
           disbandClanConfirmation, needKickMembers);
}

}  // namespace dawn
