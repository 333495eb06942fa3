/*
 * Drives an Animator and a SkeletalAnimation with frames of known length and compares what they
 * report as one string. The fixture loads a controller from JSON5 text, puts a listener on the
 * scene object and subscribes to entries and exits, so clip events and state notices land in the
 * same string in the order they happen. A test sets parameters or asks for states, runs a frame
 * and takes the string, which empties it for the next step.
 */
#include "engine/motion/Animator.h"

#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/motion/SkeletalAnimation.h"
#include "engine/scene/World.h"
#include "engine/system/Hash.h"

namespace dawn {
namespace {

struct AnimatorTest : testing::Test {
    Frame frame;
    World world;
    Lifetime life;
    std::string calls;
    // Members are built in the order they stand here, so the frame and the world exist before the
    // controller is loaded and the object is created.
    AnimatorController& fighter = LoadFighter();
    SceneObject& object = SceneObject::Create("fighter");

    struct Listener : Behaviour, IAnimationEvents {
        void OnAnimationEvent(const ClipEvent& event) override { *calls += event.function + " "; }
        std::string* calls;
    };

    AnimatorTest() {
        object.Add<Listener>([this](Listener& listener) { listener.calls = &calls; });
    }
    // LoadFighter registers the motion types anew for each fixture, so the shared registry is
    // emptied in between.
    ~AnimatorTest() override { Types::Get().Clear(); }

    // Static, because it runs while the fixture's members are still being built. The events of
    // Attack are listed out of order on purpose: "swing" at 0 has to come before "hit" at 0.4.
    static AnimatorController& LoadFighter() {
        RegisterMotion(Types::Get());
        Assets::Get().AddText("fighter.json5", R"({ AnimatorController: { Fighter: {
            states: [
                { name: "Idle", loop: true },
                { name: "Attack", seconds: 0.5, loop: true, events: [[0.4, "hit"], [0, "swing"]] },
                { name: "Jump", seconds: 0.3, events: [[0.1, "leap"]], next: "Land" },
                { name: "Land", seconds: 0.2, next: "Idle" },
                { name: "Fall", seconds: 0.2 },
            ],
            transitions: [
                { from: "Idle", to: "Attack", parameter: "Attack" },
                { from: "Attack", to: "Idle", parameter: "Attack", atLeast: 0, atMost: 0 },
                { to: "Jump", parameter: "jump" },
            ],
        } } })");
        return *Assets::Get().Find<AnimatorController>("Fighter");
    }
    // Notes entries as "+" and exits as "-", followed by the state's name and its length in tenths
    // of a second. A state the fighter doesn't know keeps its number, so state 7 with a length of
    // one second reads "+710 ".
    Animator& AddAnimator(Handle<AnimatorController> controller) {
        Animator& animator = object.Add<Animator>([&](Animator& made) { made.SetController(controller); });
        auto note = [this](const char* mark) {
            return [this, mark](const Animator::Notice& notice) {
                std::string name = std::to_string(notice.state);
                for (auto& state : fighter.states) {
                    if (NameHash(state.clip.name) == notice.state) name = state.clip.name;
                }
                calls += mark + name + std::to_string(std::lround(notice.seconds * 10)) + " ";
            };
        };
        animator.Entered().Subscribe(life, note("+"));
        animator.Exited().Subscribe(life, note("-"));
        return animator;
    }
    std::string Play(double seconds) {
        frame.Run(seconds);
        return std::exchange(calls, "");
    }
};

