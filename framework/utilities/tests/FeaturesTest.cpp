/*
 * Tries out the older generation's battle pass, timer, bubbles, asset manager, content paths and
 * texts, mostly on small pieces of JSON5 content. The fixture gives each test a host, a clock and
 * a freshly filled table of types. Tests that need asset services add their content first and call
 * InitializeServices afterwards, since that registers what it finds at that moment.
 */
#include <gtest/gtest.h>

#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/frame/Frame.h"
#include "engine/host/Host.h"
#include "engine/system/Device.h"
#include "framework/utilities/AddressablesManager.h"
#include "framework/utilities/AddressablesVariables.h"
#include "framework/utilities/BattlePass.h"
#include "framework/utilities/Bubbles.h"
#include "framework/utilities/DateTimer.h"
#include "framework/utilities/Localization.h"

namespace dawn::utilities {

// A reward that just counts what it is granted. The total is static because the pass makes the
// item from its blueprint, out of the test's reach; the fixture sets it back to 0.
struct Coins : EntityController, IItem, IAnalyticsItem {
    void Grant(int amount) override { total += amount; }
    std::string ID() const override { return "coins"; }
    static inline int total = 0;
};

class OldFeatures : public testing::Test {
protected:
    OldFeatures() {
        Types::Get().Clear();
        RegisterUtilities(Types::Get());
        // Content names a controller by its class ID, so the blueprints below get Coins by writing
        // "IntQuestController".
        AddClass<Coins>(Types::Get(), ClassID::IntQuestController);
        Coins::total = 0;
        ServicesRegistry::Register<ITimeService>(life, clock);
    }
    ~OldFeatures() override { Types::Get().Clear(); }

    struct Clock : ITimeService {
        // A fixed date plus the seconds of RealTime, so the day on which the tests run has no
        // influence.
        DateTime Now() const override { return DateTime(2063, 5, 4) + TimeSpan::FromSeconds(RealTime::Now()); }
    };
    Host host{{.contentFolder = ""}};
    Clock clock;
    // Declared after the clock and so destroyed before it, as the clock is registered for this
    // lifetime.
    Lifetime life;
};

// With 25 points the steps at 10 and 20 are reached and the one at 30 is not, so two rewards are
// ready.
TEST_F(OldFeatures, ABattlePassPaysEachStepOnce) {
    Assets::Get().AddText("pass.json5", R"({ "utilities.EntityBlueprint": {
        Coin: { controller: "IntQuestController" },
        Pass: { controller: "BattlePassController", components: [{ class: "utilities.BattlePassSettings", progression: [
            { points: 10, reward: { item: "Coin", amount: { value: 5 } } },
            { points: 20, reward: { item: "Coin", amount: { mode: "Range", minValue: 7, maxValue: 8 } } },
            { points: 30, reward: { item: "Coin" } },
        ] }] },
    } })");
    int told = 0, ready = 0;
    GlobalMessenger<ItemAmountChangedMessage>::Listen().Subscribe(life,
                                                                  [&](const auto& message) { told += message.delta; });
    std::shared_ptr<Entity> entity = Assets::Get().Find<EntityBlueprint>("Pass")->Generate();
    {
        // Ends the subscription before the entity is saved and loaded below.
        Lifetime watching;
        auto* pass = entity->GetController<BattlePassController>();
        pass->ReadyToClaimAmount().Subscribe(watching, [&](int amount) { ready = amount; });
        pass->AddPoints(25);
        EXPECT_EQ(ready, 2);
        pass->Claim(0);
        // Claiming the same step again must change nothing: one reward stays ready and the total
        // stays 5.
        pass->Claim(0);
        EXPECT_EQ(ready, 1);
        EXPECT_EQ(Coins::total, 5);
    }
    // The claim of step 0 has to survive saving and loading, otherwise two rewards would be ready
    // again.
    const std::string saved = SaveStream::Write(3000, [&](SaveStream& s) { SaveObject(s, entity); });
    SaveStream::Read(saved, 3000, [&](SaveStream& s) { SaveObject(s, entity); });
    auto* pass = entity->GetController<BattlePassController>();
    EXPECT_EQ(pass->GetReadyToClaimAmount(), 1);
    pass->Claim(1);
    // The second reward draws 7 or 8 on top of the 5 from before. The messages must add up to the
    // same total, which fails if the amount is drawn once for the grant and again for the message.
    EXPECT_TRUE(Coins::total == 12 || Coins::total == 13) << Coins::total;
    EXPECT_EQ(told, Coins::total) << "one draw for both";
    pass->Reset();
    EXPECT_EQ(pass->GetReadyToClaimAmount(), 0);
}

// After 60 of 1800 seconds the progress is 1/30. Moving the timer back by an hour puts its end in
// the past, so the callback has to run within Adjust, and completing it afterwards must not run it
// a second time.
TEST_F(OldFeatures, ATimerCanBeMovedIntoThePast) {
    int calls = 0;
    DateTimer timer(TimeSpan::FromMinutes(30));
    timer.Start([&] { ++calls; });
    host.Pass(60);
    EXPECT_NEAR(timer.Progress(), 1 / 30.0f, 0.01f);
    timer.Adjust(-TimeSpan::FromHours(1));
    EXPECT_EQ(calls, 1) << "inside the call";
    timer.Complete();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(timer.Progress(), 1);
}

