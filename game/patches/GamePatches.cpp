/*
 * Mends a loaded GameState in place, so that its cities, workers, quests and scenarios fit the
 * present rules. Content fills the fields of a patch through Describe, and PatchGameState then
 * does the whole work in one call. Patches built on CompletedTutorialsPatch also run its part,
 * before or after their own, which marks the listed tutorials in the General dimension. They share
 * no state: each looks up the cities, entities and components it needs, and passes over what the
 * save lacks.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/EntityBuilder.h"
#include "game/city/CenterSettings.h"
#include "game/events/FtueEvent.h"
#include "game/modules/ModulePlaces.h"
#include "game/patches/TutorialPatch.h"
#include "game/quests/QuestsController.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/survivors/Needs.h"

// Repairs for saves of the game's first versions. Content lists them in its PatchesConfig.
namespace dawn {

namespace {

// These add nothing to their base. Each is a type of its own so that content can write its class
// name and give it its own completedTutorials.
class BalancePatch : public CompletedTutorialsPatch {};
class CleasterPatch : public CompletedTutorialsPatch {};
class ConversionPatch : public CompletedTutorialsPatch {};
class DriftersPatch : public CompletedTutorialsPatch {};
class FtuePatch : public CompletedTutorialsPatch {};
class HappyBossPatch : public CompletedTutorialsPatch {};
class MoonClansPatch : public CompletedTutorialsPatch {};

// All cities that the save has.
std::vector<Dimension*> Cities(GameState& game) {
    // The size of the list is also the number of the next city to ask for. With cities 0 and 1 in
    // the save, the question for 2 returns null and ends the loop. The numbers must therefore have
    // no gap; with no city 0 the list is empty.
    std::vector<Dimension*> cities;
    while (Dimension* city = game.GetExistingDimension(RealmDimension(static_cast<int>(cities.size()))))
        cities.push_back(city);
    return cities;
}

struct RealmEntry {
    // Counts from 1, while dimensions count from 0: PatchGameState turns 2 into RealmDimension(1).
    int cityNumber = 1;
    AssetId cityConfig, previousModuleConfig;
    std::vector<RefContextSubstitution> refContextSubstitutions;

    void Describe(Fields& fields) { FIELDS(cityNumber, cityConfig, previousModuleConfig, refContextSubstitutions); }
};

// The hall is another one now: whoever worked there looks for a new job.
void RemoveWorkers(Dimension& city, const std::vector<RefContextSubstitution>& halls) {
    for (Entity* survivor : city.GetEntitiesByType(TypeNamed("VirodaAgentController"))) {
        auto* status = survivor->GetInstanceComponent<AgentStatus>();
        if (!status || status->workRefContext == RefContext::None) continue;
        for (const RefContextSubstitution& hall : halls) {
            // Both contexts of the hall count, so it does not matter whether the worker's status
            // still holds the previous one or already the new one. Work in other halls is kept.
            if (status->workRefContext != hall.previousContext && status->workRefContext != hall.newContext) continue;
            status->workRefContext = RefContext::None;
            break;
        }
    }
}

// One of the halls of old cities becomes their oil well.
class RoguePatch : public CompletedTutorialsPatch {
public:
    std::vector<RealmEntry> entries;

    void PatchGameState(GameState& game) override {
        for (const RealmEntry& entry : entries) {
            Dimension* city = game.GetExistingDimension(RealmDimension(entry.cityNumber - 1));
            // A save without this city only skips the entry. The loop goes on, and the tutorials
            // are still completed after it.
            if (!city) continue;
            SubstituteOilModuleMainController(*city, entry.previousModuleConfig);
            UpdateRefContext(*city, entry.cityConfig, entry.refContextSubstitutions);
            RemoveWorkers(*city, entry.refContextSubstitutions);
        }
        CompletedTutorialsPatch::PatchGameState(game);
    }
    void Describe(Fields& fields) override {
        CompletedTutorialsPatch::Describe(fields);
        FIELDS(entries);
    }
};
class BenzinPatch : public RoguePatch {};

// Games used to forget which scenarios their cities had come with. These they had then.
class BroughtScenariosPatch : public Patch {
public:
    std::vector<AssetId> scenarios;

    void PatchGameState(GameState& game) override {
        for (Entity* tutorial : game.GetDimension(DimensionName::General).GetEntitiesByType(TypeNamed("Tutorial")))
            tutorial->GetOrAddComponent<TutorialStatusComponent>().Bring(scenarios);
    }
    void Describe(Fields& fields) override {
        Patch::Describe(fields);
        FIELDS(scenarios);
    }
};

// The first hall that makes water is a well now.
class WasserPatch : public CompletedTutorialsPatch {
public:
    void PatchGameState(GameState& game) override {
        for (Dimension* city : Cities(game)) {
            for (Entity* hall : city->GetEntitiesByType(TypeNamed("ProductionModuleController"))) {
                if (!hall->Blueprint() || hall->Blueprint()->Name().find("Water") == std::string::npos) continue;
                if (auto* type = hall->GetInstanceComponent<TypeComponent>())
                    type->alias = TypeNamed("WaterModuleController");
                // The search ends with the first match in each city, so further halls with "Water"
                // in their names stay as they are.
                break;
            }
        }
        CompletedTutorialsPatch::PatchGameState(game);
    }
};

// Water and oil are no longer counted among the resources of a city.
class ArppuPatch : public Patch {
public:
    void PatchGameState(GameState& game) override {
        for (Dimension* city : Cities(game)) {
            const auto centers = city->GetEntitiesByType(TypeNamed("CenterController"));
            for (Entity* center : centers) Fix(*center);
            for (Entity* survivor : city->GetEntitiesByType(TypeNamed("VirodaAgentController"))) Fix(*survivor);
            // Only the first center's references are shifted. The list must be checked for being
            // empty before centers[0] is read.
            auto* references = centers.empty() ? nullptr : centers[0]->GetInstanceComponent<ReferencesComponent>();
            if (!references) continue;
            for (EntityReference& reference : references->references)
                reference.context = FixedAfterWaterOilShift(reference.context);
        }
    }

private:
    static void Fix(Entity& entity) {
        // Components that hold shifted contexts implement IFixWaterOilShift and correct
        // themselves; for the others the cast gives null. A new component of that kind needs no
        // change here.
        for (const auto& component : entity.Components()) {
            if (auto* old = dynamic_cast<IFixWaterOilShift*>(component.get())) old->FixWaterOil();
        }
    }
};

// Who was in the second city when the first event came need not catch up on it.
class PaywallPatch : public CompletedTutorialsPatch {
public:
    AssetId brokenC2Scenario, ftueEventCenter;

    void PatchGameState(GameState& game) override {
        // Comes first because the method returns early without a second city, and the tutorials
        // are to be completed even then.
        CompletedTutorialsPatch::PatchGameState(game);
        Dimension* city = game.GetExistingDimension(RealmDimension(1));
        if (!city) return;
        if (Entity* scenario = city->GetEntityByBlueprint(brokenC2Scenario)) city->DestroyEntity(*scenario);
        if (Entity* center = city->GetEntityByBlueprint(ftueEventCenter))
            center->GetOrAddComponent<CenterFtueEventStatus>().completed = true;
    }
    void Describe(Fields& fields) override {
        CompletedTutorialsPatch::Describe(fields);
        FIELDS(brokenC2Scenario, ftueEventCenter);
    }
};

// Completed cities used to forget that their quests were paid, and only kept that they had been done.
class PaidQuestsPatch : public Patch {
public:
    void PatchGameState(GameState& game) override {
        for (Dimension* city : Cities(game)) {
            for (Entity* center : city->GetEntitiesByType(TypeNamed("CenterController"))) {
                const auto* state = center->GetInstanceComponent<CenterStatus>();
                const auto* settings = center->GetStaticComponent<QuestsSettings>();
                auto* status = center->GetInstanceComponent<QuestsStatus>();
                if (!state || !state->completed || !settings || !status) continue;
                for (const auto& list : settings->lists) Fix(*list, *status);
            }
        }
    }

private:
    static void Fix(const QuestList& list, QuestsStatus& status) {
        for (const auto& info : list.quests) {
            if (!info || !info->reward.OutlivesCity()) continue;
            const QuestID id{info->Id(), 0};
            // Who quit before he had left the city was not paid for its surprises. They are still there.
            const bool isOwed =
                list.hidden && (info->OutlivesCity() || status.GetValue(id).value_or(0) >= info->requiredValue);
            // Take a hidden quest that does not outlive its city, was done once and has
            // requiredValue 5. With progress 5 it is still owed and stays open; with 3, or no
            // value at all, it is completed. In a list that is not hidden, having been done is
            // enough.
            if (status.WasEverDone(id) && !status.IsCompleted(id) && !isOwed) status.Complete(id);
        }
    }
};

}  // namespace

// The patch classes are local to this source file, so they can be registered nowhere else. A new
// patch needs its own line here.
void RegisterPatches(Types& types) {
    types.Add<ArppuPatch>();
    types.Add<BalancePatch>();
    types.Add<BenzinPatch>();
    types.Add<BroughtScenariosPatch>();
    types.Add<CleasterPatch>();
    types.Add<ConversionPatch>();
    types.Add<DriftersPatch>();
    types.Add<FtuePatch>();
    types.Add<HappyBossPatch>();
    types.Add<MoonClansPatch>();
    types.Add<PaidQuestsPatch>();
    types.Add<PaywallPatch>();
    types.Add<RoguePatch>();
    types.Add<WasserPatch>();
}

}  // namespace dawn
