/*
 * Takes effects from the request to the release. An info names a template, ShowAsync makes the
 * effect at a target with a context and perhaps a master, and a handler in the templates writes
 * down when it plays and is released. The fixture fills the type registry, adds the templates and
 * then initializes the manager. Tests move time on with Run, which also hands over the notes made
 * since the last one. Later tests look at the camera, the canvas and particles in the same way.
 */
#include "framework/presentation/EffectsManager.h"

#include <gtest/gtest.h>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/camera/Camera.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/content/Loads.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "framework/camera/CameraController.h"
#include "framework/presentation/EffectHandlers.h"
#include "framework/presentation/SceneBehaviours.h"

namespace dawn {
namespace {

// Shared by all Noting handlers, since templates create them and a test has no pointer to them.
std::string calls;

// Each note ends with a space, so several from one frame stay apart in the one string that a test
// compares.
struct Noting : VisualEffectHandler {
    void OnPlay(const IContext& context) override {
        calls += "play" + std::to_string(context.Get<int>(ContextProperty::Number)) + " ";
    }
    void OnRelease() override { calls += "release "; }
};

struct EffectsTest : testing::Test {
    EffectsTest() {
        // The notes and the type registry outlast a single test, so both are emptied before
        // anything is registered.
        calls.clear();
        Types& types = Types::Get();
        types.Clear();
        RegisterTemplates(types);
        RegisterCanvas(types);
        RegisterPresentation(types);
        RegisterMessageRouting(types);
        // Noting exists in this file only, so it must be added by hand before a template can name
        // it.
        types.Add<Noting>();
        types.Add<ParticleSystem>();
        // Coin has no Noting and leaves no notes; Spark and Badge do.
        Assets::Get().AddText("effects.json5", R"({ Template: {
            Spark: { with: ["WorldEffect", "Noting"] },
            Badge: { with: ["CanvasEffect", "Noting"] },
            Coin: { with: ["OverlayEffect"] },
        } })");
        EffectsManager::Get().Initialize();
    }
    ~EffectsTest() override { Types::Get().Clear(); }

    // Copies the common settings into the base part of the info, so a test names just those that
    // matter to it and the rest keep their defaults.
    template <class Info>
    static Info Of(const char* name, EffectInfo how = {}) {
        Info info;
        static_cast<EffectInfo&>(info) = how;
        info.source = ComponentSource<typename Info::Effect>(AssetReference{name});
        return info;
    }
    std::string Run(double seconds = 0.01) {
        // The frame runs first, so the answer holds the notes of this frame and those made by
        // direct calls since the last Run. The exchange leaves the string empty for the next one.
        frame.Run(seconds);
        return std::exchange(calls, {});
    }
    template <class E>
    static Handle<E> Result(const Task<Handle<E>>& task) {
        // Most tests read this right after asking, which works because a load is done at once
        // unless Loads is given a script with frames.
        return task.Result();
    }

    // Members are made in this order, so the frame and the world are there when house is created.
    Frame frame;
    World world;
    SceneObject& house = SceneObject::Create("house");
};

TEST_F(EffectsTest, PlaysWithItsContextAndGoesAfterItsTime) {
    auto spark = Result(Of<WorldEffectInfo>("Spark").ShowAsync(&house, Context().Add(ContextProperty::Number, 7)));
    EXPECT_EQ(Run(0.25), "play7 ");
    // One frame before and seven here make 8 * 0.25 = 2 seconds. A quarter is exact in binary, so
    // no rounding pushes the sum over the limit.
    for (int i = 0; i < 7; ++i) Run(0.25);
    EXPECT_TRUE(spark) << "exactly two seconds are not over yet";
    // The next hundredth of a second is past the limit: the handler is told and the handle becomes
    // empty in the same frame.
    EXPECT_EQ(Run(0.01), "release ");
    EXPECT_FALSE(spark);
}

