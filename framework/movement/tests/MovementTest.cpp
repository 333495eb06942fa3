/*
 * Plays whole scenes of figures, furniture, doors and vehicles in simulated time and checks where
 * they stand and what was reported. The fixture registers the component types, loads templates
 * that name them and lays the ground; tests then place objects, give orders and run frames of 0.02
 * seconds. Expected times follow from distance and speed, with a small margin for the frame in
 * which something ends. Interaction handlers report into a string shared by the tests, which the
 * fixture clears.
 */
#include <gtest/gtest.h>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/models/figures/FigureModel.h"
#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "framework/movement/AnimHashes.h"
#include "framework/movement/Brain.h"
#include "framework/movement/Doors.h"
#include "framework/movement/InteractionPositions.h"
#include "framework/movement/Interactions.h"
#include "framework/movement/MovementBehaviour.h"
#include "framework/movement/Paths.h"
#include "framework/time/TimeSystem.h"

namespace dawn {
namespace {

// Walks 2 and runs 5 units a second; the waiting times in the tests are worked out from these.
struct Walker : Behaviour, IAgent {
    dawn::Brain brain{*this};
    SceneObject* GameObject() const override { return &Owner(); }
    dawn::Brain& Brain() override { return brain; }
    float WalkSpeed() const override { return 2; }
    float RunSpeed() const override { return 5; }
};

// Global because listeners are made by templates, by class name, and can't be handed the test they
// belong to.
std::string heard;
struct Listener : InteractionHandler {
    void InnerOnStarted(IAgent&, InteractionInfo& info) override {
        heard += "started" + std::to_string(info.Index()) + " ";
    }
    void InnerOnCompleted(IAgent&, InteractionInfo&) override { heard += "completed "; }
    void InnerOnInterrupted(IAgent&, InteractionInfo&) override { heard += "interrupted "; }
};

// Keeps what it was last told, so the door test can see that the zone reached the figure.
struct Coat : BaseOutdoorsHandler {
    bool worn = false;
    bool Outdoors() const override { return worn; }
    void SetOutdoors(bool value) override { worn = value; }
};

struct MovementTest : testing::Test {
    MovementTest() {
        heard.clear();
        Types& types = Types::Get();
        // The registry is shared by the whole process, so it is emptied before and after each
        // test. The types must be in it before a template that names them is instantiated.
        types.Clear();
        RegisterTemplates(types);
        RegisterPhysics(types);
        RegisterNavigation(types);
        RegisterMovement(types);
        types.Add<Walker>();
        types.Add<Listener>();
        types.Add<Coat>();
        types.Add<Animator>();
        Assets::Get().AddText("movement.json5", R"({ Template: {
            Ground: { with: [{ class: "NavMeshSource", size: { x: 40, y: 40 } }] },
            Figure: {
                with: ["Walker", "MovementBehaviour", "EquipmentController", "CapsuleCollider", "Animator", "Coat"],
                children: { "hand.R": {} },
            },
            Spoon: { with: [{ class: "Item", slotType: "RightHand", offset: { y: 0.1 }, tool: "Ladle" }] },
            Hat: { with: [{ class: "Item", slotType: "LowerChest" }] },
            Bed: {
                with: [
                    { class: "InteractionRoot", infos: [
                        { approach: "Side", warpOnApproach: true, warp: "Mattress", finishPoint: "Foot",
                            agentState: "Sleep" },
                        { approach: "Foot" },
                    ] },
                    "Listener",
                    { class: "EquipItemsInteractionHandler", items: ["Spoon"], specificIndex: 0 },
                ],
                children: {
                    Side: { position: [1, 0, 0] }, Mattress: { position: [0, 1, 0] }, Foot: { position: [0, 0, 2] },
                    Sofa: { isActive: false, with: [{ class: "InteractionOverride",
                        infos: [{ approach: "Sofa" }, { approach: "Foot" }] }] },
                },
            },
            Fire: {
                with: [{ class: "TransformInteractionPositions", positions: ["Left", "Right"] }],
                children: { Left: { position: [-2, 0, 0] }, Right: { position: [2, 0, 0] } },
            },
            Stage: { with: [{ class: "RadiusInteractionPositions", radius: 3 }] },
            Pier: { with: [{ class: "NearestOnNavMeshPositions", centerOffset: 2 }] },
            House: {
                with: [{ class: "HingedDoor", doorObject: "Leaf" },
                    { class: "BoxCollider", size: { x: 2, y: 2, z: 2 } }],
                children: { Leaf: {} },
            },
        } })");
        Make("Ground", {});
    }
    ~MovementTest() override { Types::Get().Clear(); }

