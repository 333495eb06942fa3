#include <sanitizer/allocator_interface.h>

#include "game/app/tests/CityTest.h"
#include "framework/presentation/Effects.h"
#include "framework/time/TimeSystem.h"
#include "game/city/CenterController.h"
#include "game/modes/VirodaMode.h"

namespace dawn {

class CityChangesTest : public CityTest {
protected:
    void GoTo(int city) {
        VirodaMode::Get()->LoadCenter(city);
        Pass(10);
        ASSERT_TRUE(ICenter::Current());
        ASSERT_EQ(ICenter::Current()->Index(), city);
    }
    static bool IsPlayable() {
        return ICenter::Current() && ServicesRegistry::Get<IGameInstance>()->SessionState() == SessionState::InGame &&
               TimeSystem::Get().TimeIsRunning();
    }
    // Effects come and go with the hours.
    int CountObjects() {
        int count = 0;
        for (const auto& scene : World::Get().Scenes()) {
            for (const auto& root : scene->Roots()) root->Walk([&](SceneObject& each) { return !each.Get<VisualEffect>() && ++count > 0; });
        }
        return count;
    }
};

TEST_F(CityChangesTest, LeavingACityLeavesNothingBehind) {
    std::vector<int> objects;
    std::vector<size_t> bytes;
    for (int round = 0; round < 4; ++round) {
        GoTo(1);
        GoTo(0);
        objects.push_back(CountObjects());
        bytes.push_back(__sanitizer_get_current_allocated_bytes());
    }
    EXPECT_EQ(objects[3], objects[1]);
    EXPECT_LT(bytes[3], bytes[2] + 10'000) << "bytes in use after each round trip: " << testing::PrintToString(bytes);
}

TEST_F(CityChangesTest, WhoLeavesTheGameOnTheWayArrivesAllTheSame) {
    GoTo(1);
    GoTo(0);
    const int before = CountObjects();
    for (const double after : {0.01, 0.03, 0.06, 0.1, 0.2, 0.5}) {
        VirodaMode::Get()->LoadCenter(1);
        Pass(after);
        Application::Get().SetFocus(false);
        host.Sleep(300);
        Application::Get().SetFocus(true);
        Pass(10);
        ASSERT_TRUE(IsPlayable()) << "left after " << after;
        if (ICenter::Current()->Index() != 0) GoTo(0);
        EXPECT_EQ(CountObjects(), before) << "left after " << after;
    }
}

TEST_F(CityChangesTest, AnErrorWhileACityLoadsLeadsBackToTheGame) {
    GoTo(1);
    GoTo(0);
    const int before = CountObjects();
    Lifetime life;
    Message::Receive<CenterPreLoadMessage>().Subscribe(life, [&life] {
        life.End();
        throw std::runtime_error("the city is on fire");
    });
    VirodaMode::Get()->LoadCenter(1);
    Pass(10);
    EXPECT_TRUE(IsPlayable());
    EXPECT_EQ(CountObjects(), before);
}

TEST_F(CityChangesTest, AModuleIsFinishedWhileTheGameIsClosed) {
    Give(Currency::CenterResource1, 1000);
    Tap("Greenhouse");
    Tap("buildButton");
    ASSERT_TRUE(Module(RefContext::Module_Food).IsConstructing());
    Application::Get().SetFocus(false);
    host.Sleep(3600);
    Application::Get().SetFocus(true);
    Pass(10);
    EXPECT_EQ(Module(RefContext::Module_Food).Level(), 1);
    EXPECT_FALSE(Module(RefContext::Module_Food).IsConstructing());
}

}  // namespace dawn
