/*
 * Builds lists of steps in code or from content, plays them frame by frame and compares the
 * object's scale or other values with what the steps should have reached by then. The lengths from
 * TotalDuration are also held against those of the tweens that are built. The last test leaves
 * tweens aside and checks how animators are given their states.
 */
#include "framework/presentation/TweenConstructor.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "framework/presentation/AnimationCommands.h"
#include "framework/presentation/EffectHandlers.h"
#include "framework/presentation/TweenComponents.h"

namespace dawn {
namespace {

struct TweenConstructorTest : testing::Test {
    // Linear, so the size at any moment can be reckoned: halfway from 3 to 5 it is 4.
    std::shared_ptr<ScaleTweenComponent> Scale(float to, float duration, float delay = 0) {
        auto scale = std::make_shared<ScaleTweenComponent>();
        scale->target = &object;
        scale->targetScale = {to, to, to};
        scale->duration = duration;
        scale->delay = delay;
        scale->ease = Ease::Linear;
        return scale;
    }
    void Run(double seconds) {
        // Rounded because a product such as 1.1 * 100 comes out slightly above 110 and would add a
        // frame.
        for (int i = 0; i < std::lround(seconds * 100); ++i) frame.Run(0.01);
    }
    float Size() const { return object.LocalScale().x; }

    Frame frame;
    World world;
    // Declared after frame and world, so it ends before they do.
    Lifetime life;
    SceneObject& object = SceneObject::Create("object");
};

TEST_F(TweenConstructorTest, LengthIsThatOfTheLongestInEachGroup) {
    TweenConstructor constructor;
    constructor.steps = {{.interval = 1},
                         {.tweenComponent = Scale(2, 2), .mode = TweenMode::Join},
                         {.tweenComponent = Scale(3, 0.2f, 0.3f)}};
    // The interval of 1 and the joined 2 form a group of 2 seconds; the last step takes 0.2 and
    // its delay of 0.3. That makes 2.5, and 7.5 for three cycles.
    EXPECT_FLOAT_EQ(constructor.TotalDuration(), 2.5f);
    EXPECT_FLOAT_EQ(constructor.GetTween().Duration(), 2.5f);
    constructor.loop = true;
    EXPECT_TRUE(std::isinf(constructor.TotalDuration()));
    constructor.loopCycles = 3;
    EXPECT_FLOAT_EQ(constructor.TotalDuration(), 7.5f);
}

TEST_F(TweenConstructorTest, OneThatLeadsBackToItselfEndsThere) {
    auto& first = object.Add<TweenConstructorBehaviour>();
    auto& second = SceneObject::Create("second").Add<TweenConstructorBehaviour>();
    first.tweenConstructor.steps = {{.interval = 1}, {.otherSequence = &second}};
    second.tweenConstructor.steps = {{.interval = 2}, {.otherSequence = &first}};
    // 1 of its own and 2 of the second, whose step back to the first adds nothing.
    EXPECT_FLOAT_EQ(first.tweenConstructor.TotalDuration(), 3);
    EXPECT_FLOAT_EQ(first.GetTween().Duration(), 3);
    first.tweenConstructor.FastForward();
    // Getting here shows that the circle ends for FastForward too, and a completed tween is kept.
    EXPECT_TRUE(first.GetTween().IsActive());
}

TEST_F(TweenConstructorTest, StartValuesAreThereFromTheBeginning) {
    auto late = Scale(5, 1);
    late->startScale = Vector3{3, 3, 3};
    TweenConstructor constructor;
    constructor.steps = {{.interval = 1}, {.tweenComponent = late}};
    const Tween tween = constructor.GetTween();
    Run(0.1);
    EXPECT_EQ(Size(), 1) << "it waits to be played";
    tween.Play(life);
    Run(0.5);
    // The interval still runs, yet the start scale is already set.
    EXPECT_EQ(Size(), 3);
    Run(1);
    // 1.5 seconds in, the scaling from 3 to 5 is half done.
    EXPECT_NEAR(Size(), 4, 0.1f);
    EXPECT_EQ(constructor.GetTween(), tween);
    constructor.FastForward();
    // No frame is needed: the jump sets the final size directly.
    EXPECT_EQ(Size(), 5);
    tween.Restart(life);
    Run(0.5);
    EXPECT_EQ(Size(), 3);
    const Context context;
    // Asking with a context, even an empty one, ends the common tween and gives another.
    EXPECT_NE(constructor.GetTween(&context), tween);
    EXPECT_FALSE(tween.IsActive());
}

TEST_F(TweenConstructorTest, StandsStillUntilThePlayerTaps) {
    TweenConstructor constructor;
    constructor.steps = {{.tweenComponent = std::make_shared<WaitForAnyClickTweenHandler>()},
                         {.tweenComponent = Scale(2, 0.5f)}};
    constructor.GetTween().Play(life);
    Run(2);
    // The time spent waiting counts for nothing: after the tap the scaling still needs its full
    // 0.5 seconds.
    EXPECT_EQ(Size(), 1);
    Input::Get().Tap({10, 10});
    Run(0.6);
    EXPECT_EQ(Size(), 2);
}

TEST_F(TweenConstructorTest, FadedControlsDontReact) {
    struct Case {
        float alpha;
        bool before, after;
    };
    CanvasGroup& group = object.Add<CanvasGroup>();
    // Full alpha turns the group on and 0.05 turns it off, while 0.3 leaves it as it was, which
    // takes two cases to show.
    for (const Case& c : {Case{1, false, true}, {0.05f, true, false}, {0.3f, true, true}, {0.3f, false, false}}) {
        auto fade = std::make_shared<CanvasGroupTweenComponent>();
        fade->canvasGroup = &group;
        fade->targetAlpha = c.alpha;
        group.interactable = c.before;
        TweenConstructor constructor;
        constructor.steps = {{.tweenComponent = fade}};
        constructor.GetTween().Play(life);
        // Longer than the default duration of 0.2, so each fade is over.
        Run(0.3);
        EXPECT_EQ(group.alpha, c.alpha);
        EXPECT_EQ(group.interactable, c.after);
    }
}

TEST_F(TweenConstructorTest, ContentDescribesThem) {
    Types& types = Types::Get();
    types.Clear();
    RegisterTemplates(types);
    RegisterCanvas(types);
    RegisterPresentation(types);
    Assets::Get().AddText("chest.json5", R"({ Template: { Chest: {
        with: [{ class: "TweenConstructorBehaviour", playsAtStart: true, tweenConstructor: { steps: [
            { tweenComponent: { class: "ScaleTweenComponent", target: "Lid", targetScale: [2, 2, 2], duration: 0.5 } },
            { tweenComponent: { class: "SizeTweenComponent", target: "Lid", targetSize: [300, 50] }, mode: "Join" },
            { callback: [["Lid", "FadeIn"]] },
        ] } }],
        children: { Lid: { with: ["Image", "FadeGraphicsBehaviour"] } },
    } } })");
    SceneObject& chest = Assets::Get().Find<Template>("Chest")->Instantiate();
    SceneObject& lid = *chest.FindChild("Lid");
    Run(0.4);
    // The callback waits for the longer of the two joined tweens, 0.5 seconds, so the fade has not
    // begun at 0.4.
    EXPECT_EQ(lid.Get<Image>()->color.a, 0);
    Run(1.2);
    EXPECT_EQ(lid.LocalScale().x, 2);
    EXPECT_EQ(lid.Rect()->sizeDelta, Vector2(300, 50));
    EXPECT_EQ(lid.Get<Image>()->color.a, 1);
    types.Clear();
}