    SceneObject& Make(const char* name, Vector3 place) {
        return Assets::Get().Find<Template>(name)->Instantiate(nullptr, [=](SceneObject& o) { o.SetPosition(place); });
    }
    Walker& Figure(Vector3 place) { return *Make("Figure", place).Get<Walker>(); }
    void Run(double seconds) {
        // The small allowance keeps rounding from adding a frame: thirty times 0.02 may sum up to
        // slightly less than 0.6, which would otherwise start a thirty-first.
        for (double time = 0; time < seconds - 1e-6; time += 0.02) frame.Run(0.02);
    }
    std::string Heard() { return std::exchange(heard, {}); }

    Frame frame;
    World world;
    TimeSystem time;
};

TEST_F(MovementTest, AWalkAnswersOnArrivalAndInsideTheCallForWhoIsThere) {
    Walker& walker = Figure({});
    MovementBehaviour& movement = *walker.Movement();
    int arrived = 0;
    const auto count = [&] { ++arrived; };
    // 4 units at 2 a second take 2 seconds: not there after 1.8, there after 2.1.
    movement.MoveTo({4, 0, 0}, 2, count);
    Run(1.8);
    EXPECT_EQ(arrived, 0);
    EXPECT_TRUE(movement.PerformingMovement());
    Run(0.3);
    EXPECT_EQ(arrived, 1);
    // Already at the goal, so the callback comes before MoveTo returns and no frame is needed.
    movement.MoveTo({4, 0, 0}, 2, count);
    EXPECT_EQ(arrived, 2);
    // Within 3 units counts as there. From 4 that is 1 unit of walking, half a second, so 0.6 is
    // enough.
    movement.MoveTo({0, 0, 0}, 2, count, 3.0f);
    Run(0.6);
    EXPECT_EQ(arrived, 3);
    movement.MoveTo({0, 0, 0}, 2, count, 0.0f);  // to the very point
    Run(2);
    EXPECT_EQ(arrived, 4);
    // Neither the interrupted walk nor the impossible one may call back, so the count stays at 4
    // however long the frames run.
    movement.MoveTo({9, 0, 0}, 2, count);
    movement.InterruptMovement();
    movement.MoveTo({100, 0, 0}, 2, count);  // no way
    Run(6);
    EXPECT_EQ(arrived, 4);
    // A warp answers inside the call too, and sets the figure down on the ground although the goal
    // was half a unit above it.
    movement.WarpTo({-9, 0.5f, 0}, count);
    EXPECT_EQ(arrived, 5);
    EXPECT_NEAR(movement.Owner().Position().y, 0, 1e-4f);
}

