#pragma once

#include "framework/core/Context.h"
#include "framework/core/ServicesRegistry.h"
#include "framework/entities/Component.h"
#include "framework/entities/EntityReferences.h"
#include "game/modules/IVirodaAgent.h"
#include "game/resources/CurrencyStatuses.h"

// What survivors need. Each need goes from 0 to 100, falls with every hour, and is met at tables and in beds. Who lacks
// too much complains, and may leave the city.
namespace dawn {

class AgentsController;
class VirodaAgentController;

// Is saved with a survivor: his needs, and where he lives and works.
struct AgentStatus : Component, IFixWaterOilShift {
    class StatInfo {
    public:
        static constexpr float MaxValue = 100;

        explicit StatInfo(dawn::StatType type) : type(type) {}
        dawn::StatType StatType() const { return type; }
        const Property<float>& Value() const { return value; }
        const Property<bool>& IsComplaining() const { return isComplaining; }
        float Percent() const { return value / MaxValue; }

        // Adds to the need. Each change makes him think anew whether to complain.
        void Update(float delta);
        void Set(float newValue) { Update(newValue - value); }
        void SetComplaining(bool complains) { isComplaining = complains; }

        void Save(SaveStream& s);

    private:
        dawn::StatType type;
        Property<float> value{MaxValue};
        Property<bool> isComplaining{false};
    };

    RefContext homeRefContext = RefContext::None, workRefContext = RefContext::None;

    // Finds the need, or adds it at the first use.
    StatInfo& GetStat(StatType type);
    const OrderedMap<StatType, std::shared_ptr<StatInfo>>& Stats() const { return stats; }
    bool FixWaterOil() override;
    void Save(SaveStream& s) override;

private:
    OrderedMap<StatType, std::shared_ptr<StatInfo>> stats;
};

struct StatSettings {
    StatType stat = StatType::Food;
    float deltaPerTick = -1;          // in each hour of the city
    float complaintThreshold = 0.5f;  // he may complain when no more than this share is met...
    float complaintChance = 0.5f;     // ...at each change
    void Describe(Fields& fields);
};

// One need of all survivors of the loaded city.
class AgentStatMechanic {
public:
    AgentStatMechanic(AgentsController& agents, const StatSettings& settings) : agents(agents), settings(settings) {}
    virtual ~AgentStatMechanic() = default;

    StatType Stat() const { return settings.stat; }
    // Only needs that run count for the mood of the city.
    bool IsRunning() const { return isRunning; }

    int ComplaintsAmount() const;
    // How many survivors may complain at a time.
    int MaxComplaints() const;
    // How well the need is met on average, from 0 to 1.
    float AveragePercent() const;
    virtual bool ShouldComplain(const AgentStatus::StatInfo& info) const;

    virtual void Initialize();

protected:
    AgentsController& agents;
    const StatSettings& settings;
    Lifetime running;

private:
    bool isRunning = false;
};

// The heat of the city. Nobody complains of it, but many sweat.
class TemperatureStatMechanic : public AgentStatMechanic {
public:
    using AgentStatMechanic::AgentStatMechanic;
    static TemperatureStatMechanic* Current() { return ServicesRegistry::Get<TemperatureStatMechanic>(); }

    bool ShouldComplain(const AgentStatus::StatInfo&) const override { return false; }
    void Initialize() override;
    // Whether those who are hot show it.
    void ToggleFaces(bool active);

private:
    void StartShowingFaces(float interval);
    Lifetime showingFaces, waitingForTutorial;
};

// The sender and the subject are the survivor's figure.
struct SweatyFaceMessage : BaseContextMessage {
    using BaseContextMessage::BaseContextMessage;
};

}  // namespace dawn
