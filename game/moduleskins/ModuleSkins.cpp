/*
 * Lets the player earn looks for a module, wear one and try others on. A look is an asset that
 * doubles as a reward: claiming it goes through the service, which keeps for each module type what
 * is unlocked and what is worn. LookOf answers what a module shows at present, and both applying
 * and previewing signal that the answer may have changed. The automated player has an action that
 * wears newer looks.
 */
#include "game/moduleskins/ModuleSkins.h"

#include <algorithm>

#include "framework/autopilot/AutopilotPlayer.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "game/modules/Center.h"
#include "game/resources/Payments.h"

namespace dawn {

// ---- as a reward ----

namespace {

// Picture and title are the look's own, while the description is shared by all looks and stays
// empty without the service. Like the reward below, it keeps only a reference, so the config has
// to outlive it.
class ModuleSkinRewardInfo : public IRewardInfo {
public:
    explicit ModuleSkinRewardInfo(const ModuleSkinConfig& config) : config(config) {}
    SpriteSource Icon() const override { return config.picture; }
    std::string Name() const override { return config.title.Localize(); }
    std::string Description(const TokenList& tokens = {}) const override {
        const auto* service = ServicesRegistry::Get<ModuleSkinService>();
        const IResourceSkin* common = service ? service->ResourceSkin() : nullptr;
        return common ? common->Description(tokens) : "";
    }
    std::string Amount() const override { return "1"; }

private:
    const ModuleSkinConfig& config;
};

// A look stands for no currency, and nothing is to be reported of it.
class ModuleSkinReward : public IReward {
public:
    explicit ModuleSkinReward(const ModuleSkinConfig& config) : config(config) {}
    Currency RewardId() const override { return static_cast<Currency>(-1); }
    BigNumber RewardAmount() const override { return 1; }
    void Claim(CurrencyAddContext) override {
        // Unlocks first, so that whoever answers the message already finds the look unlocked.
        if (auto* service = ServicesRegistry::Get<ModuleSkinService>()) service->Unlock(config);
        Message::Publish(EarnedMessage{});
    }
    RewardClaimedSkins ClaimedSkin() const override {
        return {{TargetType::Other, config.picture, std::make_shared<ModuleSkinRewardInfo>(config), 1}};
    }
    const IRewardItem* Item() const override { return &config; }

private:
    const ModuleSkinConfig& config;
};

}  // namespace

std::shared_ptr<IReward> ModuleSkinConfig::CreateReward(int, bool) const {
    return std::make_shared<ModuleSkinReward>(*this);
}
std::shared_ptr<IRewardInfo> ModuleSkinConfig::AsRewardInfo(int) const {
    return std::make_shared<ModuleSkinRewardInfo>(*this);
}

void ModuleSkinConfig::Describe(Fields& fields) { FIELDS(index, moduleType, title, picture, look); }

// ---- settings and status ----

void ModuleSkinSettings::Describe(Fields& fields) { FIELDS(skinConfigs, availability, startCity); }

const ModuleSkinConfig* ModuleSkinSettings::TryGetConfig(int index) const {
    const ICenter* center = ICenter::Current();
    // Index() counts from 0 and startCity from 1: with startCity 3 the city of index 1 is too
    // early (2 < 3), that of index 2 is not. Without a current city the restriction doesn't hold.
    const bool isTooEarly =
        availability == ModuleSkinAvailability::RestrictCity && center && center->Index() + 1 < startCity;
    if (index < 0 || skinConfigs.empty() || isTooEarly) return nullptr;
    // Of three looks, index 5 gives the last one, 2. The list can't be empty here, or size() - 1
    // would wrap around.
    return skinConfigs[std::min(static_cast<size_t>(index), skinConfigs.size() - 1)].Get();
}

void ModuleSkinStatusEntry::Unlock(int index) {
    if (index < 0) return;
    // The list only grows, and the gap stays locked: unlocking 3 when just 0 is known gives true,
    // false, false, true.
    if (unlocked.size() <= static_cast<size_t>(index)) unlocked.resize(static_cast<size_t>(index) + 1);
    unlocked[static_cast<size_t>(index)] = true;
}

void ModuleSkinStatusEntry::Save(SaveStream& s) {
    s(moduleType);
    // The flags pass through the stream as bytes and are copied back afterwards, so that the same
    // code serves loading and saving.
    std::vector<uint8_t> flags(unlocked.begin(), unlocked.end());
    s(flags);
    unlocked.assign(flags.begin(), flags.end());
    // Keeps look 0 unlocked even if no flags came.
    if (unlocked.empty()) unlocked.push_back(true);
    s(currentSkin);
}

// Adds a missing entry, with look 0 unlocked and worn, even for a caller that only reads. Don't
// keep the reference: the next entry added may move them all.
ModuleSkinStatusEntry& ModuleSkinStatus::GetOrAddEntry(ModuleType type) {
    const auto found = std::ranges::find(entries, type, &ModuleSkinStatusEntry::moduleType);
    return found != entries.end() ? *found : entries.emplace_back(ModuleSkinStatusEntry{.moduleType = type});
}

// ---- the service ----

void ModuleSkinService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<ModuleSkinStatus>();
    settings = e.GetStaticComponent<ModuleSkinMechanicSettings>();
    ServicesRegistry::Register(registered, *this);
    ServicesRegistry::Register<IModuleLooks>(registered, *this);
}