TEST_F(MovementTest, AWalkTellsWhenItStartsAndFinishes) {
    MovementBehaviour& movement = *Figure({}).Movement();
    Lifetime listening;
    movement.OnMovementStarted().Subscribe(listening, [] { heard += "started "; });
    movement.OnMovementFinished().Subscribe(listening, [] { heard += "finished "; });
    movement.MoveTo({9, 0, 0}, 2);
    movement.MoveTo({2, 0, 0}, 2, [] { heard += "there "; });
    Run(2);
    // The second walk replaces the first without a "finished" for it, and listeners hear of the
    // end before the callback of the walk does.
    EXPECT_EQ(Heard(), "started started finished there ");
    movement.MoveTo({100, 0, 0}, 2);
    EXPECT_EQ(Heard(), "") << "there is no way";
    movement.MoveTo({9, 0, 0}, 2);
    movement.InterruptMovement();
    // An interruption counts as finishing for those who listen, although the walk's own callback
    // would stay silent.
    EXPECT_EQ(Heard(), "started finished ");
}

TEST_F(MovementTest, OnlookersStandWhereThereIsRoomForThem) {
    const auto stand = [](SceneObject& thing, Lifetime& standing, Walker& who) {
        return thing.Get<InteractionPositions>()->Reserve(standing, who.Owner());
    };
    Walker &first = Figure({-5, 0, 0}), &second = Figure({-6, 0, 0});
    SceneObject& fire = Make("Fire", {});
    // A place stays reserved as long as the lifetime given with it; two of them let one figure
    // leave while the other stays.
    Lifetime standing, other;
    EXPECT_EQ(stand(fire, standing, first), (Vector3{-2, 0, 0}));
    EXPECT_EQ(stand(fire, other, second), (Vector3{2, 0, 0})) << "the nearer place is taken";
    // Ends the first figure's reservation. The second, asking again, now gets the nearer place at
    // -2 instead of the one at 2.
    standing.Renew();
    EXPECT_EQ(stand(fire, other, second), (Vector3{-2, 0, 0}));
    // The figure stands at -5, so the spot on a circle of 3 that faces it is at -3.
    EXPECT_EQ(stand(Make("Stage", {}), standing, first), (Vector3{-3, 0, 0})) << "on the side from which he comes";
    EXPECT_TRUE(stand(Make("Pier", {10, 0, 0}), standing, first));
    // The ground is 40 wide and the pier lies beyond its edge, so the answer is empty.
    EXPECT_FALSE(stand(Make("Pier", {-30, 0, 0}), standing, first)) << "there is no ground";
}

TEST_F(MovementTest, APushShiftsExactlyAndBlocksWalks) {
    Walker& walker = Figure({});
    MovementBehaviour& movement = *walker.Movement();
    bool arrived = false;
    movement.MoveTo({9, 0, 0}, 2, [&] { arrived = true; });
    // Dropping the returned subscription doesn't end the push: it still runs its half second to z
    // 3. Both the walk before it and the one ordered during it come to nothing.
    movement.PushTo({0, 0, 3}, 0.5f);
    movement.MoveTo({1, 0, 0}, 2, [&] { arrived = true; });
    Run(0.25);
    // Half of the 0.5 seconds, half of the 3 units; the tolerance covers about one frame of it.
    EXPECT_NEAR(walker.Owner().Position().z, 1.5f, 0.07f);
    const Subscription second = movement.PushTo({5, 0, 0}, 10);
    Run(0.3);
    EXPECT_NEAR(walker.Owner().Position().z, 3, 1e-4f);
    // The first push is over after 0.55 seconds, but the second would last 10, and one running
    // push is enough to block.
    EXPECT_TRUE(movement.IsBlocked());
    // Ending the subscription breaks the push off and lifts the block at once.
    second.End();
    EXPECT_FALSE(movement.IsBlocked());
    EXPECT_TRUE(movement.Agent().IsOnNavMesh());
    EXPECT_FALSE(arrived);
}

