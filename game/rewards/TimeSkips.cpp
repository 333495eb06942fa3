/*
 * Turns time skips into rewards, keeps count of those the player holds and pays them out as
 * resources. A config makes a reward, the reward is claimed through the controller that is
 * registered as a service, and the controller writes the count into the TimeSkipStatus of its
 * entity. To use boxes, a caller first gets a payout and then hands it to UseTimeSkip, which takes
 * the boxes away and grants just those amounts.
 */
#include "game/rewards/TimeSkips.h"

#include <algorithm>

#include "framework/core/MessageService.h"
#include "framework/entities/EntityRx.h"
#include "framework/localization/Tokens.h"
#include "framework/localization/UnitWords.h"
#include "game/rewards/RewardSummary.h"

namespace dawn {

// Counts on from TimeSkip0, so the currencies must stand in the order of the types: type 2 is the
// second after TimeSkip0. Whatever lands outside the time skips becomes TimeSkipSuperSmall.
Currency ToCurrency(TimeSkipType type) {
    Currency currency = static_cast<Currency>(static_cast<int>(Currency::TimeSkip0) + static_cast<int>(type));
    return IsTimeSkip(currency) ? currency : Currency::TimeSkipSuperSmall;
}

// ---- one kind ----

std::string TimeSkipConfig::Name() const { return title.Localize({Tokens::Amount(minutesToSkipToDisplay)}); }
// Texts use the minutes for display, while MadeIn pays by minutesToSkip, so a change to one does
// not reach the other.
std::string TimeSkipConfig::Description(const TokenList& tokens) const {
    const std::string time = TwoSectionsTime(TimeSpan::FromMinutes(minutesToSkipToDisplay), false);
    return description.Localize(
        Tokens::Append(Tokens::Append(tokens, Tokens::Amount(minutesToSkipToDisplay)), Tokens::Time(time)));
}

std::shared_ptr<IReward> TimeSkipConfig::CreateReward(int amount, bool) const {
    return std::make_shared<TimeSkipReward>(type, amount);
}
std::shared_ptr<IRewardInfo> TimeSkipConfig::AsRewardInfo(int amount) const {
    return std::make_shared<TimeSkipRewardInfo>(this, std::to_string(amount));
}

void TimeSkipConfig::Describe(Fields& fields) {
    FIELDS(type, picture, iconSource, title, description, minutesToSkip, minutesToSkipToDisplay, cost);
}

TimeSkipAnalyticMessage::TimeSkipAnalyticMessage(const std::string& context, int offerTimeInMinutes,
                                                 const std::string& placement)
    : AnalyticsEvent("timeskip_event", {{"context", context}, {"time", offerTimeInMinutes}, {"placement", placement}}),
      context(context) {}

// ---- as a reward ----

namespace {
// Throws where no controller is registered, so a time skip can be claimed only between SetEntity
// and the disabling of its entity.
TimeSkipController& Controller() {
    auto* controller = ServicesRegistry::Get<TimeSkipController>();
    if (!controller) throw InvalidOperation("nobody keeps time skips now");
    return *controller;
}
}  // namespace

void TimeSkipReward::Claim(CurrencyAddContext context) { Controller().AddTimeSkip(type, amount, std::move(context)); }

RewardClaimedSkins TimeSkipReward::ClaimedSkin() const {
    const TimeSkipConfig* config = Controller().GetConfig(type);
    return {{.targetType = TargetType::Inventory,
             .sprite = config ? config->iconSource : SpriteSource(),
             .amount = amount}};
}

void TimeSkipReward::AddToSummary(RewardSummary& summary) const { summary.Add(type, amount); }

// ---- the account's ----

void TimeSkipStatus::Info::Save(SaveStream& s) { s(type, count); }
void TimeSkipStatus::Save(SaveStream& s) { s(infos); }

// Must run before anything else here: Count and GetInfo use status without a check. Settings may
// be missing, and then GetConfig finds nothing.
void TimeSkipController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = e.GetStaticComponent<TimeSkipSettings>();
    status = &e.GetOrAddComponent<TimeSkipStatus>();
    ServicesRegistry::Register(UntilDisabled(e), *this);
    RewardItemProvider::Get().Register(UntilDisabled(e), *this);
}

// Adds an entry with a count of 0 for a type not seen before. The reference points into a vector,
// so a later call that adds another type can invalidate it.
TimeSkipStatus::Info& TimeSkipController::GetInfo(TimeSkipType type) {
    auto found = std::ranges::find(status->infos, type, &TimeSkipStatus::Info::type);
    if (found != status->infos.end()) return *found;
    return status->infos.emplace_back(TimeSkipStatus::Info{type});
}

