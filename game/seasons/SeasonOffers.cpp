#include "game/offers/Offers.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

namespace offers {

// True while that season is on, or any.
struct SeasonCondition : OfferTriggerCondition {
    std::optional<SkinableEventType> type;
    bool IsTrue() const override {
        return type ? ISeason::Current() == *type : ISeason::Current() != SkinableEventType::None;
    }
    void Describe(Fields& fields) override { FIELDS(type); }
};

}  // namespace offers

// Runs for some days, but no longer than the season.
struct SeasonCompletion : OfferCompletion {
    int days = 7;
    int HoursFrom(DateTime) const override {
        const auto* season = SkinableEventService::Get();
        const auto timer = season ? season->CurrentEventTimer() : nullptr;
        return timer ? std::min(days * 24, static_cast<int>(timer->TimeLeft().TotalHours())) : 0;
    }
    void Describe(Fields& fields) override { FIELD(days, AtLeast(1)); }
};

// An offer with tokens in it, which are gone at the end of a season. Whoever pays after that gets it with the next one.
class SeasonOfferConfig : public LimitedOfferConfig {
public:
    Gain Brings() const override {
        const bool isOn = EventGamblingService::Get() && EventGamblingService::Get()->IsAvailable();
        return isOn ? Gain() : Gain::Nothing("{gain.over}");
    }

protected:
    bool InnerTryApplyPurchase() override {
        return !Brings().IsNothing() && LimitedOfferConfig::InnerTryApplyPurchase();
    }
};

void RegisterSeasonOffers(Types& types) {
    types.Add<offers::SeasonCondition>();
    types.Add<SeasonCompletion>();
    types.Add<SeasonOfferConfig>();
}

}  // namespace dawn
