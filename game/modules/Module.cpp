/*
 * Runs one building of the city from its saved status, which holds the level, the construction
 * timer and the levels of its properties. SetEntity has to come first: it fetches settings and
 * status and derives the reactive values from them. PrimeInitialization then picks up a running
 * construction, its manager and its properties. TryStartConstruction takes the price and hands the
 * module to ConstructionController; OnConstructionFinished raises the level, and what is
 * subscribed to the level refreshes the rest. Subscriptions last until the entity is disabled,
 * while the status keeps what must survive that.
 */
#include "game/modules/Module.h"

#include <algorithm>

#include "framework/core/SavedNumbers.h"
#include "framework/session/RunningGame.h"
#include "framework/time/TimeSystem.h"
#include "game/effects/EffectsDatabase.h"
#include "game/modules/Center.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"
#include "game/modules/TemporaryEffects.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

// ---- status ----

Property<int>& ModuleStatus::GetPropertyLevel(size_t index) {
    while (properties.size() <= index) properties.push_back(std::make_unique<Property<int>>(1));
    // Asking for index 2 of an empty list creates three entries, all at level 1. Each sits behind
    // its own pointer, so a reference given out earlier stays valid when the vector grows.
    return *properties[index];
}

void ModuleStatus::Save(SaveStream& s) {
    s(hasSomethingNew, level);
    // The stream works on a plain pointer, and only loading writes it back, so a save does not
    // assign the property.
    std::shared_ptr<SimpleTimer> timer = constructionTimer;
    s.ObjectIfExists(timer);
    if (s.IsLoading()) constructionTimer = timer;
    s.List(properties, [&s](std::unique_ptr<Property<int>>& property) {
        // An entry may still be an empty pointer here, and needs its object before a value can be
        // read into it.
        if (!property) property = std::make_unique<Property<int>>();
        s(*property);
    });
}

// ---- life ----

ModuleController::ModuleController() = default;
ModuleController::~ModuleController() = default;

void ModuleController::SetEntity(Entity& e) {
    MainController::SetEntity(e);
    commonSettings = &e.Settings<ModuleCommonSettings>();
    constructionSettings = &e.Settings<ModuleConstructionSettings>();
    propertiesSettings = e.GetStaticComponent<ModulePropertiesSettings>();
    status = &e.GetOrAddComponent<ModuleStatus>();
    // Limits the saved level before anything below looks up settings by it. The limit is that of
    // the settings, not MaxLevel(), so an event's lower cap does not cut the saved level.
    LimitSaved(status->level, 0, constructionSettings->MaxLevel());
    // At the top there is no next level to build. Dropped before FollowStatus, so isConstructing
    // starts false and PrimeInitialization loads no construction.
    if (status->level == constructionSettings->MaxLevel()) status->constructionTimer = nullptr;
    FollowStatus();
}

void ModuleController::FollowStatus() {
    isConstructing.Follow(
        UntilDisabled(), [this] { return status->constructionTimer.Get() != nullptr; }, status->constructionTimer);
    visualLevel.Follow(
        UntilDisabled(), [this] { return constructionSettings->GetVisualLevel(status->level); }, status->level);
    // Oil depends on the level and on the storm, so both call this. Subscribing to the level
    // itself also fills in the first value, which Changes() alone would not do.
    auto update = [this] { oilConsumption = GetOilConsumption(status->level); };
    status->level.Subscribe(UntilDisabled(), update);
    if (auto* storm = ServicesRegistry::Get<ISandStorm>()) {
        storm->OilConsumptionMultiplier().Changes().Subscribe(UntilDisabled(), update);
    }
}

// Needed before PrimeInitialization: without a behaviour ShowOverBuilding gives an empty effect,
// and the sign over the building is missing.
void ModuleController::SetBehaviour(ModuleBehaviour& newBehaviour) {
    behaviour = &newBehaviour;
    InjectGameObject(newBehaviour.Owner());
}