TEST_F(EffectsTest, FollowsItsTargetAndEndsWithIt) {
    // Holds the x expected after the target went from 1 to 5, and whether the effect outlives its
    // target. An effect that is left alone stays at 1 and remains; the two that follow arrive at 5
    // and go.
    struct Case {
        PositionMode mode;
        float x;
        bool staysWithoutTarget;
    };
    for (const Case& c : {Case{PositionMode::LeaveItBe, 1, true}, Case{PositionMode::SnapToTarget, 5, false},
                          Case{PositionMode::ParentToTarget, 5, false}}) {
        SceneObject& target = SceneObject::Create("target");
        target.SetPosition({1, 0, 0});
        auto info = Of<WorldEffectInfo>("Spark", {.releaseStrategy = ReleaseStrategy::Manual, .positionMode = c.mode});
        auto spark = Result(info.ShowAsync(&target));
        target.SetPosition({5, 0, 0});
        Run();
        // Must be read before the target is destroyed, as two of the modes lose the effect with
        // it.
        EXPECT_EQ(spark->Owner().Position().x, c.x) << NameOf(c.mode);
        Destroy(&target);
        Run();
        EXPECT_EQ(static_cast<bool>(spark), c.staysWithoutTarget) << NameOf(c.mode);
    }
}

// Three things end an effect or keep it from coming: its master being switched off, a release of
// all effects, and such a release while it is still loading.
TEST_F(EffectsTest, EndsWithItsMasterOrTheGameMode) {
    auto info = Of<WorldEffectInfo>("Spark", {.releaseStrategy = ReleaseStrategy::Manual});
    SceneObject& unit = SceneObject::Create("unit");
    // The first has unit as its master and the second has none, so switching unit off concerns
    // only the first.
    auto ofUnit = Result(info.ShowAsync(&house, {}, &unit)), ofMode = Result(info.ShowAsync(&house));
    unit.SetActive(false);
    // No frame has run since, so the object may still exist. Either an empty handle or an effect
    // that no longer plays will do.
    EXPECT_FALSE(ofUnit && ofUnit->IsPlaying());
    EXPECT_FALSE(Result(info.ShowAsync(&house, {}, &unit))) << "its master is off";
    EffectsManager::Get().ReleaseEffects();
    EXPECT_FALSE(ofMode && ofMode->IsPlaying());
    // The release ends what was there but does not bar effects asked for afterwards.
    EXPECT_TRUE(Result(info.ShowAsync(&house)));

    // The load now takes two frames, which puts the release between the request and its arrival.
    // Five frames are more than enough for it to come in.
    Loads::Get().Script("Spark", {.frames = 2});
    const auto late = info.ShowAsync(&house);
    EffectsManager::Get().ReleaseEffects();
    for (int i = 0; i < 5; ++i) Run();
    EXPECT_FALSE(late.Result()) << "it was asked for in another place";
}

// Show and Hide may come faster than the load. What counts is the last call, and however many
// requests were made, no more than one object may be left.
TEST_F(EffectsTest, OnlyTheLastWishOfAnInstanceIsFulfilled) {
    Loads::Get().Script("Spark", {.frames = 2});
    WorldEffectInstance badge(Of<WorldEffectInfo>("Spark", {.releaseStrategy = ReleaseStrategy::Manual}), &house);
    badge.Show();
    // Comes while the load is still under way, so there is no effect yet that could be hidden.
    badge.Hide();
    for (int i = 0; i < 5; ++i) Run();
    EXPECT_FALSE(badge.Get()) << "it was hidden before it was there";
    // An empty handle alone would not show whether the late arrival was left lying under the root.
    EXPECT_EQ(EffectsManager::Get().WorldRoot()->ChildCount(), 0u);

    Loads::Get().Script("Spark", {.frames = 2});
    badge.Show();
    // Both calls come before the first load is done; two children under the root would mean that
    // each had made an effect.
    badge.Show();
    for (int i = 0; i < 5; ++i) Run();
    EXPECT_TRUE(badge.Get());
    EXPECT_EQ(EffectsManager::Get().WorldRoot()->ChildCount(), 1u);
    // Overwriting the instance gives up its hold on the effect, and the object is gone after the
    // next frame.
    badge = {};
    Run();
    EXPECT_EQ(EffectsManager::Get().WorldRoot()->ChildCount(), 0u) << "nobody holds it any more";
}

