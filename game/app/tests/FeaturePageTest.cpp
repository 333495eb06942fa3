#include "engine/content/Assets.h"
#include "engine/system/Files.h"
#include "game/app/tests/CityTest.h"

// A developer has written the bell as docs/features.md says, and begins a new game. The page's test is one of these.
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
    App::Initialize({.skipTutorials = true});
    Pass(10);
    // In place of the line in PartsOfCities.
    ICenter::Current()->CenterEntity().GetOrInitController<BellController>();
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    ServicesRegistry::Get<IGameCycle>()->Continue();
    Pass(20);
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
