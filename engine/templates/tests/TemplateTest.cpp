/*
 * Follows templates from their text to living copies: links between parts, likeness, pooling,
 * timed release and the mistakes that are told. The fixture registers the types and adds one text
 * with all the common templates; the tests find them by name, copy them and look at the Engine
 * behaviours. Types are shared by the whole program, so the fixture clears them both before and
 * after a test.
 */
#include "engine/templates/Template.h"

#include <gtest/gtest.h>

#include "engine/base/Fields.h"
#include "engine/base/Types.h"
#include "engine/content/Assets.h"
#include "engine/content/EventList.h"
#include "engine/frame/Frame.h"
#include "engine/scene/World.h"

namespace dawn {

class Engine : public Behaviour {
public:
    void Describe(Fields& fields) override {
        // The limit binds what content says, not the code: Stop sets 0, a value that content can't
        // give, which shows that the action ran.
        FIELD(power, AtLeast(1));
        FIELDS(load, cargo, onStop);
        fields.AddAction("Stop", [this] { power = 0; });
    }
    int power = 5;
    Handle<SceneObject> load;
    // Content gives this the name of an object, just as for `load`; the link then finds the Engine
    // on it.
    Handle<Engine> cargo;
    EventList onStop;
    std::string woken;

protected:
    // Appends, so waking twice would show, and takes the name at that moment, so a link set too
    // late would read "alone".
    void OnWake() override { woken += load ? load->Name() : "alone"; }
};

class TemplateTest : public testing::Test {
protected:
    TemplateTest() {
        Types::Get().Clear();
        RegisterTemplates(Types::Get());
        Types::Get().Add<Engine>();
        // MistakesAreTold expects line numbers in this text, so a line added above Wreck or Mended
        // changes them.
        Assets::Get().AddText("trucks.json5", R"({ Template: {
            Truck: {
                position: [1, 0, 0], layer: "Traffic",
                with: [{ class: "Engine", power: 7, load: "Cargo", cargo: "Cargo",
                         onStop: [["Cargo", "Stop"], ["Truck", "Stop"]] }],
                children: { Cargo: { rotation: [0, 90, 0], with: ["Engine"],
                    children: { Lamp: { isActive: false } } } },
            },
            Convoy: { like: "Truck", children: { Last: { position: [9, 0, 0], like: "Truck" },
                Flag: { with: [{ class: "Engine", load: "Last" }] } } },
            Wave: { pooled: true, with: ["Engine"] },
            Spark: { pooled: true, with: [{ class: "AutoReleaseToDatabase", delay: 3 }] },
            Wreck: { with: [{ class: "Engine", power: 0, load: "Nobody" }] },
            Mended: { with: [{ class: "Engine", onStop: [{ target: "Part" }, ["Part", "Stop"]], cargo: "Part" }],
                children: { Part: { with: ["Engine"] } } },
        } })");
    }
    ~TemplateTest() override { Types::Get().Clear(); }

    static Template& Find(const char* name) { return *Assets::Get().Find<Template>(name); }

    // Members are made before the constructor's body and destroyed after the destructor's, so both
    // are there when the text is added and when the types are cleared.
    Frame frame;
    World world;
};

TEST_F(TemplateTest, AListGoesOnWithoutWhatCannotBeUsed) {
    auto* engine = Find("Mended").Instantiate(nullptr).Get<Engine>();
    // The first of the two entries has no action and is dropped; the second must still lead to
    // Part.
    ASSERT_EQ(engine->onStop.size(), 1u);
    Invoke(engine->onStop);
    EXPECT_EQ(engine->cargo->power, 0);
}

TEST_F(TemplateTest, CopiesReferToTheirOwnParts) {
    SceneObject& road = SceneObject::Create("Road");
    SceneObject& truck = Find("Truck").Instantiate(&road);
    SceneObject& other = Find("Truck").Instantiate(&road);
    auto* engine = truck.Get<Engine>();
    SceneObject* cargo = truck.FindChild("Cargo");
    EXPECT_EQ(truck.Name(), "Truck");
    EXPECT_EQ(truck.Position().x, 1);
    // Lamp names no layer; it gets Truck's from two levels above.
    EXPECT_EQ(truck.FindBelow("Lamp")->Layer(), world.Layer("Traffic"));
    EXPECT_EQ(engine->power, 7);
    EXPECT_EQ(engine->load, cargo);
    EXPECT_EQ(engine->cargo, cargo->Get<Engine>());
    EXPECT_EQ(engine->woken, "Cargo") << "it wakes when its links are there";
    EXPECT_FALSE(truck.FindBelow("Lamp")->IsActiveSelf());
    // A quarter turn about y brings forward from z to x.
    EXPECT_NEAR(cargo->Forward().x, 1, 1e-5f);

    Invoke(engine->onStop);
    EXPECT_EQ(cargo->Get<Engine>()->power, 0);
    // Had the copies kept the original's links, both trucks would share one Cargo.
    EXPECT_EQ(other.FindChild("Cargo")->Get<Engine>()->power, 5);
    EXPECT_EQ(Find("Truck").Original().Get<Engine>()->woken, "");
}