TEST_F(EffectsTest, ChanceIsOnlyAskedWhereThereIsSome) {
    // A chance of 1 must not draw. If it took the 0.5, the next two would get 0.51 and 0.0 and
    // both of their results would turn around. As it is, 0.5 passes against a chance of 0.5 and
    // 0.51 does not.
    Random::Engine().Script({0.5, 0.51, 0.0});
    EXPECT_TRUE(Result(Of<WorldEffectInfo>("Spark", {.chance = 1}).ShowAsync(&house)));
    EXPECT_TRUE(Result(Of<WorldEffectInfo>("Spark", {.chance = 0.5f}).ShowAsync(&house)));
    EXPECT_FALSE(Result(Of<WorldEffectInfo>("Spark", {.chance = 0.5f}).ShowAsync(&house)));
    // Zero does not mean never: the effect is shown.
    EXPECT_TRUE(Result(Of<WorldEffectInfo>("Spark", {.chance = 0}).ShowAsync(&house)));
    // The engine is shared, so the script is emptied for the tests that follow.
    Random::Engine().Script({});
}

TEST_F(EffectsTest, ABadgeIsPinnedOverItsPlaceAndGrowsWithTheView) {
    SceneObject& rig = SceneObject::Create("rig");
    // The eye is a child of the rig and stands 100 behind it, so it looks down at a slant and
    // world and screen axes differ. A badge that merely copied the world position would miss its
    // place.
    rig.SetRotation(Quaternion::Euler({30, 45, 0}));
    SceneObject& eye = SceneObject::Create("eye", &rig);
    eye.SetLocalPosition({0, 0, -100});
    eye.Add<Camera>().orthographicSize = 60;
    rig.Add<CameraMovementController>();
    // The range takes in 60 and 15, the two view sizes used below.
    rig.Add<OrthographicCameraZoomController>([](auto& zoom) { zoom.elasticZoom = {1, 100}; });
    auto& camera = rig.Add<CameraController>();
    house.SetPosition({10, 0, 0});

    auto info = Of<CanvasEffectInfo>("Badge", {.positionMode = PositionMode::SnapToTarget, .showOnlyIfVisible = true});
    auto badge = Result(info.ShowAsync(&house));
    // The first round checks where the badge begins, the second that it goes along when the house
    // moves by 4.
    for (float x : {10.0f, 14.0f}) {
        house.SetPosition({x, 0, 0});
        Run();
        const Vector2 pixel = Screen::Get().ToPixel(badge->Owner().Position().XY());
        // The two positions come from different spaces, so both are turned into pixels and may
        // differ by less than half of one.
        EXPECT_LT(Distance(pixel, camera.Camera().WorldToScreen(house.Position()).XY()), 0.5f);
    }
    // Both scales are 30 divided by the view size: 30 / 60 = 0.5 here and 30 / 15 = 2 after the
    // zoom.
    EXPECT_FLOAT_EQ(badge->Owner().LocalScale().x, 0.5f);
    camera.Zoom().SetZoom(15);
    Run();
    EXPECT_FLOAT_EQ(badge->Owner().LocalScale().x, 2);
    house.SetPosition({500, 0, 0});
    // At 500 the house is far outside a view of size 15, and with showOnlyIfVisible the request
    // gives nothing.
    EXPECT_FALSE(Result(info.ShowAsync(&house)));

    // A screen that hides the city hides its badges too.
    Widgets::Text("text", badge->Owner()).SetText("12");
    Widgets::Float(badge->Owner(), {0.5f, 0.5f}, {}, {100, 100});
    // The house returns into view, so the text can be seen once before the camera goes off and its
    // absence afterwards means something.
    house.SetPosition({10, 0, 0});
    Run();
    EXPECT_EQ(Screen::Get().Texts(), std::vector<std::string>{"12"});
    camera.TurnOff();
    Run();
    EXPECT_EQ(Screen::Get().Texts(), std::vector<std::string>{});
}

