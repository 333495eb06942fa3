/*
 * Runs the clans button in the city: its skin, its badge and where a click leads. The badge
 * depends on rewards of the clash and on requests for help, so a change in either calls
 * UpdateBadge, which works out the whole state again. FollowRewards moves the subscription to the
 * current clash whenever the events change. The panel also shows the notice when the player's own
 * clan is left or closed.
 */
#include "game/screens/clans/ClansGameViewPanel.h"

#include "framework/scenarios/Tutorial.h"
#include "framework/ui/UiManager.h"
#include "framework/ui/popups/Notifications.h"
#include "game/clans/ClanScreenIds.h"
#include "game/modules/Center.h"
#include "game/screens/clans/ClanInfoScreens.h"

namespace dawn {

void ClansGameViewPanel::OnShow() {
    const ClanController* clan = ClanController::Get();
    const ICenter* city = ICenter::Current();
    Message::Receive<ClanLeaveMessage>().Subscribe(showing, [](const ClanLeaveMessage& left) {
        if (!left.IsSelfLeave) return;
        UiManager::Get().ShowUiElement(
            Screens::ClanNotificationPopup,
            ClanNotice{{left.IsClosed ? "{clans.youClosed}" : "{clans.youLeft}"}, left.Name, left.Banner, true},
            {.force = true});
    });
    // In a city with an event id, or without a city or clan controller, the button goes out of
    // sight and the rest isn't set up.
    if (!clan || !city || city->EventId()) return Owner().SetActive(false);
    condition.Follow(showing, [this](bool isMet) { Owner().SetActive(isMet); });

    // The bool serves as the skin's index: open clans give false, thus 0, and closed ones give 1.
    skinSwitcher->ActivateSkin(!ClanController::AreClansOpen());
    Message::Receive<ScenarioCompletedMessage>().Subscribe(
        showing, [this] { skinSwitcher->ActivateSkin(!ClanController::AreClansOpen()); });
    const ClanSupportController& support = *ClanSupportController::Get();
    support.NewSupportRequest().Subscribe(showing, [this] { UpdateBadge(); });
    support.SupportRequestsCount().Subscribe(showing, [this] { UpdateBadge(); });
    button->Clicks().Subscribe(showing, [clan] {
        if (!ClanController::AreClansOpen()) return ShowWarning(LocalizableText{"{clans.notYet}"}.Localize());
        UiManager::Get().ShowUiElement(clan->InClan() ? Screens::MyClanInfoScreen : Screens::SearchClansScreen, {},
                                       {.force = true});
    });
    FollowRewards();
    ClanEventsController::Get()->OnEventsChanged().Subscribe(showing, [this] { FollowRewards(); });
}

void ClansGameViewPanel::FollowRewards() {
    // Renewing drops the subscription to the former clash, which would otherwise pile up with each
    // change of events. The new lifetime has to be tied to `showing` again.
    following.Renew();
    following.EndWith(showing);
    GenericClanEvent* clash = ClanEventsController::Get()->TryGetClanClashEvent();
    if (clash) clash->Progress().Subscribe(following, [this] { UpdateBadge(); });
    // Called without a clash too, so that a badge for the rewards of a former one goes away.
    UpdateBadge();
}

// The badge tells of rewards of the clash, and of somebody who needs help.
void ClansGameViewPanel::UpdateBadge() {
    const GenericClanEvent* clash = ClanEventsController::Get()->TryGetClanClashEvent();
    ShowBadge(Owner(), (clash && clash->HasRewards()) || ClanSupportController::Get()->IsShowNotificator());
}
void ClansGameViewPanel::Describe(Fields& fields) { FIELDS(button, skinSwitcher, icon, text, condition); }

}  // namespace dawn