void ModuleController::PrimeInitialization() {
    MainController::PrimeInitialization();
    // A construction that ended meanwhile raises the level here.
    if (isConstructing) ConstructionController::Get().Load(*this);

    // Visibility depends on more than this module's status: the requirement looks at another
    // module through the center, so any finished construction and the opening of the center ask
    // again. The call at the end gives the first value.
    auto update = [this] { UpdateVisibleForConstruction(); };
    status->level.Changes().Subscribe(UntilDisabled(), update);
    isConstructing.Changes().Subscribe(UntilDisabled(), update);
    Message::Receive<ConstructionFinishedMessage>().Subscribe(UntilDisabled(), update);
    Message::Receive<CenterOpenedMessage>().Subscribe(UntilDisabled(), update);
    update();

    if (const auto* managerSettings = GetEntity().GetStaticComponent<ModuleManagerSettings>();
        managerSettings && managerSettings->HasManager()) {
        auto* cards = ServicesRegistry::Get<IManagerCards>();
        ICharacterCard* manager =
            cards ? cards->GetManager(cards->ManagerOf(refContext, managerSettings->managerID)) : nullptr;
        // Made even where no card was found; only the step below needs the card.
        managerInfo = ModuleManagerInfo(manager, managerSettings);
        managerInfo.SetModule(*this);
        if (manager) {
            // The stream begins with the present level, so a module already built makes its
            // manager available at once, any other when it is first built. First() lets this
            // happen a single time.
            status->level.Stream().First([](int level) { return level > 0; }).Subscribe(UntilDisabled(), [this] {
                if (auto* all = ServicesRegistry::Get<IManagerCards>())
                    all->SetAsAvailable(managerInfo.Manager()->ID());
            });
        }
    }
    FollowProperties();
    if (const CanvasEffectInfo* info = ModuleInfoEffect()) moduleInfo = ShowOverBuilding(*info);
}

void ModuleController::UpdateVisibleForConstruction() {
    // The order matters: IsVisibleForConstruction reads the next level, so MaxLevel() is asked
    // before it. An event that caps the module at 0 hides it.
    visibleForConstruction = status->level == 0 && MaxLevel() >= 1 && !isConstructing && IsVisibleForConstruction();
}

void ModuleController::SetLevelModifier(std::function<int()> maxLevel) {
    levelModifier = std::move(maxLevel);
    // A later change in what the function returns triggers nothing by itself; visibility follows
    // at the next update.
    UpdateVisibleForConstruction();
}

const CanvasEffectInfo* ModuleController::ModuleInfoEffect() const { return &EffectsDatabase::Get().moduleInfo; }

CanvasEffectInstance ModuleController::ShowOverBuilding(const CanvasEffectInfo& effect) {
    if (!behaviour) return {};
    CanvasEffectInstance shown(effect, &behaviour->Roof());
    shown.Show(Context::FromArgs(this));
    return shown;
}

void ModuleController::FollowProperties() {
    const int count = propertiesSettings ? static_cast<int>(propertiesSettings->properties.size()) : 0;
    for (int i = 0; i < count; ++i) {
        LimitSaved(status->GetPropertyLevel(i), 1, propertiesSettings->properties[i].leveling.MaxLevel());
        properties.push_back(std::make_shared<ModulePropertyController>(
            *this, i, status->GetPropertyLevel(i), propertiesSettings->properties[i], GetPropertyEffectInfo(i)));
    }
    // Begins only when the whole list stands, so a property can already find the others through
    // Properties().
    for (const auto& property : properties) property->Begin(UntilDisabled());

    const auto update = [this] {
        // One capped property among those that count is enough, and where none counts the module
        // is always ready to grow. The module's level is followed as well, which also gives the
        // first value.
        const auto counting = PropertiesForUpgraded();
        canBeUpgraded = counting.empty() || std::any_of(counting.begin(), counting.end(),
                                                        [](const auto& property) { return property->IsCappedLevel(); });
    };
    for (const auto& property : PropertiesForUpgraded()) property->Level().Changes().Subscribe(UntilDisabled(), update);
    status->level.Subscribe(UntilDisabled(), update);
}

void ModuleController::Disable() {
    // Keeps the controller alive to the end of this method, even if the base class lets go of its
    // last owner; the steps below still use members.
    auto keep = shared_from_this();
    MainController::Disable();
    managerInfo.ClearModule();
    moduleInfo.Hide();
    // The timer stays in the status, and goes on when the city is loaded again.
    if (isConstructing) ConstructionController::Get().Unload(*this);
}

// ---- construction ----

int ModuleController::MaxLevel() const {
    // A modifier can only lower the limit: with 10 levels in the settings, 3 gives 3, and 15 still
    // gives 10.
    const int most = constructionSettings->MaxLevel();
    return levelModifier ? std::min(most, levelModifier()) : most;
}

