/*
 * Checks that a source gives objects in the right place and takes them back as their kind demands:
 * made ones are destroyed, pooled ones are kept for the next request, and those of the scene are
 * switched on and off. Components found through a source follow the same path. The Chest takes a
 * frame to load, and the tests use that gap to cancel a request or to destroy the parent it was
 * meant for.
 */
#include "framework/assets/GameObjectSource.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "framework/assets/LoadedParts.h"

namespace dawn {

// Notes where its object stood on waking, which shows whether the object was placed before it woke
// or moved afterwards.
class Lid : public Behaviour {
public:
    Vector3 wokeAt;

protected:
    void OnWake() override { wokeAt = Owner().Position(); }
};

struct ChestSettings : Asset {
    void Describe(Fields& fields) override { FIELDS(model, lid); }
    GameObjectSource model;
    ComponentSource<Lid> lid;
};

class GameObjectSourceTest : public testing::Test {
protected:
    GameObjectSourceTest() {
        Types::Get().Clear();
        RegisterTemplates(Types::Get());
        Types::Get().Add<Lid>();
        Types::Get().Add<ChestSettings>();
        Assets::Get().AddText("chests", R"({
            Template: { Chest: { position: [1, 0, 0], with: ["Lid"] }, Bag: {}, Coin: { pooled: true } },
            ChestSettings: { Gold: { model: "Chest", lid: "Chest" }, Bad: { model: "Box" } },
        })");
        Loads::Get().Script("Chest", {.frames = 1});
    }
    ~GameObjectSourceTest() override { Types::Get().Clear(); }

    static GameObjectSource Source(const char* name) { return GameObjectSource(AssetReference{name}); }

    Frame frame;
    World world;
    SceneObject& table = SceneObject::Create("Table");
};

TEST_F(GameObjectSourceTest, GivesAndTakesBackByItsKind) {
    EXPECT_EQ(GameObjectSource().GetGameObjectSync(&table), nullptr);

    Handle<SceneObject> bag = Source("Bag").GetGameObjectSync(&table);
    EXPECT_EQ(bag->Parent(), &table);
    Source("Bag").Release(bag.Get());
    EXPECT_FALSE(bag);

    Handle<SceneObject> coin = Source("Coin").GetGameObjectSync(&table);
    Source("Coin").Release(coin.Get());
    // The released coin comes back from the pool, so it is the same object and not merely an equal
    // one.
    EXPECT_EQ(Source("Coin").GetGameObjectSync(&table), coin.Get());

    SceneObject& lamp = SceneObject::Create("Lamp");
    lamp.SetActive(false);
    const GameObjectSource existing(lamp);
    // An object of the scene is given as itself, without a copy.
    EXPECT_EQ(existing.GetGameObjectSync(&table), &lamp);
    EXPECT_TRUE(lamp.IsActive());
    existing.Release(&lamp);
    EXPECT_FALSE(lamp.IsActive());
    existing.Release(nullptr);
}

TEST_F(GameObjectSourceTest, ObjectsWakeInTheirPlace) {
    const auto& lid = Assets::Get().Find<ChestSettings>("Gold")->lid;
    table.SetPosition({0, 5, 0});
    // A place given here is taken as it is, although the table stands at height 5. Without one,
    // the template's position counts from the parent: (1, 0, 0) on a table at (0, 5, 0) makes (1,
    // 5, 0).
    Task<Handle<Lid>> placed = lid.GetComponentAsync(InstantiationInfo{.position = {0, 0, 9}, .root = &table});
    Task<Handle<Lid>> below = lid.GetComponentAsync(&table);
    EXPECT_FALSE(placed.IsDone());
    frame.Run(0.01);
    frame.Run(0.01);
    EXPECT_EQ(placed.Result()->wokeAt, (Vector3{0, 0, 9}));
    EXPECT_EQ(below.Result()->wokeAt, (Vector3{1, 5, 0}));

    Handle<Lid> made = below.Result();
    lid.Release(made.Get());
    EXPECT_FALSE(made);
    EXPECT_TRUE(lid.GetComponentAsync(&table).IsDone()) << "the other chest keeps the template loaded";
    EXPECT_THROW(ComponentSource<Lid>(AssetReference{"Bag"}).GetComponentSync(&table), InvalidOperation);
    // One is `placed`, the other came from the request that was done at once. The Bag without a
    // Lid was not left behind.
    EXPECT_EQ(table.ChildCount(), 2u);
}

TEST_F(GameObjectSourceTest, NothingAppearsForThoseWhoAreGone) {
    Lifetime showing;
    Task<Handle<SceneObject>> cancelled = Source("Chest").GetGameObjectAsync(&table, showing);
    // The shelf is destroyed while the Chest still loads. This request then ends with null,
    // whereas the cancelled one throws.
    Task<Handle<SceneObject>> orphaned = Source("Chest").GetGameObjectAsync(&SceneObject::Create("Shelf", &table));
    showing.End();
    Destroy(table.FindChild("Shelf"));
    frame.Run(0.01);
    frame.Run(0.01);
    EXPECT_THROW((void)cancelled.Result(), Cancelled);
    EXPECT_EQ(orphaned.Result(), nullptr);
    // The table is the one root, so neither Chest ended up at the top of the scene.
    EXPECT_EQ(world.CurrentScene().Roots().size(), 1u);
    EXPECT_EQ(Assets::Get().Check(), std::vector<std::string>{"chests: line 3: Bad.model: there is no \"Box\""});
}

TEST_F(GameObjectSourceTest, APlaceHasItsThingWhileItIsThere) {
    const auto pass = [this](int frames) {
        for (int i = 0; i < frames; ++i) frame.Run(0.1);
        return table.ChildCount();
    };
    table.Add<LoadedTemplate>([](LoadedTemplate& loaded) {
        loaded.source = Source("Chest");
        loaded.delay = 1;
    });
    // Eight frames of 0.1 are 0.8 seconds, short of the delay of 1. Switching off and on drops
    // them, so eight more still show nothing; the last five reach 1.3 seconds, enough for the
    // delay and the one frame of loading.
    EXPECT_EQ(pass(8), 0u);
    table.SetActive(false);
    table.SetActive(true);
    EXPECT_EQ(pass(8), 0u) << "the time begins anew";
    EXPECT_EQ(pass(5), 1u);
    table.SetActive(false);
    EXPECT_EQ(pass(1), 0u);
}

}  // namespace dawn
