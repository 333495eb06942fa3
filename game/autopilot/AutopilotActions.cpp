/*
 * Performs single steps of play for an automated player, and ties the quests of a city to the
 * steps that fulfil them. Perform tries its step at once and reports whether it worked. With the
 * chain on, a blocked step builds another action on the spot: a missing worker leads to more beds,
 * a bed to a room's upgrade, and that to the module it requires. Purchases for modules, properties
 * and skills first ask CanGeneratorSpare, so that the generator keeps what it needs.
 */
#include "game/autopilot/AutopilotActions.h"

#include "engine/frame/Frame.h"
#include "engine/random/Picks.h"
#include "engine/random/Random.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/Supplies.h"
#include "game/city/SupplyQuests.h"
#include "game/inventory/InventoryService.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/LivingModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/WorkModule.h"
#include "game/quests/CityQuests.h"
#include "game/quests/HeroQuests.h"
#include "game/quests/QuestAutopilot.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/SurvivorQuests.h"

namespace dawn {

using Result = AutopilotActionResult;

// ---- survivors ----

Result AssignWorkerAction::Perform() {
    if (!module.IsBuilt()) return Result::Fail();
    const int workers = module.Workers().Count();
    const bool hasChain = chain == ActionsChain::On;
    // Three cases, for a module with 5 slots of which 3 are available: with 2 workers it looks for
    // a third, with 3 it raises the manager's card, and with all 5 filled it upgrades the first
    // property.
    if (workers < module.AvailableWorkSlots()) {
        if (AgentsController::Current()->TryToAssignTo(module)) return Result::Success();
        if (!hasChain) return Result::Fail();
        // Success may mean just that room was made; the worker himself is then assigned by a later
        // call. Nobody is moved from elsewhere unless the population could not grow.
        return {IncreasePopulationAction().Perform() || TakeWorkerFromElsewhere()};
    }
    if (!hasChain) return Result::Fail();
    if (workers >= module.WorkSlots().Count()) return UpgradePropertyAction(module, 0, chain).Perform();
    const ICharacterCard* manager = module.ManagerInfo().Manager();
    CharacterCard* card = manager ? ServicesRegistry::Get<ICardCollection>()->GetCard(manager->ID()) : nullptr;
    return card ? UpgradeHeroLevelAction(*card).Perform() : Result::Fail();
}

// Takes a worker from the module that has most, if that has two more. With more work than people, the player decides.
bool AssignWorkerAction::TakeWorkerFromElsewhere() {
    WorkModuleController* fullest = nullptr;
    for (ModuleController* other : ICenter::Current()->Modules()) {
        auto* work = dynamic_cast<WorkModuleController*>(other);
        if (work && (!fullest || work->Workers().Count() > fullest->Workers().Count())) fullest = work;
    }
    // From 3 and 1 a move makes 2 and 2. From 2 and 1 it would merely swap the two modules, and
    // the next call could swap them back. The margin also rules out the module itself.
    if (!fullest || fullest->Workers().Count() < module.Workers().Count() + 2) return false;
    AgentsController& agents = *AgentsController::Current();
    // The assignment is tried only after the resignation has worked, since it needs the survivor
    // whom that sets free.
    return agents.TryToResignFrom(*fullest) && agents.TryToAssignTo(module);
}

Result IncreasePopulationAction::Perform() {
    constexpr int FewOccupants = 3;
    const AgentsController& agents = *AgentsController::Current();
    if (agents.Count() < agents.MaxAgents()) return Result::Fail();
    std::vector<LivingModuleController*> rooms;
    for (ModuleController* module : ICenter::Current()->Modules()) {
        if (auto* room = dynamic_cast<LivingModuleController*>(module)) rooms.push_back(room);
    }
    // The first unbuilt room also ends the range used below, so the rooms upgraded there are all
    // built.
    const auto unbuilt = std::ranges::find_if(rooms, [](const auto* room) { return !room->IsBuilt(); });
    if (unbuilt != rooms.end() && UpgradeModuleAction(**unbuilt, ActionsChain::On).Perform()) return Result::Success();
    // Those with few beds first.
    std::stable_partition(rooms.begin(), unbuilt,
                          [](const auto* room) { return room->OccupantSlots() <= FewOccupants; });
    // Stops at the first upgrade that works, so a call buys one at most.
    const bool hasGrown = std::any_of(
        rooms.begin(), unbuilt, [](auto* room) { return UpgradePropertyAction(*room, 0, ActionsChain::On).Perform(); });
    return {hasGrown};
}

namespace {
// Lasts for the whole run of the program, whoever plays.
struct HydrationPause {
    // Counts calls still to be refused, not time.
    int skippedTacts = 0;
};
}  // namespace

Result HydrateAgentAction::Perform() {
    // Actions are made anew for each attempt, so the count lives in the frame, where all of them
    // share it.
    int& skippedTacts = Frame::Get().Own<HydrationPause>().skippedTacts;
    if (skippedTacts > 0) {
        --skippedTacts;
        return Result::Fail();
    }
    HydrationMechanic* water = HydrationMechanic::Current();
    if (!water) return Result::Fail();
    if (Data(Currency::Water)->Amount() < water->FullDrinkVolume()) {
        const bool hasChain = chain == ActionsChain::On;
        if (hasChain &&
            (GatherSupplyAction(SupplyId::Water, 100).Perform() || UseInventoryItemAction::Water().Perform()))
            return Result::Success();
        // The next 10 calls fail at once, and the one after them looks at the water again.
        skippedTacts = noWaterTacts;
        return Result::Fail();
    }
    // No pause is set here, so the next call checks the generator's reserve again.
    if (!CanGeneratorSpare({Currency::Water, water->FullDrinkVolume()})) return Result::Fail();
    for (const auto& agent : AgentsController::Current()->Agents().Items()) {
        if (water->TryHydrate(*agent, HydrationPlacement::DormBubble)) return Result::Success();
    }
    skippedTacts = allHydratedTacts;
    return Result::Fail();
}

// ---- modules ----

Result UpgradeModuleAction::Perform() {
    // Moves from module to module along the requirements until one can be built, or until nothing
    // more can be done.
    ModuleController* next = &module;
    while (true) {
        if (next->IsConstructing()) return Result::Fail();
        // The chain has to be off here: with it on, the property's action would come back to this
        // one for the same module, without end.
        if (chain == ActionsChain::On && next->IsBuilt() && !next->Properties().empty() && !next->CanBeUpgraded()) {
            return UpgradePropertyAction(*next, 0, ActionsChain::Off).Perform();
        }
        const CurrencyInstance cost = next->ConstructionCost();
        // Every currency of the price has to be spared, not just one of them.
        if (!std::ranges::all_of(cost.Currencies(), [](const auto& part) { return CanGeneratorSpare(*part); }))
            return Result::Fail();
        if (next->CanStartConstruction(false))
            return {next->TryStartConstruction() == ConstructionResult::ConstructionStarted};
        if (chain == ActionsChain::Off || next->IsMaxLevel() || !next->NextLevel().HasRequirement())
            return Result::Fail();
        // The required module must reach the same level as the one wanted here. If level 4 is
        // wanted and the other module already has it, something else stands in the way, and the
        // search ends.
        const int requiredLevel = next->NextLevel().level;
        next = ICenter::Current()->FindModule(next->NextLevel().requirement);
        if (!next || next->Level() >= requiredLevel) return Result::Fail();
    }
}

Result UpgradePropertyAction::Perform() {
    if (module.IsBuilt()) {
        if (propertyIndex >= static_cast<int>(module.Properties().size())) return Result::Fail();
        ModulePropertyController& property = *module.Properties()[static_cast<size_t>(propertyIndex)];
        if (property.IsMaxLevel()) return Result::Fail();
        // A property that could be upgraded but is too dear ends the attempt. The chain goes on to
        // the module when the property can't be upgraded as things stand, or when the module isn't
        // built.
        if (property.CanUpgrade()) return {CanGeneratorSpare(property.UpgradeCost()) && property.TryUpgrade()};
    }
    return chain == ActionsChain::On ? UpgradeModuleAction(module, chain).Perform() : Result::Fail();
}

Result UseInventoryItemAction::Perform() {
    const auto* inventory = InventoryService::Get();
    for (const Currency id : ids) {
        if (IConsumableItem* box = inventory ? inventory->GetConsumable(id) : nullptr) {
            const ResourcesConsumeCache cache = box->GetCache(1);
            // A box of which 80 of 100 would fit is used; with room for 60 it is kept.
            if (cache.FullyAddedRatio() >= EnoughFits && box->Consume(cache)) return Result::Success();
        }
        // From here on only tickets count, and it takes a whole one.
        if (!IsConstructionTicket(id) || Data(id)->Amount() < BigNumber::One) continue;
        std::vector<ModuleController*> constructing;
        for (const auto& module : ConstructionController::Get().ModulesConstructing()) {
            if (module && module->IsConstructing()) constructing.push_back(module.Get());
        }
        if (constructing.empty()) continue;
        // The upper bound has to be exclusive, because the result is an index into the list.
        const int chosen = Random::Engine().Int(0, static_cast<int>(constructing.size()));
        // The result is final, even a failure: the remaining ids are not tried.
        return {constructing[static_cast<size_t>(chosen)]->TryUseConstructionTicket(id)};
    }
    return Result::Fail();
}

// ---- heroes ----

Result UpgradeHeroLevelAction::Perform() {
    // The level goes first. After a rise in stars, the level itself waits for another call.
    if (card.CanLevelUp()) return {card.TryLevelUp()};
    if (!card.CanStarLevelUp()) return Result::Fail();
    card.StarLevelUp();
    return Result::Success();
}

Result UseHeroSkillAction::Perform() {
    return {!card.VirodaSkillBrings().IsNothing() && CanGeneratorSpare(card.VirodaSkillUsePrice()) &&
            card.TryUseSkill()};
}

// ---- other cities ----

Result GatherSupplyAction::Perform() {
    ISupplyReceiver* store = ISupplyReceiver::GetAtHome(id);
    auto cities = VirodaMode::Get()->Centers();
    // Varies the city that is asked first, since the loop stops at the first one that delivers.
    Shuffle(cities);
    for (const auto& city : cities) {
        auto* supplies = store ? city->GetEntity().GetExistingController<SuppliesController>() : nullptr;
        if (!supplies || !supplies->GetSupply(id).IsAvailable()) continue;
        // The stock has to be brought up to date first, or the comparison below would use an old
        // amount.
        supplies->GetSupply(id).UpdateCurrent();
        if (supplies->GetSupply(id).Current() < atLeast) continue;
        // Nothing is added when the store has no room, and then the next city is tried. `atLeast`
        // measures what the city holds, not what fits here.
        if (store->AddFromSupplies(supplies->GetSupply(id)) > 0) return Result::Success();
    }
    return Result::Fail();
}

// ---- quests ----

void RegisterQuestActions() {
    using Action = std::unique_ptr<IAutopilotAction>;
    // A null action means that there is nothing to do for the quest at present. The callbacks look
    // modules and cards up when asked, not at registration.
    FulfilQuests<ModuleLevelQuestInfo>([](const Quest&, const ModuleLevelQuestInfo& info) -> Action {
        ModuleController* module = info.Module();
        return module ? std::make_unique<UpgradeModuleAction>(*module, ActionsChain::On) : nullptr;
    });
    FulfilQuests<ModulePropertyLevelQuestInfo>([](const Quest&, const ModulePropertyLevelQuestInfo& info) -> Action {
        ModuleController* module = info.Module();
        return module ? std::make_unique<UpgradePropertyAction>(*module, info.propertyIndex, ActionsChain::On)
                      : nullptr;
    });
    FulfilQuests<AssignWorkersQuestInfo>([](const Quest&, const AssignWorkersQuestInfo& info) -> Action {
        auto* work = dynamic_cast<WorkModuleController*>(info.Module());
        return work ? std::make_unique<AssignWorkerAction>(*work, ActionsChain::On) : nullptr;
    });
    FulfilQuests<GatherSuppliesQuestInfo>([](const Quest&, const GatherSuppliesQuestInfo& info) -> Action {
        // A load of 10 is enough here, while the resource quests below want 100 for a trip.
        return std::make_unique<GatherSupplyAction>(info.supply, 10);
    });
    FulfilQuests<ResourceQuestInfo>([](const Quest&, const ResourceQuestInfo& info) -> Action {
        if (info.requirement.type == Currency::Water) return std::make_unique<GatherSupplyAction>(SupplyId::Water, 100);
        return info.requirement.type == Currency::Oil ? std::make_unique<GatherSupplyAction>(SupplyId::Oil, 100)
                                                      : nullptr;
    });
    FulfilQuests<CardLevelQuestInfo>([](const Quest&, const CardLevelQuestInfo& info) -> Action {
        CharacterCard* card = info.Card();
        return card ? std::make_unique<UpgradeHeroLevelAction>(*card) : nullptr;
    });
    FulfilQuests<UseCardSkillQuestInfo>([](const Quest&, const UseCardSkillQuestInfo& info) -> Action {
        const auto* heroes = ServicesRegistry::Get<ICardCollection>();
        CharacterCard* card = heroes ? heroes->GetCard(info.card) : nullptr;
        return card ? std::make_unique<UseHeroSkillAction>(*card) : nullptr;
    });
    FulfilQuests<HydrateAgentsQuestInfo>([](const Quest&, const HydrateAgentsQuestInfo&) -> Action {
        return std::make_unique<HydrateAgentAction>(ActionsChain::On);
    });
    FulfilQuests<AgentsAmountQuestInfo>([](const Quest&, const AgentsAmountQuestInfo&) -> Action {
        return std::make_unique<IncreasePopulationAction>();
    });
}

}  // namespace dawn
