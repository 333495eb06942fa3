/*
 * Runs one bonus on gems at a time, from its trigger to its recorded end. While a game mode is
 * loaded the triggers of the configured offers call TryStartOffer, which checks limit and
 * cooldown, starts the timer and makes the offer current. Finish writes the completion that those
 * checks read later, and clears the current offer. The id, the timer and the completions are
 * saved, so Initialize can pick up an offer that was running.
 */
#include "game/offers/GemsBonusOffer.h"

#include <algorithm>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Timing.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityRx.h"
#include "framework/purchases/InAppStore.h"
#include "framework/time/SavedMoments.h"
#include "framework/time/TimeSystem.h"

namespace dawn {

void GemsBonusOfferConfig::Describe(Fields& fields) {
    FIELD(multiplier, AtLeast(1));
    FIELDS(limitMode, cooldownTimeInHours, triggers);
    FIELD(completion, Required());
}

void GemsBonusOfferStatus::Save(SaveStream& s) {
    s(currentOfferId);
    s.ObjectIfExists(timer);
    s(completedOffers);
}

void GemsBonusOfferController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<GemsBonusOfferSettings>();
    status = &e.GetOrAddComponent<GemsBonusOfferStatus>();
    ServicesRegistry::Register<GemsBonusOfferController>(UntilDisabled(e), *this);
    // Registered under the interface too, for code that needs only the multiplier.
    ServicesRegistry::Register<IGemsBonusOffer>(UntilDisabled(e), *this);
}

Task<bool> GemsBonusOfferController::Initialize(CancellationToken) {
    life.EndWith(UntilDisabled(GetEntity()));
    // Has to come before the timer is looked at, since Finish records an offer only if
    // currentOffer is set.
    for (const auto& config : settings ? settings->configs : std::vector<Handle<GemsBonusOfferConfig>>()) {
        if (config && config->Id() == status->currentOfferId) currentOffer = config;
    }
    // The callback belongs to this session, so a timer that is still running must be given it
    // anew.
    if (const auto timer = status->timer; timer && timer->IsActive()) timer->Restart(life, [this] { Finish(); });
    else if (currentOffer->Get()) Finish();  // it was over, and somebody was still paying
    for (auto& [id, completed] : status->completedOffers) LimitPast(completed.finishTime);
    // Most triggers belong to the city where the player is.
    Message::Receive<LoadGameModeMessage>().Subscribe(life, [this] {
        // Drops the subscriptions of the previous city first, or an offer would listen to its
        // triggers twice.
        inCity.Renew();
        for (const auto& config : settings ? settings->configs : std::vector<Handle<GemsBonusOfferConfig>>()) {
            // Only the limit is checked here. A cooldown may run out during the stay, so that
            // check waits until the trigger fires.
            if (!config || !SufficientLimit(*config)) continue;
            config->triggers.Trigger().Subscribe(inCity, [this, config] { TryStartOffer(*config); });
        }
    });
    Message::Receive<UnloadGameModeMessage>().Subscribe(life, [this] { inCity.Renew(); });
    return Task<bool>::From(true);
}

std::optional<float> GemsBonusOfferController::Multiplier() const {
    const GemsBonusOfferConfig* offer = currentOffer->Get();
    return offer ? std::optional(offer->multiplier) : std::nullopt;
}

// 100 when no offer runs. Rounded, because the float product may fall just below a whole number.
int GemsBonusOfferController::Percent() const { return RoundToInt(Multiplier().value_or(1) * 100); }

bool GemsBonusOfferController::SufficientLimit(const GemsBonusOfferConfig& offer) const {
    const auto* completed = status->completedOffers.Find(offer.Id());
    // An offer that was never completed may start. A completed one may start again only if it is
    // Repeated and wasn't purchased.
    return !completed || (!completed->isPurchased && offer.limitMode == LimitMode::Repeated);
}

bool GemsBonusOfferController::OfferDontHaveCooldown(const GemsBonusOfferConfig& offer) const {
    const auto* completed = status->completedOffers.Find(offer.Id());
    return !completed ||
           (TimeSystem::Get().DateTimeNow() - completed->finishTime).TotalHours() > offer.cooldownTimeInHours;
}

bool GemsBonusOfferController::TryStartOffer(GemsBonusOfferConfig& offer, bool force) {
    // force passes over all three checks, so it also replaces an offer that is running.
    if (!force && (currentOffer->Get() || !SufficientLimit(offer) || !OfferDontHaveCooldown(offer))) return false;
    status->timer = TimeSystem::Get().AddTimer(life, TimeSpan::FromHours(offer.completion->GetDurationInHours()),
                                               [this] { Finish(); });
    // Comes after the timer, so that whoever reacts to the new current offer already finds its
    // timer.
    SetCurrentOffer(&offer);
    return true;
}

void GemsBonusOfferController::SetCurrentOffer(GemsBonusOfferConfig* offer) {
    status->currentOfferId = offer ? offer->Id() : 0;
    currentOffer = offer;
}

// Who is paying at that moment still gets what he was shown.
static bool IsAnybodyBuyingGems() {
    const auto* store = InAppStore::Get();
    return store && std::ranges::any_of(Assets::Get().FindAll<GemsPurchaseConfig>(),
                                        [store](const auto* pack) { return store->IsPurchaseOpen(pack->ProductId()); });
}

void GemsBonusOfferController::Finish() {
    if (IsAnybodyBuyingGems()) {
        // Asks again in a second. Until then the offer stays current and Multiplier still returns
        // its bonus.
        After(1, TimeKind::Unscaled).Subscribe(life, [this] { Finish(); });
        return;
    }
    // The timer's own end, not the present: if it ran out at 10:00 and this runs at 18:00, the
    // cooldown still counts from 10:00.
    const DateTime finish = status->timer ? status->timer->FinishTime() : TimeSystem::Get().DateTimeNow();
    // Must come before SetCurrentOffer, which resets the id used as the key.
    if (currentOffer->Get()) status->completedOffers.Set(status->currentOfferId, {finish, false});
    SetCurrentOffer(nullptr);
}

void RegisterGemsBonus(Types& types) {
    types.Add<GemsBonusOfferConfig>();
    types.Add<GemsBonusOfferSettings>(40016);
    types.Add<GemsBonusOfferStatus>(40017);
    types.Add<GemsBonusOfferController>(40015);
}

}  // namespace dawn
