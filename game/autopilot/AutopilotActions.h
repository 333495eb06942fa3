#pragma once

#include <vector>

#include "framework/autopilot/AutopilotPlayer.h"
#include "game/modules/StorageModules.h"
#include "game/resources/Currency.h"

// What the automated player does. Success means that the game has changed. An action with a chain tries, when something
// else is missing, to get that instead: a free survivor, a better tool, another module's level.
namespace dawn {

class CharacterCard;
class ModuleController;
class WorkModuleController;

enum class ActionsChain { Off, On };

class AssignWorkerAction : public IAutopilotAction {
public:
    AssignWorkerAction(WorkModuleController& module, ActionsChain chain) : module(module), chain(chain) {}
    AutopilotActionResult Perform() override;

private:
    bool TakeWorkerFromElsewhere();

    WorkModuleController& module;
    const ActionsChain chain;
};

// Makes room for more survivors, once all beds are taken.
class IncreasePopulationAction : public IAutopilotAction {
public:
    AutopilotActionResult Perform() override;
};

class UpgradeModuleAction : public IAutopilotAction {
public:
    UpgradeModuleAction(ModuleController& module, ActionsChain chain) : module(module), chain(chain) {}
    AutopilotActionResult Perform() override;

private:
    ModuleController& module;
    const ActionsChain chain;
};

class UpgradePropertyAction : public IAutopilotAction {
public:
    UpgradePropertyAction(ModuleController& module, int propertyIndex, ActionsChain chain)
        : module(module), propertyIndex(propertyIndex), chain(chain) {}
    AutopilotActionResult Perform() override;

private:
    ModuleController& module;
    const int propertyIndex;
    const ActionsChain chain;
};

// Raises a hero's level, or his stars where those hold the level down.
class UpgradeHeroLevelAction : public IAutopilotAction {
public:
    explicit UpgradeHeroLevelAction(CharacterCard& card) : card(card) {}
    AutopilotActionResult Perform() override;

private:
    CharacterCard& card;
};

class UseHeroSkillAction : public IAutopilotAction {
public:
    explicit UseHeroSkillAction(CharacterCard& card) : card(card) {}
    AutopilotActionResult Perform() override;

private:
    CharacterCard& card;
};

// Gives water to the first survivor who is thirsty. Where water is short, the chain fetches some. After an attempt in
// vain it rests for a while, whoever asks.
class HydrateAgentAction : public IAutopilotAction {
public:
    static constexpr int allHydratedTacts = 30, noWaterTacts = 10;
    explicit HydrateAgentAction(ActionsChain chain) : chain(chain) {}
    AutopilotActionResult Perform() override;

private:
    const ActionsChain chain;
};

// Uses the first item that is of use now: boxes whose content nearly all fits into the stores, and construction
// tickets, on any module under construction.
class UseInventoryItemAction : public IAutopilotAction {
public:
    static constexpr float EnoughFits = 0.7f;
    explicit UseInventoryItemAction(std::vector<Currency> ids) : ids(std::move(ids)) {}
    static UseInventoryItemAction Water() {
        return UseInventoryItemAction({Currency::WaterSkipSmall, Currency::WaterSkipMedium, Currency::WaterSkipBig});
    }
    AutopilotActionResult Perform() override;

private:
    const std::vector<Currency> ids;
};

// Fetches what an earlier city has made, as far as there is room for it here. A small load is not worth the way.
class GatherSupplyAction : public IAutopilotAction {
public:
    GatherSupplyAction(SupplyId supply, BigNumber atLeast) : id(supply), atLeast(atLeast) {}
    AutopilotActionResult Perform() override;

private:
    const SupplyId id;
    const BigNumber atLeast;
};

// Tells how these actions fulfil the quests of the cities.
void RegisterQuestActions();

}  // namespace dawn