TEST_F(AnimatorTest, ParametersLeadFromStateToState) {
    Animator& animator = AddAnimator(&fighter);
    EXPECT_EQ(Play(0.1), "+Idle10 ");
    animator.SetBool(NameHash("Attack"), true);
    animator.SetSpeed(2);
    // Lengths are told as they last at the present speed: Idle's 1 s becomes 0.5, noted as 5, and
    // Attack's 0.5 s becomes 0.25, rounded to 3. The frame covers one whole round of Attack, hence
    // the second swing.
    EXPECT_EQ(Play(0.25), "-Idle5 +Attack3 swing hit swing ") << "at double speed events come twice as fast";
    EXPECT_EQ(animator.CurrentState(), NameHash("Attack"));
    EXPECT_NEAR(animator.FadedIn(), 1, 1e-5);
    animator.SetSpeed(0);
    EXPECT_EQ(Play(0.25), "");
    animator.SetSpeed(1);
    animator.SetBool(NameHash("Attack"), false);
    EXPECT_EQ(Play(0.1), "-Attack5 +Idle10 ");
    animator.SetTrigger(NameHash("jump"));
    EXPECT_EQ(Play(0.25), "-Idle10 +Jump3 leap ");
    // Jump is over after 0.3 s of these two frames and the remaining 0.2 s already counts for
    // Land, so 0.05 s more is enough to leave Land.
    EXPECT_EQ(Play(0.25), "-Jump3 +Land2 ") << "the trigger was used up";
    EXPECT_EQ(Play(0.05), "-Land2 +Idle10 ");
}

TEST_F(AnimatorTest, PlaysWhatIsAskedForLast) {
    Animator& animator = AddAnimator(&fighter);
    animator.Play(NameHash("Attack"));
    animator.CrossFade(NameHash("Jump"), 0.2f, 0.15f);
    // Attack was asked for first but leaves no trace, as the later request replaces it before a
    // frame has run.
    EXPECT_EQ(Play(0.05), "+Jump3 ") << "the event before the offset is left out";
    // 0.05 s of a fade of 0.2 s is a quarter. The clip began at 0.15 s and stands at 0.2 of 0.3 s,
    // two thirds.
    EXPECT_NEAR(animator.FadedIn(), 0.25f, 1e-5);
    EXPECT_NEAR(animator.NormalizedTime(), 0.6667f, 1e-3);
    animator.Play(NameHash("Attack"), 0.5f);
    // The offset given to Play is a share of the length: half of 0.5 s is 0.25, and 0.15 s more
    // just reaches the hit at 0.4.
    EXPECT_EQ(Play(0.15), "-Jump3 +Attack5 hit ");
    AnimatorController other;
    other.states = {{{.name = "Attack"}, ""}};
    animator.SetController(&other);
    // The new controller has a state of the same name, so that one plays on with neither exit nor
    // entry told.
    EXPECT_EQ(Play(0.05), "");
    EXPECT_EQ(animator.CurrentState(), NameHash("Attack"));
}

TEST_F(AnimatorTest, TellsOfTheExitWithoutAnythingToShow) {
    Animator& animator = AddAnimator(nullptr);
    animator.Play(7);
    EXPECT_EQ(Play(0.25), "+710 ");
    for (int i = 0; i < 2; ++i) Play(0.25);
    // An unknown state lasts one second, which is up with the fourth frame of 0.25 s. It stays the
    // current state after its exit.
    EXPECT_EQ(Play(0.25), "-710 ");
    EXPECT_EQ(animator.CurrentState(), 7);
    animator.SetController(&fighter);
    animator.Play(NameHash("Fall"));
    // Fall has no next state and is shorter than the frame, so both notices come at once.
    EXPECT_EQ(Play(0.25), "+Fall2 -Fall2 ");
    animator.Play(NameHash("Idle"));
    EXPECT_EQ(Play(0.25), "+Idle10 ") << "the exit is told once";
    object.SetActive(false);
    animator.Play(NameHash("Land"));
    EXPECT_EQ(Play(0.25), "");
    object.SetActive(true);
    EXPECT_EQ(Play(0.1), "+Land2 ");
    object.SetActive(false);
    object.SetActive(true);
    // Switching the object off and on drops Land without a notice of its exit.
    EXPECT_EQ(Play(0.1), "+Idle10 ");
}