// Only looks, so asking about a type that was never owned adds no entry to the saved data.
int TimeSkipController::Count(TimeSkipType type) const {
    auto found = std::ranges::find(status->infos, type, &TimeSkipStatus::Info::type);
    return found == status->infos.end() ? 0 : found->count;
}

const TimeSkipConfig* TimeSkipController::GetConfig(TimeSkipType type) const {
    if (!settings) return nullptr;
    for (const Handle<TimeSkipConfig>& config : settings->configs) {
        if (config && config->type == type) return config.Get();
    }
    return nullptr;
}

// Undoes the offset of ToCurrency. When no config has the type, item is set to null and the answer
// is false.
bool TimeSkipController::Get(Currency id, const IRewardItem*& item) {
    if (!IsTimeSkip(id)) return false;
    item = GetConfig(static_cast<TimeSkipType>(static_cast<int>(id) - static_cast<int>(Currency::TimeSkip0)));
    return item != nullptr;
}

std::vector<SingleCurrencyInstance> TimeSkipController::MadeIn(TimeSkipType type, int amount) const {
    std::vector<SingleCurrencyInstance> made;
    const TimeSkipConfig* config = GetConfig(type);
    auto* city = ServicesRegistry::Get<IProductionResources>();
    if (!config || !city) return made;
    // Income is per second: at 2 a second, one box of 15 minutes makes 2 * 15 * 60 = 1,800.
    for (Currency currency : city->MadeNow())
        made.emplace_back(currency, Income(currency).maxIncome * config->minutesToSkip * 60 * amount);
    return made;
}

ResourcesConsumeCache TimeSkipController::GetPayoutOf(TimeSkipType type, int amount) const {
    ResourcesConsumeCache payout{.amount = amount};
    for (const SingleCurrencyInstance& made : MadeIn(type, amount)) {
        const BigNumber granted = Data(made.type)->CanBeAdded(made.amount);
        // Counts currencies that fit whole, not boxes: if 1,800 of one fits and 4,500 of another
        // is cut to 1,000, the count is 1 and the ratio 0.5.
        if (granted > 0 && granted == made.amount) ++payout.fullyAdded;
        payout.currencies.emplace_back(made.type, granted);
    }
    return payout;
}

Gain TimeSkipController::Brings(TimeSkipType type, int amount) const {
    const auto made = MadeIn(type, amount);
    if (made.empty()) return Gain::Nothing("{inventory.nobodyWorks}");
    // The sum starts from the first gain, which is why an empty list has to leave earlier.
    Gain all = made[0].Brings();
    for (size_t i = 1; i < made.size(); ++i) all = all + made[i].Brings();
    return all;
}

bool TimeSkipController::Hold(Currency currency) const {
    const auto* city = ServicesRegistry::Get<IProductionResources>();
    return city && std::ranges::count(city->MadeNow(), currency);
}

void TimeSkipController::AddTimeSkip(TimeSkipType type, int count, CurrencyAddContext context) {
    TimeSkipStatus::Info& info = GetInfo(type);
    // Raised before the context is filled, so that the logged balance includes the new boxes. The
    // signal goes out last, when subscribers can already read the new count.
    info.count += count;
    context.SetCurrency(ToCurrency(type));
    context.SetAmount(count);
    context.SetBalanceAfter(info.count);
    CurrencyLogger::Add(context);
    added.Emit(type);
}

std::optional<RewardClaimedSkins> TimeSkipController::UseTimeSkip(TimeSkipType type,
                                                                  const ResourcesConsumeCache& payout) {
    // Refuses before anything changes, so a payout that is used twice pays again only if enough
    // boxes are left.
    if (payout.amount < 1 || Count(type) < payout.amount) return std::nullopt;
    int left = GetInfo(type).count -= payout.amount;

    RewardClaimedSkins skins;
    // Grants what the payout says without working it out again, so it should be fresh: income and
    // room in the stores may have changed since.
    for (const SingleCurrencyInstance& currency : payout.currencies) {
        currency.Grant();
        skins.push_back(ClaimedSkinOf(currency));
    }
    const TimeSkipConfig* config = GetConfig(type);
    // Sends one analytics event for each box, while the signal and the currency log below get the
    // whole amount once.
    for (int i = 0; i < payout.amount; ++i) {
        Message::Publish(TimeSkipAnalyticMessage("used", config ? config->minutesToSkip : 0, "inventory"));
    }
    used.Emit({payout.amount, type});
    CurrencySpendContext spent("inventory", ToCurrency(type), {{"item", AnalyticsName(ToCurrency(type))}});
    spent.SetAmount(payout.amount);
    spent.SetBalanceAfter(left);
    CurrencyLogger::Spend(spent);
    return skins;
}

}  // namespace dawn
