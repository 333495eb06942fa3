/*
 * Cooks dinners and keeps count of them: each production cycle adds one to the saved count, and
 * TakeDinner takes one away. A new cycle starts only while dinners ready and stoves at work are
 * fewer than the survivors. The manager's level decides which meal is cooked and how much food it
 * gives, so a change of manager renews both. In roguelite the currency and the time come from
 * elsewhere, and the first property means an amount instead of a time.
 */
#include "game/modules/CanteenModule.h"

#include "framework/core/SavedNumbers.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/Center.h"
#include "game/modules/TemporaryEffects.h"

namespace dawn {

void CanteenStatus::Save(SaveStream& s) {
    s(dinnersReady);
    // Only what is read is limited; saving writes the number as it stands.
    if (s.IsLoading()) LimitSaved(dinnersReady, 0, 10'000);
}

// Finds the last row whose level the manager has reached, so rows must be sorted by rising level.
// With rows for 0, 3 and 6, level 4 gives row 1. A level below the first still gives row 0.
int CanteenDinnerSettings::RowOf(int managerLevel) const {
    int row = static_cast<int>(table.size()) - 1;
    while (row > 0 && table[row].managerLevel > managerLevel) --row;
    return row;
}

void CanteenDinnerSettings::Info::Describe(Fields& fields) { FIELDS(managerLevel, value); }

void CanteenDinnerSettings::Describe(Fields& fields) {
    FIELDS(dispenserInteractionTime, tableInteractionTime);
    // At least one row, because RowOf would give -1 for an empty table.
    FIELD(table, Between(1, 3));
}

void CanteenModuleController::SetEntity(Entity& e) {
    WorkModuleController::SetEntity(e);
    dinnerSettings = &e.Settings<CanteenDinnerSettings>();
    status = &e.GetOrAddComponent<CanteenStatus>();
}

void CanteenModuleController::PrimeInitialization() {
    WorkModuleController::PrimeInitialization();
    const auto update = [this] {
        const Currency served = dinnerSettings->CurrentMeal(ManagerInfo().Level());
        meal = SimpleResource(served, this);  // whoever follows the meal asks for its name
        currentMeal = served;
        // Comes after currentMeal is set, since ProductionCurrency reads it.
        SetManagerEffectIcon(Icon(ProductionCurrency()));
    };
    update();
    alchemyInfo = ShowOverBuilding(EffectsDatabase::Get().alchemyInfo);
    stock = ShowOverBuilding(EffectsDatabase::Get().canteenStock);
    ManagerInfo().ManagerChanged().Subscribe(UntilDisabled(), update);

    tables.CountChanges().Subscribe(UntilDisabled(), [this](int count) {
        // Told at each multiple of ten, also at 0 and when the count falls back to one.
        if (count % 10 == 0) Message::Publish(CanteenTableAddMessage{this});
    });
    // These follow each single change: one worker leaving sends the second message even if others
    // stay.
    Workers().Added().Subscribe(UntilDisabled(), [this] { Message::Publish(CanteenProductionEnoughMessage{this}); });
    Workers().Removed().Subscribe(UntilDisabled(),
                                  [this] { Message::Publish(CanteenProductionNotEnoughMessage{this}); });
}

Currency CanteenModuleController::ProductionCurrency() const {
    return ICenter::IsRoguelite() ? WorkModuleController::ProductionCurrency() : currentMeal.Get();
}

float CanteenModuleController::ProductionTime() const {
    // Outside roguelite the first property is the cooking time itself. In roguelite the time is
    // fixed by the settings, and that property gives the amount of EventLevelResource.
    return ICenter::IsRoguelite() ? productionSettings->info.time : Property0()->Effect().AsFloat();
}

BigNumber CanteenModuleController::GetProductionAmount(Currency currency) const {
    return ICenter::IsRoguelite() && currency == Currency::EventLevelResource ? Property0()->Effect() : BigNumber::One;
}

bool CanteenModuleController::ShouldProduceDinner() const {
    const ISurvivors* survivors = ICenter::Current()->Survivors();
    const auto& stoves = WorkSlots().Slots().Items();
    const auto cooking = std::ranges::count_if(stoves, [](const auto& stove) { return stove->IsAtWork(); });
    // A stove at work counts as a dinner to come. With 10 survivors, 7 dinners and 2 stoves at
    // work, one more may start; after that 10 is reached and the rest wait.
    return survivors && DinnersReady() + cooking < survivors->Count();
}

bool CanteenModuleController::ConsumeResources() {
    // The check comes first, so nothing is spent on a dinner that no one needs.
    return ShouldProduceDinner() && WorkModuleController::ConsumeResources();
}

void CanteenModuleController::ProduceResources() {
    // Counted before the base class goes on, so whatever that sets off already sees the new
    // dinner.
    status->dinnersReady = status->dinnersReady + 1;
    WorkModuleController::ProduceResources();
}

bool CanteenModuleController::TakeDinner() {
    if (status->dinnersReady < 1) return false;
    status->dinnersReady = status->dinnersReady - 1;
    return true;
}

std::vector<StatAmount> CanteenModuleController::Needs() const {
    // A canteen with a single property gives no rest.
    const BigNumber rest = Properties().size() > 1 ? Properties()[1]->Effect() : BigNumber::Zero;
    return {
        {StatType::Food, dinnerSettings->Get(ManagerInfo().Level()) * Boosted(BoostedProperty::KitchenFoodStatAmount)},
        {StatType::Rest, rest * Boosted(BoostedProperty::KitchenRestStatAmount)}};
}

float CanteenModuleController::Boosted(BoostedProperty property) const {
    // The effect is a share on top: 0.25 gives a factor of 1.25, and 0 changes nothing.
    return 1 + GetTemporaryEffect(RefContext(), property);
}

Stream<Unit> CanteenModuleController::OnNeedsChanged() const {
    // These are the values that Needs reads. Whatever is added there has to be merged here, or
    // followers keep old amounts.
    return Merge(PropertyLevels(), ManagerInfo().ManagerChanged(),
                 OnTemporaryEffectUpdated(RefContext(), BoostedProperty::KitchenFoodStatAmount),
                 OnTemporaryEffectUpdated(RefContext(), BoostedProperty::KitchenRestStatAmount));
}

void CanteenModuleController::UnregisterForFood(IVirodaAgent& agent) { std::erase(waitingForFood, &agent); }

namespace {
// What its property yields is what a cook makes in a cycle, all places included.
struct StarsEffectInfo : ResourceEffectInfo {
    using ResourceEffectInfo::ResourceEffectInfo;
    BigNumber Adds(BigNumber difference) const override { return Total(GetValue(difference)); }
};
}  // namespace

std::shared_ptr<PropertyEffectInfo> CanteenModuleController::GetPropertyEffectInfo(int index) {
    if (index > 1) throw ArgumentOutOfRange("index");
    // The same second property that Needs takes for rest. The boost is passed as a function, so it
    // can be read afresh.
    if (index == 1) {
        return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Rest,
                                                  [this] { return Boosted(BoostedProperty::KitchenRestStatAmount); });
    }
    if (ICenter::IsRoguelite())
        return std::make_shared<StarsEffectInfo>(*this, productionSettings->info.output[0], true);
    return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Time);
}

}  // namespace dawn