TEST_F(MovementTest, ACrowdArrivesWholeAlthoughOnlyThreeAreLookedAt) {
    int arrived = 0;
    for (int i = 0; i < 120; ++i) {
        // Twelve columns and ten rows, 1.5 apart, from -8 to 8.5 and from -7 to 6.5. Each figure
        // heads for the point opposite its own through the middle, so the whole crowd must cross
        // there.
        const float x = (i % 12) * 1.5f - 8, z = (i / 12) * 1.5f - 7;
        // Side by side, a few steps from where the others want to go.
        Figure({x, 0, z}).Movement()->MoveTo({-x, 0, -z}, 3, [&] { ++arrived; });
    }
    // The longest way is about 22 units, a good 7 seconds at speed 3; the rest is time for getting
    // past one another.
    Run(30);
    EXPECT_EQ(arrived, 120);
}

TEST_F(MovementTest, MovingIsAStateThatEndsOneWayOrTheOther) {
    Walker& walker = Figure({});
    std::string ended;
    // Records how the sequence ended. The callback writes to `ended` by reference, so each check
    // takes the text out before the next move.
    const auto move = [&](MoveOptions options, Vector3 to = {10, 0, 0}) {
        return SequenceSSM::CreateAndRun({std::make_shared<MoveState>(&walker, to, options)}, [&](auto& machine) {
            ended += machine.IsCompleted() ? "completed " : "failed ";
        });
    };
    move({.mode = MoveMode::Run});
    Run(0.04);
    EXPECT_EQ(walker.Animator()->CurrentState(), AnimHashes::RunState);
    // 10 units at running speed 5 take 2 seconds, and then the figure must have gone back to
    // idling.
    Run(2);
    EXPECT_EQ(std::exchange(ended, {}), "completed ");
    EXPECT_EQ(walker.Animator()->CurrentState(), AnimHashes::IdleState);

    auto back = move({}, {0, 0, 0});
    Run(1);
    // The way back would take 5 seconds at a walk, so this hits it halfway. Cancelling the state
    // must also halt the movement beneath it.
    back->Cancel();
    EXPECT_EQ(std::exchange(ended, {}), "failed ");
    EXPECT_FALSE(walker.Movement()->PerformingMovement());

    // The time limit completes the state after half a second even though the goal can't be
    // reached.
    move({.completeAfterTime = 0.5f}, {100, 0, 100});  // there is no way
    Run(0.6);
    EXPECT_EQ(std::exchange(ended, {}), "completed ");

    // At this scale the move completes inside CreateAndRun: no frame runs, yet the figure is at
    // -5.
    TimeScale::SetTimeScale(10);
    move({}, {-5, 0, 0});
    EXPECT_EQ(std::exchange(ended, {}), "completed ");
    EXPECT_NEAR(walker.Owner().Position().x, -5, 1e-3f);
    // The scale is static and would otherwise carry over into what follows.
    TimeScale::SetTimeScale(1);

    auto last = move({}, {10, 0, 0});
    // The walker vanishes in mid-walk. The sequence must report its failure once, and the Cancel
    // that follows must neither crash nor report it again.
    Destroy(&walker.Owner());
    Run(0.1);
    last->Cancel();
    EXPECT_EQ(ended, "failed ");
}

