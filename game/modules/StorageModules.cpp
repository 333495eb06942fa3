/*
 * Finds the stores of water and oil and keeps them within their caps, in the loaded city and in
 * the home city that the player has left. A lookup goes through the services registry, where the
 * halls, the oil barrel and the remembered stores enter themselves for a lifetime. On leaving,
 * Remember has to run while the home city is still loaded, and Open later joins the remembered
 * caps to the city's amounts. The caps work through a getter on the currency, which is taken off
 * again when the store goes.
 */
#include "game/modules/StorageModules.h"

#include "game/modules/Center.h"
#include "game/modules/MainModule.h"
#include "game/modules/Production.h"

namespace dawn {

// ---- stores ----

static ISupplyReceiver* InLoadedCity(SupplyId id) {
    // Water has no substitute, so without its module the result is null. Oil falls back to the
    // barrel, and is null only if that is not registered either.
    switch (id) {
        case SupplyId::Water: return WaterModuleController::Current();
        case SupplyId::Oil:
            if (auto* module = OilModuleController::Current()) return module;
            return ServicesRegistry::Get<OilTempStorage>();
    }
    throw ArgumentOutOfRange("id");
}

ISupplyReceiver* ISupplyReceiver::GetSupplyReceiver(SupplyId id) {
    ISupplyReceiver* here = InLoadedCity(id);
    return here ? here : GetAtHome(id);
}

// Once the remembered stores are registered, their answer stands even if it is null. Falling back
// to the loaded city then would give the store of the place being visited.
ISupplyReceiver* ISupplyReceiver::GetAtHome(SupplyId id) {
    auto* home = ServicesRegistry::Get<StoresAtHome>();
    return home ? home->Find(id) : InLoadedCity(id);
}

Currency ToResource(SupplyId id) {
    const ISupplyReceiver* store = ISupplyReceiver::GetAtHome(id);
    if (store) return store->StoredCurrency();
    return id == SupplyId::Water ? Currency::Water : Currency::Oil;
}

// Compares by currency and not by supply, as the water store's currency comes from its module.
// What neither store holds is looked up as usual.
Found<ICurrencyData> DataAtHome(Currency currency) {
    for (const SupplyId id : {SupplyId::Water, SupplyId::Oil}) {
        const ISupplyReceiver* store = ISupplyReceiver::GetAtHome(id);
        if (store && store->StoredCurrency() == currency) return &store->Store();
    }
    return Data(currency);
}

Stream<Unit> ISupplyReceiver::ResourceChanged() const {
    return Merge(CapChanged(), Store().Amount().Changes().AsUnit());
}

// With a cap of 100 and 70 stored, the supply is asked for 30; if it gives only 20, then 20 are
// added and returned.
BigNumber ISupplyReceiver::AddFromSupplies(ISupply& supply) {
    const BigNumber taken = supply.Extrude(TillCap());
    Store().Add(taken);
    return taken;
}

// Nothing that is added to its currency goes beyond the cap.
static ICurrencyData& SetCap(Lifetime& life, const ISupplyReceiver& receiver) {
    ICurrencyData& store = receiver.Store();
    // The getter asks the receiver anew at each call, so a raised cap counts at once. It refers to
    // the receiver, which therefore has to live until `life` ends and the getter is removed.
    store.SetCapGetter([&receiver] { return receiver.Cap(); });
    life.Add(Subscription([&store] { store.SetCapGetter({}); }));
    return store;
}

OilTempStorage::OilTempStorage(Lifetime& whileLoaded, BigNumber cap) : cap(cap) {
    ICurrencyData& oil = SetCap(whileLoaded, *this);
    // Older games kept it as a currency of its own, with which nobody could be paid.
    ICurrencyData& before = *Data(Currency::OilDontPick);
    // Read before spending, which empties the old currency. The cap is already set by now, so it
    // holds for this oil too. On later loads there is nothing left to move.
    const BigNumber kept = before.Amount();
    before.Spend(kept, CurrencySpendContext::Ignore());
    oil.Add(kept);
    ServicesRegistry::Register<OilTempStorage>(whileLoaded, *this);
}

void StoresAtHome::Remember() {
    for (const SupplyId id : {SupplyId::Water, SupplyId::Oil}) {
        auto& store = stores[static_cast<size_t>(id)];
        // Cleared first, so that a supply which this city lacks keeps no tank from an earlier
        // call. The cap is copied as a number, since the module goes with its city.
        store.reset();
        if (const auto* here = InLoadedCity(id)) store.emplace(here->StoredCurrency(), here->Cap());
    }
}

void StoresAtHome::Open(Lifetime& life, ICurrencySubProvider& amounts) {
    for (auto& tank : stores) {
        // A tank for which the city has no amount is dropped. Those that stay have `amount` set,
        // which their Store() dereferences, before they are registered below.
        if (!tank || !amounts.Get(tank->currency, tank->amount)) tank.reset();
        else tank->amount->SetCapGetter([cap = tank->cap] { return cap; });
    }
    // When a game goes, this city may go before the other one.
    life.Add(Subscription([stores = Handle<StoresAtHome>(this)] {
        if (stores) stores->Close();
    }));
    ServicesRegistry::Register<StoresAtHome>(life, *this);
}

void StoresAtHome::Close() {
    for (auto& tank : stores) {
        // The amount is null in tanks that Remember has made since the last Open.
        if (tank && tank->amount) tank->amount->SetCapGetter({});
    }
}

bool StoresAtHome::Get(Currency id, ICurrencyData*& value) {
    const auto tank = std::ranges::find_if(stores, [id](const auto& each) { return each && each->currency == id; });
    if (tank != stores.end()) value = (*tank)->amount;
    return tank != stores.end();
}

void StorageModuleController::PrimeInitialization() {
    ProductionModuleController::PrimeInitialization();
    SetCap(UntilDisabled(), *this);
}

// Another currency gets no value at all, which differs from zero: zero means that the store is
// full.
std::optional<BigNumber> StorageModuleController::GetProductionMax(Currency currency) const {
    if (currency != StoredCurrency()) return {};
    return TillCap();
}

// ---- water ----

void WaterModuleController::SetEntity(Entity& e) {
    StorageModuleController::SetEntity(e);
    ServicesRegistry::Register<WaterModuleController>(UntilDisabled(), *this);
}

BigNumber WaterModuleController::Cap() const {
    const auto* generator = MainModuleController::Current();
    // Without a generator the cap is 0, so the store counts as full even when empty, and
    // ConsumeResources returns false.
    return generator ? generator->WaterCap() : 0;
}
Stream<Unit> WaterModuleController::CapChanged() const {
    const auto* generator = MainModuleController::Current();
    return generator ? generator->WaterCapChanged() : Stream<Unit>();
}

BigNumber WaterModuleController::WaterBalance() const {
    return ProductionController::Current()->GetResource(StoredCurrency()).Balance();
}

Stream<Unit> WaterModuleController::WaterBalanceChanged() const {
    return Merge(ResourceChanged(), ProductionController::Current()->GetResource(StoredCurrency()).OnChanged());
}

void WaterModuleController::Activate() {
    // The starting point for the first comparison; without it a change would be measured against
    // an old balance.
    lastBalance = WaterBalance();
    const auto update = [this](bool mayBeEnough, bool mayLack) {
        // The balance is renewed on each call, also when no message follows. The sign has to
        // change: from -2 to 3 tells that there is enough, from 1 to 3 tells nothing.
        const BigNumber before = std::exchange(lastBalance, WaterBalance());
        if (mayBeEnough && lastBalance > 0 && before < 0) Message::Publish(WaterProductionEnoughMessage{this});
        if (mayLack && lastBalance < 0 && before > 0) Message::Publish(WaterProductionNotEnoughMessage{this});
    };
    Workers().Added().Subscribe(UntilDisabled(), [update] { update(true, false); });
    Workers().Removed().Subscribe(UntilDisabled(), [update] { update(false, true); });
    PropertiesUpgraded().Subscribe(UntilDisabled(), [update] { update(true, false); });
}

// ---- oil ----

void OilModuleController::SetEntity(Entity& e) {
    StorageModuleController::SetEntity(e);
    ServicesRegistry::Register<OilModuleController>(UntilDisabled(), *this);
}

BigNumber OilModuleController::Cap() const {
    // With fewer than two properties there is no tank to upgrade, so the settings give the cap,
    // and CapChanged has nothing to tell.
    return HasConstantCap() ? BigNumber(productionSettings->info.secondPropertyDefaultValue)
                            : Properties()[1]->Effect();
}

Stream<Unit> OilModuleController::CapChanged() const {
    return HasConstantCap() ? Stream<Unit>() : Properties()[1]->Level().Changes().AsUnit();
}

std::shared_ptr<PropertyEffectInfo> OilModuleController::GetPropertyEffectInfo(int index) {
    if (index == 1) return std::make_shared<SimpleEffectInfo>(PropertyEffectType::OilCapacity);
    return ProductionModuleController::GetPropertyEffectInfo(index);
}

}  // namespace dawn
