/*
 * Changes a loaded GameState in place through three patches, each with its own PatchGameState. Two
 * of them derive from CompletedTutorialsPatch and let it do its work before their own. Player-wide
 * state is found in the General dimension through the first entity of a type, while each city has
 * a dimension of its own that may not exist. Whatever a save lacks is skipped, so a patch does as
 * much as the save allows. The values that vary are fields filled in through Describe.
 */
#include "engine/base/Types.h"
#include "framework/core/TypeAlias.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/CenterController.h"
#include "game/events/BaseEventController.h"
#include "game/events/Leaderboard.h"
#include "game/modes/EventsMode.h"
#include "game/patches/TutorialPatch.h"
#include "game/quests/QuestsStatus.h"

// Repairs for saves from before there were raids. Content lists them in its PatchesConfig.
namespace dawn {

namespace {

// Looks only at the first entity of that type and gives null when there is none, so callers must
// test the result.
template <class T>
T* StatusOf(Dimension& dimension, TypeAlias kind) {
    const auto entities = dimension.GetEntitiesByType(kind);
    return entities.empty() ? nullptr : entities[0]->GetInstanceComponent<T>();
}

// One hall of that city has become its oil well.
class RaidPatch : public Patch {
public:
    // Counts from 0, like the indexes of `centers` that CleanCities passes to RealmDimension: 10
    // is the eleventh city.
    int oilModuleCenterIndex = 10;
    AssetId oilModuleBlueprint;

    void PatchGameState(GameState& game) override {
        // A city without a dimension has nothing to replace, and the patch then does nothing.
        if (Dimension* city = game.GetExistingDimension(RealmDimension(oilModuleCenterIndex)))
            SubstituteOilModuleMainController(*city, oilModuleBlueprint);
    }
    void Describe(Fields& fields) override {
        Patch::Describe(fields);
        FIELDS(oilModuleCenterIndex, oilModuleBlueprint);
    }
};

// Who is past the third city need not be shown what raids are.
class SoftPatch : public CompletedTutorialsPatch {
public:
    std::vector<AuxiliaryTutorialType> raidTutorials;

    void PatchGameState(GameState& game) override {
        CompletedTutorialsPatch::PatchGameState(game);
        const auto* cities = StatusOf<VirodaStatus>(game.GetDimension(DimensionName::General), TypeNamed("VirodaMode"));
        // With index 1 the tutorials stay as they are, with 2 they are completed. Without a saved
        // city status nothing is completed either.
        if (cities && cities->lastUnlockedCenterIndex > 1) Complete(game, raidTutorials);
    }
    void Describe(Fields& fields) override {
        CompletedTutorialsPatch::Describe(fields);
        FIELDS(raidTutorials);
    }
};

// Raids take three heroes. Cities that are done keep nothing that is of no use, and old events no rivals.
class RaidsPatch : public CompletedTutorialsPatch {
public:
    std::vector<CardID> giftHeroes;

    void PatchGameState(GameState& game) override {
        CompletedTutorialsPatch::PatchGameState(game);
        Dimension& general = game.GetDimension(DimensionName::General);
        if (auto* heroes = StatusOf<CharacterCardCollectionStatus>(general, TypeNamed("GameInstance"))) {
            for (CardID id : giftHeroes) {
                const auto hero = heroes->GetData(id);
                // Star level 0 marks a hero the player does not have yet. Such a hero gets star 1
                // and level 1; one with 3 stars keeps both values, and a second run changes
                // nothing.
                if (hero->starLevel == 0) hero->starLevel = hero->level = 1;
            }
        }
        CleanCities(game, general);
        CleanEvents(general);
    }
    void Describe(Fields& fields) override {
        CompletedTutorialsPatch::Describe(fields);
        FIELDS(giftHeroes);
    }

private:
    // Goes through the cities by their index in `centers`, which also names their dimension. The
    // city entity and its CenterStatus stay, so `completed` can still be read later; modules,
    // survivors, references and quests go.
    static void CleanCities(GameState& game, Dimension& general) {
        const auto modes = general.GetEntitiesByType(TypeNamed("VirodaMode"));
        const auto* settings = modes.empty() ? nullptr : modes[0]->GetStaticComponent<VirodaSettings>();
        // Without the mode entity `settings` is null, and the loop ends before its first step.
        for (size_t i = 0; settings && i < settings->centers.size(); ++i) {
            Dimension* dimension = game.GetExistingDimension(RealmDimension(static_cast<int>(i)));
            Entity* city = dimension ? dimension->GetEntityByBlueprint(settings->centers[i]) : nullptr;
            const auto* status = city ? city->GetInstanceComponent<CenterStatus>() : nullptr;
            // A city that was never created, or is still being played, must keep everything.
            if (!status || !status->completed) continue;
            if (const auto* modules = city->GetStaticComponent<CenterModulesSettings>()) {
                for (const auto& [place, info] : modules->modules) {
                    if (Entity* module = dimension->GetEntityByBlueprint(info.config))
                        dimension->DestroyEntity(*module);
                }
            }
            if (auto* references = city->GetInstanceComponent<ReferencesComponent>()) references->references.clear();
            for (Entity* survivor : dimension->GetEntitiesByType(TypeNamed("VirodaAgentController")))
                dimension->DestroyEntity(*survivor);
            if (auto* quests = city->GetInstanceComponent<QuestsStatus>()) quests->Wipe();
        }
    }

    static void CleanEvents(Dimension& general) {
        const auto modes = general.GetEntitiesByType(TypeNamed("EventsMode"));
        const auto* settings = modes.empty() ? nullptr : modes[0]->GetStaticComponent<EventsSettings>();
        if (!settings || !settings->events) return;
        for (const auto& [id, blueprint] : settings->events->events) {
            Entity* event = general.GetEntityByBlueprint(blueprint);
            const auto* status = event ? event->GetInstanceComponent<EventInstanceComponent>() : nullptr;
            auto* rivals = event ? event->GetInstanceComponent<LeaderboardStatus>() : nullptr;
            // Every state other than Active counts here. The component is reset to its defaults
            // and stays on the event.
            if (status && status->eventStatus != EventStatus::Active && rivals) *rivals = {};
        }
    }
};

}  // namespace

// The patch classes are in an unnamed namespace, so this is how code elsewhere gets at them.
void RegisterRaidPatches(Types& types) {
    types.Add<RaidPatch>();
    types.Add<SoftPatch>();
    types.Add<RaidsPatch>();
}

}  // namespace dawn
