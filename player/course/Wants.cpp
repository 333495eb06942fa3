/*
 * Adds up for each currency what could be bought in the current city, then names those that cannot
 * pay for all of it. The constructor does the reading and Add the sums, so an object shows one
 * moment and must be made anew when the game has gone on. A city has to be loaded.
 */
#include "player/course/Wants.h"

#include "game/cards/CharacterCard.h"
#include "game/modules/Center.h"
#include "game/modules/MainModule.h"
#include "game/modules/ModuleProperty.h"
#include "game/raids/RaidMechanic.h"
#include "game/resources/CurrencyProviders.h"
#include "game/resources/PriceItem.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hydration.h"

namespace dawn {

Wants::Wants() {
    for (ModuleController* module : ICenter::Current()->Modules()) {
        if (!module->IsMaxLevel() && module->CanStartConstruction(false)) {
            const CurrencyInstance price = module->ConstructionCost();
            for (const auto& part : price.Currencies()) Add(*part);
        }
        if (!module->IsBuilt()) continue;
        for (const auto& property : module->Properties()) {
            if (property->CanUpgrade()) Add(property->UpgradeCost());
        }
        const auto* manager = dynamic_cast<const CharacterCard*>(module->ManagerInfo().Manager());
        if (manager && manager->IsUnlocked() && manager->HasVirodaSkill() && !manager->VirodaSkillCooldownTimer().Get())
            Add(manager->VirodaSkillUsePrice());
    }
    if (const auto* water = HydrationMechanic::Current()) {
        // Who can drink nothing has a volume of zero, which Add drops.
        for (const auto& agent : AgentsController::Current()->Agents())
            Add({Currency::Water, water->GetPossibleDrinkVolume(agent->Hydration())});
    }
    for (const TroopsType type : AllTroopsTypes) {
        const TroopsProduction* troops = RaidMechanic::Get()->GetProduction(type);
        if (!troops || troops->State() != TroopsProductionState::Available) continue;
        const RaidTroopsLevelSettings& now = troops->CurrentLevelStats();
        // The price of a full load: 3 oil each with room for 10 makes 30.
        Add({Currency::Oil, now.trainCost * now.trainCapacity});
    }
    constexpr int Day = 24;
    const auto& generator = *MainModuleController::Current();
    if (generator.IsBuilt()) {
        // Consumption is by the hour; a whole day of it is wanted.
        const SingleCurrencyInstance inAnHour = generator.GetResourceConsumption(generator.Level());
        Add({inAnHour.type, inAnHour.amount * Day});
    }
}

void Wants::Add(const SingleCurrencyInstance& price) {
    // Prices in items have no place in sums by currency.
    if (dynamic_cast<const PriceItem*>(&price) || price.amount <= 0) return;
    Wanted& sum = wanted[price.type];
    // `payable` counts prices that could be paid one by one, though `amount` takes in the others
    // too.
    sum.payable += price.CanSpend(), sum.amount += price.amount;
}

std::vector<Currency> Wants::Contested() const {
    std::vector<Currency> contested;
    for (const auto& [currency, sum] : wanted) {
        // With 100 in hand, prices of 60 and 70 are contested: each can be paid, 130 cannot. With
        // 60 and 150 only one can be paid, so there is no choice.
        if (sum.payable > 1 && !Data(currency)->CanSpend(sum.amount)) contested.push_back(currency);
    }
    return contested;
}

}  // namespace dawn