// A number is 60 high and rises by 100, and the words hang 90 above the same spot. Without
// stepping aside it would run straight through them.
TEST_F(EffectsTest, NumbersRiseWhereNothingElseIsRead) {
    Assets::Get().AddText("numbers.json5", R"({ Template: {
        Yield: { size: [10, 10],
            with: [{ class: "CanvasEffect", scaleMode: "Constant" }, { class: "StepAsideEffectHandler", rise: 100 }],
            children: { Number: { size: [200, 60], with: ["Label"] } } },
        Speech: { size: [10, 10], with: [{ class: "CanvasEffect", scaleMode: "Constant" }],
            children: { Words: { size: [300, 60], position: [0, 90, 0], with: ["Label"] } } },
    } })");
    SceneObject& rig = SceneObject::Create("rig");
    SceneObject& eye = SceneObject::Create("eye", &rig);
    eye.SetLocalPosition({0, 0, -100});
    eye.Add<Camera>().orthographicSize = 60;
    rig.Add<CameraMovementController>();
    rig.Add<OrthographicCameraZoomController>();
    rig.Add<CameraController>();
    // Leaves the effect standing, as its release is manual, so everything shown earlier is still
    // in the way of the next one. The result is the label's rectangle after two frames.
    const auto show = [&](const char* name) {
        auto effect = Result(Of<CanvasEffectInfo>(name, {.releaseStrategy = ReleaseStrategy::Manual,
                                                         .positionMode = PositionMode::SnapToTarget})
                                 .ShowAsync(&house));
        Label* label = effect->Owner().GetHereOrBelow<Label>();
        label->SetText("+4,592");
        Run();
        Run();
        return label->Owner().Rect()->WorldRect();
    };
    // The words come first, since it is the numbers that have to make room.
    const Rect words = show("Speech");
    std::vector<Rect> numbers;
    for (int i = 0; i < 2; ++i) {
        const Rect number = show("Yield");
        // The whole way of the label: its own height of 60 and the rise of 100 make 160.
        const Rect way{number.x, number.y, number.width, 160};
        EXPECT_FALSE(way.Overlaps(words));
        // Numbers are compared by the places measured for them, not by their whole ways.
        for (const Rect& other : numbers) EXPECT_FALSE(number.Overlaps(other));
        numbers.push_back(number);
    }
}

TEST_F(EffectsTest, AnOverlayEffectLeavesTheControlItCameFrom) {
    SceneObject& button = SceneObject::Create("button", &Canvas::Create("screen").Owner());
    button.MakeRect().anchoredPosition = {100, 200};
    auto coin = Result(Of<OverlayEffectInfo>("Coin").ShowAsync(&button));
    // The effect hangs under the common root and not under the button, yet its world position must
    // be that of the button.
    EXPECT_EQ(coin->Owner().Parent(), EffectsManager::Get().OverlayEffectsRoot());
    EXPECT_LT(Distance(coin->Owner().Position(), button.Position()), 0.01f);
}

// A frame around a control, with a picture and a time that the game hands over.
TEST_F(EffectsTest, AnEffectTakesItsLookFromTheContext) {
    // Frame gathers handlers that each read something different, while Finder shows a Badge when
    // the channel Found gets a message.
    Assets::Get().AddText("frame.json5", R"({ Channel: { Found: {} }, Template: {
        Frame: {
            with: ["OverlayEffect", "FitRectTransformEffectHandler",
                { class: "FillImageEffectHandler", fillImage: "Ring" }, "ParticleSystem",
                   { class: "ParticlesTextureSheetSpriteEffectHandler", particles: ["Frame"],
                       spriteGetter: { property: "Sprite" } }],
            children: { Ring: { with: ["Image"] },
                Last: { with: [{ class: "SetSiblingIndexEffectHandler", index: 0 }] } },
        },
        Finder: { with: [{ class: "CanvasEffectMessageReactor", receiver: "Found",
            targetGetter: { property: "GameObject" }, effectInfo: { source: "Badge" } }] },
    } })");
    SceneObject& button = SceneObject::Create("button", &Canvas::Create("screen").Owner());
    button.MakeRect().SetSize({220, 70});
    Sprite star;
    auto frame = Result(Of<OverlayEffectInfo>("Frame", {.releaseStrategy = ReleaseStrategy::Manual})
                            .ShowAsync(&button, Context()
                                                    .Add(ContextProperty::UseTypeInsteadProperty, &button)
                                                    .Add(ContextProperty::Duration, 2.0f)
                                                    .Add(ContextProperty::Sprite, &star)));
    ASSERT_TRUE(frame);
    // Ten frames of 0.1 make 1 of the 2 seconds in the context, so the ring stands at one half,
    // give or take a frame.
    for (int i = 0; i < 10; ++i) Run(0.1);
    SceneObject& shown = frame->Owner();
    EXPECT_EQ(shown.Rect()->Size(), (Vector2{220, 70}));
    EXPECT_EQ(shown.Get<ParticleSystem>()->sprite.Get(), &star);
    EXPECT_NEAR(shown.FindChild("Ring")->Get<Image>()->fill, 0.5f, 0.1f);
    // Last is written after Ring, so only its handler with index 0 can have brought it to the
    // front.
    EXPECT_EQ(shown.Children()[0]->Name(), "Last");

    Assets::Get().Find<Template>("Finder")->Instantiate().SetActive(true);
    Run();
    EmptyContextMessage message;
    message.Add(ContextProperty::GameObject, &house);
    Assets::Get().Find<Channel>("Found")->Send(message);
    // The message carries no number, so just the word is looked for. Frame has no Noting, so the
    // note can only come from the Badge.
    EXPECT_NE(Run().find("play"), std::string::npos);
}

