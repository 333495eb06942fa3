#pragma once

#include <vector>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/presentation/Effects.h"
#include "framework/time/Timers.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/numbers/BigNumber.h"

// Survivors who drink work twice as fast for a day of the city. After half of it, half a drink is enough to begin anew.
// It goes on while the city is left.
namespace dawn {

class AgentsController;
class LivingModuleController;
class VirodaAgentController;
class WaterModuleController;

#define AGENT_HYDRATION_STATUSES(X) X(Dehydrated, 0) X(FullyHydrated, 1) X(HalfHydrated, 2)
NAMED_ENUM(AgentHydrationStatus, uint8_t, AGENT_HYDRATION_STATUSES)

#define HYDRATION_PLACEMENTS(X) X(DormBubble, 0) X(RoomerPanel, 1) X(SurvivorBubble, 2)
NAMED_ENUM(HydrationPlacement, int32_t, HYDRATION_PLACEMENTS)

struct HydrationSettingsComponent : SettingsComponent {
    static constexpr int DrinkEffectHours = 24;  // counted in the city's time
    static constexpr int WorkSpeedIncreasePercentage = 100;
    static constexpr float WorkSpeed = 2;

    int drinkVolume = 10;
    void Describe(Fields& fields) override;
};
// Nothing is left in this status, but saved games have it.
struct HydrationMechanicStatus : Component {
    void Save(SaveStream& s) override;
};

struct HydrationStatusComponent : Component {
    Property<AgentHydrationStatus> status{AgentHydrationStatus::Dehydrated};
    DateTime finish;
    void Save(SaveStream& s) override { s(status, finish); }
};

// How thirsty one survivor is.
class AgentHydrationController : public EntityController {
public:
    const Property<AgentHydrationStatus>& HydrationStatus() const { return status->status; }
    bool IsFullyHydrated() const { return status->status == AgentHydrationStatus::FullyHydrated; }
    bool IsDehydrated() const { return status->status == AgentHydrationStatus::Dehydrated; }
    bool IsSomehowHydrated() const { return !IsDehydrated(); }
    DateTime HydrationFinish() const { return status->finish; }
    // Runs until he is thirsty again; none while he is.
    const std::shared_ptr<SimpleTimer>& HydrationTimer() const { return hydrationTimer; }

    void SetHydrated(DateTime now, DateTime finish, TimeSpan halfHydrationPeriod);
    void SetDehydrated();

    void SetEntity(Entity& e) override;
    void Disable() override { drinking.End(); }

private:
    HydrationStatusComponent* status = nullptr;
    std::shared_ptr<SimpleTimer> hydrationTimer;
    Lifetime drinking;
};

// Gives the survivors of the loaded city to drink. There is none in a city without water.
class HydrationMechanic {
public:
    static HydrationMechanic* Current() { return ServicesRegistry::Get<HydrationMechanic>(); }
    HydrationMechanic(AgentsController& agents, WaterModuleController& water);

    BigNumber FullDrinkVolume() const;
    BigNumber HalfDrinkVolume() const;
    // How much he, or all in that room, would drink now.
    BigNumber GetPossibleDrinkVolume(const AgentHydrationController& agent) const;
    BigNumber GetPossibleDrinkVolume(const LivingModuleController& room) const;

    struct Drink {
        bool drank = false;
        BigNumber volume;
        int hydratedGuys = 0;
        explicit operator bool() const { return drank; }
    };
    // With `force`, he also drinks when he has had enough.
    Drink TryHydrate(VirodaAgentController& agent, HydrationPlacement placement, bool free = false, bool force = false);
    // Gives all of them to drink, or nobody when there isn't enough for all.
    Drink TryHydrateAll(LivingModuleController& room, HydrationPlacement placement, bool sendMessage = true);

    // How many survivors are hydrated.
    const Property<int>& DrunkAgentsAmount() const { return drunkAgentsAmount; }
    TimeSpan DrinkEffectTime() const { return drinkEffectTime; }

    // For developers: make all who are hydrated thirsty, or one of them.
    void DebugDehydrateAll();
    void DebugDehydrateRandom();

private:
    void ShowBubbles();
    void CountDrunkAgents();

    AgentsController& agents;
    WaterModuleController& water;
    const HydrationSettingsComponent& settings;
    TimeSpan drinkEffectTime;
    Property<int> drunkAgentsAmount;
    std::vector<CanvasEffectInstance> bubbles;  // over the dormitories
    Lifetime life;
};

// Comes before those who live in the dormitory drink.
struct DormHydrationMessage {
    LivingModuleController* dorm;
    HydrationPlacement placement;
};
struct AgentHydratedMessage {
    VirodaAgentController* agent;
    HydrationPlacement placement;
};
struct HydrationAnalyticsMessage : IEverywhereAnalyticsMessage {
    HydrationAnalyticsMessage(int guys, BigNumber volume, HydrationPlacement placement)
        : hydratedGuys(guys), drinkTotalVolume(volume), placement(placement) {}
    std::string Id() const override { return "watering_bubble"; }
    void FillInParameters(EventParameters& parameters) const override;
    const int hydratedGuys;
    const BigNumber drinkTotalVolume;
    const HydrationPlacement placement;
};

}  // namespace dawn
