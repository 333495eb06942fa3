#include "framework/time/TimeInterval.h"
#include "game/offers/Offers.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

namespace offers {

// True while that season is on, or any, and goes on for so long.
struct SeasonCondition : OfferTriggerCondition {
    std::optional<SkinableEventType> type;
    TimeInterval timeLeft;
    bool IsTrue() const override {
        const auto* season = SkinableEventService::Get();
        const auto left = season ? season->TimeLeft() : std::nullopt;
        return left && *left >= timeLeft.ToTimeSpan() && (!type || ISeason::Current() == *type);
    }
    void Describe(Fields& fields) override { FIELDS(type, timeLeft); }
};

}  // namespace offers

// Runs for some days, but no longer than the season.
struct SeasonCompletion : OfferCompletion {
    int days = 7;
    int HoursFrom(DateTime) const override {
        const auto* season = SkinableEventService::Get();
        const auto left = season ? season->TimeLeft() : std::nullopt;
        return left ? std::min(days * 24, static_cast<int>(left->TotalHours())) : 0;
    }
    void Describe(Fields& fields) override { FIELD(days, AtLeast(1)); }
};

// An offer with tokens in it, which are gone at the end of a season, and points for the pass. Whoever pays when these
// are of no use any more gets it with the next one.
class SeasonOfferConfig : public LimitedOfferConfig {
public:
    Gain Brings() const override {
        const auto* board = EventGamblingService::Get();
        if (!board || !board->IsAvailable()) return Gain::Nothing("{gain.over}");
        const auto* pass = BattlePassService::Get();
        const bool isAtTheTop = pass && pass->IsAvailable() && pass->Model().Get()->IsAtTheTop();
        return isAtTheTop ? Gain::Part("{season.pack.atTheTop}") : Gain();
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