const ModuleSkinSettings* ModuleSkinService::SkinsOf(const ModuleController& module) const {
    // Modules of other types get no looks, whatever their entity carries.
    return module.ModuleType() == ModuleType::OilModule ? module.GetEntity().GetStaticComponent<ModuleSkinSettings>()
                                                        : nullptr;
}

const ModuleSkinConfig* ModuleSkinService::ActiveSkin(const ModuleController& module) const {
    const ModuleSkinSettings* skins = SkinsOf(module);
    return skins ? skins->TryGetConfig(status->GetOrAddEntry(module.ModuleType()).currentSkin) : nullptr;
}

const BuildingLook* ModuleSkinService::LookOf(const ModuleController& module) const {
    // A look being tried goes before the worn one, locked or not, but only on modules of its type
    // that have looks.
    const bool isTried = preview && SkinsOf(module) && preview->moduleType == module.ModuleType();
    const ModuleSkinConfig* worn = isTried ? preview.Get() : ActiveSkin(module);
    return worn && worn->index > 0 ? &worn->look : nullptr;
}

bool ModuleSkinService::TryApply(const ModuleSkinConfig& config) {
    if (!IsUnlocked(config)) return false;
    status->GetOrAddEntry(config.moduleType).currentSkin = config.index;
    changed.Emit();
    return true;
}

void ModuleSkinService::Preview(const ModuleSkinConfig* config) {
    // Leaves the status alone, so ending the preview brings back the worn look.
    preview = config;
    changed.Emit();
}

// The automated player likes the latest look best.
struct WearSkinsState : IAutopilotState {
    // Puts on at most one look per call: with 0 worn and 1 and 2 unlocked, the first call wears 1,
    // the next 2, and a third finds nothing newer and fails.
    AutopilotActionResult Perform() override {
        auto* service = ServicesRegistry::Get<ModuleSkinService>();
        if (!service || !ICenter::Current()) return AutopilotActionResult::Fail();
        for (const ModuleController* module : ICenter::Current()->Modules()) {
            const ModuleSkinSettings* skins = service->SkinsOf(*module);
            const ModuleSkinConfig* worn = service->ActiveSkin(*module);
            for (const auto& skin : skins ? skins->skinConfigs : std::vector<Handle<const ModuleSkinConfig>>{}) {
                if (skin && skin->index > (worn ? worn->index : 0) && service->TryApply(*skin))
                    return AutopilotActionResult::Success();
            }
        }
        return AutopilotActionResult::Fail();
    }
};
struct WearSkins : SimpleActionConfig<WearSkinsState> {};

void RegisterModuleSkins(Types& types) {
    types.Add<WearSkins>();
    types.Add<ModuleSkinConfig>();
    types.Add<ModuleSkinSettings>(30017);
    types.Add<ModuleSkinMechanicSettings>(30019);
    types.Add<ModuleSkinStatus>(30018);
    types.Add<ModuleSkinService>(30016);
}

}  // namespace dawn