TEST_F(TweenConstructorTest, OneWishAFrameReachesAnAnimator) {
    Animator& animator = object.Add<Animator>();
    auto& buffer = AnimationCommandBuffer::Get();
    int entered = 0;
    animator.Entered().Subscribe(life, [&] { ++entered; });
    buffer.PlayState(&animator, 5);
    // Replaces the wish before it in the same frame, so state 5 is never entered.
    buffer.PlayState(&animator, 6);
    Run(0.02);
    EXPECT_EQ(animator.CurrentState(), 6);
    EXPECT_EQ(entered, 1);
    buffer.PlayState(&animator, 6);
    Run(0.02);
    EXPECT_EQ(entered, 1) << "it plays already";
    // Asks for a new beginning. The second wish wins the state but keeps this demand, so 6 is
    // entered again although it plays already.
    buffer.PlayState(&animator, 5, false, -1, true);
    buffer.PlayState(&animator, 6, false, -1);
    Run(0.02);
    EXPECT_EQ(entered, 2) << "the first wish of the frame was for a new beginning";

    Animator& partner = SceneObject::Create("partner").Add<Animator>();
    SequenceSSM::CreateAndRun({StartSyncedAnimations(&animator, 7, false, &partner, 8, false)});
    Run(0.02);
    EXPECT_EQ(animator.CurrentState(), 7);
    EXPECT_EQ(partner.CurrentState(), 8) << "two begin together";
}

}  // namespace
}  // namespace dawn
