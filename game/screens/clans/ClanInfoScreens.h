/*
 * Declares the screens for a clan and its members, the popup for news, and the small structs that
 * pass between them. ClanMembersScreen turns the server's users into ClanMemberInfo for the rows.
 * A row hands ClanMemberActions to the bubble, and the chosen action comes back to the screen as
 * one of the two messages.
 */
#pragma once

#include "framework/core/HierarchyMessage.h"
#include "framework/ui/popups/Bubble.h"
#include "framework/ui/popups/Confirmation.h"
#include "game/clans/ClanScreenIds.h"
#include "game/screens/clans/ClanParts.h"

namespace dawn {

// Tells about any clan, by its id.
class ClanInfoScreen : public UIElement<std::string> {
public:
    Handle<LoadIndicator> loadIndicator;
    Handle<LargeClanBannerPanel> clanBannerPanel;
    Handle<Label> clanName, clanLeader, clanMembers, clanDescription;
    Handle<ClanCityRestrictionsPanel> cityRestrictionsPanel;
    Handle<TimerText> clanJoinTimer;  // until the player may join a clan again
    // Holds whichever reason applies: the clan couldn't be loaded, it is full, or the server
    // refused the request to join.
    Handle<Label> clanJoinRestrictions;
    Handle<Button> viewMembersButton, joinButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const std::string& clanId) override;

private:
    Task<> LoadInfo(std::string clanId, CancellationToken cancel);
    // Runs after loading and again when the player's waiting time ends.
    void UpdateRestrictions(const ClanInfoResponse& clan);
    Task<> JoinToClan(std::string clanId, CancellationToken cancel);
};

// One member, made ready for a row. What depends on the player is worked out beforehand, so the
// row itself needn't ask ClanController.
struct ClanMemberInfo {
    bool ShowAdminLayer = false, IsMe = false;  // ShowAdminLayer: the player may send him away
    std::string uid, companyName;
    int level = 0, avatarId = -1, ClanPoints = 0;
};

// What the leader wants to do with a member.
struct KickMemberMessage {
    // The uid goes into the request, the name into the question that the player must confirm.
    std::string Uid, CompanyName;
};
struct MakeLeaderMessage {
    std::string Uid, CompanyName;
};

// What the leader can do with a member. It shows beside the button that he tapped.
struct ClanMemberActions {
    // The row makes these. They only send a message, so the bubble knows nothing about the server
    // or the confirmation.
    Callback<void()> kick, makeLeader;
};
class ClanMemberActionBubble : public UIElement<ClanMemberActions> {
public:
    Handle<Button> kickMember, makeLeader;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanMemberActions& actions) override;
};

class ClanMemberInfoElem : public UIElement<ClanMemberInfo> {
public:
    SpriteLoader avatar;
    Handle<Label> memberName, memberCityIndex, clanPoints;
    Handle<SkinSwitcher> isMeSkinSwitcher;
    Handle<Button> settingsButton;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanMemberInfo& member) override;
};

// Receives the wishes of its rows through the hierarchy, so a row must sit below this screen for
// its messages to arrive.
class ClanMembersScreen : public UIElement<std::string>,
                          public IHierarchyHandler<KickMemberMessage>,
                          public IHierarchyHandler<MakeLeaderMessage> {
public:
    Handle<LoadIndicator> loadIndicator;
    Handle<Label> errorText;
    // Shows the leader, who doesn't appear in clanMemberElemsLayout.
    Handle<ClanMemberInfoElem> clanLeadInfoElem;
    Handle<Label> noMembersText;
    Handle<PanelsLayout<ClanMemberInfoElem>> clanMemberElemsLayout;
    StylizableConfirmationContext kickMemberConfirmation;
    ConfirmationScreenInfo makeLeaderConfirmation;

    void OnMessage(const KickMemberMessage& message) override;
    void OnMessage(const MakeLeaderMessage& message) override;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const std::string& clanId) override;

private:
    void Update();
    Task<> UpdateMembersList(CancellationToken cancel);
    // Defined in the source file, so it can be used only there unless the definition moves here.
    template <class T>
    Task<> Do(Task<ResponseData<T>> work, CancellationToken cancel);
    ClanMemberInfo GetClanMemberInfo(const ClanInfoUserData& member, bool isLeader) const;
    // The clan that is shown, which may be another than the player's own. OnShow sets it before
    // the first load.
    std::string clanId;
};

class ClanNotificationPopup : public UIElement<ClanNotice> {
public:
    Handle<LargeClanBannerPanel> clanBanner;
    Handle<Label> clanName, description;
    Handle<Button> okButton;
    Handle<SkinSwitcher> styleSwitcher;
    void Describe(Fields& fields) override;

protected:
    void OnShow(const ClanNotice& notice) override;
};

}  // namespace dawn
