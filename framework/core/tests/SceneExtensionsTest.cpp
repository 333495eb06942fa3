/*
 * Exercises the helpers that work on a tree of scene objects: searches, single managers, objects
 * that outlast a scene, delayed calls, requests passed up to a handler, and fields carried as
 * JSON. The fixture builds house, living room and chair, each below the one before, and tests hang
 * small behaviours on them. What depends on time happens in frame.Run.
 */
#include "framework/core/SceneExtensions.h"

#include <gtest/gtest.h>

#include "engine/base/Errors.h"
#include "engine/base/Fields.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"
#include "framework/core/JsonSerializableBehaviour.h"

namespace dawn {

struct Mark : Behaviour {};
struct Fence : Behaviour {};

struct Door : Behaviour, IJsonEngineComponent {
    std::string Id() const override { return "Door"; }
    void Describe(Fields& fields) override { FIELDS(isOpen, width); }
    bool isOpen = false;
    int width = 1;
};
struct Lamp : Behaviour, IJsonEngineComponent {
    std::string Id() const override { return "Lamp"; }
    void Describe(Fields& fields) override { FIELDS(power); }
    int power = 5;
};

// Given stays empty until a handler answers the request.
struct Asker : GameObjectRequester {
    void SetGameObject(SceneObject& object) override { given = &object; }
    Handle<SceneObject> given;
};

struct SceneExtensionsTest : testing::Test {
    Frame frame;
    World world;
    SceneObject& house = SceneObject::Create("house");
    SceneObject& room = SceneObject::Create("living room", &house);
    SceneObject& chair = SceneObject::Create("chair", &room);
};

TEST_F(SceneExtensionsTest, SearchUpToWhatBlocks) {
    auto& far = chair.Add<Mark>();
    auto& near = house.Add<Mark>();
    house.Add<Fence>();
    // A fence on the starting object does not block, so both marks are found. The one on room then
    // hides room and what is below it, leaving near.
    EXPECT_EQ((GetComponentsInHierarchyBelow<Mark, Fence>(house).size()), 2u);
    room.Add<Fence>();
    EXPECT_EQ((GetComponentsInHierarchyBelow<Mark, Fence>(house)), (std::vector<Handle<Mark>>{&near}));
    EXPECT_EQ(GetComponentOrInDirectParent<Mark>(room), &near);
    Destroy(&far);
    // Looks at chair and room but no higher, so the mark on house is not found.
    EXPECT_EQ(GetComponentOrInDirectParent<Mark>(chair), nullptr);
    EXPECT_EQ(FindChildContaining(house, "room"), &room);
    // Only direct children are searched here, and chair is one level deeper. FindGrandChild wants
    // whole names, joined by slashes, and also accepts the starting object.
    EXPECT_EQ(FindChildContaining(house, "hair"), nullptr);
    EXPECT_EQ(FindGrandChildContaining(house, "hair"), &chair);
    SceneObject& leg = SceneObject::Create("leg", &chair);
    EXPECT_EQ(FindGrandChild(house, "chair/leg"), &leg);
    EXPECT_EQ(FindGrandChild(house, "house"), &house);
    EXPECT_EQ(FindGrandChild(house, "hair"), nullptr);
}

TEST_F(SceneExtensionsTest, TheFirstManagerStaysInCharge) {
    struct Weather : SingletonBehaviour<Weather> {};
    EXPECT_EQ(Weather::Instance(), nullptr);
    auto& first = house.Add<Weather>();
    room.Add<Weather>();
    EXPECT_EQ(Weather::Instance(), &first);
    // The second manager is removed again while the first lives; once that is destroyed, a new one
    // can take its place.
    EXPECT_EQ(room.Get<Weather>(), nullptr);
    Destroy(&first);
    EXPECT_EQ(Weather::Instance(), nullptr);
    auto& next = chair.Add<Weather>();
    EXPECT_EQ(Weather::Instance(), &next);
}

TEST_F(SceneExtensionsTest, AnObjectCanOutlastItsScene) {
    Scene& scene = world.AddScene("street");
    Scene& before = world.CurrentScene();
    world.SetCurrentScene(scene);
    // Both are created while street is the current scene, so its removal would take both with it;
    // the added behaviour spares kept.
    const Handle<SceneObject> kept = &SceneObject::Create("kept"), lost = &SceneObject::Create("lost");
    kept->Add<DontDestroyOnLoad>();
    world.SetCurrentScene(before);
    world.RemoveScene(&scene);
    EXPECT_TRUE(kept);
    EXPECT_FALSE(lost);
}

TEST_F(SceneExtensionsTest, ALaterCallEndsWithItsObject) {
    std::string calls;
    InvokeAfterFrames(house.Add<Mark>(), [&] { calls += "now "; }, 0);
    InvokeAfterFrames(house.Add<Mark>(), [&] { calls += "later "; }, 2);
    InvokeAfterFrames(room.Add<Mark>(), [&] { calls += "never "; }, 2);
    // Switched off before its two frames are over, room loses its call, though the object still
    // exists.
    room.SetActive(false);
    frame.Run(0.02);
    EXPECT_EQ(calls, "now ");
    frame.Run(0.02);
    EXPECT_EQ(calls, "now later ");
}

TEST_F(SceneExtensionsTest, TheNearestHandlerGivesItsObject) {
    house.Add<GameObjectRequestHandler>();
    // A disabled handler is passed over, so the request goes on from room to house.
    room.Add<GameObjectRequestHandler>().SetEnabled(false);
    auto& asker = chair.Add<Asker>();
    frame.Run(0.02);
    EXPECT_EQ(asker.given, &house);
}

TEST_F(SceneExtensionsTest, FieldsTravelBetweenObjects) {
    house.Add<Door>().isOpen = true;
    house.Add<Lamp>();
    const std::string json = house.Add<JsonSerializableBehaviour>().ToJson();
    // Components appear in the order they were added, and the JSON behaviour itself is left out.
    EXPECT_EQ(json, R"([{"engineComponent":"Door","data":{"isOpen":true,"width":1}},)"
                    R"({"engineComponent":"Lamp","data":{"power":5}}])");

    auto& other = room.Add<Door>();
    other.width = 3;
    auto& target = room.Add<JsonSerializableBehaviour>();
    target.FromJson(json);  // there is no lamp in there
    EXPECT_TRUE(other.isOpen);
    EXPECT_EQ(other.width, 1);
    // Fields the data does not mention keep their value, so isOpen stays true.
    target.FromJson(R"([{"engineComponent":"Door","data":{"width":2}}])");
    EXPECT_TRUE(other.isOpen);
    EXPECT_THROW(target.FromJson("["), FormatError);
}

}  // namespace dawn
