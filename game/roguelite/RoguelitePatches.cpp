/*
 * Edits a GameState: two patches create an entity from their info, and three reset parts of an
 * existing run. The latter share RunPatch, whose static helpers take the run as a pointer and do
 * nothing, or return null, when it or the component they need is missing. What to create and which
 * blueprints to look for comes from the fields that each Describe lists.
 */
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityBuilder.h"
#include "game/modes/VirodaMode.h"
#include "game/offers/Offers.h"
#include "game/patches/TutorialPatch.h"
#include "game/roguelite/RogueliteEvent.h"

// Repairs of what older versions saved of timed events.
namespace dawn {

namespace {

Entity* Create(GameState& game, const EntityCreationInfo& info) {
    return game.GetDimension(info.dimensionName).CreateEntity(info.config.Get());
}

// Adds an event that the save doesn't know yet.
class EventPatch : public CompletedTutorialsPatch {
public:
    EntityCreationInfo info;
    void PatchGameState(GameState& game) override {
        Create(game, info);
        CompletedTutorialsPatch::PatchGameState(game);
    }
    void Describe(Fields& fields) override {
        CompletedTutorialsPatch::Describe(fields);
        FIELDS(info);
    }
};

// Adds the run, with which offers moved from the cities to the account.
class RoguelitePatch : public Patch {
public:
    EntityCreationInfo info;
    AssetId virodaConfig;
    void PatchGameState(GameState& game) override {
        Create(game, info);
        Entity* mode = game.GetDimension(DimensionName::General).GetEntityByBlueprint(virodaConfig);
        const auto* cities = mode ? mode->GetStaticComponent<VirodaSettings>() : nullptr;
        // The event has been created by now; without the mode or its settings, only the moving of
        // offers is left out.
        if (!cities) return;
        auto& offers = mode->GetOrAddComponent<LimitedOffersStatus>().limitedOfferStatuses;
        for (size_t i = 0; i < cities->centers.size(); ++i) {
            // A city's index in the settings also selects its dimension. The first city that isn't
            // there ends the search, so those after it are not looked at.
            Dimension* dimension = game.GetExistingDimension(RealmDimension(static_cast<int>(i)));
            Entity* city = dimension ? dimension->GetEntityByBlueprint(cities->centers[i]) : nullptr;
            if (!city) break;
            auto* own = city->GetInstanceComponent<LimitedOffersStatus>();
            // The exchange empties the city's list, so no offer stays in both places. Offers that
            // had not started are dropped on the way.
            for (const auto& offer : own ? std::exchange(own->limitedOfferStatuses, {})
                                         : std::vector<std::shared_ptr<LimitedOfferStatus>>()) {
                if (offer->started) offers.push_back(offer);
            }
        }
    }
    void Describe(Fields& fields) override {
        Patch::Describe(fields);
        FIELDS(info, virodaConfig);
    }
};

// ---- the run began anew with some versions ----

class RunPatch : public CompletedTutorialsPatch {
public:
    AssetId rogueliteEventConfig;
    void Describe(Fields& fields) override {
        CompletedTutorialsPatch::Describe(fields);
        FIELDS(rogueliteEventConfig);
    }

protected:
    Entity* RunIn(GameState& game) const {
        return game.GetDimension(DimensionName::General).GetEntityByBlueprint(rogueliteEventConfig);
    }
    static void ResetDifficulties(Entity* run) {
        if (auto* status = run ? run->GetInstanceComponent<RogueliteDifficultyStatus>() : nullptr) status->Reset();
    }
    // Pays back what technologies have cost.
    template <class CostOf>
    static void RefundTechnologies(Entity* run, CostOf costOf) {
        auto* status = run ? run->GetInstanceComponent<RogueliteTechnologiesStatus>() : nullptr;
        if (!status) return;
        BigNumber total = 0;
        for (const auto& technology : status->technologies) {
            // A technology at level n has paid the costs of levels 0 to n - 1: level 3 with costs
            // 10, 20 and 40 gives back 70.
            for (int level = 0; level < technology->level; ++level) total += costOf(technology->type, level);
            technology->level = 0;
        }
        // Only notes the sum, replacing any earlier one. As the levels are zero by now, a second
        // call would overwrite it with 0.
        status->restoreSkillCurrency = total;
    }
    static RogueliteFinalReward* RewardOf(Entity* run) {
        auto* status = run ? run->GetInstanceComponent<RogueliteFinalRewardStatus>() : nullptr;
        return status ? status->reward.get() : nullptr;
    }
};

// Resets difficulties and the final reward's difficulty, and prices the refund by the run's own
// technology settings, unlike WinterShardsPatch, which carries its own price list.
class RogueMassPatch : public RunPatch {
public:
    void PatchGameState(GameState& game) override {
        Entity* run = RunIn(game);
        if (auto* status = run ? run->GetInstanceComponent<RogueliteEventStatus>() : nullptr)
            status->needTryResetActiveState = true;
        if (RogueliteFinalReward* reward = RewardOf(run)) reward->difficultyNumber = 0;
        ResetDifficulties(run);
        const auto* settings = run ? run->GetStaticComponent<RogueliteTechnologiesSettings>() : nullptr;
        RefundTechnologies(run, [settings](TechnologyType type, int level) {
            for (const auto& config :
                 settings ? settings->technologyConfigs : std::vector<Handle<const TechnologyConfig>>()) {
                if (config && config->type == type) return config->GetCost(level);
            }
            // A technology without a config refunds nothing, though its level is still set to
            // zero.
            return BigNumber::Zero;
        });
    }
};

class RogueTGDPatch : public RunPatch {
public:
    void PatchGameState(GameState& game) override {
        CompletedTutorialsPatch::PatchGameState(game);
        ResetDifficulties(RunIn(game));
    }
};

// What technologies cost in the versions before.
struct OldTechnology {
    TechnologyType type{};
    std::vector<BigNumber> costs;  // by level; the last one holds for all further ones
    void Describe(Fields& fields) {
        FIELDS(type);
        // At least one cost is needed, or costs.size() - 1 would wrap around in WinterShardsPatch.
        FIELD(costs, AtLeast(1));
    }
};
class WinterShardsPatch : public RunPatch {
public:
    std::vector<OldTechnology> oldTechnologySettings;
    void PatchGameState(GameState& game) override {
        Entity* run = RunIn(game);
        // Must come before the technologies are cleared below, since it reads their levels.
        RefundTechnologies(run, [this](TechnologyType type, int level) {
            const auto old = std::ranges::find(oldTechnologySettings, type, &OldTechnology::type);
            // With costs 5 and 8, a technology at level 4 gets back 5 + 8 + 8 + 8 = 29. Types that
            // are not in the list give zero.
            return old == oldTechnologySettings.end()
                       ? BigNumber::Zero
                       : old->costs[std::min(static_cast<size_t>(level), old->costs.size() - 1)];
        });
        if (auto* status = run ? run->GetInstanceComponent<RogueliteTechnologiesStatus>() : nullptr)
            status->technologies.clear();
        if (RogueliteFinalReward* reward = RewardOf(run)) reward->spinnerCount = 0;
        for (Entity* mode : game.GetDimension(DimensionName::General).GetEntitiesByType(TypeNamed("VirodaMode"))) {
            // The inherited patch runs once at most, and only if some mode has got to center index
            // 2 or further; the return ends the loop at the first such mode.
            const auto* cities = mode->GetInstanceComponent<VirodaStatus>();
            if (cities && cities->lastUnlockedCenterIndex > 1) return CompletedTutorialsPatch::PatchGameState(game);
        }
    }
    void Describe(Fields& fields) override {
        RunPatch::Describe(fields);
        fields.Add("OldTechnologySettings", oldTechnologySettings);
    }
};

}  // namespace

void RegisterRoguelitePatches(Types& types) {
    types.Add<EventPatch>();
    types.Add<RoguelitePatch>();
    types.Add<RogueMassPatch>();
    types.Add<RogueTGDPatch>();
    types.Add<WinterShardsPatch>();
}

}  // namespace dawn
