/*
 * Plays raids for the player, one step per call. GoRaidingState::Perform tries the clan's raid
 * first, then the raids on the map, then asks the clan for help, and turns to training troops
 * last. The first helper that gets something done ends the call, so each call sees the state that
 * the previous one left. Whatever costs something goes through CanPay before it is started. The
 * same step is registered for the autopilot and for two kinds of raid quest.
 */
#include "game/raids/RaidAutopilot.h"

#include <algorithm>
#include <cfloat>

#include "framework/scenarios/Tutorial.h"
#include "game/clans/ClanSupport.h"
#include "game/modules/MainModule.h"
#include "game/quests/QuestAutopilot.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidQuests.h"
#include "game/raids/RaidTutorials.h"

namespace dawn {

namespace {

// He leaves the generator what it burns.
bool CanPay(const SingleCurrencyInstance& price) { return price.CanSpend() && CanGeneratorSpare(price); }

// Takes the first suggestion for each place, leaving out heroes who are already in a raid. Where
// nobody fits, the place is emptied, and AreHeroesAssigned then keeps the raid from starting.
void ChooseHeroes(RaidInstance& raid) {
    for (int i = 0; i < RaidPlayerArmy::CARDS_REQUIRED; ++i) {
        const auto heroes = raid.SuggestedHeroes(i, false);
        raid.SetHero(i, heroes.empty() ? nullptr : heroes[0]);
    }
}

// Heroes and troops for a camp that they can beat without losing half of them.
bool TrySend(RaidInstance& raid) {
    ChooseHeroes(raid);
    // Tries the recommended troops first, and everything available if those are too few or cannot
    // start. FLT_MAX asks for more power than any stock has, so TroopsFor returns all of it.
    for (const auto& troops : {raid.RecommendedTroops(), raid.TroopsFor(FLT_MAX)}) {
        raid.SetTroops(troops);
        // GetPrediction gives light losses when the player's power exceeds the enemy's, or when
        // the enemy has none, so this also means a victory.
        if (raid.GetPrediction().losses == Losses::Light && CanPay(raid.StartPrice()) && raid.TryStartRaid())
            return true;
    }
    // Both tries failed, so the heroes chosen above are taken off the raid again.
    raid.ResetHeroes();
    return false;
}

bool Raid() {
    // Goes over a copy, because Claim takes the raid off the mechanic's list and may put a new one
    // on it.
    for (const auto& raid : std::vector(RaidMechanic::Get()->ActiveRaids())) {
        if (raid->Status() == RaidStatus::Victory || raid->Status() == RaidStatus::Defeat) {
            raid->Claim();
            return true;
        }
        if (raid->Status() == RaidStatus::Available && TrySend(*raid)) return true;
    }
    return false;
}

// Nobody is lost in the clan's raid.
bool GoWithTheClan() {
    ClanRaidController* clan = ClanRaidController::Get();
    LocalizableText reason;
    if (!clan || clan->RaidSendCount() <= 0 || !clan->IsRaidAvailable(reason)) return false;
    // This army is built on fresh data and is not added to the mechanic's raids, so it takes no
    // place on the map.
    const auto army = std::make_shared<RaidInstance>(*RaidMechanic::Get(), std::make_shared<RaidInstanceData>());
    army->OnCreated();
    ChooseHeroes(*army);
    army->SetTroops(army->TroopsFor(FLT_MAX));
    // No more than he has oil for.
    for (auto power = static_cast<float>(army->PlayerPower()); power > 1 && !CanPay(army->StartPrice());)
        army->SetTroops(army->TroopsFor(power *= 0.8f));
    // Asks again for the price, because the loop also ends once power has come down to 1, even if
    // the army is still too dear. From 1000 it goes to 800, 640, 512 and so on.
    const bool isReady = army->AreHeroesAssigned() && army->IsTroopsAssigned() && CanPay(army->StartPrice());
    return isReady && clan->TrySendOnRaid(*army);
}

bool AskTheClan() {
    ClanSupportController* clan = ClanSupportController::Get();
    if (!clan) return false;
    for (const auto& raid : RaidMechanic::Get()->ActiveRaids()) {
        if (raid->Status() == RaidStatus::InProgress && clan->TryAskSupportFor(SupportFor(*raid))) return true;
    }
    // The state is checked before SupportFor, which reads the time left from the finish timer.
    return std::ranges::any_of(AllTroopsTypes, [clan](TroopsType type) {
        const TroopsProduction* production = RaidMechanic::Get()->GetProduction(type);
        return production && production->State() == TroopsProductionState::InProgress &&
               clan->TryAskSupportFor(SupportFor(*production));
    });
}

// Whether the player has met troops. Before that, the bar has none to offer.
bool KnowsTroops() {
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    return ICenter::Current()->Index() >= 3 || (tutorial && tutorial->IsCompleted(Tutorials::C3_RaidTroops));
}

// A claim or an upgrade counts as the whole step. Otherwise it selects as many troops as the
// current level can train and starts them if the price can be paid.
bool Train(TroopsProduction& production) {
    if (production.TryClaim() || production.TryUpgrade()) return true;
    production.SetTroopsSelected(production.CurrentLevelStats().trainCapacity);
    return CanPay(production.ProductionCost()) && production.TryStartProduction();
}

struct RaidAction : IAutopilotAction {
    AutopilotActionResult Perform() override { return GoRaidingState().Perform(); }
};

}  // namespace

AutopilotActionResult GoRaidingState::Perform() {
    const RaidMechanic* raids = RaidMechanic::Get();
    if (!raids || !raids->IsActive()) return AutopilotActionResult::Fail();
    if (GoWithTheClan() || Raid() || AskTheClan()) return AutopilotActionResult::Success();
    if (!KnowsTroops()) return AutopilotActionResult::Fail();
    // Troops that lag behind are trained first, as long as there is beer.
    std::vector<TroopsProduction*> productions;
    for (TroopsType type : AllTroopsTypes) {
        if (TroopsProduction* production = raids->GetProduction(type)) productions.push_back(production);
    }
    // Lowest level first. Equal levels keep the order of AllTroopsTypes, and the first production
    // that gets something done ends the search.
    std::ranges::stable_sort(productions, {}, [](const auto* production) { return production->Level().Get(); });
    return {std::ranges::any_of(productions, [](auto* production) { return Train(*production); })};
}

void RegisterRaidAutopilot(Types& types) {
    types.Add<GoRaiding>();
    FulfilQuests<ClaimRaidQuestInfo>(
        [](auto&, auto&) -> std::unique_ptr<IAutopilotAction> { return std::make_unique<RaidAction>(); });
    FulfilQuests<TroopsUpgradeQuestInfo>(
        [](auto&, auto&) -> std::unique_ptr<IAutopilotAction> { return std::make_unique<RaidAction>(); });
}

}  // namespace dawn
