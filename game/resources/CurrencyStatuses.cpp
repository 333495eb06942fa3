/*
 * Holds the stores of the account, of currencies named by content and of a city, and offers them
 * to the providers. In each status, Find maps a currency to its store; Get answers lookups with
 * it, and Describe uses it to make a field of each store. Save both writes and loads, so the order
 * of its steps is the format of the save. RegisterResources makes these and related types known.
 */
#include "game/resources/CurrencyStatuses.h"

#include "framework/core/TypeAlias.h"
#include "game/resources/BalanceModifier.h"
#include "game/resources/BigNumberCountdown.h"
#include "game/resources/ResourceSkin.h"
#include "game/resources/SoftMoney.h"

namespace dawn {

namespace {

struct SavedStore {
    Currency currency;
    int since;  // saves of older versions lack it
};
// Row i belongs to stores[i], and the rows are saved in this order. Moving or removing one would
// put amounts from existing saves into the wrong stores. A new row needs the save version that
// first has it, so that older saves skip it.
constexpr SavedStore savedStores[]{
    {Currency::Gems, 0},
    {Currency::ConstructionTicketsSmall, 500},
    {Currency::ConstructionTicketsMedium, 2200},
    {Currency::ConstructionTicketsBig, 2200},
    {Currency::CardLevelResource, 0},
    {Currency::CardStarLevelResource, 0},
    {Currency::RaidBeer, 2100},
    {Currency::RogueliteCash, 600},
    {Currency::RogueliteSkillResource, 600},
    {Currency::VarnhollowCup, 600},
    {Currency::ArenaTickets, 800},
    {Currency::JokerRare, 800},
    {Currency::JokerEpic, 800},
    {Currency::ArmyMoto, 1000},
    {Currency::ArmyCars, 1000},
    {Currency::ArmyTrucks, 1000},
    {Currency::WaterSkipSmall, 1300},
    {Currency::WaterSkipMedium, 1300},
    {Currency::WaterSkipBig, 1300},
    {Currency::OilSkipSmall, 1300},
    {Currency::OilSkipMedium, 1300},
    {Currency::OilSkipBig, 1300},
    {Currency::NitraSkipSmall, 1300},
    {Currency::NitraSkipMedium, 1300},
    {Currency::NitraSkipBig, 1300},
    {Currency::LuckyBoxSmall, 2400},
    {Currency::LuckyBoxMedium, 2400},
    {Currency::LuckyBoxBig, 2400},
    {Currency::MergeTwoItem, 1700},  // only saves know it
    {Currency::MergeTwoEnergy, 1700},
    {Currency::KeyChestEpic, 2600},
    {Currency::KeyChestLegendary, 2600},
};

// Every currency that `find` has a store for is a field of its name.
template <class Find>
void DescribeStores(Fields& fields, Find find) {
    // A currency without a store here is left out, so content can set only what this status keeps.
    for (const EnumName& currency : EnumNamesOf(Currency())) {
        if (CurrencyData* store = find(static_cast<Currency>(currency.value))) fields.Add(currency.name, *store);
    }
}

}  // namespace

// ---- of the account ----

CurrencyData* GlobalCurrencyStatus::Find(Currency id) {
    // Its store keeps its place in the save, but lookups and content don't reach it.
    if (id == Currency::MergeTwoItem) return nullptr;
    for (size_t i = 0; i < stores.size(); ++i) {
        if (savedStores[i].currency == id) return &stores[i];
    }
    return nullptr;
}

// On false the value is null and the provider goes on to the next one.
bool GlobalCurrencyStatus::Get(Currency id, ICurrencyData*& value) {
    value = Find(id);
    return value != nullptr;
}

void GlobalCurrencyStatus::Describe(Fields& fields) {
    DescribeStores(fields, [this](Currency id) { return Find(id); });
}

void GlobalCurrencyStatus::Save(SaveStream& s) {
    // Table and array are walked with one index, so a row added to only one of them must not
    // compile.
    static_assert(std::size(savedStores) == std::tuple_size_v<decltype(stores)>);
    for (size_t i = 0; i < stores.size(); ++i) {
        // For a save from before this version nothing is read, and the store keeps the amount it
        // has.
        if (s.Since(savedStores[i].since)) stores[i].Save(s);
    }
}

// ---- named by content ----

CurrencyData* MoreCurrenciesStatus::Find(Currency id) { return static_cast<int>(id) >= 600 ? &stores[id] : nullptr; }

// Find makes a missing store when it is asked for, so each id from 600 up is known here, even
// before anything was added.
bool MoreCurrenciesStatus::Get(Currency id, ICurrencyData*& value) {
    value = Find(id);
    return value != nullptr;
}

void MoreCurrenciesStatus::Describe(Fields& fields) {
    DescribeStores(fields, [this](Currency id) { return Find(id); });
}

void MoreCurrenciesStatus::Save(SaveStream& s) {
    std::vector<Currency> saved;
    for (const auto& [id, store] : stores) saved.push_back(id);
    // The ids go first, and the amounts follow in the same order. On loading, the list from the
    // save takes the place of the one collected above, and stores[id] makes the stores that aren't
    // there yet.
    s(saved);
    for (Currency id : saved) stores[id].Save(s);
}

// ---- of a city ----

CurrencyData* LocalCurrencyStatus::Find(Currency id) {
    switch (id) {
        case Currency::CenterFood: return &food;
        case Currency::RogueliteBuildingResource: return &rogueliteBuildingResource;
        case Currency::Gears: return &gears;
        default: return IsCenterResource(id) ? &GetResource(id) : nullptr;
    }
}

bool LocalCurrencyStatus::Get(Currency id, ICurrencyData*& value) {
    // Asked before Find, so the real store keeps its amount while the currency is infinite.
    // Describe goes through Find and still sees the real one.
    if (IsInfinite(id)) value = &infiniteResource;
    else value = Find(id);
    return value != nullptr;
}

bool LocalCurrencyStatus::FixWaterOil() {
    // The moves overlap, so all amounts are copied first: slot 0 goes to 16 and is then filled
    // from slot 1. Slots 4 to 13 each move down by two, to 2 to 11. A second run would shift the
    // amounts again, so this may run only once for a save.
    std::array<BigNumber, 18> old;
    for (size_t i = 0; i < old.size(); ++i) old[i] = resources[i].Amount();
    auto move = [&](size_t from, size_t to) { resources[to].Reset(old[from]); };
    move(0, 16);
    move(3, 17);
    move(1, 0);
    move(2, 1);
    for (size_t i = 4; i <= 13; ++i) move(i, i - 2);
    return true;
}

void LocalCurrencyStatus::Describe(Fields& fields) {
    DescribeStores(fields, [this](Currency id) { return Find(id); });
}

void LocalCurrencyStatus::Save(SaveStream& s) {
    food.Save(s);
    // A save from before 600 has no such field; reading it anyway would shift all that follows.
    if (s.Since(600)) rogueliteBuildingResource.Save(s);
    if (s.Since(1500)) gears.Save(s);

    std::vector<BigNumber> amounts;
    for (const CurrencyData& resource : resources) amounts.push_back(resource.Amount());
    s.ObjectList(amounts);
    // Saving ends here. On loading, the list now holds what the save had, in whatever length it
    // was written.
    if (!s.IsLoading()) return;
    // New places get a default amount and surplus ones are cut, so the loop stays within
    // `resources`. Reset sets the amounts without a report to analytics.
    amounts.resize(resources.size());  // older saves have fewer
    for (size_t i = 0; i < amounts.size(); ++i) resources[i].Reset(amounts[i]);
}

void RegisterResources(Types& types) {
    types.Add<GlobalCurrencyStatus>(10002);
    types.Add<MoreCurrenciesStatus>(46010);
    types.Add<LocalCurrencyStatus>(21024);
    types.Add<ResourcesSkinSettings>(21025);
    types.Add<ResourceSkin>();
    types.Add<EventChipsSkin>();
    types.Add<SkinableEventResourceSkin>();
    types.Add<BalanceModifierSettings>(30010);
    types.Add<BigNumberCountdownTweenComponent>();
    types.Add<MoneyController>(10001);
    types.Add<MoneyStatusComponent>(20002);
}

}  // namespace dawn
