/*
 * Runs patches the way a game does: content is added as text, a small GameState is built by hand,
 * and PatchGameState gets it together with the version of the save. The fixture registers the
 * types that content and patches look up by name. Each test then checks what has changed and also
 * what must have stayed the same.
 */
#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/core/TypeAlias.h"
#include "framework/entities/Components.h"
#include "framework/saves/Patches.h"
#include "game/modules/Places.h"
#include "game/modules/TemporaryEffects.h"
#include "game/survivors/Needs.h"

namespace dawn {

// Declared by hand, so it must keep the same signature and namespace as the definition in
// GamePatches.cpp, or the test will not link.
void RegisterPatches(Types& types);

// Classes of which patches know only the name.
template <int>
struct Named : Object {};

struct GamePatchesTest : testing::Test {
    Frame frame;
    Types& types = Types::Get();

    GamePatchesTest() {
        // The registry is shared by the whole process. It is emptied here and again in the
        // destructor, so that no test sees the types of another.
        types.Clear();
        RegisterEntities(types);
        RegisterSaves(types);
        RegisterPatches(types);
        types.Add<AgentStatus>(21037);
        // The template argument only makes each a different C++ type; the text is what TypeNamed
        // finds.
        types.Add<Named<0>>(21028, "ProductionModuleController");
        types.Add<Named<1>>(30042, "OilModuleController");
        types.Add<Named<2>>(30028, "WaterModuleController");
        types.Add<Named<3>>(21034, "VirodaAgentController");
        types.Add<Named<4>>(21014, "CenterController");
    }
    ~GamePatchesTest() override { types.Clear(); }
};

TEST_F(GamePatchesTest, AHallBecomesAnOilWellAndItsWorkersLookForAnotherJob) {
    Assets::Get().AddText("old city.json5", R"({
        labels: ["Unique"],
        EntityBuilder: { City: {}, Hall: { components: [{ class: "TypeComponent",
            alias: "ProductionModuleController" }] } },
        RoguePatch: { Oil: { entries: [{ cityNumber: 2, cityConfig: "City", previousModuleConfig: "Hall",
            refContextSubstitutions: [{ previousContext: "Module_Resource_3", newContext: "Module_Oil" }] }] } },
        PatchesConfig: { Patches: { patches: ["Oil"] } },
    })");
    GameState game;
    // This is the city that the entry calls cityNumber 2, since dimensions count from 0.
    Dimension& city = game.GetDimension(RealmDimension(1));
    const auto make = [&](const char* blueprint) -> Entity& {
        return *city.CreateEntity(Assets::Get().Find<EntityBuilder>(blueprint));
    };
    Entity &center = make("City"), &hall = make("Hall");
    AddRef(center, &hall, Places::Module_Resource_3);
    const auto hire = [&](RefContext work) -> AgentStatus& {
        auto survivor = std::make_shared<Entity>();
        survivor->AddInstanceComponent(std::make_shared<TypeComponent>(TypeNamed("VirodaAgentController")));
        auto& status = survivor->AddInstanceComponent<AgentStatus>();
        status.workRefContext = work;
        city.AddEntity(survivor);
        // The reference outlives the local pointer because the city holds the survivor from now
        // on.
        return status;
    };
    AgentStatus &worker = hire(Places::Module_Resource_3), &cook = hire(Places::Module_Food);

    PatchGameState(game, 2603);
    EXPECT_EQ(hall.Type(), TypeNamed("OilModuleController"));
    EXPECT_EQ(center.GetInstanceComponent<ReferencesComponent>()->references[0].context, Places::Module_Oil);
    EXPECT_EQ(worker.workRefContext, RefContext::None);
    // The cook works in a hall that the entry does not mention, and must keep the job.
    EXPECT_EQ(cook.workRefContext, Places::Module_Food);
    // Looking for cities must not create them: the first one was absent before the patch and still
    // is.
    EXPECT_EQ(game.GetExistingDimension(RealmDimension(0)), nullptr);
}

TEST_F(GamePatchesTest, WaterAndOilAreNoLongerCountedAmongTheResources) {
    types.Add<CenterTemporaryEffectsStatus>(21119);
    Assets::Get().AddText("old resources.json5", R"({
        labels: ["Unique"], ArppuPatch: { Arppu: { patchVersion: 1900 } },
            PatchesConfig: { Patches: { patches: ["Arppu"] } },
    })");
    // Puts everything into city 0, because the patch counts cities from there and stops at the
    // first one missing.
    const auto make = [](GameState& game, TypeAlias kind) -> Entity& {
        auto entity = std::make_shared<Entity>();
        entity->AddInstanceComponent(std::make_shared<TypeComponent>(kind));
        game.GetDimension(RealmDimension(0)).AddEntity(entity);
        return *entity;
    };
    // Tries both sides of patchVersion 1900. A save of 1899 is patched: Module_Resource_4 becomes
    // Module_Oil, and 160 becomes 158. A save of 1900 keeps both values.
    for (const auto& [version, oil, hall] :
         {std::tuple{1899, Places::Module_Oil, 158}, {1900, Places::Module_Resource_4, 160}}) {
        GameState game;
        Entity &center = make(game, TypeNamed("CenterController")),
               &survivor = make(game, TypeNamed("VirodaAgentController"));
        center.AddInstanceComponent<CenterTemporaryEffectsStatus>().effects.push_back(
            {.module = Places::Module_Resource_4});
        survivor.AddInstanceComponent<AgentStatus>().workRefContext = static_cast<RefContext>(160);
        AddRef(center, &survivor, Places::Module_Resource_4);
        PatchGameState(game, version);
        EXPECT_EQ(center.GetInstanceComponent<CenterTemporaryEffectsStatus>()->effects[0].module, oil) << version;
        EXPECT_EQ(center.GetInstanceComponent<ReferencesComponent>()->references[0].context, oil) << version;
        EXPECT_EQ(static_cast<int>(survivor.GetInstanceComponent<AgentStatus>()->workRefContext), hall) << version;
    }
}

}  // namespace dawn