// Measured from the screen's centre, the button reaches from 350 to 450 and the screen ends at
// 500. A bubble above would need 450 + 10 + 200 = 660, so it has to go below, with its top at 350
// - 10 = 340.
TEST_F(OldFeatures, ABubbleTurnsToTheSideWithRoom) {
    struct Invoker : BubbleInvoker {
        // Hands over the ready-made bubble at once, so the result can be checked right after the
        // tap.
        void ShowBubble(const Value&, Callback<void(SceneObject& bubble)> shown) override { shown(*bubble); }
        SceneObject* bubble = nullptr;
    };
    // The type has to be known before content of that type is added.
    Types::Get().Add<BubbleService>();
    Assets::Get().AddText("bubbles.json5",
                          R"({ "utilities.BubbleService": { Bubbles: { anchorOffset: 10, screenEdgeOffset: 5 } } })");
    InitializeServices(life);
    SceneObject &screen = SceneObject::Create("screen"), &button = SceneObject::Create("button", &screen),
                &bubble = SceneObject::Create("bubble", &screen);
    screen.MakeRect().SetSize({1000, 1000});
    screen.Add<BubbleMasterFrameBehaviour>();
    button.MakeRect().SetSize({100, 100});
    button.MakeRect().anchoredPosition = {0, 400};
    bubble.MakeRect().SetSize({300, 200});
    bubble.Add<BubbleAlignBehaviour>();
    auto& invoker = button.Add<Invoker>();
    invoker.bubble = &bubble;
    PointerEvent tap;
    invoker.OnPointerClick(tap);
    // Without a context the tap must not align anything, so the pivot is still the one the bubble
    // started with.
    EXPECT_EQ(bubble.Rect()->pivot, Vector2(0.5f, 0.5f)) << "it has nothing to say";
    invoker.customContext = "hello";
    invoker.OnPointerClick(tap);
    EXPECT_EQ(bubble.Rect()->WorldRect().Top(), button.Rect()->WorldRect().y - 10) << "above there is no room";
}

// Two loads are followed by three releases. The surplus one must not upset the count for the load
// after it.
TEST_F(OldFeatures, AnAssetStaysAsLongAsItIsUsed) {
    Assets::Get().AddText("a.json5",
                          R"({ "utilities.EntityBlueprint": { Coin: { controller: "IntQuestController" } } })");
    auto& manager = AddressablesManager::Get();
    const AssetReference coin{"Coin", ""};
    EXPECT_NE(manager.Load<EntityBlueprint>(coin), nullptr);
    EXPECT_EQ(manager.Load<EntityBlueprint>(coin), Assets::Get().Find<EntityBlueprint>("Coin"));
    manager.Release(coin);
    manager.Release(coin);
    manager.Release(coin);
    EXPECT_NE(manager.Load<EntityBlueprint>(coin), nullptr) << "loaded anew";
}

TEST_F(OldFeatures, ContentOfABuildLiesUnderItsVersion) {
    AddressablesVariables content;
    content.server = "https://content.example";
    content.buckets = {{EnvironmentMode::Production, "b-17"}};
    EXPECT_EQ(AddressablesVariables::ProductionBadge("1.23.4"), "1_23_4");
    // Just the beginning and the end are compared, since the badge between them depends on the
    // version of the build.
    EXPECT_TRUE(content.RemoteLoadPath().starts_with(
        "https://content.example/client_api/v1/environments/production/buckets/b-17/release_by_badge/"));
    EXPECT_TRUE(content.RemoteLoadPath().ends_with("/entry_by_path/content/?path="));
}

// French translates {a} and {b}, has {c} merely as its own key, and lacks {d}. This covers a
// nested key, the way to the default table, and a key that is in neither.
TEST_F(OldFeatures, TextsComeFromTheTableOfTheLanguageOrElseFromTheDefaultOne) {
    Assets::Get().AddText("texts.json5", R"({
        "utilities.LocalizationSourceConfig": {
            English: { entries: { "{a}": "A [amount] of {b}", "{b}": "bread", "{c}": "[sign] only here" } },
            French: { entries: { "{a}": "[amount] fois du {b}", "{b}": "pain", "{c}": "{c}" } },
        },
        "utilities.LocalizationSettings": { Languages: { defaultSource: "English", languageSources: { fr: "French" }, globalTokens: { "[sign]": "*" } } },
    })");
    InitializeServices(life);
    // Set before the controller is made, because the language is read in its constructor.
    Device::Get().language = "fr";
    const LocalizationController texts;
    EXPECT_EQ(texts.CurrentLanguage(), "French");
    EXPECT_EQ(texts.Localize("{a}", {{"[amount]", 3}}), "3 fois du pain");
    EXPECT_EQ(texts.Localize("{c}"), "* only here");
    EXPECT_EQ(texts.Localize("{d}"), "{d}");
    // The token's value looks like the global token "[sign]" but must not be replaced in turn.
    EXPECT_EQ(texts.Localize("{d}", {{"[amount]", "[sign]"}}, "[amount] new"), "[sign] new")
        << "what is filled in stays as it is";
    // No table is listed for "de", so a new controller takes the default one.
    Device::Get().language = "de";
    EXPECT_EQ(LocalizationController().CurrentLanguage(), "English");
}

}  // namespace dawn::utilities
