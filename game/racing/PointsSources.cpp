/*
 * Turns what a player does into streams that a race can subscribe to, and gives for each kind of
 * deed an action that leads to the place for it. Sources of the city listen through DoneInCity,
 * which drops what happens in a completed city, and their actions are wrapped in WayInOwnCity.
 * Hero sources count wherever the player is. The amount isn't part of the stream: each event is a
 * bare Unit, and the subscriber asks Amount for the points.
 */
#include "game/racing/PointsSources.h"

#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/ui/UiManager.h"
#include "game/cards/CharacterCard.h"
#include "game/cards/interface/HeroScreenIds.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleTap.h"
#include "game/quests/Quest.h"
#include "game/quests/QuestHelper.h"
#include "game/quests/QuestScreenIds.h"
#include "game/truck/TravelTruck.h"
#include "game/truck/TruckScreenIds.h"

namespace dawn {

void PointsSource::Describe(Fields& fields) {
    FIELD(amount, AtLeast(1));
    FIELDS(icon, description);
}

// Only makes the callback; the screen is shown when somebody calls it.
static Callback<void()> Open(UiElementType screen) {
    return [screen] { UiManager::Get().ShowUiElement(screen); };
}

// Without a current city this is false, so CountsHere is then true.
static bool IsOnVisit() { return ICenter::Current() && ICenter::Current()->IsCompleted(); }

bool CityPointsSource::CountsHere() const { return !IsOnVisit(); }

template <class Deed>
static Stream<Unit> DoneInCity() {
    // The city is looked at when each message arrives, not when the stream is made, so a
    // subscription stays right when the player moves to another city.
    return Message::Receive<Deed>().Where([](const Deed&) { return !IsOnVisit(); }).AsUnit();
}

Stream<Unit> HeroLevelPointsSource::OnTriggered() const { return Message::Receive<LevelUpMessage>().AsUnit(); }
Callback<void()> HeroLevelPointsSource::HelperAction() const { return Open(Screens::CardCollection); }

Stream<Unit> HeroStarLevelPointsSource::OnTriggered() const {
    return Message::Receive<StarLevelUpAnalyticMessage>().AsUnit();
}
Callback<void()> HeroStarLevelPointsSource::HelperAction() const { return Open(Screens::CardCollection); }

Stream<Unit> QuestCompletedPointsSource::OnTriggered() const { return DoneInCity<QuestClaimedMessage>(); }
Callback<void()> QuestCompletedPointsSource::HelperAction() const { return WayInOwnCity(Open(Screens::Quests)); }

Stream<Unit> TruckUpgradePointsSource::OnTriggered() const {
    // The truck is looked up once, when the stream is asked for. Without one the stream is empty,
    // and a truck that comes later isn't heard until OnTriggered is called again.
    const auto* truck = CenterTravelTruckController::Current();
    return truck ? truck->Level().Changes().AsUnit() : Stream<Unit>();
}
Callback<void()> TruckUpgradePointsSource::HelperAction() const {
    return WayInOwnCity(Open(Screens::TravelTruckScreen));
}

// ---- modules: any that can be improved will do ----

template <class Fits>
static ModuleController* FindModuleToUpgrade(Fits fits) {
    // Picks at random among the modules that fit, so repeated calls may lead to different ones.
    // Callers check for null, as there may be no city.
    return ICenter::Current() ? RandomElement(ICenter::Current()->Modules(), fits) : nullptr;
}

Stream<Unit> FacilityUpgradePointsSource::OnTriggered() const { return DoneInCity<PropertyUpgradeMessage>(); }
Callback<void()> FacilityUpgradePointsSource::HelperAction() const {
    // The search runs when the action is called, so it sees the modules as they are then. One
    // property below its cap is enough; if no module has one, nothing opens.
    return WayInOwnCity([] {
        auto canUpgrade = [](const ModuleController* module) {
            return std::ranges::any_of(module->Properties(),
                                       [](const auto& property) { return !property->IsCappedLevel(); });
        };
        if (ModuleController* module = FindModuleToUpgrade(canUpgrade)) OpenModule(*module);
    });
}

Stream<Unit> ModuleUpgradePointsSource::OnTriggered() const {
    return DoneInCity<ModuleCreateOrUpgradeAnalyticMessage>();
}
Callback<void()> ModuleUpgradePointsSource::HelperAction() const {
    return WayInOwnCity([] {
        // Not to where the builders are already, or where the equipment comes first.
        ModuleController* module = FindModuleToUpgrade([](const ModuleController* one) {
            return (!one->IsBuilt() || one->CanBeUpgraded()) && !one->IsConstructing() &&
                   one->CanStartConstruction(true);
        });
        // If no module can be started right now, one below its highest level will do, even if it
        // is under construction. When all are at the top, nothing opens.
        if (!module) module = FindModuleToUpgrade([](const ModuleController* one) { return !one->IsMaxLevel(); });
        if (module) OpenModule(*module);
    });
}

// Content can name only the kinds that are added here, so a new source needs its line too.
void RegisterPointsSources(Types& types) {
    types.Add<HeroLevelPointsSource>();
    types.Add<HeroStarLevelPointsSource>();
    types.Add<QuestCompletedPointsSource>();
    types.Add<TruckUpgradePointsSource>();
    types.Add<FacilityUpgradePointsSource>();
    types.Add<ModuleUpgradePointsSource>();
}

}  // namespace dawn