TEST_F(MovementTest, AFigureLiesDownInABedAndGetsUpAgain) {
    Walker& walker = Figure({5, 0, 0});
    InteractionRoot& bed = *Make("Bed", {}).Get<InteractionRoot>();
    // Two seconds of sleep at place 0. The walk from 5 to the bedside at 1 takes another 2, so the
    // figure lies down at about 2 seconds and is up again at about 4.
    auto sleep = SequenceSSM::CreateAndRun({bed.Interact(walker, 2, 0)});
    // The place is taken from the moment of the order, while the figure is still walking. Asked
    // without an index, the bed still has the place at its foot.
    EXPECT_FALSE(bed.IsInteractionAvailable(walker, 0));
    EXPECT_TRUE(bed.IsInteractionAvailable(walker));
    Run(2.1);
    EXPECT_EQ(Heard(), "started0 ");
    EXPECT_NEAR(walker.Owner().Position().y, 1, 1e-4f);
    EXPECT_EQ(walker.Animator()->CurrentState(), NameHash("Sleep"));
    EXPECT_TRUE(walker.Owner().FindBelow("Spoon"));
    Run(2);
    EXPECT_TRUE(sleep->IsCompleted());
    EXPECT_EQ(Heard(), "completed ");
    EXPECT_TRUE(bed.IsInteractionAvailable(walker, 0));
    // Getting up leads to the finish point, not back to the side from which the figure came, and
    // the spoon lent for the sleep is gone.
    EXPECT_LT(Distance(walker.Owner().Position(), {0, 0, 2}), 0.1f);
    EXPECT_FALSE(walker.Owner().FindBelow("Spoon"));

    // A duration of 0 has no end: after 20 seconds the figure still lies there until it is
    // cancelled, which frees the place.
    auto again = SequenceSSM::CreateAndRun({bed.Interact(walker, 0, 0)});
    Run(20);
    again->Cancel();
    EXPECT_EQ(Heard(), "started0 interrupted ");
    EXPECT_TRUE(again->IsFailed());
    EXPECT_TRUE(bed.IsInteractionAvailable(walker, 0));

    bed.Owner().FindChild("Sofa")->SetActive(true);
    EXPECT_EQ(bed.Infos()[0].ApproachPoint()->Name(), "Sofa");
    // With both places marked as taken, asking for whichever is free throws. The call below names
    // its place and goes ahead in spite of the mark.
    bed.Infos()[0].IsOccupied = bed.Infos()[1].IsOccupied = true;
    EXPECT_THROW(bed.Interact(walker, 1), InvalidOperation);

    auto last = SequenceSSM::CreateAndRun({bed.Interact(walker, 1, 0)});
    Destroy(&bed.Owner());  // torn down while somebody is on the way
    Run(5);
    // It doesn't matter here whether it completes or fails, as long as it doesn't wait forever for
    // a bed that is gone.
    EXPECT_TRUE(last->IsFinished());
}

TEST_F(MovementTest, WhoHeldSomethingGivesItBack) {
    Walker& walker = Figure({});
    const auto prop = [](const char* name) { return ComponentSource<Item>(AssetReference{name}); };
    // What the model carries must follow the item in the hand: the ladle comes with the spoon and
    // goes with it.
    const FigureModel& body = walker.Owner().Add<FigureModel>();
    EquipmentController& hands = *walker.Equipment();
    Handle<Item> spoon = hands.Equip(prop("Spoon"));
    ASSERT_TRUE(spoon);
    EXPECT_EQ(spoon->Owner().Parent()->Name(), "hand.R");
    EXPECT_EQ(body.carries, FigureTool::Ladle);
    // No slot for it on this figure, so the result is null and the hat made for the attempt is
    // removed again.
    EXPECT_EQ(hands.Equip(prop("Hat")), nullptr);
    EXPECT_EQ(walker.Owner().FindBelow("Hat"), nullptr);  // not left lying about
    // Releasing an empty hand answers false; the full one answers true and destroys the item,
    // which empties the handle.
    EXPECT_FALSE(hands.DisarmAndRelease(SlotType::LeftHand));
    EXPECT_TRUE(hands.DisarmAndRelease(SlotType::RightHand));
    EXPECT_FALSE(spoon);
    EXPECT_EQ(body.carries, FigureTool::None);
    spoon = hands.Equip(prop("Spoon"));
    Destroy(&walker.Owner());
    EXPECT_FALSE(spoon);
}

