/*
 * Lets survivors drink from the city's water and keeps each one's state, which falls from fully to
 * half hydrated and then to dehydrated on timers. The mechanic decides who may drink, takes the
 * water and publishes messages, while each survivor's controller holds the saved status and finish
 * and owns the timers. The mechanic's constructor rebuilds the timers from the saved finish, so
 * SetEntity has to have run for each survivor before it.
 */
#include "game/survivors/Hydration.h"

#include <algorithm>

#include "engine/base/Fields.h"
#include "engine/random/Picks.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/MessageService.h"
#include "framework/time/TimeSystem.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/LivingModule.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/StorageModules.h"
#include "game/survivors/AgentsController.h"

namespace dawn {

void HydrationSettingsComponent::Describe(Fields& fields) { FIELDS(drinkVolume); }

void HydrationMechanicStatus::Save(SaveStream& s) {
    // Saves from before 1800 hold a bool here, which has to be read past, or what follows in the
    // stream would be read from the wrong place.
    if (!s.Since(1800)) s.Unused<bool>();
}

// ---- one survivor ----

void AgentHydrationController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<HydrationStatusComponent>();
}

void AgentHydrationController::SetHydrated(DateTime now, DateTime finish, TimeSpan halfHydrationPeriod) {
    // Drops the timers of the drink before; otherwise its end would make him thirsty in the middle
    // of this one.
    drinking.Renew();
    // With a half period of 12 hours, somebody who drinks now and finishes in 24 turns half
    // hydrated after 12. Somebody restored with 10 hours left is already past that point, so he
    // starts as half hydrated and needs no second timer.
    const DateTime half = finish - halfHydrationPeriod;
    const bool isHalf = now >= half;
    status->finish = finish;
    hydrationTimer = TimeSystem::Get().AddTimer(drinking, now, finish, [this] { SetDehydrated(); });
    if (!isHalf) {
        TimeSystem::Get().AddTimer(drinking, half, [this] { status->status = AgentHydrationStatus::HalfHydrated; });
    }
    // Set last, so the finish and the timer are already the new ones when the status changes.
    status->status = isHalf ? AgentHydrationStatus::HalfHydrated : AgentHydrationStatus::FullyHydrated;
}

void AgentHydrationController::SetDehydrated() {
    // When he is made thirsty early, this stops the timers that are still waiting, or the one for
    // the half would set him to half hydrated later.
    drinking.Renew();
    hydrationTimer = nullptr;
    status->finish = {};
    status->status = AgentHydrationStatus::Dehydrated;
}

// ---- all ----

HydrationMechanic::HydrationMechanic(AgentsController& agents, WaterModuleController& water)
    : agents(agents), water(water), settings(water.GetEntity().Settings<HydrationSettingsComponent>()) {
    water.GetEntity().GetOrAddComponent<HydrationMechanicStatus>();
    const IntradayTimeController& clock = ICenter::Current()->TimeController();
    drinkEffectTime = clock.ToRealTime(TimeSpan::FromHours(HydrationSettingsComponent::DrinkEffectHours));
    const DateTime now = TimeSystem::Get().DateTimeNow();
    for (const auto& agent : agents.Agents()) {
        AgentHydrationController& hydration = agent->Hydration();
        // The clock may have been ahead when he drank.
        const DateTime finish = std::min(hydration.HydrationFinish(), now + drinkEffectTime);
        // A drink that ran out while the city was left has its finish in the past, so he starts
        // out thirsty instead of getting a timer that is already over.
        if (hydration.IsSomehowHydrated() && finish > now) hydration.SetHydrated(now, finish, drinkEffectTime / 2);
        else hydration.SetDehydrated();
    }
    ServicesRegistry::Register<HydrationMechanic>(life, *this);
    const auto follow = [this](VirodaAgentController& agent) {
        agent.Hydration().HydrationStatus().Changes().Subscribe(life, [this] { CountDrunkAgents(); });
    };
    for (const auto& agent : agents.Agents()) follow(*agent);
    // The lambda is captured by value because it is a local of this constructor and is still
    // needed when a survivor joins later.
    agents.Agents().Added().Subscribe(life, [follow](const auto& added) { follow(*added.value); });
    agents.Agents().CountStream().Subscribe(life, [this] { CountDrunkAgents(); });
    // Waits for the city to open, as rooms that aren't in the scene get no bubble.
    Message::Receive<CenterOpenedMessage>().Subscribe(life, [this] { ShowBubbles(); });
}

void HydrationMechanic::ShowBubbles() {
    bubbles.clear();
    for (ModuleController* module : ICenter::Current()->Modules()) {
        auto* room = As<LivingModuleController>(module);
        if (!room || !room->InScene()) continue;
        bubbles.emplace_back(EffectsDatabase::Get().dormHydration, room->InScene()->FocusPosition());
        bubbles.back().Show(Context::FromArgs(room));
    }
}

