/*
 * Moves the player between cities 0 and 1 and checks what stays and what goes: scene objects, heap
 * bytes, registered services, currencies, quests and a module under construction. GoTo makes a
 * whole trip and checks the arrival, while the tests that disturb a trip call LoadCenter
 * themselves and then ask IsPlayable. Object counts are compared in the same city and after at
 * least one round trip, because another city has other objects.
 */
#include <malloc.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

#include "engine/content/Assets.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/entities/EntityReferences.h"
#include "framework/presentation/Effects.h"
#include "framework/time/TimeSystem.h"
#include "game/app/tests/CityTest.h"
#include "game/city/CenterController.h"
#include "game/modes/BattlerMode.h"
#include "game/modules/ConstructionController.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/StorageModules.h"
#include "game/modules/TemporaryEffects.h"
#include "game/quests/QuestsController.h"
#include "game/resources/BalanceModifier.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/Hydration.h"

namespace dawn {

// The address sanitizer puts its own allocator in place of malloc, so glibc's count would miss
// what the program allocates there.
static size_t BytesInUse() {
#if __has_feature(address_sanitizer)
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
}

class CityChangesTest : public CityTest {
protected:
    // A failed ASSERT here ends this helper and not the test that called it, so the test goes on
    // with its next line.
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
            // For an effect the callback returns false before it reaches the increment. For
            // anything else ++count > 0 counts the object and is true at the same time.
            for (const auto& root : scene->Roots())
                root->Walk([&](SceneObject& each) { return !each.Get<VisualEffect>() && ++count > 0; });
        }
        return count;
    }
};

TEST_F(CityChangesTest, LeavingACityLeavesNothingBehind) {
    Assets::Get().FindAll<Asset>();  // they stay once they are loaded, and some are met by chance
    std::vector<int> objects;
    std::vector<size_t> bytes;
    for (int round = 0; round < 20; ++round) {
        GoTo(1);
        GoTo(0);
        objects.push_back(CountObjects());
        bytes.push_back(BytesInUse());
    }
    // The measure is the count after the second round, so objects that come with the first visits
    // are allowed.
    EXPECT_EQ(objects.back(), objects[1]);
    // What the city does at the moment differs by a few kilobytes, and the first rounds still meet something new.
    const auto later = bytes.begin() + 14;
    // Compares the lowest of rounds 14 to 19 with the lowest of rounds 8 to 13, since a passing
    // need only adds bytes. With a steady leak these are rounds 14 and 8, six apart: 300 bytes a
    // round make 1800 and fail, 200 make 1200 and pass.
    EXPECT_LT(*std::min_element(later, bytes.end()), *std::min_element(bytes.begin() + 8, later) + 1500)
        << "bytes in use after each round trip: " << testing::PrintToString(bytes);
}

// Names the services that are registered now, so a failed comparison prints which ones remained.
// With none the result is empty.
template <class... Services>
std::string Registered() {
    std::string names;
    ((ServicesRegistry::Get<Services>() ? void(names += ReadableName(typeid(Services).name()) + " ") : void()), ...);
    return names;
}

// A game of an older version has a hospital here.
TEST_F(CityChangesTest, WhatACityHasNoMoreIsPaidBack) {
    Entity& city = ICenter::Current()->CenterEntity();
    Entity* hospital = city.GetDimension().CreateEntity(Assets::Get().Find<EntityBuilder>("Hospital1"));
    AddRef(city, hospital, Places::Module_Hospital);
    hospital->GetOrAddComponent<ModuleStatus>().level = 1;
    const BigNumber scrap = Data(Currency::CenterResource1)->Amount(),
                    planks = Data(Currency::CenterResource2)->Amount();
    GoTo(1);
    GoTo(0);
    EXPECT_EQ(ICenter::Current()->FindModule(Places::Module_Hospital), nullptr);
    // At least, not exactly, because the city may earn something meanwhile.
    EXPECT_GE(Data(Currency::CenterResource1)->Amount(), scrap + 3500);
    EXPECT_GE(Data(Currency::CenterResource2)->Amount(), planks + 800);
    GoTo(1);
    GoTo(0);
    // A second refund would bring the gain to 1600 planks, twice 800.
    EXPECT_LT(Data(Currency::CenterResource2)->Amount(), planks + 1600) << "once";
}

