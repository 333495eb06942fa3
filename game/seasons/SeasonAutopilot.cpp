/*
 * Lets the autopilot play the season one step per call: it claims a level of the pass, else buys a
 * main reward, else plays the board once. A step reports false when there was nothing to claim or
 * pay for.
 */
#include "framework/autopilot/AutopilotPlayer.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

// Takes what it has reached, and plays as long as it has tokens.
struct PlaySeasonState : IAutopilotState {
    AutopilotActionResult Perform() override { return {ClimbPass() || PlayBoard()}; }

private:
    static bool ClimbPass() {
        const auto* service = BattlePassService::Get();
        const auto pass = service ? service->Model().Get() : nullptr;
        if (!pass || !pass->HasUnclaimed()) return false;
        // The result is used without a check, so HasUnclaimed must be true only while some level
        // can be claimed.
        const auto level = *std::ranges::find_if(pass->Levels(), [](const auto& one) { return one->CanClaim(); });
        level->ClaimCommon();
        level->ClaimPremium();
        return true;
    }
    static bool PlayBoard() {
        const auto* service = EventGamblingService::Get();
        const auto board = service ? service->Model().Get() : nullptr;
        if (!board) return false;
        if (board->ClaimRewardCost().TrySpend(CurrencySpendContext::Ignore())) {
            board->ClaimReward();
            return true;
        }
        // Open places are checked before the price is taken, because Play throws on a board
        // without one and the tokens would be gone.
        if (board->OpenSlots().empty() ||
            !board->PlayCost().TrySpend(CurrencySpendContext("skinable_event_spin_gamble_game")))
            return false;
        board->ClaimWon(board->Play());
        return true;
    }
};
struct PlaySeason : SimpleActionConfig<PlaySeasonState> {};

void RegisterSeasonAutopilot(Types& types) { types.Add<PlaySeason>(); }

}  // namespace dawn
