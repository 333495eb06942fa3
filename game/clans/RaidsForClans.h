#pragma once

#include <optional>

#include "engine/base/Enums.h"
#include "engine/reactive/Stream.h"
#include "engine/system/DateTime.h"
#include "game/resources/Currency.h"

namespace dawn {

#define RAID_RARITIES(X) X(UncommonGreen, -1) X(RareBlue, 0) X(EpicPurple, 1) X(LegendaryGolden, 2)
NAMED_ENUM(RaidRarity, int32_t, RAID_RARITIES)

// Something that runs until its time is over, and that others can help with.
struct HelpTarget {
    enum State {
        OutOfReach,  // another city has it, or a part of the game that is not there yet
        Gone,        // it is done, or was never begun
        InProgress,
    } state = OutOfReach;
    TimeSpan timeLeft{};
    Callback<void(int seconds)> fastForward{};
};

// What clans know of raids. Those who have raids register as this service.
class IRaidsForClans {
public:
    virtual ~IRaidsForClans() = default;
    // Whether the player has raids. False as well before they have come up after a start.
    virtual bool IsActive() const = 0;
    // The batch of troops that is being trained. `troops` is 1 for bikes, 2 for cars, 4 for trucks.
    virtual HelpTarget TroopsInProduction(int troops) const = 0;
    // A raid under way, by its place on the map.
    virtual HelpTarget RaidInProgress(int mapRaidIndex) const = 0;
    // Whether that is the key of what some raid is called.
    virtual bool IsTitle(const std::string& key) const = 0;

    // Lets the player choose heroes and troops, whom ClanRaidController::TrySendOnRaid then takes.
    virtual void GatherArmyForClan() = 0;

    // Tells how long a raid took, when the player takes its spoils.
    virtual Stream<TimeSpan> RaidClaimed() const = 0;
    struct Troops {
        int type = 0, amount = 0;
    };
    // The player took trained troops.
    virtual Stream<Troops> TroopsReceived() const = 0;
};

}  // namespace dawn
