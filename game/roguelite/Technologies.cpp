/*
 * Applies what a player has learnt to a run, and keeps the points and the tier that follow from
 * it. SetEntity pairs each config, which holds the numbers of every level, with the saved status
 * that holds the level reached. One pass gives what a run begins with, the other sets limits and
 * card weights; both reach the configs through virtual calls with the present level. Level changes
 * flow through OnTechnologyUpgraded back into points and tier.
 */
#include "game/roguelite/Technologies.h"

#include "engine/base/Log.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityBuilder.h"
#include "framework/entities/EntityRx.h"
#include "game/modules/Module.h"
#include "game/modules/Places.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteMessages.h"

namespace dawn {

void TechnologyConfig::Describe(Fields& fields) {
    FIELDS(type, startLevel, label, requiredTechnology, requiredTechnologyLevel);
}

void TechnologyConfig::OnLoaded() {
    // Only logs: nothing here rejects the config, so other code can still meet one whose type
    // doesn't fit its class.
    if (!IsValidType()) LogError(Format("{1}: nothing teaches the technology {0}", type, Asset::Name()));
}

// ---- modules ----

// The blueprint of a module in the run's city, loaded or not.
static const EntityBuilder* BlueprintOf(RefContext module) {
    // Each link may be missing, and the first gap ends the chain with null. Pictures come from
    // here and not from FindModule, which needs a current city.
    const RogueliteEventController* run = RogueliteEventController::Get();
    const EntityBuilder* city = run ? EntityBuilder::Find(run->Settings().centerConfig) : nullptr;
    const auto* modules = city ? city->GetComponent<CenterModulesSettings>() : nullptr;
    const auto* info = modules ? modules->modules.Find(module) : nullptr;
    return info ? EntityBuilder::Find(info->config) : nullptr;
}

static SpriteSource IconOf(RefContext module) {
    const EntityBuilder* blueprint = BlueprintOf(module);
    const auto* common = blueprint ? blueprint->GetComponent<ModuleCommonSettings>() : nullptr;
    return common ? common->icon : SpriteSource();
}

static ModuleController* FindModule(RefContext module) {
    return ICenter::Current() ? ICenter::Current()->FindModule(module) : nullptr;
}

void ModuleTechnologyConfig::ActivateOnStartEvent(int level) const {
    // GetInfo clamps the level: with three tiers, level 7 reads entry 2. Without a current city
    // FindModule gives null and nothing happens.
    if (ModuleController* module = FindModule(moduleType)) module->SetLevel(GetInfo(level).startValue);
    if (ModuleController* module = FindModule(secondModuleType)) module->SetLevel(GetInfo(level).secondStartValue);
}

void ModuleTechnologyConfig::ActivateOnOpenCenter(int level) const {
    // The lambda keeps a copy of the number, so a later LevelUp moves the limit only when this
    // runs again with the new level.
    if (ModuleController* module = FindModule(moduleType))
        module->SetLevelModifier([most = GetInfo(level).maxValue] { return most; });
    if (ModuleController* module = FindModule(secondModuleType))
        module->SetLevelModifier([most = GetInfo(level).secondMaxValue] { return most; });
}

SpriteSource ModuleTechnologyConfig::Picture(int level) const {
    const EntityBuilder* blueprint = BlueprintOf(moduleType);
    const auto* previews = blueprint ? blueprint->GetComponent<ModulePreviewIconSettings>() : nullptr;
    const auto* construction = blueprint ? blueprint->GetComponent<ModuleConstructionSettings>() : nullptr;
    if (!previews || !construction) return Icon();
    // The larger limit of a pair decides: with 3 and 5 the preview is that of level 5, taken from
    // the first module's blueprint.
    return previews->Get(
        construction->GetVisualLevel(std::max(GetInfo(level).maxValue, GetInfo(level).secondMaxValue)));
}

SpriteSource ModuleTechnologyConfig::Icon() const { return IconOf(moduleType); }

void ModuleTechnologyTier::Describe(Fields& fields) {
    FIELDS(startValue, maxValue, cost, secondStartValue, secondMaxValue);
}

void ModuleTechnologyConfig::Describe(Fields& fields) {
    // Also describes the tiers and asks for at least one. GetInfo relies on that: without any,
    // MaxLevel is -1 and the bounds of its clamp would cross.
    TechnologyConfigOf::Describe(fields);
    FIELDS(moduleType, secondModuleType);
}

// ---- resources ----

RefContext ResourceTechnologyConfig::GetRefContext() const {
    // Goes by offset: the resource with the value 3 belongs to the module three after
    // Module_Resource_1. Both enums must therefore keep the same order.
    if (IsBetween(resource, 0, 11))
        return static_cast<RefContext>(static_cast<int>(Places::Module_Resource_1) + static_cast<int>(resource));
    if (resource == Currency::EventLevelResource) return Places::Module_Canteen;
    return resource == Currency::EventChipResource ? Places::Module_Other_1 : RefContext::None;
}

void ResourceTechnologyConfig::ActivateOnStartEvent(int level) const {
    ICurrencyData* store = Data(resource);
    // Level 0 gives nothing, whatever its tier says. This adds to the store, so a second call in
    // the same run would pay again.
    if (level > 0 && store) store->Add(GetInfo(level).startValue);
}

SpriteSource ResourceTechnologyConfig::Picture(int) const {
    const ResourceSkin* skin = RogueliteEventController::Get()->SkinOf(resource);
    return skin ? skin->icon : SpriteSource();
}
SpriteSource ResourceTechnologyConfig::Icon() const {
    const SpriteSource icon = dawn::IconOf(GetRefContext());
    return icon.IsEmpty() ? Picture(0) : icon;
}

void ResourceTechnologyTier::Describe(Fields& fields) { FIELDS(startValue, cost); }
void ResourceTechnologyConfig::Describe(Fields& fields) {
    TechnologyConfigOf::Describe(fields);
    FIELDS(resource);
}

// ---- cards ----

void GambleTechnologyConfig::ActivateOnOpenCenter(int level) const {
    RogueliteEventController::Get()->GamblingController().SetGambleTechnologyRollModifier(rewardGroup,
                                                                                          GetInfo(level).value);
}

void GambleTechnologyTier::Describe(Fields& fields) { FIELDS(value, cost); }
void GambleTechnologyConfig::Describe(Fields& fields) {
    TechnologyConfigOf::Describe(fields);
    FIELDS(rewardGroup, picture);
}

// ---- tiers ----

int RogueliteTechnologiesSettings::PointsToTier(int targetTier) const {
    int sum = 0;
    // Past the end of the list its last number repeats: with {4, 6}, tier 4 takes 4 + 6 + 6 + 6 =
    // 22. The check for an empty list comes first because size() - 1 would wrap around.
    for (int tier = 0; tier < targetTier && !pointsToLevel.empty(); ++tier) {
        sum += pointsToLevel[std::min(static_cast<size_t>(tier), pointsToLevel.size() - 1)];
    }
    return sum;
}

// The inverse of PointsToTier: climbs while the points cover the next sum. With {4, 6} and 15
// points, 4 and 10 are covered but 16 is not, which gives tier 2.
int RogueliteTechnologiesSettings::CalculateTier(int points) const {
    int tier = 0, needed = 0;
    while (!pointsToLevel.empty()) {
        const int next = pointsToLevel[std::min(static_cast<size_t>(tier), pointsToLevel.size() - 1)];
        // A last number of 0 or less would repeat without ever using up the points, and the loop
        // would not end. With {3, 0} and 50 points it stops at tier 1. A zero earlier in the list
        // just makes that tier free.
        const bool isEndless = next <= 0 && static_cast<size_t>(tier) >= pointsToLevel.size() - 1;
        if (isEndless || needed + next > points) break;
        needed += next;
        ++tier;
    }
    return tier;
}

void RogueliteTechnologiesSettings::Describe(Fields& fields) { FIELDS(pointsToLevel, technologyConfigs); }

// ---- what the player has ----

std::shared_ptr<TechnologyStatus> RogueliteTechnologiesStatus::GetOrCreate(TechnologyType type, int startLevel) {
    const auto found = std::ranges::find(technologies, type, [](const auto& one) { return one->type; });
    // A saved level wins over startLevel, even if the config has changed since.
    if (found != technologies.end()) return *found;
    technologies.push_back(std::make_shared<TechnologyStatus>());
    technologies.back()->type = type;
    technologies.back()->level = startLevel;
    return technologies.back();
}

void RogueliteTechnologiesStatus::Save(SaveStream& s) {
    s.List(technologies, [&s](std::shared_ptr<TechnologyStatus>& one) {
        // Entries can be null before they are read. Filling them here lets GetOrCreate dereference
        // each one.
        if (!one) one = std::make_shared<TechnologyStatus>();
        s(*one);
    });
}

void TechnologyController::LevelUp() {
    // Checks neither price nor MaxLevel; that is up to the caller. The level is set before the
    // message goes out, so receivers already read the new one.
    status->level = Level() + 1;
    Message::Publish(RogueliteTechnologyUpgradedMessage(Type(), Level()));
}

void RogueliteTechnologyController::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    settings = &e.Settings<RogueliteTechnologiesSettings>();
    auto& status = e.GetOrAddComponent<RogueliteTechnologiesStatus>();
    // The exchange sets the amount to zero before Add runs, so it is paid once even if SetEntity
    // comes again.
    if (status.restoreSkillCurrency > 0)
        Data(Currency::RogueliteCash)->Add(std::exchange(status.restoreSkillCurrency, 0));
    for (const auto& config : settings->technologyConfigs) {
        if (config)
            technologies.push_back(
                std::make_shared<TechnologyController>(*config, status.GetOrCreate(config->type, config->startLevel)));
    }
    const auto count = [this] {
        int sum = 0;
        // Start levels don't count: a technology that begins at 1 and stands at 3 brings two
        // points.
        for (const auto& technology : technologies) sum += technology->Level() - technology->config.startLevel;
        points = sum;
        tier = settings->CalculateTier(sum);
    };
    // Needs the full list, as does the subscription below, which covers only the technologies
    // present now. Registering comes last, so whoever finds the controller there sees points and
    // tier already counted.
    count();
    OnTechnologyUpgraded().Subscribe(UntilDisabled(e), count);
    ServicesRegistry::Register(UntilDisabled(e), *this);
}

