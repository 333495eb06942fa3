/*
 * Checks paths, areas and walkers on a real frame and world. Each test lays ground and houses as
 * scene objects, then asks the mesh directly or sends walkers and runs frames of 1/30 second.
 * Changes to the scene in the middle of a test show that mesh and walkers follow by themselves.
 */
#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

struct NavigationTest : testing::Test {
    // Members are made in this order, so the frame and the world exist before NavMesh::Get() is
    // called.
    Frame frame;
    World world;
    NavMesh& mesh = NavMesh::Get();

    SceneObject& Ground(Vector3 place, Vector2 size, int area = 0) {
        SceneObject& object = SceneObject::Create("ground");
        object.SetPosition(place);
        object.Add<NavMeshSource>([&](NavMeshSource& source) {
            source.size = size;
            source.area = area;
        });
        return object;
    }
    SceneObject& House(Vector3 place, Vector3 size) {
        SceneObject& object = SceneObject::Create("house");
        object.SetPosition(place);
        object.Add<NavMeshObstacle>([&](NavMeshObstacle& obstacle) { obstacle.size = size; });
        return object;
    }
    NavMeshAgent& Walker(Vector3 place) {
        SceneObject& object = SceneObject::Create("walker");
        object.SetPosition(place);
        return object.Add<NavMeshAgent>();
    }
    bool Send(NavMeshAgent& walker, Vector3 target) {
        // NextPosition puts a new walker on the mesh first, so the path starts where it really
        // stands.
        walker.SetPath(mesh.FindPath(walker.NextPosition(), target));
        return walker.HasPath();
    }
    void Run(double seconds) {
        for (double time = 0; time < seconds; time += 1.0 / 30) frame.Run(1.0 / 30);
    }
};

TEST_F(NavigationTest, PathsLeadAroundWhatStandsInTheWay) {
    Ground({}, {40, 40});
    const Vector3 from{0, 0, -15}, to{0, 0, 15};
    EXPECT_NEAR(mesh.FindPath(from, to).Length(), 30, 0.01f);
    // The house reaches from -10 to 10 along x. Around its corners the way is at least 2 * 17.2 +
    // 2, about 36.4, instead of 30.
    SceneObject& house = House({0, 0, 0}, {20, 4, 2});
    const NavPath around = mesh.FindPath(from, to);
    EXPECT_GT(around.Length(), 35);
    EXPECT_FALSE(around.isPartial);
    EXPECT_FALSE(mesh.Nearest({0, 0, 0}, 1));
    EXPECT_NEAR(mesh.Nearest({0, 0, 1.1f}, 1)->z, 1.3f, 0.2f);  // a walker's width from the wall
    house.SetActive(false);
    EXPECT_NEAR(mesh.FindPath(from, to).Length(), 30, 0.01f);
}

TEST_F(NavigationTest, WideLandIsOnePiece) {
    Ground({}, {200, 200});
    House({25, 0, 25}, {6, 3, 6});
    // The straight line runs through the middle of the house at (25, 25). Going around adds only
    // about 0.2 to the 254.6, well within the tolerance.
    const NavPath path = mesh.FindPath({-90, 0, -90}, {90, 0, 90});
    EXPECT_FALSE(path.isPartial);
    EXPECT_NEAR(path.Length(), 180 * std::sqrt(2.0f), 3);
    for (const Vector3& corner : path.corners) EXPECT_NEAR(corner.y, 0, 1e-4f);
}

TEST_F(NavigationTest, IslandsAndAreasKeepWalkersIn) {
    Ground({}, {10, 10});
    // Covers x from 3 to 13 and so overlaps the first ground, which ends at 5. The third ground
    // touches neither.
    Ground({8, 0, 0}, {10, 4}, 3);
    Ground({500, 5, 500}, {6, 6});
    EXPECT_TRUE(mesh.FindPath({0, 0, 0}, {500, 5, 500}).isPartial);
    EXPECT_FALSE(mesh.FindPath({0, 0, 0}, {200, 0, 0}));
    EXPECT_NEAR(mesh.Nearest({500, 5.5f, 500}, 1)->y, 5, 0.001f);
    EXPECT_NEAR(mesh.FindPath({0, 0, 0}, {12, 0, 0}).corners.back().x, 12, 0.01f);
    // Mask 1 allows only area 0, while area 3 needs bit 1 << 3, which is the 8 below.
    EXPECT_FALSE(mesh.FindPath({0, 0, 0}, {12, 0, 0}, 1));
    EXPECT_TRUE(mesh.Nearest({0, 0, 0}, 0.2f, 1));
    EXPECT_FALSE(mesh.Nearest({12, 0, 0}, 0.2f, 1));
    EXPECT_TRUE(mesh.Nearest({12, 0, 0}, 0.2f, 8));
}