// A city that is finished begins anew with each visit.
TEST_F(CityChangesTest, WhatThePlayerHasReachedEverywherePaysOnce) {
    GoTo(1);
    BattlerMode::Get()->SetCurrentBattleIndex(20);
    // Asks the current controller anew at each call, because the trips below change the city and a
    // kept pointer could outlive its quest.
    const auto quest = [] {
        return QuestsController::Current()->Quests().GetQuest(
            [](const Quest& each) { return each.Info().Name() == "H2_Boots"; });
    };
    ASSERT_TRUE(quest());
    ASSERT_EQ(quest()->State(), QuestState::AwaitingForClaim);
    quest()->Claim();
    VirodaMode::Get()->GetCenter(1)->SetCompleted();
    GoTo(0);
    GoTo(1);
    EXPECT_FALSE(quest());
}

TEST_F(CityChangesTest, NobodyFindsACityThatIsLeft) {
    const auto registered = [] {
        return Registered<ICenter, CenterController, IBalanceModifierService, ProductionController,
                          IProductionResources, CenterTemporaryEffectsController, ITemporaryEffects, INight, ISandStorm,
                          MainModuleController, WaterModuleController, OilModuleController, HospitalModuleController,
                          AgentsController, HydrationMechanic, IAverageNeeds, IProductionModifier,
                          IntradayTimeController>();
    };
    Module(Places::Module_Oil).SetLevel(1);
    Give(Currency::CenterResource1, 1000);
    Module(Places::Module_Food).TryStartConstruction();
    // Without this the checks for an empty list below would also pass if nothing had ever been
    // registered.
    EXPECT_NE(registered(), "");
    Lifetime life;
    int left = 0;
    // The checks run inside the message, between the two cities. Once GoTo returns, the next city
    // has registered services of its own.
    Message::Receive<UnloadGameModeMessage>().Subscribe(life, [&] {
        ++left;
        EXPECT_EQ(registered(), "");
        EXPECT_EQ(Data(Currency::CenterResource1), nullptr);
        EXPECT_TRUE(ConstructionController::Get().ModulesConstructing().empty());
    });
    GoTo(1);
    GoTo(0);
    // One message for each trip. If none came, the checks above would never have run and the test
    // would pass for nothing.
    EXPECT_EQ(left, 2);
}

TEST_F(CityChangesTest, WhoLeavesTheGameOnTheWayArrivesAllTheSame) {
    GoTo(1);
    GoTo(0);
    const int before = CountObjects();
    // The delays interrupt the change of city at different stages.
    for (const double after : {0.01, 0.03, 0.06, 0.1, 0.2, 0.5}) {
        VirodaMode::Get()->LoadCenter(1);
        Pass(after);
        Application::Get().SetFocus(false);
        host.Sleep(300);
        Application::Get().SetFocus(true);
        Pass(10);
        ASSERT_TRUE(IsPlayable()) << "left after " << after;
        // Depending on the moment of the interruption either city may be the current one, and the
        // count was taken in city 0.
        if (ICenter::Current()->Index() != 0) GoTo(0);
        EXPECT_EQ(CountObjects(), before) << "left after " << after;
    }
}

TEST_F(CityChangesTest, AnErrorWhileACityLoadsLeadsBackToTheGame) {
    GoTo(1);
    GoTo(0);
    const int before = CountObjects();
    Lifetime life;
    // The subscription ends before the throw, so the error strikes once and loading the game again
    // is not hit by it too.
    Message::Receive<CenterPreLoadMessage>().Subscribe(life, [&life] {
        life.End();
        throw std::runtime_error("the city is on fire");
    });
    VirodaMode::Get()->LoadCenter(1);
    Pass(10);
    EXPECT_NE(log.Take().find("the city is on fire"), std::string::npos);
    EXPECT_TRUE(IsPlayable());
    EXPECT_EQ(CountObjects(), before);
}

TEST_F(CityChangesTest, AModuleIsFinishedWhileTheGameIsClosed) {
    Give(Currency::CenterResource1, 1000);
    Tap("Greenhouse");
    Tap("buildButton");
    ASSERT_TRUE(Module(Places::Module_Food).IsConstructing());
    Application::Get().SetFocus(false);
    // No Pass comes between losing focus and sleeping, so the module has to catch up on the missed
    // hour after the return.
    host.Sleep(3600);
    Application::Get().SetFocus(true);
    Pass(10);
    EXPECT_EQ(Module(Places::Module_Food).Level(), 1);
    EXPECT_FALSE(Module(Places::Module_Food).IsConstructing());
}

}  // namespace dawn
