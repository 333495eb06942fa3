/*
 * Turns the level of a module's property into its effect, its price and the look of its equipment.
 * The visual table says which piece changes at which level; the controller keeps a grade for each
 * piece it names and raises it as the level grows. Begin connects the level to the grades, so it
 * has to run before upgrades can show. An upgrade goes from TryUpgrade, which pays, to Upgrade,
 * which raises the level and publishes messages. Effect objects then turn base numbers into what
 * the module really yields.
 */
#include "game/modules/ModuleProperty.h"

#include <ranges>

#include "framework/core/ServicesRegistry.h"
#include "framework/presentation/DecorPreview.h"
#include "framework/ui/values/UIHelper.h"
#include "game/modules/Center.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/modules/ModuleMessages.h"
#include "game/modules/TemporaryEffects.h"
#include "game/modules/WorkModule.h"
#include "game/resources/BalanceModifier.h"

namespace dawn {

// ---- settings ----

const VisualInfo::ElementInfo* VisualInfo::GetUpgradedObject(int level) const {
    // Searching from the end relies on the table being sorted by level. With rows at 1, 5 and 10,
    // level 7 gives the row of 5; a level below the first row gives null.
    for (const ElementInfo& row : table | std::views::reverse) {
        if (row.level <= level) return &row;
    }
    return nullptr;
}

const VisualInfo::ElementInfo* VisualInfo::UpgradeAtLevel(int level) const {
    const ElementInfo* row = GetUpgradedObject(level);
    // The last change so far counts only if it happens at this very level: with rows at 5 and 10,
    // level 7 gives null.
    return row && row->level == level ? row : nullptr;
}

const VisualInfo::ElementInfo* VisualInfo::UpgradeAtLevel(int level, const ModuleObjectIndexedID& id) const {
    for (const ElementInfo& row : table) {
        // A row speaks for all pieces of its kind up to its index, so one with index 2 matches
        // pieces 0, 1 and 2.
        if (row.level == level && row.ID == id.id && row.index >= id.index) return &row;
    }
    return nullptr;
}

bool VisualInfo::ElementInfo::ShowPicture(TargetImage& place) const {
    auto* previews = ServicesRegistry::Get<DecorPreviewController>();
    if (!previews) return false;
    // The grade is part of the target's name, so that two grades of the same equipment don't share
    // one picture.
    place.target = Format("{0} {1}", ID, grade);
    previews->TakeSnapshot(place.target, GameObjectSource(AssetReference(ID)),
                           [grade = grade](SceneObject& piece) { ModuleObjectBehaviour::ShowGrade(piece, grade); });
    return true;
}

void VisualInfo::ElementInfo::Describe(Fields& fields) { FIELDS(level, ID, type, grade, index); }

BigNumber ModulePropertiesSettings::PropertySettings::GetEffect(int level, bool withBonus) const {
    return withBonus ? effect.Get(level) + leveling.GetEffectBonus(level) : effect.Get(level);
}

void ModulePropertiesSettings::PropertySettings::Describe(Fields& fields) {
    FIELD(cost, Required());
    FIELDS(leveling, effect, visual);
}

void ModulePropertiesSettings::Describe(Fields& fields) {
    FIELDS(moduleUpgradeMode);
    FIELD(properties, AtLeast(1));
}

std::string ModuleObjectNamesConfig::NameOf(const std::string& id) {
    const auto* config = Assets::Get().FindUnique<ModuleObjectNamesConfig>();
    // Without a config or an entry the id itself is shown, so a missing name stays visible.
    const LocalizableText* name = config ? config->names.Find(id) : nullptr;
    return name ? name->Localize() : id;
}

int ModuleObjectTierConfig::GetVisualLevel(int grade, int centerNumber, bool isEvent) const {
    // Grade 0 stays 0 in every city, since the shift below would give it a look.
    if (grade == 0) return 0;
    for (const CenterInfo& info : (isEvent ? eventSettings : settings) | std::views::reverse) {
        // The first row found from the end wins, so rows must be sorted by centerNumber. In city
        // 6, a row with centerNumber 4 and startingVisualLevel 3 turns grade 2 into 2 + 3 - 1 = 4.
        if (info.centerNumber <= centerNumber) return grade + info.startingVisualLevel - 1;
    }
    return grade;
}

int ModuleObjectTierConfig::VisualLevelOf(int grade) {
    const auto* config = Assets::Get().FindUnique<ModuleObjectTierConfig>();
    const ICenter* center = ICenter::Current();
    return config && center ? config->GetVisualLevel(grade, center->Number(), center->EventId().has_value()) : grade;
}

void ModuleObjectTierConfig::CenterInfo::Describe(Fields& fields) {
    FIELD(centerNumber, AtLeast(1));
    FIELD(startingVisualLevel, AtLeast(1));
}

void ModuleObjectTierConfig::Describe(Fields& fields) { FIELDS(settings, eventSettings); }

// ---- effects ----

const IResourceSkin& PropertyEffectInfo::Skin() const {
    // Static because the method returns a reference, which must stay valid after the call.
    static const DummyResourceSkin none;
    const auto* config = Assets::Get().FindUnique<PropertyEffectSkins>();
    const auto* skin = config ? config->skins.Find(Type()) : nullptr;
    // Both checks are needed: the type may have no entry, and the entry's handle may be empty.
    return skin && *skin ? static_cast<const IResourceSkin&>(**skin) : none;
}

const IResourceSkin& ResourceEffectInfo::Skin() const {
    const IResourceSkin* skin = ProductionOrResourceSkin(resource);
    return skin ? *skin : PropertyEffectInfo::Skin();
}

BigNumber ResourceEffectInfo::GetValue(BigNumber baseValue) const {
    BigNumber value = baseValue * baseMultiplier;
    if (affectedByManager) value = value * module.ManagerEffect();
    // Each workstation yields the full value, so 10 with three of them makes 30 before the balance
    // service has its say.
    value = value * module.WorkSlots().Count();
    const auto* modifier = ServicesRegistry::Get<IBalanceModifierService>();
    return modifier ? modifier->GetProductionAmount(value, resource, module.RefContext()) : value;
}

BigNumber ResourceEffectInfo::Adds(BigNumber difference) const {
    // Doesn't go through GetValue: the manager is applied here, and Total brings in the production
    // factors, the boost, the workstations and the multiplier.
    return Total(affectedByManager ? difference * module.ManagerEffect() : difference);
}

BigNumber ResourceEffectInfo::Total(BigNumber ofOne) const {
    const ModuleProductionProvider& production = module.ProductionProvider();
    return production.WithFactors(ofOne, resource) * production.Boost() * module.WorkSlots().Count() * baseMultiplier;
}

Stream<Unit> ResourceEffectInfo::UpdateObservable() const {
    const Stream<Unit> slots = module.WorkSlots().Slots().CountStream().AsUnit();
    const ICharacterCard* manager = affectedByManager ? module.ManagerInfo().Manager() : nullptr;
    // Without a manager that counts, only the number of workstations can change the value from
    // here.
    return manager ? Merge(slots, manager->Level().Changes().AsUnit(), OnHeroEfficiencyUpdated()) : slots;
}

// ---- one property ----

ModulePropertyController::ModulePropertyController(ModuleController& module, int index, Property<int>& level,
                                                   const ModulePropertiesSettings::PropertySettings& settings,
                                                   std::shared_ptr<PropertyEffectInfo> effectInfo)
    : module(module), index(index), level(level), settings(settings), effectInfo(std::move(effectInfo)) {
    for (const auto& row : settings.visual.table) {
        // Rows that the level hasn't reached register their piece too, so ObjectGrade finds it
        // before its first change.
        objects.Add(row.IndexedID(), std::make_shared<Property<int>>(0));
        if (level < row.level) continue;
        for (auto& [id, grade] : objects) {
            if (id.id == row.ID) *grade = row.grade;
        }
    }
}

void ModulePropertyController::Begin(Lifetime& life) {
    // The callback holds a bare pointer to this controller, so the lifetime must not outlast it.
    // UpdateGrades also calls shared_from_this, which needs a shared_ptr as owner.
    level.Subscribe(life, [this](int newLevel) { UpdateGrades(newLevel); });
}

void ModulePropertyController::UpdateGrades(int newLevel) {
    for (auto& [id, grade] : objects) {
        // Only rows at exactly the new level apply. The level must therefore climb one by one, as
        // Upgrade does, or the changes in between are passed over.
        const auto* row = settings.visual.UpgradeAtLevel(newLevel, id);
        if (!row) continue;
        if (*grade < row->grade) {
            // Published before the grade is set, so listeners still find the old one in
            // ObjectGrade. It goes out once for each piece that rises: a row with index 2 can
            // cause three messages.
            Message::Publish(PropertyTierUpgradeMessage(shared_from_this(), GetUpgradingObject(newLevel)));
        }
        *grade = row->grade;
    }
}

float ModulePropertyController::Progress() const {
    if (IsCappedLevel() && module.IsMaxLevel()) return 1;
    const float tier = static_cast<float>(settings.leveling.GetNextTierDelta(level));
    // With the next tier at 20 and a tier of 10 levels, level 15 gives (15 - 20 + 10) / 10 = 0.5,
    // and level 10 gives 0.
    return (static_cast<float>(level.Get() - NextTierLevel()) + tier) / tier;
}

float ModulePropertyController::CapProgress() const {
    const int from = settings.leveling.GetCap(module.Level() - 1), to = LevelCap();
    if (from == to) return IsCappedLevel() ? 1.0f : 0.0f;  // the module's last level allowed as much
    // If the last module level allowed 10 and this one allows 20, level 15 gives 0.5.
    return static_cast<float>(level.Get() - from) / static_cast<float>(to - from);
}

bool ModulePropertyController::TryUpgrade() {
    // The order matters: a property at its cap must not cost anything, and the level rises only
    // once the price is paid.
    if (!CanUpgrade() || !UpgradeCost().TrySpend(CurrencySpendContext::Ignore())) return false;
    Upgrade();
    return true;
}

void ModulePropertyController::Upgrade() {
    // Keeps the controller alive to the end of the method, even if a listener lets go of its last
    // other owner.
    auto keep = shared_from_this();
    level = level + 1;
    const float progress = Progress();
    // Comparing floats exactly works here: at the start of a tier the numerator is 0, and a
    // finished property gets a literal 1.
    if (progress == 0 || progress == 1) {
        Message::Publish(ModuleFacilityUpgradeAnalyticMessage(module));
        Message::Publish(ModuleFacilityUpgradedMessage{&module});
    }
    Message::Publish(PropertyUpgradeMessage(shared_from_this(), GetUpgradingObject(level)));
}

std::string ModulePropertyController::DisplayedUpgradeEffect() const {
    if (IsMaxLevel()) return "";
    // Returning early at the last level keeps level + 1 within the property's levels. Adds gets
    // the bare difference, so effects of 100 and 105 pass on 5.
    const BigNumber difference = effectInfo->Adds(GetBaseEffect(level + 1, false) - GetBaseEffect(level, false));
    if (difference == BigNumber::Zero) return "";
    if (EffectType() == PropertyEffectType::Time) return UIHelper::FormatTime(difference.AsFloat(), true);
    const std::string text = UIHelper::FormatNumberDelta(difference);
    return EffectType() == PropertyEffectType::Speed ? text + "%" : text;
}

std::string ModulePropertyController::Name(int atLevel) const {
    // Between two changes the name of the last changed equipment remains; before the first it is
    // empty.
    const auto* row = settings.visual.GetUpgradedObject(atLevel);
    return row ? ModuleObjectNamesConfig::NameOf(row->ID) : "";
}

SceneObject* ModulePropertyController::GetUpgradingObject(int atLevel) const {
    const auto* row = settings.visual.GetUpgradedObject(atLevel);
    // For a row that changes several pieces, this is the one at its index, the last of them.
    return row && module.InScene() ? module.InScene()->GetObject(row->IndexedID()) : nullptr;
}

Vector3 ModulePropertyController::FocusTarget(int atLevel) const {
    const SceneObject* object = GetUpgradingObject(atLevel);
    return object ? object->Position() : module.InScene()->FocusPosition();
}

const Property<int>* ModulePropertyController::ObjectGrade(const ModuleObjectIndexedID& id) const {
    const auto* grade = objects.Find(id);
    // The controller owns the grade, and only the constructor fills the map, so the pointer holds
    // as long as the controller lives.
    return grade ? grade->get() : nullptr;
}

}  // namespace dawn