TEST_F(TemplateTest, ATemplateCanBeLikeAnother) {
    SceneObject& convoy = Find("Convoy").Instantiate();
    SceneObject* last = convoy.FindChild("Last");
    EXPECT_EQ(convoy.Get<Engine>()->power, 7);
    EXPECT_TRUE(convoy.FindChild("Cargo") && last->FindBelow("Lamp"));
    // Truck's own position has x = 1, which must not come along with its parts.
    EXPECT_EQ(last->Position().x, 9) << "the place is its own";
    // The name is searched from the root of the template, so Flag finds an object beside it, not
    // only below.
    EXPECT_EQ(convoy.FindChild("Flag")->Get<Engine>()->load, last);
}

TEST_F(TemplateTest, PooledInstancesServeAgain) {
    Template& wave = Find("Wave");
    SceneObject& first = wave.Instantiate();
    wave.Release(first);
    wave.Release(first);
    EXPECT_FALSE(first.IsActive());
    EXPECT_EQ(&wave.Instantiate(), &first);
    SceneObject& second = wave.Instantiate();
    EXPECT_NE(&second, &first) << "given back twice, it is there once";
    EXPECT_TRUE(first.IsActive() && second.IsActive());

    wave.Release(first);
    // Destroyed while it lies in the pool: the next Instantiate has to pass over it and make a new
    // one.
    Destroy(&first);
    EXPECT_TRUE(wave.Instantiate().IsActive());

    Handle<SceneObject> truck = &Find("Truck").Instantiate();
    // Truck isn't pooled, so giving it back destroys it and the handle becomes empty.
    Find("Truck").Release(*truck);
    EXPECT_FALSE(truck);
}

TEST_F(TemplateTest, ASparkGivesItselfBackOnce) {
    Template& sparks = Find("Spark");
    SceneObject& spark = sparks.Instantiate();
    frame.Run(0.2);
    // Given back by hand after 0.2 of its 3 seconds, which has to end the first wait.
    sparks.Release(spark);
    EXPECT_EQ(&sparks.Instantiate(), &spark);
    // 14 times 0.2 is 2.8, still short of 3; a wait left from the first use would be at 3.0 by
    // now.
    for (int i = 0; i < 14; ++i) frame.Run(0.2);
    EXPECT_TRUE(spark.IsActive()) << "its time began anew";
    frame.Run(0.2);
    // The sum of the steps may fall just short of 3 after fifteen, so one more makes sure.
    frame.Run(0.2);
    EXPECT_FALSE(spark.IsActive());
    EXPECT_EQ(&sparks.Instantiate(), &spark);
    // Given back once, it is in the pool once, so the second call has to copy.
    EXPECT_NE(&sparks.Instantiate(), &spark);
}

TEST_F(TemplateTest, MistakesAreTold) {
    // Wreck's unknown name passes as a link at first and is told only when neither a part nor
    // anything else bears it.
    EXPECT_EQ(Assets::Get().Check(),
              (std::vector<std::string>{"trucks.json5: line 13: Wreck.power: expected at least 1, not 0",
                                        "trucks.json5: line 13: Wreck: there is no \"Nobody\"",
                                        "trucks.json5: line 14: Mended.onStop[0].action: expected a text"}));
}

TEST_F(TemplateTest, MistakesInAnAdditionAreTold) {
    Assets::Get().AddText("boats.json5", R"({ Template: { "+Spark": { with: ["Sail"] } } })");
    const std::vector<std::string> mistakes = Assets::Get().Check();
    // The mistakes in trucks.json5 are in the list as well, so the test only looks for one about
    // Sail.
    EXPECT_TRUE(std::ranges::any_of(mistakes, [](const std::string& told) { return told.find("Sail") != told.npos; }))
        << testing::PrintToString(mistakes);
}

}  // namespace dawn
