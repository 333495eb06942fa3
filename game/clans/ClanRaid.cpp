/*
 * Lets the player send armies to the clan's raid a limited number of times a day. SetEntity ties
 * the saved allowance to the raid settings and starts its renewal, so it has to run before other
 * methods read status or settings. TrySendOnRaid asks Brings, takes the price, uses up one send
 * and then tells the listeners the army's power.
 */
#include "game/clans/ClanRaid.h"

#include "framework/entities/EntityRx.h"
#include "framework/scenarios/Tutorial.h"
#include "game/clans/ClanController.h"
#include "game/clans/RaidsForClans.h"
#include "game/raids/RaidTutorials.h"

namespace dawn {

void ClanRaidController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<ClanRaidStatus>();
    settings = &ClanEventsController::Get()->Settings().RaidSettings();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    status->sends.Run(UntilDisabled(e), settings->maxRaidCount, settings->timerCycleHours);
}

RaidClanEvent* ClanRaidController::TryGetRaidClanEvent() const {
    if (!ClanController::Get()->InClan()) return nullptr;
    return dynamic_cast<RaidClanEvent*>(ClanEventsController::Get()->TryGetClanEventForType(ClanEventType::RaidEvent));
}

bool ClanRaidController::IsRaidAvailable(LocalizableText& reason) const {
    const auto* raids = ServicesRegistry::Get<IRaidsForClans>();
    const auto* tutorial = ServicesRegistry::Get<Tutorial>();
    // The C3_RaidWelcome scenario, running or completed, opens the raid even while raids are not
    // active, but both ways need IRaidsForClans.
    const bool isOpen = (raids && raids->IsActive()) ||
                        (raids && tutorial && tutorial->IsScenarioCompletedOrRunning(Tutorials::C3_RaidWelcome));
    if (isOpen && TryGetRaidClanEvent()) return true;
    reason = !isOpen                           ? settings->notRaidOpenText
             : ClanController::Get()->InClan() ? settings->notRunEventText
                                               : settings->notInClanText;
    return false;
}

Gain ClanRaidController::Brings(const IClanRaidArmy& army) const {
    if (!TryGetRaidClanEvent()) return Gain::Nothing(settings->notRunEventText.key.c_str());
    return status->sends.left > 0 && army.PlayerPower() > 0 ? Gain() : Gain::Nothing("{clanRaid.noMore}");
}

bool ClanRaidController::TrySendOnRaid(const IClanRaidArmy& army) {
    // Brings is asked before the price is taken, so a refused army costs nothing, and a price that
    // can't be paid uses up no send.
    if (!Brings(army).OrSayWhyNot() || !army.StartPrice().TrySpend(CurrencySpendContext::Ignore())) return false;
    status->sends.left = status->sends.left - 1;
    const int power = army.PlayerPower();
    Message::Publish(RaidEventProgressAnimation{power});
    onRunRaid.Emit(power);
    return true;
}

}  // namespace dawn