TechnologyController* RogueliteTechnologyController::Find(TechnologyType type) const {
    const auto found = std::ranges::find(technologies, type, [](const auto& one) { return one->Type(); });
    return found == technologies.end() ? nullptr : found->get();
}

bool RogueliteTechnologyController::IsRequirementMet(const TechnologyController& technology) const {
    if (!technology.config.requiredTechnology) return true;
    const TechnologyController* required = Find(*technology.config.requiredTechnology);
    // A required technology that this event doesn't have counts as met; otherwise the one that
    // needs it could never be learnt.
    return !required || required->Level() >= technology.config.requiredTechnologyLevel;
}

Stream<Unit> RogueliteTechnologyController::OnTechnologyUpgraded() const {
    std::vector<detail::Source> levels;
    // AsUnit drops the value, so listeners learn that some level changed but not which.
    // RogueliteTechnologyUpgradedMessage carries the type.
    for (const auto& technology : technologies) levels.push_back(technology->Level().Changes().AsUnit().Untyped());
    return Stream<Unit>(detail::Merge(std::move(levels)));
}

void RogueliteTechnologyController::ActivateStartEventTechnologies() const {
    for (const auto& technology : technologies) technology->config.ActivateOnStartEvent(technology->Level());
}
void RogueliteTechnologyController::ActivateOpenCenterTechnologies() const {
    for (const auto& technology : technologies) technology->config.ActivateOnOpenCenter(technology->Level());
}

void RegisterTechnologies(Types& types) {
    types.Add<ModuleTechnologyConfig>();
    types.Add<ResourceTechnologyConfig>();
    types.Add<GambleTechnologyConfig>();
    types.Add<RogueliteTechnologiesSettings>(21102);
    types.Add<RogueliteTechnologiesStatus>(21103);
    types.Add<RogueliteTechnologyController>(21101);
}

}  // namespace dawn
