/*
 * Runs particle systems through frames of fixed length, so that counts and places can be told in
 * advance, and checks how renderers join the boxes of what is active below an object.
 */
#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/World.h"

namespace dawn {

TEST(Particles, ComeFlyAndGo) {
    Frame frame;
    World world;
    auto& system = SceneObject::Create("smoke").Add<ParticleSystem>();
    system.rate = 10;
    system.lifetime = {2, 2};
    system.speed = {3, 3};
    system.shape = EmitterShape::Point;
    for (int i = 0; i < 11; ++i) frame.Run(0.1);
    ASSERT_GE(system.Particles().size(), 10u);
    // The first one has flown for about a second at speed 3; one frame's way of 0.3 is allowed
    // for.
    EXPECT_NEAR(system.Particles()[0].position.y, 3, 0.31);
    system.Stop();
    EXPECT_TRUE(system.IsAlive());
    for (int i = 0; i < 20; ++i) frame.Run(0.1);
    EXPECT_FALSE(system.IsAlive());

    // Shown at a chosen moment, whatever the clock says.
    system.Play();
    system.Pause();
    system.Simulate(1);
    frame.Run(0.2);
    // One second at a rate of 10; the paused system takes nothing from the frame of 0.2.
    EXPECT_EQ(system.Particles().size(), 10u);
}

TEST(Particles, BurstsComeInEachRound) {
    Frame frame;
    World world;
    auto& system = SceneObject::Create("fountain").Add<ParticleSystem>();
    system.rate = 0;
    system.lifetime = {10, 10};
    system.duration = 1;
    system.bursts = {{0, 3}};
    for (int i = 0; i < 16; ++i) frame.Run(0.15);
    // 2.4 seconds touch three rounds, begun at 0, 1 and 2, with 3 particles each; with a lifetime
    // of 10 none has gone.
    EXPECT_EQ(system.Particles().size(), 9u);
}

TEST(Renderers, KnowTheBoxOfAnObjectAndAllBelow) {
    struct Cube : Renderer {
        Bounds WorldBounds() const override { return {Owner().Position(), {1, 1, 1}}; }
    };
    Frame frame;
    World world;
    SceneObject& house = SceneObject::Create("house");
    EXPECT_EQ(Renderer::BoundsBelow(house), Bounds{});
    SceneObject::Create("left", &house).Add<Cube>();
    SceneObject& right = SceneObject::Create("right", &house);
    right.Add<Cube>();
    right.SetLocalPosition({4, 0, 0});
    // The cubes reach from -1 to 5 along x, and half of that is 3.
    EXPECT_EQ(Renderer::BoundsBelow(house).extents, (Vector3{3, 1, 1}));
    EXPECT_EQ(Renderer::All().size(), 2u);
    right.SetActive(false);
    EXPECT_EQ(Renderer::BoundsBelow(house).extents, (Vector3{1, 1, 1}));
    EXPECT_EQ(Renderer::All().size(), 1u);
}

}  // namespace dawn
