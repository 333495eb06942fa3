/*
 * Lets the player ask the clan for help and give help to others. The request panel mirrors the
 * status that ClanSupportController gives for one request, while the screen loads the requests,
 * sorts them and shows them as rows. A click in a row sends its id up to the screen, which sends
 * the help and then loads the list anew. Counts and timer belong to the controller, and panel,
 * rows, screen and badge follow it.
 */
#include "game/screens/clans/ClanSupportScreens.h"

#include <algorithm>

#include "engine/text/Markup.h"
#include "framework/localization/Tokens.h"
#include "framework/ui/popups/Notifications.h"
#include "game/account/Avatars.h"
#include "game/ui/NoInternetPopup.h"

namespace dawn {

// ---- asking ----

void ClanSupportRequestPanel::OnShow(const MySupportRequest& request) {
    ClanSupportController* support = ClanSupportController::Get();
    // Without a controller the panel goes out of sight and subscribes to nothing.
    if (!support) return Owner().SetActive(false);
    // StartWith gives one update at once, so the skin is set before the controller reports a
    // change.
    support->OnSupportUpdate().StartWith(Unit{}).Subscribe(showing, [this, support, request] {
        const SupportStatusType status = support->IsCanAskSupport(request);
        statusSwitcher->ActivateSkin(status == SupportStatusType::NotInClan ? 0
                                     : status == SupportStatusType::None    ? 1
                                                                            : 2);
    });
    requestButton->Clicks().Subscribe(showing, [support, request] {
        // Asked anew at the click, as the status may have changed since the handler was set up.
        // Only None sends a request; the other cases just tell the player why not.
        const SupportStatusType status = support->IsCanAskSupport(request);
        if (status == SupportStatusType::None) (void)support->AskSupportFor(request);
        else if (status == SupportStatusType::InProgress)
            ShowSuccess(LocalizableText{"{clanHelp.askedAlready}"}.Localize());
        else ShowWarning(LocalizableText{"{clanHelp.noClan}"}.Localize());
    });
}
void ClanSupportRequestPanel::Describe(Fields& fields) { FIELDS(requestButton, statusSwitcher); }

// ---- helping ----

void ClanSupportRequestElem::OnShow(const SupportRequestData& request) {
    const ClanSupportController& support = *ClanSupportController::Get();
    avatar.LoadImmediate(CustomizableAvatar(request.to_user_nick, request.to_user_avatar).Portrait());
    nickName->SetText(Literal(request.to_user_nick));
    description->SetText(support.GetLocalizedDescription({request.help_type, request.object_id, request.description}));
    // The count is common to the rows, so when it falls to 0 their buttons all go dead together.
    support.SupportRequestsCount().Subscribe(showing, [this](int count) { supportButton->SetInteractable(count > 0); });
    supportButton->Clicks().Subscribe(
        showing, [this, id = request.help_id] { SendHierarchy(*this, ClanApplySupportMessage{id}); });
}
void ClanSupportRequestElem::Describe(Fields& fields) { FIELDS(avatar, nickName, description, supportButton); }

void ClanSupportScreen::OnShow() {
    // Forgets the id from an earlier showing, or SendSupportToMember would take the same request
    // for a repeated click and drop it.
    helped.clear();
    const ClanSupportController& support = *ClanSupportController::Get();
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [this] { Hide(); });
    Message::Receive<ClanEventCloseMessage>().Subscribe(showing, [this] { Hide(); });
    support.SupportRequestsCount().Subscribe(showing, [this, &support](int count) {
        // The count is kept between 0 and the maximum for display: with a maximum of 10, a count
        // of 12 reads 10/10 and -1 reads 0/10.
        elapsedSupportCount->SetText(LocalizableText{"{clanHelp.left}"}.Localize({Tokens::Amount(
            Format("{0}/{1}", std::clamp(count, 0, support.MaxSupportRequests()), support.MaxSupportRequests()))}));
    });
    ShowTimeLeft(showing, *timerText, *timeProgress, [&support] { return support.Timer().Get(); });
    updateRequestsButton->Clicks().Subscribe(showing, [this] { UpdateClanSupportRequests(); });
    loadIndicator->Show();
    UpdateClanSupportRequests();
}

void ClanSupportScreen::UpdateClanSupportRequests() {
    Start(showing, [this](CancellationToken cancel) { return Load(cancel); });
}

Task<> ClanSupportScreen::Load(CancellationToken cancel) {
    loadIndicator->SetState(ELoadIndicatorState::Loading);
    nobodyText->Owner().SetActive(false);
    auto requests = co_await WaitFor(ClanSupportController::Get()->GeSupportRequests(cancel), cancel);
    if (!requests.isValid) {
        loadIndicator->SetState(ELoadIndicatorState::Error);
        NoInternetPopup::ShowScreen(requests.errorCode, [self = Handle<ClanSupportScreen>(this)] {
            if (self && self->IsShowing()) self->UpdateClanSupportRequests();
        });
        co_return;
    }
    loadIndicator->SetState(ELoadIndicatorState::None);
    // The greatest ctime comes first, and equal ones keep the order they arrived in: 5, 9, 5
    // becomes 9 and then both fives as they were.
    std::ranges::stable_sort(requests.data, std::greater(), &SupportRequestData::ctime);
    nobodyText->Owner().SetActive(requests.data.empty());
    clanSupportRequestsLayout->ShowAll(requests.data);
}

void ClanSupportScreen::SendSupportToMember(std::string helpId) {
    // The exchange stores the new id and gives back the old one. A second click on the same row
    // finds its own id there and ends here, while a click on another row goes on.
    if (std::exchange(helped, helpId) == helpId) return;
    Start(showing, [this, helpId](CancellationToken cancel) -> Task<> {
        const auto response = co_await WaitFor(ClanSupportController::Get()->SupportToMember(helpId, cancel), cancel);
        // Has to come before the retry below, which sends the same id and would otherwise be
        // dropped as a repetition.
        if (!response.isValid) helped.clear();
        // Tested before the general failure, because a request that is gone isn't worth a retry.
        // This case goes on to the reload, so the list catches up with the server.
        if (response.errorCode == static_cast<int>(ServerError::RequestGone)) {
            ShowWarning(ServerErrorText(response.errorCode));
        } else if (!response.isValid) {
            LogWarning("SendSupportToMember error");
            NoInternetPopup::ShowScreen(response.errorCode, [self = Handle<ClanSupportScreen>(this), helpId] {
                if (self && self->IsShowing()) self->SendSupportToMember(helpId);
            });
            co_return;
        }
        co_await Load(cancel);
    });
}
void ClanSupportScreen::Describe(Fields& fields) {
    FIELDS(elapsedSupportCount, timerText, timeProgress, updateRequestsButton, loadIndicator, nobodyText,
           clanSupportRequestsLayout);
}

// The handlers keep a reference to `button`, so it must live at least as long as `showing` lasts.
// Both streams run the same update, which works out the badge afresh.
void ShowSupportBadge(SceneObject& button, Lifetime& showing) {
    const ClanSupportController& support = *ClanSupportController::Get();
    const auto update = [&button, &support] { ShowBadge(button, support.IsShowNotificator()); };
    support.NewSupportRequest().Subscribe(showing, update);
    support.SupportRequestsCount().Subscribe(showing, update);
}

}  // namespace dawn
