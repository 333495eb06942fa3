#pragma once

#include <array>

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/scenarios/ScenarioData.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/totems/Totem.h"

namespace dawn {

class Types;

struct TotemsSettingsComponent : SettingsComponent {
    int TotemsToUpgrade = 3;  // so many are melted into a better one
    std::vector<Handle<TotemConfig>> all;

    // Gives none for an unknown totem.
    const TotemConfig* GetTotemConfig(int32_t id) const;
    const TotemConfig* GetTotemConfig(std::string_view stringId) const;
    void Describe(Fields& fields) override;
};

struct TotemsStatusComponent : Component {
    std::vector<std::shared_ptr<TotemData>> totems;
    std::shared_ptr<TotemData> GetOrCreateData(const TotemID& id);
    void Save(SaveStream& s) override;
};

// How many totems there are of each rarity, for analytics.
using TotemCounts = std::array<int, 8>;
std::string AsJson(const TotemCounts& counts);

// The player's totems. He gets them as rewards, melts them into better ones and puts them into modules. A service of
// the account.
//
//     if (Totem* totem = totems.GetExistingTotem("SunDisc", TotemRarity::Rare)) ...
class TotemsMechanic : public EntityController {
public:
    static Found<TotemsMechanic> Get() { return ServicesRegistry::Get<TotemsMechanic>(); }

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel) override;

    int MinTotemsToUpgrade() const { return settings->TotemsToUpgrade; }
    // Whether the player has met totems, and may melt them.
    bool IsAvailable() const;
    bool IsEvolvingAvailable() const;
    bool HasTotemsToEvolve() const;

    using Totems = std::vector<Totem*>;
    // Finds a totem, also one that he never had. None for a kind that the game doesn't know.
    Totem* GetExistingTotem(const TotemID& id);
    Totem* GetExistingTotem(std::string_view stringId, TotemRarity rarity = TotemRarity::Default);
    Totem& GetExistingTotem(const TotemConfig& config, TotemRarity rarity = TotemRarity::Default);
    Totems GetExistingTotems() const;                       // those that he has
    Totems GetExistingTotemsForType(TotemType type) const;  // those that he has, had or saw
    bool HasAnyTotemsOfType(TotemType type) const;
    bool HasAnyAvailableTotemsOfType(TotemType type) const;

    void GrantTotem(const TotemConfig& config, int amount, const CurrencyAddContext& context = {});
    // Gives one totem of the next rarity. Whoever calls it takes what was melted.
    Totem* TryEvolveTotem(const Totem& totem);
    // Takes them, from the modules named first. False, changing nothing, where there are fewer.
    bool TryRemoveTotem(Totem& totem, int amount, const std::vector<Handle<ModuleController>>& releaseModules = {});
    void DebugGrantAllTotems();

    // ---- for the modules' places ----

    void OnTotemPlaced(ModuleController& module, const Totem* placed, const Totem* old) const;

    TotemCounts TotalCounts() const;
    TotemCounts UsedCounts() const;
    // Counts the places for totems in all that is built in the loaded city.
    static int TotalSlots();

private:
    Totem& AddTotem(const TotemConfig& config, TotemRarity rarity, int amount);
    static bool IsKnown(AuxiliaryTutorialType scenario, bool hasAny);

    const TotemsSettingsComponent* settings = nullptr;
    TotemsStatusComponent* status = nullptr;
    std::vector<std::unique_ptr<Totem>> totems;
};

class TotemGetMessage : public IEverywhereAnalyticsMessage {
public:
    TotemGetMessage(const TotemConfig& totem, std::string source) : totem(totem), source(std::move(source)) {}
    std::string Id() const override { return "totem_get"; }
    void FillInParameters(EventParameters& parameters) const override;
    const TotemConfig& totem;
    const std::string source;
};

// A totem was put into a module, taken out of it, or replaced.
class TotemPlacedMessage : public IEverywhereAnalyticsMessage {
public:
    TotemPlacedMessage(ModuleController& module, const Totem* totem, const Totem* oldTotem, int freeSlots)
        : module(module), totem(totem), oldTotem(oldTotem), freeSlots(freeSlots) {}
    std::string Id() const override { return "totem_placed"; }
    void FillInParameters(EventParameters& parameters) const override;
    ModuleController& module;
    const Totem* const totem;
    const Totem* const oldTotem;
    const int freeSlots;
};

class TotemUpgradedMessage : public IEverywhereAnalyticsMessage {
public:
    TotemUpgradedMessage(TotemRarity source, TotemRarity result, const Totem& totem)
        : SourceRarity(source), ResultRarity(result), totem(totem) {}
    std::string Id() const override { return "totem_evolved"; }
    void FillInParameters(EventParameters& parameters) const override;
    const TotemRarity SourceRarity, ResultRarity;
    const Totem& totem;
};

void RegisterTotems(Types& types);

}  // namespace dawn
