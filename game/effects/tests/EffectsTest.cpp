/*
 * Checks rewards in flight, damage numbers and progress rings as the player would see them. The
 * fixture fills the global type registry, registers the services, adds the content folders and
 * then initializes the effects manager. Each test publishes a message or calls the effects
 * database, lets frames pass in steps of 0.02 seconds, and looks at what hangs below the manager's
 * effect roots.
 */
#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/binding/Binding.h"
#include "engine/canvas/Widgets.h"
#include "engine/content/Assets.h"
#include "engine/models/SolidModel.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "framework/audio/AudioService.h"
#include "framework/camera/CameraController.h"
#include "framework/presentation/EffectHandlers.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/session/RunningGame.h"
#include "game/effects/EffectsDatabase.h"
#include "game/effects/ResourceEffects.h"
#include "game/effects/RewardFlight.h"

namespace dawn {
namespace {

struct GameEffectsTest : testing::Test {
    GameEffectsTest() {
        Types& types = Types::Get();
        // The registry is global, so what an earlier test left in it goes first; the destructor
        // empties it again.
        types.Clear();
        RegisterTemplates(types);
        RegisterGraphics(types);
        RegisterModels(types);
        RegisterCanvas(types);
        RegisterBinding(types);
        RegisterPresentation(types);
        RegisterEffects(types);
        // The bar template in the last test names this class, so it has to be known by then.
        types.Add<ProgressBar>();
        RegisterAudio(types);
        RegisterAudioService(types);
        ServicesRegistry::Register(life, messages);
        // Sprites are made from their names here, which lets a test give an emoji as an icon and
        // read it back as the glyph.
        Assets::Get().SetStandIn<Sprite>(Sprite::Named);
        for (const char* folder : {"content/effects", "content/looks", "content/audio"})
            Assets::Get().AddFolder(folder);
        EffectsManager::Get().Initialize();
    }
    ~GameEffectsTest() override { Types::Get().Clear(); }

    static SceneObject& Make(const char* name) { return Assets::Get().Find<Template>(name)->Instantiate(); }
    static SceneObject& PlaceAt(Vector2 position) {
        SceneObject& place = SceneObject::Create("place");
        place.MakeRect().anchoredPosition = position;
        return place;
    }
    void Run(double seconds) {
        // Rounding keeps the number of frames exact where the product falls just short of a whole
        // number: 0.84 seconds are 42 frames.
        for (int i = 0; i < std::lround(seconds * 50); ++i) frame.Run(0.02);
    }
    static std::vector<Handle<SceneObject>> Flying() { return EffectsManager::Get().OverlayEffectsRoot()->Children(); }
    static RewardClaimedSkin Reward(TargetType type, const char* icon) {
        RewardClaimedSkin skin{.targetType = type};
        skin.sprite.guid = icon;
        return skin;
    }

