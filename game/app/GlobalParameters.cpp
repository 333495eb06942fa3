/*
 * Adds to an analytics event what is known of the player at that moment, read from the account,
 * the cities, the quests and the cards. What isn't there is left out, so two events of one player
 * may carry different parameters.
 */
#include "game/app/GlobalParameters.h"

#include "engine/services/Attribution.h"
#include "engine/services/Outside.h"
#include "game/account/GameInstanceController.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyProviders.h"

namespace dawn {

namespace {

// Rounds to the nearest minute: 100 seconds count as 2, 80 seconds as 1.
int WholeMinutes(TimeSpan time) { return RoundToInt(static_cast<float>(time.TotalMinutes())); }

}  // namespace

void FillInGlobalParameters(EventParameters& parameters) {
    const GameInstanceController* account = GameInstanceController::Get();
    const VirodaMode* cities = VirodaMode::Get();
    if (!account || !cities) return;
    const auto* city = As<const ICenterController>(ICenter::Current());
    // Where the current center is no ICenterController, or there is none, the last unlocked city
    // stands in for it.
    parameters.Add("center_current", city ? city->UniqueID() : cities->LastUnlockedCenterNumber());
    parameters.Add("center_max", cities->LastUnlockedCenterNumber());
    if (const ICurrencyData* gems = Data(Currency::Gems)) parameters.Add("hard_balance", gems->Amount()->AsInt());
    // Quests whose reward still waits to be claimed count too: 3 completed and 2 waiting are sent
    // as 5.
    if (const auto quests = QuestsController::Current(); city && quests) {
        parameters.Add("missions_completed", quests->Quests().Completed() + quests->Quests().AwaitingForClaim());
    }
    parameters.Add("online_play_time", WholeMinutes(account->SessionTimePlayed()));
    parameters.Add("total_play_time", WholeMinutes(account->TotalTimePlayed()));
    const auto* cards = ServicesRegistry::Get<ICardCollection>();
    // Without an unlocked card there is nothing to average, so all three values are left out.
    if (cards && cards->UnlockedCards() > 0) {
        parameters.Add("hero_level", cards->AverageLevel());
        parameters.Add("hero_star_level", cards->AverageStarLevel());
        parameters.Add("hero_count", cards->UnlockedCards());
    }
    parameters.Add("af_id", Outside::Get().attribution.Id());
}

}  // namespace dawn