CurrencyInstance ModuleController::ConstructionCost() const {
    CurrencyInstance cost(NextLevel().cost);
    if (const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>())
        cost = modifier->ModifyModuleCost(cost);
    // Things are asked for where the player can get them: not at events.
    const bool isEvent = ICenter::Current() && ICenter::Current()->EventId();
    // Added after the balance modifier, so that one changes the currencies but not the item.
    if (NextLevel().requiredItem && !isEvent) cost.Append(NextLevel().requiredItem->AsPrice());
    return cost;
}

float ModuleController::ConstructionTime() const {
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->GetConstructionTime(NextLevel().time) : NextLevel().time;
}

ModuleController* ModuleController::RequiredForNextLevel() const {
    // Null means either that nothing is required or that the module cannot be found.
    // IsRequirementMet tells the two apart by asking HasRequirement first.
    const ICenter* center = NextLevel().HasRequirement() ? ICenter::Current() : nullptr;
    return center ? center->FindModule(NextLevel().requirement) : nullptr;
}

Stream<Unit> ModuleController::RequirementChanged() const {
    // Bound to the requirement of the present next level. Once this module has grown, the next
    // entry may name another one, so ask for a new stream then.
    const ModuleController* required = RequiredForNextLevel();
    return required ? required->Level().Changes().AsUnit() : Stream<Unit>();
}

bool ModuleController::IsRequirementMet() const {
    if (!NextLevel().HasRequirement()) return true;
    const ModuleController* required = RequiredForNextLevel();
    if (!required) {
        LogError(Format("не нашли модуль {0} в центре!", NextLevel().requirement));
        return false;
    }
    // If the entry says 4, a required module at level 3 blocks the construction and one at 4
    // allows it.
    return required->Level() >= NextLevel().level;
}

bool ModuleController::CanStartConstruction(bool checkCost) const {
    // IsMaxLevel comes first, so the next level's entry is not read past the top. Free builders
    // and a running construction are not looked at here; TryStartConstruction checks those.
    return !IsMaxLevel() && IsRequirementMet() && (!checkCost || ConstructionCost().CanSpend());
}

// In the city, players see from the start what they will build later. Only what needs the generator waits for it.
bool ModuleController::IsVisibleForConstruction() const {
    const bool isEvent = ICenter::Current() && ICenter::Current()->EventId();
    return (!isEvent && NextLevel().requirement != dawn::Places::Module_Main) || IsRequirementMet();
}

ConstructionResult ModuleController::TryStartConstruction() {
    auto& queue = ConstructionController::Get();
    if (isConstructing) return ConstructionResult::AlreadyConstructing;
    if (!queue.CanStartConstruction()) return ConstructionResult::NotEnoughBuilders;
    // The last check, because it already takes the price: with no free builder, nothing must be
    // spent.
    if (!ConstructionCost().TrySpend(CurrencySpendContext::Ignore())) return ConstructionResult::NotEnoughResources;
    queue.StartConstruction(*this);
    // The level grows only at the end, so 0 here still marks a first build rather than an upgrade.
    Message::Publish(ModuleCreateOrUpgradeAnalyticMessage(*this, false, status->level == 0));
    Message::Publish(ModuleStartConstructionMessage{this});
    return ConstructionResult::ConstructionStarted;
}

void ModuleController::OnConstructionFinished() {
    status->hasSomethingNew = true;
    // Subscribers run on this assignment, before the messages, so whoever receives
    // ModuleBuiltMessage sees the new level.
    status->level = status->level + 1;
    const bool isBuild = status->level == 1;
    if (isBuild) Message::Publish(ModuleBuiltMessage{this});
    // One that ended while the player was away ends before the quests and races are there that count it.
    RunningGame::Get().isLoading.Stream().First(std::logical_not()).Subscribe(UntilDisabled(), [this, isBuild] {
        Message::Publish(ModuleCreateOrUpgradeAnalyticMessage(*this, true, isBuild));
    });
}

// Goes from 1 at the start through 0.6 halfway to 0.2 at the end, and drops to 0 only when the
// construction is over. ModuleBehaviour relies on that: 0 at level 0 means an empty site.
float ModuleController::Scaffolding() const { return isConstructing ? 1 - 0.8f * ConstructionTimer()->Progress() : 0; }

bool ModuleController::TrySpeedUpConstruction() {
    if (!isConstructing) return false;
    auto& queue = ConstructionController::Get();
    if (!queue.SpeedUpCost(*this).TrySpend(CurrencySpendContext("speedup_building"))) return false;
    // Read before SpeedUp changes the timer, so the message tells how much time was skipped.
    const int minutes = ToInt(ConstructionTimer()->TimeLeft().TotalMinutes());
    Message::Publish(ModuleSpeedUpAnalyticMessage(*this, minutes, false));
    queue.SpeedUp(*this);
    return true;
}

