/*
 * Works out how long a cycle takes, how much it yields and how upgrades are shown, for production
 * halls and for the food module. Halls read amount and time from separate properties, with other
 * rules in roguelite cities, while the food module adds up its properties. The food module also
 * limits its cycles to one per worker between two calls of OnPhaseStarted, and after Activate it
 * publishes a message when the food balance changes sides at zero.
 */
#include "game/modules/ProductionModule.h"

#include "game/modules/Center.h"
#include "game/modules/Production.h"
#include "game/modules/TemporaryEffects.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

// ---- production halls ----

void ProductionModuleController::SetEntity(Entity& e) {
    WorkModuleController::SetEntity(e);
    productionStatus = &e.GetOrAddComponent<ModuleProductionStatus>();
    if (!productionSettings->extraWorkModeAvailable) productionStatus->extraWork = false;  // it may have been once
}

void ProductionModuleController::PrimeInitialization() {
    WorkModuleController::PrimeInitialization();
    SetManagerEffectIcon(Icon(ProductionCurrency()));
}

float ProductionModuleController::ProductionTime() const {
    // The time from the settings stays in use in roguelite cities, and where the hall has no
    // property for the time.
    float time = productionSettings->info.time;
    if (!ICenter::IsRoguelite() && Properties().size() > TimeProperty())
        time = Properties()[TimeProperty()]->Effect().AsFloat();
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    time *= Totems().GetEffectValue(TotemEffectType::ProductionTimeFactor);
    return modifier ? modifier->GetProductionTime(time, ProductionCurrency(), RefContext()) : time;
}

float ProductionModuleController::TemporaryProductionTime() const {
    // A boost of 1 doubles the speed: a time of 10 becomes 10 / (1 + 1) = 5.
    return ProductionTime() / (1 + GetTemporaryEffect(RefContext(), BoostedProperty::ProductionSpeed));
}

BigNumber ProductionModuleController::GetProductionAmount(Currency currency) const {
    if (currency == Currency::EventLevelResource) return 1;
    if (currency == Currency::EventCash) {
        return ICenter::IsRoguelite() && Properties().size() >= 2 ? Properties()[1]->BaseEffect() : BigNumber::One;
    }
    // A city that fails to load is taken down with halls that have not come to life.
    return Property0() ? Property0()->BaseEffect() * ManagerEffect() : BigNumber::Zero;
}

std::shared_ptr<PropertyEffectInfo> ProductionModuleController::GetPropertyEffectInfo(int index) {
    const auto& output = productionSettings->info.output;
    if (index > 1) throw ArgumentOutOfRange("index");
    // For a hall that makes EventLevelResource, TimeProperty() is 0, so index 0 already falls
    // through to the second output in roguelite cities, or else to the time.
    if (index < static_cast<int>(TimeProperty())) return std::make_shared<ResourceEffectInfo>(*this, output[0], true);
    if (ICenter::IsRoguelite()) return std::make_shared<ResourceEffectInfo>(*this, output.at(1), false);
    return std::make_shared<SimpleEffectInfo>(PropertyEffectType::Time, [this, index] {
        // A property time of 10 that other effects bring down to 5 gives a factor of 0.5.
        return TemporaryProductionTime() / Properties()[static_cast<size_t>(index)]->Effect().AsFloat();
    });
}

// ---- food ----

void GatheringStatus::Save(SaveStream& s) {
    s.Unused<int>();       // how many harvests had come in
    s.Unused<DateTime>();  // when the last one had
}

void FoodProductionModuleController::SetEntity(Entity& e) {
    WorkModuleController::SetEntity(e);
    resource = SimpleResource(ProductionCurrency(), this);
}

BigNumber FoodProductionModuleController::GetProductionAmount(Currency currency) const {
    if (currency == Currency::EventLevelResource) return 1;
    float sum = 0;
    // Effects of 4 and 6 with a manager effect of 1.5 yield 15.
    for (const auto& property : Properties()) sum += property->BaseEffect().AsFloat();
    return sum * ManagerEffect();
}

std::shared_ptr<PropertyEffectInfo> FoodProductionModuleController::GetPropertyEffectInfo(int index) {
    if (index > 1) throw ArgumentOutOfRange("index");
    return std::make_shared<ResourceEffectInfo>(*this, productionSettings->info.output[0], true);
}

bool FoodProductionModuleController::ConsumeResources() {
    // The limit is checked first, so that nothing is consumed once it is reached, and a cycle that
    // fails to consume isn't counted. After three successful cycles with 3 workers, the next call
    // returns false until OnPhaseStarted.
    if (!ShouldContinueWorking() || !WorkModuleController::ConsumeResources()) return false;
    ++begunCycles;
    return true;
}

BigNumber FoodProductionModuleController::FoodBalance() const {
    return ProductionController::Current()->GetResource(Currency::CenterFood).Balance();
}

void FoodProductionModuleController::Activate() {
    lastBalance = FoodBalance();
    const auto update = [this](bool mayBeEnough, bool mayLack) {
        if (!ProductionController::Current()) return;  // the player leaves the city
        // The old balance is swapped out on every event, even one that may not send a message, so
        // the next comparison starts from the latest state. Going from -2 to 3 can publish that
        // there is enough; going from 3 to 5 publishes nothing. Exactly 0 counts as not enough.
        const BigNumber before = std::exchange(lastBalance, FoodBalance());
        const bool isEnough = lastBalance > 0, wasEnough = before > 0;
        if (mayBeEnough && isEnough && !wasEnough) Message::Publish(FoodProductionEnoughMessage{this});
        if (mayLack && !isEnough && wasEnough) Message::Publish(FoodProductionNotEnoughMessage{this});
    };
    Workers().Added().Subscribe(UntilDisabled(), [update] { update(true, false); });
    Workers().Removed().Subscribe(UntilDisabled(), [update] { update(false, true); });
    PropertiesUpgraded().Subscribe(UntilDisabled(), [update] { update(true, false); });
}

}  // namespace dawn
