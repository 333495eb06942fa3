/*
 * Describes a temporary bonus on gems, the record that is saved about it, and the controller that
 * runs it. Configs are fixed content and the status is what changes; the controller joins them by
 * the id of the offer. Screens can watch CurrentOffer and read Timer, while the multiplier is also
 * offered through IGemsBonusOffer.
 */
#pragma once

#include "framework/entities/EntityController.h"
#include "framework/time/Timers.h"
#include "game/offers/Offers.h"
#include "game/purchases/PurchaseConfigs.h"

namespace dawn {

// For a while, all packs of gems hold more.
class GemsBonusOfferConfig : public Asset {
public:
    float multiplier = 1;
    LimitMode limitMode = LimitMode::OneTime;
    int cooldownTimeInHours = 24;  // of a repeated one
    ComplexTrigger triggers;
    // Required, because TryStartOffer takes the duration from it without a check.
    std::shared_ptr<OfferCompletion> completion;

    void Describe(Fields& fields) override;
};
struct GemsBonusOfferSettings : SettingsComponent {
    std::vector<Handle<GemsBonusOfferConfig>> configs;
    Handle<GemsBonusOfferConfig> cheatConfig;  // the one that developers begin
    void Describe(Fields& fields) override { FIELDS(configs, cheatConfig); }
};
struct GemsBonusOfferStatus : Component {
    // 0 means that no offer is running.
    int currentOfferId = 0;
    std::shared_ptr<SimpleTimer> timer;
    // By the id of the offer. A repeated offer overwrites its former entry, so the cooldown counts
    // from the latest end.
    OrderedMap<int, CompletedOffer> completedOffers;
    void Save(SaveStream& s) override;
};

class GemsBonusOfferController : public EntityController, public IGemsBonusOffer {
public:
    static GemsBonusOfferController* Get() { return ServicesRegistry::Get<GemsBonusOfferController>(); }

    const Property<Handle<GemsBonusOfferConfig>>& CurrentOffer() const { return currentOffer; }
    // Null before the first offer. It stays after an offer has ended, so CurrentOffer tells
    // whether one is running.
    std::shared_ptr<SimpleTimer> Timer() const { return status->timer; }
    std::optional<float> Multiplier() const override;
    // As screens write it: 150 for half as much again.
    int Percent() const;
    GemsBonusOfferConfig* CheatOffer() const { return settings ? settings->cheatConfig.Get() : nullptr; }
    bool TryStartOffer(GemsBonusOfferConfig& offer, bool force = false);

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

private:
    bool SufficientLimit(const GemsBonusOfferConfig& offer) const;
    bool OfferDontHaveCooldown(const GemsBonusOfferConfig& offer) const;
    void SetCurrentOffer(GemsBonusOfferConfig* offer);
    void Finish();

    const GemsBonusOfferSettings* settings = nullptr;
    GemsBonusOfferStatus* status = nullptr;
    Property<Handle<GemsBonusOfferConfig>> currentOffer;
    // life lasts until the entity is disabled and carries the timer; inCity holds the trigger
    // subscriptions and is renewed with each load and unload of a game mode.
    Lifetime life, inCity;
};

void RegisterGemsBonus(Types& types);

}  // namespace dawn
