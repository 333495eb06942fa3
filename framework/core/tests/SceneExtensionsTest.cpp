#include "framework/core/SceneExtensions.h"

#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {

struct Mark : Behaviour {};
struct Fence : Behaviour {};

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
    EXPECT_EQ((GetComponentsInHierarchyBelow<Mark, Fence>(house).size()), 2u);
    room.Add<Fence>();
    EXPECT_EQ((GetComponentsInHierarchyBelow<Mark, Fence>(house)), (std::vector<Handle<Mark>>{&near}));
    EXPECT_EQ(GetComponentOrInDirectParent<Mark>(room), &near);
    Destroy(&far);
    EXPECT_EQ(GetComponentOrInDirectParent<Mark>(chair), nullptr);
    EXPECT_EQ(FindChildContaining(house, "room"), &room);
    EXPECT_EQ(FindChildContaining(house, "hair"), nullptr);
    EXPECT_EQ(FindGrandChildContaining(house, "hair"), &chair);
}

}  // namespace dawn