// The emitter is laid out for a view of 10 and the camera shows 20, so sizes and extents must
// double. Grains live for 100 seconds, so those from the first place are still there at the
// second.
TEST_F(EffectsTest, AStormIsWhereTheCameraLooks) {
    SceneObject& eye = SceneObject::Create("eye");
    auto& camera = eye.Add<Camera>();
    camera.orthographicSize = 20;
    SceneObject& storm = SceneObject::Create("storm");
    auto& dust = storm.Add<ParticleSystem>([](ParticleSystem& system) {
        system.shape = EmitterShape::View;
        system.extents = {10, 10, 10};
        system.lifetime = {100, 100};
        system.size = {1, 1};
    });
    storm.Add<ParticleCameraData>([](ParticleCameraData& data) { data.usualView = 10; });
    Run(1);
    // The second place is 300 away in x, far more than the reach of 20, so a grain left behind
    // would be noticed at once.
    for (const Vector3 place : {Vector3{0, 0, 0}, Vector3{300, 50, -70}}) {
        eye.SetPosition(place);
        for (int i = 0; i < 2; ++i) Run(0.1);
        ASSERT_FALSE(dust.Particles().empty());
        EXPECT_EQ(dust.SizeOf(dust.Particles().front()), 2) << "as large from twice as far";
        float farthest = 0;
        for (const Particle& grain : dust.Particles())
            farthest = std::max(farthest, std::abs(grain.position.x - place.x));
        // Beyond 10 means that the extents have grown with the view; the limit of 20 is the
        // doubled extent, with a little room for rounding.
        EXPECT_GT(farthest, 10);
        EXPECT_LE(farthest, 20.1f) << "those from before have come along";
    }
}

TEST_F(EffectsTest, ParticlesFlyToTheirTarget) {
    SceneObject& purse = SceneObject::Create("purse");
    purse.SetPosition({200, 0, 0});
    SceneObject& burst = SceneObject::Create("burst");
    auto& coins = burst.Add<ParticleSystem>([](ParticleSystem& system) {
        // Nothing comes by itself: the system does not start alone and has no steady rate, so the
        // one burst of 5 is all there is. A lifetime of 60 keeps age from removing any during the
        // test.
        system.playsAtOnce = system.loop = false;
        system.rate = 0;
        system.bursts = {{.time = 0, .count = 5}};
        system.lifetime = {60, 60};
    });
    // With both delays equal, the moment at which a particle sets off is not left to chance.
    auto& magnet = burst.Add<MagnetParticles>([](MagnetParticles& m) { m.delay = m.maxDelay = 0.5f; });
    int arrived = 0, ended = 0;
    // The first function counts each particle that arrives, the second the end of the whole
    // flight.
    magnet.OnParticlesFlew().Subscribe(Lifetime::Forever(), [&] { ++arrived; }, [&] { ++ended; });
    magnet.Launch(&purse);
    // 60 * 0.02 = 1.2 seconds: all five are out and none has arrived. After the same time again,
    // all have.
    for (int i = 0; i < 60; ++i) Run(0.02);
    EXPECT_EQ(coins.Particles().size(), 5u);
    EXPECT_EQ(arrived, 0);
    for (int i = 0; i < 60; ++i) Run(0.02);
    EXPECT_EQ(arrived, 5);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(coins.Particles().empty());
}

}  // namespace
}  // namespace dawn
