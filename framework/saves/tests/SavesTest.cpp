/*
 * Tests that saves tell their version and are refused by older programs, that patches run by
 * version and in order, and that references are renamed one step at a time. The fixture fills the
 * global type registry before each test and empties it afterwards. `Saved` produces real bytes,
 * which the first test reads back under other program versions.
 */
#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Components.h"
#include "framework/saves/Patches.h"
#include "framework/saves/SaveMeta.h"

namespace dawn {

#define PLACES_OF_TESTS(X) X(Module_Resource_1, 150) X(Module_Resource_2, 151) X(Module_Resource_3, 152)
MORE_NAMES(RefContext, Places, PLACES_OF_TESTS)
namespace {

// Patches are made from the assets and can't reach the fixture, so they note their names here. A
// test has to clear it before it looks.
std::string patched;

struct NotingPatch : Patch {
    void PatchGameState(GameState&) override { patched += Name() + " "; }
};

struct SavesTest : testing::Test {
    SavesTest() {
        // The registry is shared by the whole process, so what another test has left must go
        // before the types are added.
        Types::Get().Clear();
        RegisterEntities(Types::Get());
        RegisterSaves(Types::Get());
        Types::Get().Add<NotingPatch>();
    }
    ~SavesTest() override { Types::Get().Clear(); }

    // As a program of that version writes it.
    static std::string Saved(GameState& game, const char* version) {
        // This version is registered only while the bytes are made. The test then registers the
        // version that shall read them.
        VersionsController writer(version);
        Lifetime life;
        ServicesRegistry::Register(life, writer);
        return SaveMeta(DateTime(2025, 3, 7, 14, 5, 9), TimeSpan::FromHours(10)).GetBytes(game);
    }

    Frame frame;
    GameState game;
};

TEST_F(SavesTest, ASaveTellsWhatItIsAndNewerOnesAreRefused) {
    // Creates the dimension, which the loaded game must contain again.
    game.GetDimension(RealmDimension(2));
    const auto save = SaveMeta::FromCloud(Saved(game, "0.26.3"));
    EXPECT_EQ(save->SaveName(), "2025-03-07 14-05-09 v0-26-3");
    EXPECT_EQ(save->TotalTimePlayed(), TimeSpan::FromHours(10));

    Lifetime life;
    VersionsController same("0.26.3"), older("0.26.2");
    ServicesRegistry::Register(life, same);
    EXPECT_TRUE(save->ReadSaveData().gameState->GetExistingDimension(RealmDimension(2)));
    // The later registration takes the place of `same`, although both are still alive. The reading
    // program is now 2602 and the save 2603, so it is refused.
    ServicesRegistry::Register(life, older);
    const auto refused = save->ReadSaveData();
    ASSERT_TRUE(refused.error);
    EXPECT_EQ(refused.error->code, ProjectErrors::IncompatibleSave);
    EXPECT_EQ(refused.error->message, "Current v2602; Save v2603");
}

TEST_F(SavesTest, OldSavesAreRepairedInOrder) {
    Assets::Get().AddText("patches.json5", R"({ labels: ["Unique"],
        NotingPatch: { Old: { patchVersion: 2500 }, New: { patchVersion: 2700 }, Same: { patchVersion: 2603 },
            Always: {} },
        PatchesConfig: { Patches: { patches: ["Old", "Always", "Same", "New"] } } })");
    patched.clear();
    // From version 2603, `Old` (2500) and `Same` (2603) are left out, as a patch must be newer
    // than the save. `New` (2700) runs, and so does `Always`, which names no version. They keep
    // the order of the list.
    PatchGameState(game, 2603);
    EXPECT_EQ(patched, "Always New ");
}

TEST_F(SavesTest, AReferenceTakesOneStepOnly) {
    Assets::Get().AddText("city.json5", R"({ EntityBuilder: { City: {} } })");
    Dimension& dimension = game.GetDimension(RealmDimension(0));
    Entity& city = *dimension.CreateEntity(Assets::Get().Find<EntityBuilder>("City"));
    AddRef(city, &city, Places::Module_Resource_1);
    AddRef(city, &city, Places::Module_Resource_2);
    // The pairs form a chain, 1 to 2 and 2 to 3. Applied one after the other to all references,
    // they would carry the first one on to 3; it has to stop at 2.
    UpdateRefContext(dimension, city.BlueprintId(),
                     {{Places::Module_Resource_1, Places::Module_Resource_2},
                      {Places::Module_Resource_2, Places::Module_Resource_3}});
    const auto& references = city.GetInstanceComponent<ReferencesComponent>()->references;
    EXPECT_EQ(references[0].context, Places::Module_Resource_2);
    EXPECT_EQ(references[1].context, Places::Module_Resource_3);
}

}  // namespace
}  // namespace dawn
