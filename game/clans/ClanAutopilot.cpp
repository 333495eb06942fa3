/*
 * Lets the autopilot take part in clan life, with one step for each Perform. Without a clan it
 * joins the first that the search finds; in one it claims a reward, else asks for help, else helps
 * somebody. Searching and helping need the server, so they go on under the lifetime `asking` after
 * Perform has returned.
 */
#include "game/clans/ClanAutopilot.h"

#include <algorithm>

#include "game/clans/ClanController.h"
#include "game/clans/ClanSupport.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"

namespace dawn {

namespace {

Task<> FindClan() {
    const auto clans = co_await ClanController::Get()->SearchClans("", EClanSearchOption::ShowAvailable);
    if (!clans.data.empty()) co_await ClanController::Get()->JoinClan(clans.data[0].clanId);
}

Task<> HelpSomebody() {
    const auto requests = co_await ClanSupportController::Get()->GeSupportRequests();
    if (!requests.data.empty()) co_await ClanSupportController::Get()->SupportToMember(requests.data[0].help_id);
}

}  // namespace

AutopilotActionResult LiveInClanState::Perform() {
    const ClanController* clan = ClanController::Get();
    if (!clan || !ICenter::Current() || !ClanController::AreClansOpen()) return {};
    // Renewed ahead of both branches, so that whichever task starts below gets a fresh lifetime.
    asking.Renew();
    if (!clan->InClan()) {
        // The player still has to wait before he can join one.
        if (clan->CanCreateOrJoinClanIn() > TimeSpan()) return {};
        Start(asking, [](CancellationToken) { return FindClan(); });
        return {true};
    }
    // A claimed reward ends the step, and help is asked for only at a later one.
    if (ClaimReward() || AskForHelp()) return {true};
    if (!ClanSupportController::Get()->IsShowNotificator()) return {};
    Start(asking, [](CancellationToken) { return HelpSomebody(); });
    return {true};
}

bool LiveInClanState::ClaimReward() {
    GenericClanEvent* clash = ClanEventsController::Get()->TryGetClanClashEvent();
    if (!clash || !clash->HasRewards()) return false;
    clash->ClaimReward();
    return true;
}

bool LiveInClanState::AskForHelp() {
    // Stops at the first module for which asking succeeds, so there is one request at most in a
    // step.
    return std::ranges::any_of(ConstructionController::Get().ModulesConstructing(), [](const auto& module) {
        return ClanSupportController::Get()->TryAskSupportFor(MySupportRequest::Create(*module));
    });
}

}  // namespace dawn
