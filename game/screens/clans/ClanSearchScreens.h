/*
 * Declares the clan search screen, the row it shows for a clan it found, and the screen that
 * offers to create or join one. ShowClanInfoMessage ties row and screen together: the row sends it
 * up and the screen handles it, so the row needn't know where it stands.
 */
#pragma once

#include "framework/core/HierarchyMessage.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

// The player wants to know more of that clan.
struct ShowClanInfoMessage {
    std::string ClanId;
};

class ClanShortInfoElem : public UIElement<ClanSearchResponse> {
public:
    Handle<ClanBannerPanel> clanBannerPanel;
    Handle<Label> clanName, clanMembers;
    Handle<ClanCityRestrictionsPanel> clanCityRestrictionsPanel;
    Handle<Button> infoButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanSearchResponse& clan) override;
};

class SearchClanScreen : public UIElement<>, public IHierarchyHandler<ShowClanInfoMessage> {
public:
    Handle<TextInputPanel> searchInput;
    Handle<Button> searchButton;
    Handle<Toggle> onlyAvailableToggle;
    Handle<LoadIndicator> loadIndicator;
    Handle<Label> noClansText;
    Handle<PanelsLayout<ClanShortInfoElem>> clanInfoElemLayout;
    Handle<Button> newClanButton;

    void OnMessage(const ShowClanInfoMessage& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
    // Searches run on their own lifetime and not on `showing`, so hiding has to end them here.
    void OnHide() override { searching.Renew(); }

private:
    void SearchClans();
    Task<> UpdateClanList(CancellationToken cancel);

    // The last text the input reported; the button and the toggle search with it again.
    std::string searchQuery;
    Lifetime searching;  // only the last search is shown
};

// Greets players who have never been in a clan.
class WelcomeClansScreen : public UIElement<> {
public:
    Handle<Label> description;
    Handle<Button> createButton, joinButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow() override;
};

}  // namespace dawn
