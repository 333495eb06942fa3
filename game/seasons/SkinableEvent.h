#pragma once

#include "game/dailyquests/PeriodicQuests.h"
#include "game/offers/ChainOfOffers.h"
#include "game/resources/Season.h"

// The season: some weeks of each month have a theme, which dresses the city and brings a pass to climb and a board to
// play. Which one it is follows from the server's time alone.
namespace dawn {

class BattlePassConfig;
class GamblingConfig;
class Template;
class Types;

struct SkinableEventDate {
    int month = 1, day = 1, year = 1;
    DateTime ToDateTime() const { return DateTime(std::max(year, 1), month, day); }
    void Describe(Fields& fields);
};

// A theme, with whatever comes with it.
class SkinableEventConfig : public Asset {
public:
    SkinableEventType type = SkinableEventType::Mushroom;
    Handle<const BattlePassConfig> battlePassConfig;
    Handle<const GamblingConfig> gamblingConfig;
    Handle<const ChainOfOffersConfigContainer> chainOfferConfig;
    // What the city gets: things that stand at the corners of its buildings, in turn, and what there is once.
    std::vector<Handle<Template>> atBuildings, inCity;
    void Describe(Fields& fields) override;
};

// The themes take turns, a month each. A cycle is the number of months since the first one.
struct SkinableEventSettings : SettingsComponent {
    SkinableEventDate startDate;
    int eventDurationInDays = 21;
    std::vector<Handle<const SkinableEventConfig>> eventConfigs;

    int CalculateCycleIndex(DateTime time) const;
    DateTime GetStartTime(int cycle) const { return startDate.ToDateTime().PlusMonths(cycle); }
    DateTime GetEndTime(int cycle) const { return GetStartTime(cycle) + TimeSpan(eventDurationInDays, 0, 0, 0); }
    const SkinableEventConfig& GetConfig(int cycle) const {
        return *eventConfigs[static_cast<size_t>(cycle) % eventConfigs.size()];
    }
    const SkinableEventConfig* Find(SkinableEventType type) const;  // none for None
    void Describe(Fields& fields) override;
};
struct SkinableEventStatus : Component {
    DateTime finishTime;  // when the last season ends, until what it owed is paid
    void Save(SaveStream& s) override { s(finishTime); }
};

// Runs the seasons. Each begins afresh, also for those who were away when it did.
class SkinableEventService : public EntityController, public ISeason {
public:
    static SkinableEventService* Get() { return ServicesRegistry::Get<SkinableEventService>(); }

    const Property<SkinableEventType>& CurrentEventType() const override { return currentEventType; }
    // Runs until the season ends. There is none while no season is on.
    std::shared_ptr<const ITimer> CurrentEventTimer() const { return timer; }
    // How long the season still goes on. None while no season is on.
    std::optional<TimeSpan> TimeLeft() const { return timer ? std::optional(timer->TimeLeft()) : std::nullopt; }
    const SkinableEventConfig* CurrentConfig() const { return settings ? settings->Find(currentEventType) : nullptr; }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;

private:
    // At the very end, the season is still on for those who come, and over for those whose timer says so.
    void ActivateCurrentEvent(bool hasJustEnded);
    void Activate(bool needReset, const SkinableEventConfig* last);
    void ResetEndedChainOffer();
    void DressCity();

    const SkinableEventSettings* settings = nullptr;
    SkinableEventStatus* status = nullptr;
    PeriodicQuestsOfflineController* offline = nullptr;
    Property<SkinableEventType> currentEventType{SkinableEventType::None};
    std::shared_ptr<SimpleTimer> timer;
    bool chainOfferNeedReset = false;
    Lifetime active, running, dressed;
};

// The theme, and what else analytics want to know of the season: "bp_level", "chest_index", "spin_index",
// "reset_index".
EventParameters SeasonParameters(std::initializer_list<std::string_view> names);

void RegisterBattlePass(Types& types);
void RegisterGambling(Types& types);
void RegisterSeasonQuests(Types& types);
void RegisterSeasonSkins(Types& types);
void RegisterSeasonAutopilot(Types& types);
void RegisterSeasonOffers(Types& types);

}  // namespace dawn
