#pragma once

#include "game/clans/ClanEvents.h"
#include "game/rewards/TimeSkips.h"

namespace dawn {

// Makes the kind of event that counts this; none for what this game doesn't know.
std::shared_ptr<GenericClanEvent> MakeClanEvent(const std::string& counter);

class MergeTwoClanEvent : public GenericClanEvent {
public:
    static constexpr const char* Counts = "merger_counter";

protected:
    void Count() override;
};

class GemsClanEvent : public GenericClanEvent {
public:
    static constexpr const char* Counts = "gem_counter";

protected:
    void Count() override { OnSpent(Currency::Gems, PointsPerAction(), running); }
};

// Chips count in the event's city only.
class GamblingClanEvent : public GenericClanEvent {
public:
    static constexpr const char* Counts = "gambling_counter";

protected:
    void Count() override;

private:
    Lifetime inEvent;
};

struct ConsumablesClanEventSettings : ClanEventSettings {
    OrderedMap<Currency, int> consumablePoints;    // for each one spent
    OrderedMap<TimeSkipType, int> timeSkipPoints;  // for each one used; time skips are no currencies
    std::vector<std::string> Validate() const override;
    void Describe(Fields& fields) override;
};
class ConsumablesClanEvent : public GenericClanEvent {
public:
    static constexpr const char* Counts = "consumables_counter";

protected:
    void Count() override;
};

struct ClashRaidsClanEventSettings : ClanEventSettings {
    OrderedMap<int, int> raidTroopsPoints;  // for one of each type: see IRaidsForClans
    int minutesPerPoint = 30;               // of a raid
    void Describe(Fields& fields) override;
};
class ClashRaidsClanEvent : public GenericClanEvent {
public:
    static constexpr const char* Counts = "clash_raids_counter";

protected:
    void Count() override;
};

// Counts what the armies sent bring. The server learns of it by the event's own total, so nothing is reported.
class RaidClanEvent : public GenericClanEvent {
public:
    static constexpr const char* Counts = "raid_counter";
    int Sync(const ClanEventData& data) override;

protected:
    void Count() override;
};

}  // namespace dawn