TEST_F(NavigationTest, AWalkerGoesToItsTargetAndLooksThere) {
    Ground({}, {40, 40});
    NavMeshAgent& walker = Walker({-5, 0.3f, 0});
    ASSERT_TRUE(Send(walker, {5, 0, 0}));
    EXPECT_NEAR(walker.Owner().Position().y, 0, 1e-4f);
    Run(1);
    // One frame of walking is about 0.117, so the tolerance allows for one more or less.
    EXPECT_NEAR(walker.Owner().Position().x, -5 + 3.5f, 0.15f);
    EXPECT_NEAR(walker.Owner().Forward().x, 1, 1e-3f);
    EXPECT_NEAR(walker.RemainingDistance(), 5 - walker.Owner().Position().x, 1e-3f);
    // Stands across the way from z -3 to 3, while the walker is still near x -1.5. The detour of a
    // little over 10 takes about 3 of the 5 seconds.
    House({2, 0, 0}, {2, 2, 6});  // built while it walks
    Run(5);
    EXPECT_LT(Distance(walker.Owner().Position(), {5, 0, 0}), 1e-3f);
    EXPECT_EQ(walker.RemainingDistance(), 0);
}

TEST_F(NavigationTest, AnObjectPutElsewhereTakesItsWalkerAlongUnlessItIsNotUpdated) {
    Ground({}, {40, 40});
    NavMeshAgent& walker = Walker({});
    EXPECT_TRUE(walker.IsOnNavMesh());
    walker.Owner().SetPosition({100, 0, 0});
    EXPECT_FALSE(walker.IsOnNavMesh());
    walker.Owner().SetPosition({3, 0, 0});
    EXPECT_EQ(walker.NextPosition().x, 3);
    walker.SetUpdatesPosition(false);
    // The walker stays at x 3 meanwhile, and that is where the object returns in the end.
    walker.Owner().SetPosition({4, 2, 0});  // lies in bed
    Run(0.1);
    EXPECT_EQ(walker.Owner().Position().y, 2);
    walker.SetUpdatesPosition(true);
    EXPECT_EQ(walker.Owner().Position().x, 3);
}

TEST_F(NavigationTest, WhoeverStandsWhereAHouseIsBuiltStepsOut) {
    Ground({}, {40, 40});
    // A little right of the middle, so the nearest way out is past x 4. The later target lies on
    // the opposite side, which takes a walk around the house.
    NavMeshAgent& idler = Walker({0.5f, 0, 0});
    Run(0.1);
    House({}, {8, 3, 8});
    Run(0.1);
    EXPECT_GT(idler.Owner().Position().x, 4);
    ASSERT_TRUE(Send(idler, {-8, 0, 0}));
    Run(10);
    EXPECT_LT(Distance(idler.Owner().Position(), {-8, 0, 0}), 0.01f);
}

// Two crowds of 60 change places through a gate three walkers wide, and all want to stand within a few steps.
TEST_F(NavigationTest, CrowdsGetThroughEachOther) {
    Ground({}, {60, 60});
    House({-16, 0, 0}, {28, 3, 2});
    House({16, 0, 0}, {28, 3, 2});
    std::vector<std::pair<NavMeshAgent*, Vector3>> walkers;
    for (int i = 0; i < 120; ++i) {
        // Even numbers start at negative z and odd ones at positive z, each side in 6 rows of 10.
        // Number 0 goes from (-4, 0, -6) to (-1.2, 0, 5).
        const float side = i % 2 ? 1.0f : -1.0f, x = (i / 2 % 10) * 0.8f - 4, z = 6 + (i / 20) * 0.8f;
        NavMeshAgent& walker = Walker({x, 0, side * z});
        walker.speed = 3;
        // Targets lie 0.24 apart in a row and rows 0.3 apart, nearer than the 0.6 at which two
        // walkers touch, so they can't all arrive by avoiding each other.
        const Vector3 target{x * 0.3f, 0, -side * (5 + (i / 20) * 0.3f)};
        Send(walker, target);
        walkers.emplace_back(&walker, target);
    }
    Run(40);
    int arrived = 0;
    for (auto& [walker, target] : walkers) arrived += walker->RemainingDistance() < 0.1f;
    EXPECT_EQ(arrived, 120);
}

TEST_F(NavigationTest, WalkersPassEachOtherWithoutTouching) {
    Ground({}, {40, 40});
    NavMeshAgent &one = Walker({-6, 0, 0}), &other = Walker({6, 0, 0});
    Send(one, {6, 0, 0});
    Send(other, {-6, 0, 0});
    float nearest = 100;
    // Steps singly instead of with Run, to measure the distance after each frame. The 5 seconds
    // are enough for 12 at speed 3.5, which takes about 3.4.
    for (int i = 0; i < 150; ++i) {
        frame.Run(1.0 / 30);
        nearest = std::min(nearest, Distance(one.Owner().Position(), other.Owner().Position()));
    }
    EXPECT_GT(nearest, 0.5f);
    EXPECT_EQ(one.RemainingDistance(), 0);
}

}  // namespace
}  // namespace dawn
