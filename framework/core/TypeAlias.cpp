/*
 * Translates between classes, their names and the numbers that saves use. The registry in Types is
 * the source; the name list and the per-class lookups are caches that compare its change count and
 * refresh when it has moved. Numbers kept for old saves are added to the name list alone, so a
 * name can have a number without a class behind it.
 */
#include "framework/core/TypeAlias.h"

#include "engine/base/Errors.h"
#include "engine/base/Log.h"

namespace dawn {

// Taken, though no class has them today: saves of older versions may hold them.
#define KEPT_ALIASES(X) \
    X(None, 0) X(SerializationContext, 1007) X(SaveController, 3006) X(NoneMax, 65535) \
    X(EntityPick, 1005) X(VersionsController, 3002) X(GameCycleController, 3004) X(AllSavesController, 3005) \
    X(EquipmentController, 3008) X(GameCycleComponent, 5014) X(EntitiesComponent, 5015) X(PrefabComponent, 5016) \
    X(AddressableAssetComponent, 5019) X(ProjectController, 10000) \
    X(MasterOfCoins, 10006) X(TestMainController, 10007) X(BrainController, 10009) \
    X(GemsStatusComponent, 20003) X(BattlerAgentController, 21006) X(CenterBehaviour, 21016) \
    X(ConstructionBehaviour, 21018) X(ModuleInputHandler, 21020) X(MainModuleToggleEnvironmentBehaviour, 21048) \
    X(RiotController, 21096) X(RiotSettings, 21097) X(RogueliteMutatorsSettings, 21106) \
    X(VirodaSkillEffectBehaviour, 21120) X(BattlerSandboxSettings, 21122) X(MinionCommonSettings, 25000) \
    X(InProcessCardIDsSettings, 25001) X(AdsChestSettings, 25008) X(RogueliteCardsSettings, 25026) \
    X(RogueliteMagnetFishingController, 25028) X(RogueliteMagnetFishingSettings, 25029) \
    X(AudioClipSourceComponent, 30001) X(ModuleFacilitiesSettings, 30009) X(EverQuestSettings, 30013) \
    X(ReturnedTroops, 30051) X(BattlePassSettings, 35022) X(StoreService, 45502) \
    X(Unsorted, 50000)

std::span<const EnumName> EnumNamesOf(TypeAlias) {
    static std::vector<EnumName> names;
    static int asOf = -1;
    // The list is rebuilt in place after a change in the registry, so a span from an earlier call
    // must not be held across one.
    if (asOf == Types::Get().Changes()) return names;
    asOf = Types::Get().Changes();
    names = {KEPT_ALIASES(DAWN_ENUM_NAME)};
    for (const auto& type : Types::Get().All()) {
        // Classes registered without a number are left out, as 0 already stands for None.
        if (type->alias != 0) names.push_back({type->aliasName, type->alias});
    }
    return names;
}

TypeAlias TypeNamed(std::string_view name) {
    // Kept names come first in the list, so if a registered class had the same name, the kept
    // number would be given.
    for (const EnumName& each : EnumNamesOf(TypeAlias{})) {
        if (each.name == name) return static_cast<TypeAlias>(each.value);
    }
    return TypeAlias::None;
}

// Asks the registry directly, so a number that is merely kept in the list above finds no class
// through it.
const Type* TypeOf(TypeAlias alias) { return Types::Get().Find(static_cast<uint16_t>(alias)); }

TypeAlias TypeAliasOf(const std::type_info& info) {
    const Type* type = Types::Get().Find(std::type_index(info));
    // A class that is registered with number 0 also comes out as None, just like an unknown one.
    return type ? static_cast<TypeAlias>(type->alias) : TypeAlias::None;
}

void detail::KnownAlias::Find() {
    alias = TypeAliasOf(info);
    if (alias == TypeAlias::None) {
        throw InvalidOperation(Types::NameFor(info) + " has no number for saves");
    }
    // Is noted only after success. When the lookup throws, the old count remains, so the next call
    // searches again instead of returning None, and a class registered in the meantime is found.
    asOf = Types::Get().Changes();
}

}  // namespace dawn