TEST_F(MovementTest, DoorsOpenForTheFirstAndCloseBehindTheLast) {
    SceneObject& house = Make("House", {10, 0, 0});
    SceneObject& zone = SceneObject::Create("yard");
    zone.SetPosition({10, 0, 0});
    // The zone reaches 2 units from the middle and the house's own collider 1, so both figures are
    // outside at -10 and inside both at 10.
    zone.Add<BoxCollider>([](BoxCollider& box) { box.size = {4, 4, 4}; });
    zone.Add<OutdoorsTrigger>([](OutdoorsTrigger& trigger) { trigger.outdoors = true; });
    const auto angle = [&] { return Angle(house.FindChild("Leaf")->LocalRotation(), Quaternion()); };
    Walker &first = Figure({-10, 0, 0}), &second = Figure({-10, 0, 2});
    Run(0.1);
    EXPECT_EQ(angle(), 0);
    first.Owner().SetPosition({10, 0, 0});
    Run(0.6);
    // 122 degrees is fully open, reached within 0.6 seconds.
    EXPECT_NEAR(angle(), 122, 0.1f);
    EXPECT_TRUE(first.Owner().Get<Coat>()->worn);
    second.Owner().SetPosition({10, 0, 0.5f});
    Run(0.1);
    // The first one leaves while the second stands in the doorway; the door stays open even after
    // 2 seconds.
    first.Owner().SetPosition({-10, 0, 0});
    Run(2);
    EXPECT_NEAR(angle(), 122, 0.1f);
    // A destroyed figure must count as having left, or the door would stay open for good. Closing
    // starts late: still open after 0.4 seconds, shut after 1.2.
    Destroy(&second.Owner());  // killed in the doorway
    Run(0.4);
    EXPECT_NEAR(angle(), 122, 0.1f);
    Run(0.8);
    EXPECT_NEAR(angle(), 0, 0.1f);
}

TEST_F(MovementTest, TrucksFollowTheirPaths) {
    SceneObject& road = SceneObject::Create("road");
    // The path's points are relative to the road, so half of its 10 units is at x 5 and z 5 in the
    // world.
    road.SetPosition({0, 0, 5});
    PathCreator& path =
        road.Add<PathCreator>([](PathCreator& p) { p.bezier.points = {{0, 0, 0}, {3, 0, 0}, {7, 0, 0}, {10, 0, 0}}; });
    BezierPathAgent& truck = SceneObject::Create("truck").Add<BezierPathAgent>([](BezierPathAgent& t) { t.speed = 5; });
    auto ride = SequenceSSM::CreateAndRun({FollowBezierPathState::OneTime(truck, path)});
    // 5 units at speed 5; the end at 10 comes after 2 seconds, within the 2.1 run in all.
    Run(1);
    EXPECT_LT(Distance(truck.Owner().Position(), {5, 0, 5}), 0.2f);
    EXPECT_NEAR(truck.Owner().Forward().x, 1, 1e-3f);
    EXPECT_TRUE(truck.IsMoving().Get());
    Run(1.1);
    EXPECT_TRUE(ride->IsCompleted());
    // Given 0 seconds, the loop is still going after 30, so it can end by cancelling, which also
    // stops the truck.
    auto rounds = SequenceSSM::CreateAndRun({FollowBezierPathState::Loop(truck, path, 0)});
    Run(30);
    rounds->Cancel();
    EXPECT_TRUE(rounds->IsFailed());
    EXPECT_FALSE(truck.IsMoving().Get());
}

// The curve comes from the left and is bent from below; what lies after the joint is its kind's to say.
TEST_F(MovementTest, CurvesGoOnAfterAJointAsItsKindSays) {
    // Free keeps the stored -6. Aligned turns against `before` but keeps the stored length of 6.
    // Mirrored ignores what is stored and gives the opposite of -2.
    const struct {
        PathJointKind kind;
        Vector3 after;
    } cases[] = {
        {PathJointKind::Free, {0, 0, -6}}, {PathJointKind::Aligned, {0, 0, 6}}, {PathJointKind::Mirrored, {0, 0, 2}}};
    for (const auto& one : cases) {
        const PathJoint joint{.before = {0, 0, -2}, .after = {0, 0, -6}, .kind = one.kind};
        EXPECT_EQ(joint.After(), one.after) << NameOf(one.kind);
    }
}