void HydrationMechanic::CountDrunkAgents() {
    drunkAgentsAmount = static_cast<int>(std::ranges::count_if(
        agents.Agents().Items(), [](const auto& agent) { return agent && agent->Hydration().IsSomehowHydrated(); }));
}

BigNumber HydrationMechanic::FullDrinkVolume() const { return settings.drinkVolume; }
// Both numbers are whole, so an odd volume is rounded down: 10 gives 5, and 7 gives 3.
BigNumber HydrationMechanic::HalfDrinkVolume() const { return settings.drinkVolume / 2; }

BigNumber HydrationMechanic::GetPossibleDrinkVolume(const AgentHydrationController& agent) const {
    switch (agent.HydrationStatus()) {
        case AgentHydrationStatus::Dehydrated: return FullDrinkVolume();
        case AgentHydrationStatus::FullyHydrated: return 0;
        case AgentHydrationStatus::HalfHydrated: return HalfDrinkVolume();
    }
    throw ArgumentOutOfRange("agent");
}

// With a drink volume of 10, one dehydrated, one half hydrated and one fully hydrated occupant
// need 10 + 5 + 0 = 15.
BigNumber HydrationMechanic::GetPossibleDrinkVolume(const LivingModuleController& room) const {
    BigNumber sum;
    for (const auto& occupant : room.Occupants()) {
        sum += GetPossibleDrinkVolume(VirodaAgentController::Of(*occupant).Hydration());
    }
    return sum;
}

HydrationMechanic::Drink HydrationMechanic::TryHydrate(VirodaAgentController& agent, HydrationPlacement placement,
                                                       bool free, bool force) {
    AgentHydrationController& hydration = agent.Hydration();
    if (!force && hydration.IsFullyHydrated()) return {};
    const DateTime now = TimeSystem::Get().DateTimeNow();
    const DateTime finish = now + drinkEffectTime - TimeSpan::FromSeconds(1 / TimeScale::Scale());
    const BigNumber volume = hydration.IsDehydrated() ? FullDrinkVolume() : HalfDrinkVolume();
    // Pays before anything changes. When the water is short, he stays as he was, and the result
    // holds the volume that was missing its payment, with drank false. A free drink reports its
    // volume too, though nothing is taken.
    if (!free && !Data(water.StoredCurrency())->TrySpend(volume, CurrencySpendContext::Ignore())) {
        return {.volume = volume};
    }
    hydration.SetHydrated(now, finish, drinkEffectTime / 2);
    // Only the panel is reported for one survivor at a time; TryHydrateAll sends one report for
    // the whole room.
    if (placement == HydrationPlacement::RoomerPanel) Message::Publish(HydrationAnalyticsMessage(1, volume, placement));
    Message::Publish(AgentHydratedMessage{&agent, placement});
    return {true, volume, 1};
}

HydrationMechanic::Drink HydrationMechanic::TryHydrateAll(LivingModuleController& room, HydrationPlacement placement,
                                                          bool sendMessage) {
    // A copy, so the loop holds even if somebody who gets the messages changes who lives here.
    const std::vector<Handle<IVirodaAgent>> occupants = room.Occupants().Items();
    // The sum is compared before anybody drinks because the drinks are paid one by one: with 15
    // needed and 12 stored, nothing is taken.
    if (occupants.empty() || GetPossibleDrinkVolume(room) > water.Stored()) return {};
    Message::Publish(DormHydrationMessage{&room, placement});
    // True from the start, so a room where all are fully hydrated also counts as a success, with
    // volume 0 and nobody hydrated.
    Drink all{.drank = true};
    for (const auto& occupant : occupants) {
        if (!occupant) continue;
        const Drink drink = TryHydrate(VirodaAgentController::Of(*occupant), placement);
        all.volume += drink.volume;
        all.hydratedGuys += drink.hydratedGuys;
    }
    if (sendMessage) {
        // Sends the number of occupants, including those who had no need to drink; hydratedGuys in
        // the result counts only those who drank.
        Message::Publish(HydrationAnalyticsMessage(static_cast<int>(occupants.size()), all.volume, placement));
    }
    return all;
}

void HydrationMechanic::DebugDehydrateAll() {
    for (const auto& agent : agents.Agents()) {
        if (agent) agent->Hydration().SetDehydrated();
    }
}

void HydrationMechanic::DebugDehydrateRandom() {
    const auto one = RandomElement(agents.Agents().Items(),
                                   [](const auto& agent) { return agent && agent->Hydration().IsSomehowHydrated(); });
    if (one) one->Hydration().SetDehydrated();
}

void HydrationAnalyticsMessage::FillInParameters(EventParameters& parameters) const {
    parameters.Add("placement", NameOf(placement));
    parameters.Add("count", hydratedGuys);
    parameters.Add("water_amount", drinkTotalVolume.AsInt());
}

}  // namespace dawn
