#include "game/raids/RaidAutopilot.h"

#include "game/quests/QuestAutopilot.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/RaidQuests.h"

namespace dawn {

namespace {

// Heroes and troops for a camp that they can beat without losing half of them.
bool TrySend(RaidInstance& raid) {
    for (int i = 0; i < RaidPlayerArmy::CARDS_REQUIRED; ++i) {
        const auto heroes = raid.SuggestedHeroes(i, false);
        raid.SetHero(i, heroes.empty() ? nullptr : heroes[0]);
    }
    const auto recommended = raid.RecommendedTroops();
    for (const bool areAllNeeded : {false, true}) {
        for (TroopsType type : AllTroopsTypes) {
            raid.PlayerArmy().SetAmount(type, areAllNeeded ? AvailableTroops(type) : recommended[static_cast<size_t>(RaidsExtensions::ToIndex(type))]);
        }
        if (raid.GetPrediction().losses == Losses::Light && raid.TryStartRaid()) return true;
    }
    raid.ResetHeroes();
    return false;
}

bool Raid() {
    for (const auto& raid : std::vector(RaidMechanic::Get()->ActiveRaids())) {
        if (raid->Status() == RaidStatus::Victory || raid->Status() == RaidStatus::Defeat) {
            raid->Claim();
            return true;
        }
        if (raid->Status() == RaidStatus::Available && TrySend(*raid)) return true;
    }
    return false;
}

bool Train(TroopsProduction& production) {
    if (production.TryClaim() || production.TryUpgrade()) return true;
    production.SetTroopsSelected(production.CurrentLevelStats().trainCapacity);
    return production.TryStartProduction();
}

struct RaidAction : IAutopilotAction {
    AutopilotActionResult Perform() override { return GoRaidingState().Perform(); }
};

}  // namespace

AutopilotActionResult GoRaidingState::Perform() {
    const RaidMechanic* raids = RaidMechanic::Get();
    if (!raids || !raids->IsActive()) return AutopilotActionResult::Fail();
    if (Raid()) return AutopilotActionResult::Success();
    for (TroopsType type : AllTroopsTypes) {
        TroopsProduction* production = raids->GetProduction(type);
        if (production && Train(*production)) return AutopilotActionResult::Success();
    }
    return AutopilotActionResult::Fail();
}

void RegisterRaidAutopilot(Types& types) {
    types.Add<GoRaiding>();
    FulfilQuests<ClaimRaidQuestInfo>([](auto&, auto&) -> std::unique_ptr<IAutopilotAction> { return std::make_unique<RaidAction>(); });
    FulfilQuests<TroopsUpgradeQuestInfo>([](auto&, auto&) -> std::unique_ptr<IAutopilotAction> { return std::make_unique<RaidAction>(); });
}

}  // namespace dawn