bool ModuleController::TryUseConstructionTicket(Currency ticketCurrency) {
    if (!isConstructing) return false;
    auto& queue = ConstructionController::Get();
    if (!SingleCurrencyInstance(ticketCurrency, 1).TrySpend(CurrencySpendContext("speedup_building"))) return false;
    const int minutes = queue.TicketTimeInMinutes(ticketCurrency);
    const int left = ToInt(ConstructionTimer()->TimeLeft().TotalMinutes());
    // Reports the time really saved: a ticket of 30 minutes with 12 left counts as 12.
    Message::Publish(ModuleSpeedUpAnalyticMessage(*this, std::min(left, minutes), true));
    queue.FastForward(*this, TimeSpan::FromMinutes(minutes));
    return true;
}

// ---- properties ----

std::vector<std::shared_ptr<ModulePropertyController>> ModuleController::PropertiesForUpgraded() const {
    // The mode serves as a number of properties: 2 means the first two, and a mode beyond the list
    // means all of it.
    const size_t count = propertiesSettings ? static_cast<size_t>(propertiesSettings->moduleUpgradeMode) : 0;
    return {properties.begin(), properties.begin() + std::min(count, properties.size())};
}

Stream<Unit> ModuleController::PropertiesUpgraded() const {
    const auto counting = PropertiesForUpgraded();
    // With nothing to wait for, subscribers still get one event, so their first update runs.
    if (counting.empty()) return Stream<Unit>::Of({});
    std::vector<detail::Source> levels;
    for (const auto& property : counting) levels.push_back(property->Level().Stream().AsUnit().Untyped());
    return Stream<Unit>(detail::Merge(std::move(levels)));
}

Stream<Unit> ModuleController::PropertyLevels() const {
    // The list is read at the call, so before FollowProperties there is nothing to merge. Each
    // property tells its present level, so with three of them a subscriber is called three times
    // at once.
    std::vector<detail::Source> levels;
    for (const auto& property : properties) levels.push_back(property->Level().Stream().AsUnit().Untyped());
    return Stream<Unit>(detail::Merge(std::move(levels)));
}

Stream<Unit> ModuleController::PropertyEffects() const {
    std::vector<detail::Source> all = {PropertyLevels().Untyped()};
    for (const auto& property : properties) all.push_back(property->EffectUpdateObservable().Untyped());
    return Stream<Unit>(detail::Merge(std::move(all)));
}

const Property<int>& ModuleController::ObjectGrade(const ModuleObjectIndexedID& id) const {
    for (const auto& property : properties) {
        if (const Property<int>* grade = property->ObjectGrade(id)) return *grade;
    }
    // A member and not a temporary, since callers keep the reference and subscribe to it. Its 0
    // means that the piece is not shown.
    return noGrade;
}

// ---- the rest ----

float ModuleController::ManagerEffect() const {
    const BigNumber always = managerInfo.VirodaMultiplier();
    // The hero adds a share on top: a multiplier of 2 with an efficiency of 0.5 gives 3, and
    // without a hero it stays 2.
    return (managerInfo.IsManagerExists() ? always * (1 + GetHeroEfficiency()) : always).AsFloat();
}

float ModuleController::GetOilConsumption(int level) const {
    if (level < 1) return 0;
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    // Entries count from 0, so level 3 reads entry 2, while NextLevel() at level 3 reads entry 3.
    // Level 0 has returned above.
    const float required = constructionSettings->Info(level - 1).oilRequired;
    const float oil = modifier ? modifier->GetOilRequired(required) : required;
    const auto* storm = ServicesRegistry::Get<ISandStorm>();
    // The storm raises only what is taken. The generator's value is negative, as it gives oil, and
    // stays the same: with a multiplier of 1.5, 100 becomes 150 but -100 stays -100.
    return oil > 0 && storm ? oil * storm->OilConsumptionMultiplier() : oil;
}

SpriteSource ModuleController::GetPreviewPicture(int level) const {
    const auto* previews = GetEntity().GetStaticComponent<ModulePreviewIconSettings>();
    return previews ? previews->Get(constructionSettings->GetVisualLevel(level)) : commonSettings->icon;
}

}  // namespace dawn
