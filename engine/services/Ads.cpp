/*
 * Asks `loading` and `showing` for the outcome of an ad and emits it as an event; `ready` holds
 * the units loaded but not yet shown.
 */
#include "engine/services/Ads.h"

namespace dawn {

void AdsStandIn::Load(const std::string& unit) {
    loading.Ask(life, [this, unit](bool isLoaded) {
        if (isLoaded) ready.insert(unit);
        Tell(isLoaded ? AdEventKind::Loaded : AdEventKind::LoadFailed, unit);
    });
}

void AdsStandIn::Show(const std::string& unit) {
    // A load is good for one show: erasing uses it up.
    if (!ready.erase(unit)) return Tell(AdEventKind::DisplayFailed, unit);
    showing.Ask(life, [this, unit](AdEventKind kind) { Tell(kind, unit); });
}

void AdsStandIn::Tell(AdEventKind kind, const std::string& unit) {
    events.Emit({.kind = kind,
                 .unit = unit,
                 .format = "REWARDED",
                 .network = "StandIn",
                 .revenue = kind == AdEventKind::RevenuePaid ? 0.01 : 0});
}

}  // namespace dawn
