/*
 * Runs the physics through real scene objects: ray casts, triggers, falling, ramming and turning,
 * and the overlap of bare shapes. The fixture holds a frame and a world, Make puts an object with
 * one component into the scene, and Step runs the physics part of the frame once. Trigger events
 * are gathered as text in one string, so a test can compare who was announced, and in which order,
 * with a short literal.
 */
#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

namespace dawn {
namespace {

struct PhysicsTest : testing::Test {
    Frame frame;
    World world;
    std::string seen;

    template <class T>
    T& Make(std::string name, Vector3 place, std::function<void(T&)> prepare = {}) {
        SceneObject& object = SceneObject::Create(std::move(name));
        object.SetPosition(place);
        return object.Add<T>(prepare);
    }
    // The name written is that of the one who came or went, not of the collider that was told. Two
    // triggers that notice the same walker thus give "+a+a".
    void Note(Collider& collider) {
        collider.Entered().Subscribe(Lifetime::Forever(),
                                     [this](Handle<Collider> c) { seen += "+" + c->Owner().Name(); });
        collider.Left().Subscribe(Lifetime::Forever(), [this](Handle<Collider> c) { seen += "-" + c->Owner().Name(); });
    }
    std::string Step() {
        // Cleared before the run, so the answer holds this step's events alone. What happens
        // between steps is read from the string itself.
        seen.clear();
        frame.Run(Frame::PhysicsStep);
        return seen;
    }
};

TEST_F(PhysicsTest, ARayFindsTheNearestThatIsOn) {
    BoxCollider& house = Make<BoxCollider>("house", {0, 0, 10}, [](BoxCollider& box) { box.size = {4, 4, 4}; });
    house.Owner().SetRotation(Quaternion::Euler({0, 45, 0}));
    SphereCollider& ball = Make<SphereCollider>("ball", {0, 0, 20});
    ball.Owner().SetLocalScale({6, 2, 2});
    CapsuleCollider& pole = Make<CapsuleCollider>("pole", {0, -4, 30}, [](CapsuleCollider& c) { c.height = 10; });
    pole.Owner().SetLayer(3);

    const Ray ray{{0, 0, 0}, {0, 0, 1}};
    const auto distance = [&](float length = INFINITY, LayerMask layers = AllLayers) {
        auto hit = Physics::Get().Cast(ray, length, layers);
        return hit ? hit->distance : -1;
    };
    // Turned by 45 degrees, the house points an edge at the ray, half a diagonal before its
    // centre: 10 - 2.83 = 7.17.
    EXPECT_NEAR(distance(), 10 - 2 * std::sqrt(2.0f), 1e-4f);
    EXPECT_EQ(distance(5), -1);
    house.SetEnabled(false);
    // The ball stays round under an uneven scale and follows the largest part: 6 gives the radius
    // 3, and 20 - 3 = 17.
    EXPECT_NEAR(distance(), 17, 1e-4f);
    // The mask passes over the ball, which is nearer but on another layer. The pole is 10 high
    // around y -4, so it reaches up to y 1 and the ray meets it at 30 - 0.5.
    EXPECT_NEAR(distance(INFINITY, 1 << 3), 29.5f, 1e-4f);
    ball.Owner().SetActive(false);
    EXPECT_EQ(Physics::Get().Cast(ray)->collider, &pole);
    EXPECT_LT(Distance(Physics::Get().Cast(ray)->normal, {0, 0, -1}), 1e-4f);
    Destroy(&pole.Owner());
    EXPECT_EQ(distance(), -1);
}

TEST_F(PhysicsTest, ShapesShareAPlaceOrNot) {
    const Quaternion turned = Quaternion::Euler({0, 45, 0});
    const Shape box = Shape::Box({}, {}, {1, 1, 1});
    struct {
        Shape other;
        float depth;  // below 0: apart
    } cases[] = {
        {Shape::Ball({1.4f, 0, 0}, 0.5f), 0.1f},
        {Shape::Ball({1.4f, 1.4f, 0}, 0.5f), -1},  // past the corner
        {Shape::Ball({0.9f, 0, 0}, 0.5f), 0.6f},   // its centre inside
        {Shape::Capsule({1.2f, -5, 0}, {1.2f, 5, 0}, 0.3f), 0.1f},
        {Shape::Capsule({2.2f, 0, 0}, {0, 2.2f, 0}, 0.1f), -1},
        {Shape::Box({2.3f, 0, 0}, turned, {1, 1, 1}), 0.1142f},
        {Shape::Box({2.2f, 0, 2.2f}, turned, {1, 1, 1}), -1},  // apart only seen from its own side
    };
    // The slanted capsule passes the box's corner at 0.2 / 1.414 = 0.141, more than its radius
    // 0.1. The first turned box overlaps by 1 + 1.4142 - 2.3 = 0.1142.
    for (const auto& each : cases) {
        const auto overlap = each.other.OverlapWith(box);
        EXPECT_EQ(overlap.has_value(), each.depth > 0);
        // Asked from the box's side too, since a box hands the question to a capsule and turns the
        // answer around.
        EXPECT_EQ(box.OverlapWith(each.other).has_value(), each.depth > 0);
        if (!overlap) continue;
        EXPECT_NEAR(overlap->depth, each.depth, 1e-3f);
        // Those that overlap lie on the box's right, so their way out is along x.
        EXPECT_GT(overlap->normal.x, 0.9f);
    }
}

TEST_F(PhysicsTest, TriggersTellWhoComesAndGoes) {
    BoxCollider& door = Make<BoxCollider>("door", {}, [](BoxCollider& box) {
        box.isTrigger = box.isStill = true;
        box.exitOnLoss = true;
    });
    BoxCollider& mine = Make<BoxCollider>("mine", {}, [](BoxCollider& box) { box.isTrigger = box.isStill = true; });
    Make<BoxCollider>("wall", {}, [](BoxCollider& box) { box.isStill = true; });
    Note(door);
    Note(mine);
    SceneObject& walker = Make<CapsuleCollider>("a", {5, 0, 0}).Owner();
    // Door, mine and wall share one place, yet still colliders are not announced to each other.
    EXPECT_EQ(Step(), "");
    walker.SetPosition({0.5f, 0, 0});
    EXPECT_EQ(Step(), "+a+a");
    // Staying inside is no news.
    EXPECT_EQ(Step(), "");
    walker.SetPosition({5, 0, 0});
    EXPECT_EQ(Step(), "-a-a");
    walker.SetPosition({0.5f, 0, 0});
    Step();
    // The step has just written the walker's entry, which must not mix with what its end brings.
    seen.clear();
    Destroy(&walker);
    // The loss is told at once, without a step, and only to the trigger with exitOnLoss.
    EXPECT_EQ(seen, "-a");  // only the door
    const int ghosts = world.Layer("Ghosts");
    Physics::Get().SetLayersMeet(world.Layer("Default"), ghosts, false);
    Make<CapsuleCollider>("b", {}).Owner().SetLayer(ghosts);
    // The new capsule stands in both triggers, but its layer does not meet theirs.
    EXPECT_EQ(Step(), "");
}

TEST_F(PhysicsTest, WhoeverIsEndedByTheFirstToldIsNotAnnouncedToOthers) {
    Collider& hole = Make<BoxCollider>("hole", {}, [](BoxCollider& box) { box.isTrigger = true; });
    Collider& other = Make<BoxCollider>("other", {}, [](BoxCollider& box) { box.isTrigger = box.exitOnLoss = true; });
    hole.Entered().Subscribe(Lifetime::Forever(), [&](Handle<Collider> c) {
        // The other trigger has to survive, for its notes are what the test reads.
        if (c != &other) Destroy(&c->Owner());
    });
    Note(other);
    Make<SphereCollider>("ball", {});
    // The ball was ended before its turn came, so the other trigger hears neither of its coming
    // nor, despite exitOnLoss, of its loss.
    EXPECT_EQ(Step(), "+hole");
}

TEST_F(PhysicsTest, BodiesFallAndComeToRest) {
    Make<BoxCollider>("ground", {0, -0.5f, 0}, [](BoxCollider& box) {
        box.size = {40, 1, 40};
        box.isStill = true;
    });
    Body& crate = Make<BoxCollider>("crate", {0, 3, 0}).Owner().Add<Body>();
    crate.velocity = {2, 0, 0};
    float strongest = 0;
    int steps = 0, firsts = 0;
    crate.Contacts().Subscribe(Lifetime::Forever(), [&](const Body::Contact& contact) {
        // The ground has a collider but no body, so there is no other body to name.
        EXPECT_FALSE(contact.other);
        strongest = std::max(strongest, contact.impulse.y);
        ++steps;
        firsts += contact.isFirst;
    });
    for (int i = 0; i < 300; ++i) Step();
    // The ground's top is at 0 and the crate's middle half its height above that.
    EXPECT_NEAR(crate.Owner().Position().y, 0.5f, 0.05f);
    EXPECT_GT(crate.Owner().Position().x, 0.5f);
    EXPECT_LT(crate.velocity.Length(), 0.3f);
    EXPECT_NEAR(strongest, 7 * 1.2f, 0.8f);  // from 2.5 m, and a fifth back
    EXPECT_GT(steps, 100);
    // Contacts keep coming while the crate lies there, but isFirst marks only the start of a
    // touch, so it counts the few bounces.
    EXPECT_LT(firsts, 8);
}

TEST_F(PhysicsTest, AHeavyCarRamsALightOneAndMayEndItForGood) {
    const auto car = [&](const char* name, float x, float mass, float speed) -> Body& {
        return Make<BoxCollider>(name, {x, 0, 0}).Owner().Add<Body>([=](Body& body) {
            body.mass = mass;
            body.velocity = {speed, 0, 0};
            body.useGravity = false;
            body.bounce = 0;
        });
    };
    Body &truck = car("truck", 0, 9, 10), &buggy = car("buggy", 3, 1, 0);
    Handle<Body> rammed = &buggy;
    Vector3 impulse;
    truck.Contacts().Subscribe(Lifetime::Forever(), [&](const Body::Contact& contact) {
        impulse = contact.impulse;
        EXPECT_EQ(contact.other->mass, 1);
        // Without bounce both go on at one speed: 9 * 10 = 90, shared by a mass of 10, is 9. The
        // velocities are already changed when the contact is told.
        EXPECT_NEAR(contact.other->velocity.x, 9, 0.1f);
        // Ends the other body in the middle of being told, after which the handle must be empty
        // and the truck must keep its speed.
        Destroy(&contact.other->Owner());
    });
    for (int i = 0; i < 30; ++i) Step();
    EXPECT_FALSE(rammed);
    // The buggy gained 1 * 9, and the truck got the same the other way round.
    EXPECT_NEAR(impulse.x, -9, 0.1f);
    EXPECT_NEAR(truck.velocity.x, 9, 0.1f);
}

TEST_F(PhysicsTest, APushBesideTheMiddleTurnsABody) {
    Body& wreck = Make<BoxCollider>("wreck", {}).Owner().Add<Body>();
    wreck.AddImpulse({0, 3, 0}, {1, 0, 0});
    EXPECT_EQ(wreck.velocity.y, 3);
    // The arm (1, 0, 0) crossed with the push (0, 3, 0) points along z, so the right side rises.
    EXPECT_GT(wreck.angularVelocity.z, 0);
    Step();
    // Compared with the body's own middle, so that falling during the step does not matter.
    EXPECT_GT(wreck.Owner().ToWorld({1, 0, 0}).y, wreck.Owner().Position().y);
}

}  // namespace
}  // namespace dawn