    Frame frame;
    World world;
    Lifetime life;
    MessageService messages;
};

// Two places are registered for gems. The earlier one, the counter, wins while its screen lives;
// the later one takes over when that screen ends.
TEST_F(GameEffectsTest, RewardsFlyOneAfterTheOtherToTheirPlaces) {
    Make("RewardFlight");
    SceneObject& button = PlaceAt({-300, 100});
    SceneObject& counter = PlaceAt({400, 900});
    SceneObject& other = PlaceAt({0, 0});
    auto& flight = *ServicesRegistry::Get<ResourceClaimedMessageModifier>();
    Lifetime screen;
    flight.RegisterEntry(screen, TargetType::Gems, counter);
    flight.RegisterEntry(life, TargetType::Gems, other);

    messages.Publish(RewardsClaimedMessage(&button, {Reward(TargetType::Gems, "💎"), Reward(TargetType::Cards, "🃏")}));
    messages.Publish(RewardsClaimedMessage(nullptr, {Reward(TargetType::Gems, "💎")}));
    Run(0.02);
    ASSERT_EQ(Flying().size(), 1u);
    const Handle<SceneObject> first = Flying()[0];
    EXPECT_EQ(first->Position().XY(), (Vector2{-300, 100}));
    EXPECT_EQ(first->FindBelow("Icon")->Get<Image>()->sprite->glyph, "💎");
    Run(0.2);
    // The second reward of the first message has joined. Cards have no place registered, yet they
    // fly as well.
    EXPECT_EQ(Flying().size(), 2u);
    Run(0.2);
    ASSERT_EQ(Flying().size(), 3u) << "the next message waits for the one before";
    EXPECT_EQ(Flying()[2]->Position().XY(), (Vector2{140, -40})) << "without a sender it starts at the next free place";
    Vector2 last;
    float beat = 1;
    // The handle turns empty when the flying object is destroyed, so the loop ends with the last
    // position it had and the largest scale the counter reached.
    while (first) {
        last = first->Position().XY();
        beat = std::max(beat, counter.LocalScale().x);
        Run(0.02);
    }
    EXPECT_LT(Distance(last, {400, 900}), 100);
    EXPECT_GT(beat, 1.1f) << "sparks come before it, and the counter beats";
    Run(2);
    EXPECT_TRUE(Flying().empty());

    screen.End();
    messages.Publish(RewardsClaimedMessage(&button, {Reward(TargetType::Gems, "💎")}, true));
    Run(0.84);
    ASSERT_EQ(Flying().size(), 1u);
    EXPECT_LT(Distance(Flying()[0]->Position().XY(), {0, 0}), 60) << "its screen has gone, the other one counts";

    // The flight before has to be over, or the count of one below would include it.
    Run(2);
    // Both places have the same target type, so only the sprite can tell which of them a reward
    // belongs to.
    for (const auto& [icon, place] : {std::pair{"🔩", Vector2{-400, 900}}, {"🪵", {100, 900}}}) {
        flight.RegisterEntry(life, TargetType::Other, PlaceAt(place), Reward({}, icon).sprite);
    }
    messages.Publish(RewardsClaimedMessage(&button, {Reward(TargetType::Other, "🪵")}));
    Run(0.84);
    ASSERT_EQ(Flying().size(), 1u);
    EXPECT_LT(Distance(Flying()[0]->Position().XY(), {100, 900}), 100) << "wood does not fly to the bolts";
}

// Of six claimed rewards one is in the air when the game ends. It stays, but neither the rest of
// its message nor the waiting second message follows.
TEST_F(GameEffectsTest, RewardsGoWithTheGameInWhichTheyWereClaimed) {
    Make("RewardFlight");
    SceneObject& button = PlaceAt({-300, 100});
    const auto claim = [&](int count) {
        messages.Publish(RewardsClaimedMessage(
            &button, RewardClaimedSkins(static_cast<size_t>(count), Reward(TargetType::Gems, "💎"))));
    };
    claim(3);
    claim(3);
    Run(0.02);
    RunningGame::Get().life.End();
    Run(0.5);
    EXPECT_EQ(Flying().size(), 1u);
    RunningGame::Get().life.Renew();
    // Long enough for the leftover reward to land, so that the two counted below are the new ones.
    Run(3);
    claim(2);
    Run(0.3);
    EXPECT_EQ(Flying().size(), 2u) << "the next game has only its own";
}

// A modifier above 1 picks the high number, one below 1 the low number, and no damage has an
// effect without text. The fraction is cut, not rounded: 12.7 shows as -12.
TEST_F(GameEffectsTest, NumbersSayWhatAHitDid) {
    struct Case {
        float damage, modifier;
        const char* effect;
        const char* text;
    };
    SceneObject& unit = SceneObject::Create("unit");
    for (const Case& c : {Case{12.7f, 1, "DamageNumber", "-12"}, Case{12.7f, 1.5f, "HighDamageNumber", "-12"},
                          Case{3, 0.5f, "LowDamageNumber", "-3"}, Case{0, 1, "NoDamage", ""}}) {
        EffectsDatabase::Get().ShowDamageEffect(&unit, c.damage, c.modifier);
        const auto shown = EffectsManager::Get().ScreenSpaceEffectsRoot()->Children();
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown[0]->Name(), c.effect);
        const Label* label = shown[0]->GetHereOrBelow<Label>();
        EXPECT_EQ(label ? label->Text() : "", c.text);
        // Each number must be gone before the next case, which expects to find exactly one.
        Run(1.5);
    }
}

// The source is asked again as frames pass, so a change of the variable shows on the ring without
// a new effect.
TEST_F(GameEffectsTest, AProgressIsFollowed) {
    float done = 0.25f;
    EffectsDatabase::Get().simpleInteraction.Show(
        &SceneObject::Create("well"), Context().Add(ContextProperty::Progress, ProgressSource([&] { return done; })));
    const Image* ring = EffectsManager::Get().ScreenSpaceEffectsRoot()->FindBelow("Ring")->Get<Image>();
    Run(0.02);
    EXPECT_EQ(ring->fill, 0.25f);
    done = 0.5f;
    Run(0.02);
    EXPECT_EQ(ring->fill, 0.5f);

    Assets::Get().AddText("bar.json5", R"({ Template: { Loaded: {
        with: ["CanvasEffect", "ProgressBar", { class: "FillImageProgressBarEffectHandler",
            progress: "Loaded" }] } } })");
    CanvasEffectInfo bar;
    bar.source = ComponentSource<CanvasEffect>(AssetReference{"Loaded"});
    // No frame runs between showing and checking: the number in the context must reach the bar
    // while the effect is being shown.
    const auto shown = bar.ShowAsync(&SceneObject::Create("truck"), Context().Add(ContextProperty::Number, 0.7f));
    EXPECT_EQ(shown.Result()->Owner().Get<ProgressBar>()->Value(), 0.7f);
}

}  // namespace
}  // namespace dawn
