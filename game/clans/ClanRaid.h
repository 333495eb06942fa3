#pragma once

#include "game/clans/ClanEventKinds.h"
#include "game/clans/ClanSettings.h"

namespace dawn {

// An army that can be sent to the clan's raid. The screen on which the player gathers it knows what it costs.
class IClanRaidArmy {
public:
    virtual ~IClanRaidArmy() = default;
    virtual SingleCurrencyInstance StartPrice() const = 0;
    virtual int PlayerPower() const = 0;
};

// An army goes to the clan's raid: lets the screens show how far that brings the clan.
struct RaidEventProgressAnimation {
    int PlayerPower = 0;
};

struct ClanRaidStatus : Component {
    DailyAllowance sends;
    void Save(SaveStream& s) override { sends.Save(s); }
};

// How often the player may send an army to his clan's raid, and whether he can.
class ClanRaidController : public EntityController {
public:
    static Found<ClanRaidController> Get() { return ServicesRegistry::Get<ClanRaidController>(); }

    // Gives none when there is no raid, or the player has no clan.
    RaidClanEvent* TryGetRaidClanEvent() const;
    // Where the player can't send an army, `reason` tells why.
    bool IsRaidAvailable(LocalizableText& reason) const;
    const Property<int>& RaidSendCount() const { return status->sends.left; }
    const Property<std::shared_ptr<SimpleTimer>>& ResetTimer() const { return status->sends.timer; }
    int MaxSendCount() const { return settings->maxRaidCount; }

    // The army brings nothing once the raid is over, or when no turn is left.
    Gain Brings(const IClanRaidArmy& army) const;
    bool TrySendOnRaid(const IClanRaidArmy& army);
    // Tells how strong an army was that was sent. So far it brings the clan.
    Stream<int> OnSendToRaid() const { return onRunRaid.Stream(); }

    void SetEntity(Entity& e) override;

private:
    ClanRaidStatus* status = nullptr;
    const RaidClanEventSettings* settings = nullptr;
    Subject<int> onRunRaid;
};

}  // namespace dawn
