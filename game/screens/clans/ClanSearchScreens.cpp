/*
 * Fills the clan search screen, its result rows and the welcome screen that leads to creating or
 * finding a clan. Typing, the search button and the toggle all end in SearchClans, which drops the
 * search before it and starts UpdateClanList; that ends in rows, in the text for no clans or in
 * the connection popup. A row opens nothing itself: it sends its clan's id up the hierarchy, and
 * the screen then opens the info.
 */
#include "game/screens/clans/ClanSearchScreens.h"

#include "engine/text/Markup.h"
#include "framework/ui/UiManager.h"
#include "game/clans/ClanScreenIds.h"
#include "game/screens/clans/CreateOrChangeClanScreen.h"
#include "game/ui/NoInternetPopup.h"

namespace dawn {

void ClanShortInfoElem::OnShow(const ClanSearchResponse& clan) {
    clanBannerPanel->Show(ClanBanner::Parse(clan.icon));
    clanName->SetText(Literal(clan.name));
    clanMembers->SetText(Format("{0}/{1}", clan.userCount, clan.maxClanSize));
    clanCityRestrictionsPanel->Show(clan.recruitment_level);
    infoButton->Clicks().Subscribe(showing,
                                   [this, id = clan.clanId] { SendHierarchy(*this, ShowClanInfoMessage{id}); });
}
void ClanShortInfoElem::Describe(Fields& fields) {
    FIELDS(clanBannerPanel, clanName, clanMembers, clanCityRestrictionsPanel, infoButton);
}

void SearchClanScreen::OnShow() {
    const ClanSettings& settings = ClanController::Get()->Settings();
    newClanButton->Owner().SetActive(!ClanController::Get()->InClan());
    newClanButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(Screens::CreateOrChangeClanScreen, EChangeClanScreenMode::Create,
                                       {.force = true});
    });
    searchInput->OnTextChanged().Subscribe(showing, [this](const std::string& text) {
        searchQuery = text;
        SearchClans();
    });
    searchButton->Clicks().Subscribe(showing, [this] { SearchClans(); });
    // Each showing starts with the toggle on, so the first search asks for ShowAvailable.
    onlyAvailableToggle->SetSilently(true);
    onlyAvailableToggle->Changes().Subscribe(showing, [this] { SearchClans(); });
    loadIndicator->Show();
    // Shown after the subscriptions, so that a text it reports already reaches the handler above.
    // Nothing else in OnShow starts a search.
    searchInput->Show(TextInputParam{
        settings.searchCharacterLimit, settings.searchCharactersMask, settings.defaultSearch, {"{clans.searchHint}"}});
}

// Renewing the lifetime cancels the search under way, so a slow answer can't overwrite a later
// one. When "a" and then "ab" are typed, only the answer for "ab" gets to the list.
void SearchClanScreen::SearchClans() {
    searching.Renew();
    Start(searching, [this](CancellationToken cancel) { return UpdateClanList(cancel); });
}

Task<> SearchClanScreen::UpdateClanList(CancellationToken cancel) {
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    noClansText->Owner().SetActive(false);
    clanInfoElemLayout->Empty();
    const auto option = onlyAvailableToggle->IsOn() ? EClanSearchOption::ShowAvailable : EClanSearchOption::ShowAll;
    const auto clans = co_await WaitFor(ClanController::Get()->SearchClans(searchQuery, option), cancel);
    if (!clans.isValid) {
        // The popup may outlast this screen, hence the handle and the check that it still shows. A
        // retry takes the text and toggle as they are then, not those that failed.
        NoInternetPopup::ShowScreen(clans.errorCode, [self = Handle<SearchClanScreen>(this)] {
            if (self && self->IsShowing()) self->SearchClans();
        });
        co_return;
    }
    loadIndicator->SetState(ELoadIndicatorState::None);
    noClansText->Owner().SetActive(clans.data.empty());
    clanInfoElemLayout->ShowAll(clans.data);
}

void SearchClanScreen::OnMessage(const ShowClanInfoMessage& message) {
    UiManager::Get().ShowUiElement(Screens::ClanInfoScreen, message.ClanId, {.force = true});
}
void SearchClanScreen::Describe(Fields& fields) {
    FIELDS(searchInput, searchButton, onlyAvailableToggle, loadIndicator, noClansText, clanInfoElemLayout,
           newClanButton);
}

void WelcomeClansScreen::OnShow() {
    createButton->Clicks().Subscribe(showing, [] {
        UiManager::Get().ShowUiElement(Screens::CreateOrChangeClanScreen, EChangeClanScreenMode::Create,
                                       {.force = true});
    });
    joinButton->Clicks().Subscribe(
        showing, [] { UiManager::Get().ShowUiElement(Screens::SearchClansScreen, {}, {.force = true}); });
}
void WelcomeClansScreen::Describe(Fields& fields) { FIELDS(description, createButton, joinButton); }

}  // namespace dawn
