#include <regex>

#include "engine/content/Assets.h"
#include "engine/system/Files.h"
#include "game/app/tests/CityTest.h"
#include "game/events/BaseEventController.h"
#include "game/modules/Places.h"

// A developer has written the bell and the event as docs/features.md says, and begins a new game. The page's test is
// one of these.
#define CityTest FeaturePageTest

namespace dawn {

class FeaturePageTest : public PlayingTest {
protected:
    FeaturePageTest();
    // The first block of JSON below that heading.
    static std::string ContentOf(const std::string& heading) {
        const std::string page = ReadFile("docs/features.md").value_or(""), opening = "```json5\n";
        const size_t start = page.find(opening, page.find("\n## " + heading + "\n")) + opening.size();
        return page.substr(start, page.find("```", start) - start);
    }
};

}  // namespace dawn

#include "Bell.inc"

namespace dawn {

FeaturePageTest::FeaturePageTest() : PlayingTest({.dataFolder = FreshFolder(), .seed = 1}) {
    RegisterBell(Types::Get());
    Types::Get().Add<RingBell>();
    const std::string settings = ContentOf("Making it known");
    Assets::Get().AddText("bell.json5", R"({ EntityBuilder: { "+City1": { components: [)" + settings + "] } } }");
    Assets::Get().AddText("player.json5", "{" + ContentOf("Letting the game play it") + "}");
    // The page's event takes the place of the one that it is taken from.
    const std::string event =
        std::regex_replace(ContentOf("An event"), std::regex("Ranch(Event|City)(?=[:\"])"), "Page$1");
    Assets::Get().AddText("event.json5", "{" + event + "}");
    App::Initialize({.skipTutorials = true});
    Pass(10);
    // In place of the line in PartsOfCities.
    ICenter::Current()->CenterEntity().GetOrInitController<BellController>();
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
}

TEST_F(FeaturePageTest, TheEventIsAPlaceToGoTo) {
    EventsMode::Get()->CheatLoadEvent(static_cast<int>(EventID::Ranch));
    Pass(20);
    const BaseEventController* event = BaseEventController::Current();
    ASSERT_TRUE(event);
    EXPECT_EQ(event->GetEntity().Blueprint()->Name(), "PageEvent");
    EXPECT_TRUE(ICenter::Current()->FindModule(Places::Module_Storehouse));
    EXPECT_EQ(Data(Currency::EventCash)->Amount(), 100);
    EXPECT_EQ(Assets::Get().Problems(), std::vector<std::string>());
}

TEST_F(FeaturePageTest, ThePlayerThatIsAProgramRingsIt) {
    RingBellState ringing;
    const int before = ICenter::Current()->CenterEntity().GetOrAddComponent<BellStatus>().timesRung;
    ringing.Perform();
    EXPECT_EQ(ICenter::Current()->CenterEntity().GetOrAddComponent<BellStatus>().timesRung, before + 1);
    EXPECT_EQ(Assets::Get().Problems(), std::vector<std::string>());
}

}  // namespace dawn

#undef CityTest