TEST_F(AnimatorTest, StatesTakeTheirLengthAndEventsFromTheSkeleton) {
    Assets::Get().AddText("bodies.json5", R"({
        Skeleton: { Body: { clips: [
            { name: "Idle", loop: true }, { name: "Blow", seconds: 0.6, events: [[0.3, "OnHit"]],
                keys: [{ seconds: 0.6, rightArm: [90, 0, 0] }] },
            { name: "Shot", seconds: 0.4, events: [[0.1, "OnHit"]] },
        ] } },
        AnimatorController: {
            Boxer: { skeleton: "Body", states: [{ name: "Idle" }, { name: "Attack", shows: "Blow", next: "Idle" }],
                     transitions: [{ from: "Idle", to: "Attack", parameter: "Attack" }] },
            Archer: { like: "Boxer", states: [{ name: "Attack", shows: "Shot", next: "Idle" }] },
        },
    })");
    // Plays one attack and returns its length. The parameter is taken back after a single short
    // frame, or Idle would lead straight into a second attack.
    auto fight = [this](const char* name) {
        calls.clear();
        Animator& animator = AddAnimator(Assets::Get().Find<AnimatorController>(name));
        Play(0.05);
        animator.SetBool(NameHash("Attack"), true);
        Play(0.01);
        animator.SetBool(NameHash("Attack"), false);
        EXPECT_EQ(animator.CurrentState(), NameHash("Attack"));
        const float length = animator.CurrentLength();
        frame.Run(0.2);
        const std::string before = std::exchange(calls, "");
        const Moment now = animator.Now();
        EXPECT_EQ(now.motion->name, std::string(name) == "Boxer" ? "Blow" : "Shot");
        // About 0.21 s into the attack, the event of Shot at 0.1 has passed and that of Blow at
        // 0.3 has not.
        EXPECT_EQ(before.find("OnHit") != std::string::npos, std::string(name) == "Archer")
            << "a shot leaves before a blow falls";
        for (int i = 0; i < 3; ++i) frame.Run(0.2);
        EXPECT_EQ(animator.CurrentState(), NameHash("Idle")) << "each goes back to how he stood";
        Destroy(&animator);
        return length;
    };
    EXPECT_FLOAT_EQ(fight("Boxer"), 0.6f);
    EXPECT_FLOAT_EQ(fight("Archer"), 0.4f);
    const Motion& blow = *Assets::Get().Find<Skeleton>("Body")->Find("Blow");
    EXPECT_FLOAT_EQ(blow.At(0)[Pose::RightArm].x, 0);
    // The one key stands at the end with 90 degrees and the arm starts from 0, so half way it is
    // at 45.
    EXPECT_FLOAT_EQ(blow.At(0.5f)[Pose::RightArm].x, 45);
    EXPECT_FLOAT_EQ(blow.At(1)[Pose::RightArm].x, 90);
}

TEST_F(AnimatorTest, SkeletalClipsFollowEachOther) {
    Skeleton lock;
    lock.clips = {{{.name = "shake", .seconds = 0.2f, .events = {{0.1f, "rattle"}}}},
                  {{.name = "open", .seconds = 0.4f}}};
    lock.skins = {"rare"};
    SkeletalAnimation& animation = object.Add<SkeletalAnimation>();
    animation.skeleton = &lock;
    animation.Events().Subscribe(life, [this](const ClipEvent& event) { calls += event.function + " "; });
    EXPECT_EQ(animation.Duration(), 0);
    animation.Play("shake", true);
    EXPECT_EQ(Play(0.25), "rattle ");
    EXPECT_EQ(Play(0.1), "rattle ");
    animation.Queue("open");
    // The queued clip waits for the running round to end at 0.4 s. At 0.45 s "open" is 0.05 s in,
    // an eighth of its 0.4 s.
    EXPECT_EQ(Play(0.1), "");
    EXPECT_EQ(animation.Playing().Playing().name, "open");
    EXPECT_FLOAT_EQ(animation.Duration(), 0.4f);
    EXPECT_NEAR(animation.Playing().Share(), 0.125f, 1e-3);
    animation.JumpToEnd();
    EXPECT_TRUE(animation.Playing().IsAtEnd());
    EXPECT_TRUE(animation.SetSkin("rare"));
    EXPECT_FALSE(animation.SetSkin("common"));
    EXPECT_EQ(animation.Skin(), "rare");
}

}  // namespace
}  // namespace dawn