TEST_F(MovementTest, TheOtherSideOfAJointFollows) {
    // The side that follows keeps its own length where it is aligned, so 2 before and 6 after, and
    // takes over the 3 where it is mirrored.
    const struct {
        PathJointKind kind;
        Vector3 before, after;  // when the other one is moved to 3 along x
    } cases[] = {{PathJointKind::Free, {0, 0, -2}, {0, 0, 6}},
                 {PathJointKind::Aligned, {-2, 0, 0}, {-6, 0, 0}},
                 {PathJointKind::Mirrored, {-3, 0, 0}, {-3, 0, 0}}};
    for (const auto& one : cases) {
        PathCreator& path = SceneObject::Create("path").Add<PathCreator>([&](PathCreator& creator) {
            const PathJoint joint{.before = {0, 0, -2}, .after = {0, 0, 6}, .kind = one.kind};
            creator.joints = {joint, joint, joint};
        });
        // Points 2, 3 and 4 are the middle joint with its controls: before, joint, after.
        path.SetControlPoint(4, {3, 0, 0});
        EXPECT_EQ(path.GetControlPoint(2), one.before) << NameOf(one.kind);
        // Undoes the first move by copying a joint that hasn't been touched, so the other side is
        // tried from the same start.
        path.joints[1] = path.joints[0];
        path.SetControlPoint(2, {3, 0, 0});
        EXPECT_EQ(path.GetControlPoint(4), one.after) << NameOf(one.kind);
        // The control lay at 3 along x from the joint, and from the joint's new place that is (3,
        // 5, 0).
        path.SetControlPoint(3, {0, 5, 0});
        EXPECT_EQ(path.GetControlPoint(2), Vector3(3, 5, 0)) << "a joint takes its controls along";
        path.isRing = true;
        // Three joints in a ring make the points 0 to 9, of which 9 is the first joint again.
        path.SetControlPoint(9, {1, 1, 1});
        EXPECT_EQ(path.GetControlPoint(0), Vector3(1, 1, 1)) << "a ring ends where it begins";
    }
}

TEST_F(MovementTest, WhoGoesAroundARingNeverStops) {
    PathCreator& ring = SceneObject::Create("ring").Add<PathCreator>([](PathCreator& path) {
        path.isRing = true;
        path.joints = {{.at = {0, 0, 5}, .before = {-3, 0, 0}}, {.at = {0, 0, -5}, .before = {3, 0, 0}}};
    });
    BezierPathAgent& tractor = SceneObject::Create("tractor").Add<BezierPathAgent>([&](BezierPathAgent& agent) {
        // Set before the start, so the tractor sets off by itself and no one calls MoveLoop.
        agent.around = &ring;
        agent.speed = 4;
        agent.pace = Curve::Constant(0.5f);
    });
    Run(1);
    const Vector3 first = tractor.Owner().Position();
    // Speed 4 times a pace of 0.5 gives 2 units a second. The curve is nearly straight here, so
    // the distance is close to the way driven.
    EXPECT_NEAR(Distance(first, {0, 0, 5}), 2, 0.2f);
    // At 2 units a second, half the length in seconds is one full round.
    Run(ring.Path().Length() / 2);
    EXPECT_LT(Distance(tractor.Owner().Position(), first), 0.2f) << "once around";
}

TEST_F(MovementTest, ScenesTellWhichOfTheirPlacesNobodyCanReach) {
    Make("Bed", {});
    EXPECT_TRUE(FindPlacesOffTheNavMesh().empty());
    // The foot ends up at z 21, past the edge of the ground at 20. It is named twice: as the
    // finish point of the first place and as the approach of the second.
    Make("Bed", {19, 0, 19});
    EXPECT_EQ(FindPlacesOffTheNavMesh(), (std::vector<std::string>{"Bed Foot", "Bed Foot"}));
}

}  // namespace
}  // namespace dawn
