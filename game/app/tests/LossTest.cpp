#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/services/Ads.h"
#include "engine/system/Files.h"
#include "framework/core/MessageService.h"
#include "framework/saves/AllSavesController.h"
#include "framework/time/TimeSystem.h"
#include "framework/ui/Taps.h"
#include "framework/ui/UiManager.h"
#include "game/app/tests/AppTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/Chests.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Center.h"
#include "game/modules/WorkModule.h"
#include "game/resources/CurrencyInstance.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Happiness.h"

namespace dawn {
namespace {

constexpr double Hour = 3600;

// What a player has must still be there, whatever happens to the program.
struct LossTest : AppTest {
    // The program begins anew, at the same clock.
    void Restart(double away = 0, double clockIsAhead = 0) {
        const double now = (host ? RealTime::Now() : 0) + away;
        Prepare();
        host->Sleep(now);
        if (clockIsAhead > 0) {
            host->device.utcTime = [then = host->device.utcTime, clockIsAhead] { return then() + TimeSpan::FromSeconds(clockIsAhead); };
        }
        App::Initialize({.skipTutorials = true});
        host->Pass(10);
    }
    static BigNumber Amount(Currency currency) { return Data(currency)->Amount(); }
    static BigNumber Gems() { return Amount(Currency::Gems); }
    static ModuleController& Module(RefContext place) { return *ICenter::Current()->FindModule(place); }
    static void SendEverybodyToWork() {
        auto& scrapyard = dynamic_cast<WorkModuleController&>(Module(RefContext::Module_Resource_1));
        while (AgentsController::Current()->TryToAssignTo(scrapyard)) {}
    }
    void TakeWhatIsOwed() {
        ASSERT_TRUE(UiManager::Get().IsShowing(UiElementType::WelcomeBack));
        ASSERT_TRUE(TapOn("continueButton"));
        host->Pass(1);
    }
};

TEST_F(LossTest, APowerCutTakesNothingThatWasEarnedOrPaid) {
    Restart();
    host->Pass(20);
    SingleCurrencyInstance(Currency::Gems, 7).Grant(CurrencyAddContext::QuestReward("any"));
    host->Pass(1.1);
    Restart();
    EXPECT_EQ(Gems(), 57);
    host->Pass(20);
    EXPECT_TRUE(SingleCurrencyInstance(Currency::Gems, 10).TrySpend(CurrencySpendContext::Ignore()));
    host->Pass(1.1);
    Restart();
    EXPECT_EQ(Gems(), 47);
    // What comes by itself is a minute old at most.
    Data(Currency::CenterResource1)->Add(1000);
    host->Pass(61);
    Restart();
    EXPECT_GE(Amount(Currency::CenterResource1), 1000);
}

TEST_F(LossTest, WhatIsOwedForAnAbsenceIsKeptUntilItIsPaid) {
    Restart();
    SendEverybodyToWork();
    host->Pass(60);
    Application::Get().Quit();
    const BigNumber before = Amount(Currency::CenterResource1);
    Restart(4 * Hour);
    Application::Get().Quit();  // without a tap
    Restart(30);                // and a power cut
    TakeWhatIsOwed();
    const float earned = (Amount(Currency::CenterResource1) - before).AsFloat();
    EXPECT_GT(earned, 100);
    Application::Get().Quit();
    const float then = Amount(Currency::CenterResource1).AsFloat();
    Restart(30);
    EXPECT_LT(Amount(Currency::CenterResource1).AsFloat() - then, earned / 10) << "paid once";

    // Two absences of which nobody saw the first are two.
    Restart(4 * Hour);
    Restart(4 * Hour);
    TakeWhatIsOwed();
    EXPECT_NEAR(Amount(Currency::CenterResource1).AsFloat() - then, 2 * earned, earned / 4);
}

TEST_F(LossTest, AGameBehindAnotherWindowIsPlayed) {
    Restart();
    const int sessions = Instance().SessionsCount();
    Application::Get().SetFocus(false);
    host->Pass(150);
    Data(Currency::CenterResource1)->Add(1000);
    Application::Get().SetFocus(true);
    host->Pass(5);
    EXPECT_GE(Amount(Currency::CenterResource1), 1000);
    EXPECT_EQ(Instance().SessionsCount(), sessions);
}

TEST_F(LossTest, AMachineThatSleepsWithTheGameInFrontIsAnAbsence) {
    Restart();
    SendEverybodyToWork();
    host->Pass(60);
    const BigNumber before = Amount(Currency::CenterResource1);
    Data(Currency::Gems)->Add(7);
    const TimeSpan played = Instance().TotalTimePlayed();
    host->Sleep(4 * Hour);
    host->Pass(10);
    EXPECT_EQ(Gems(), 57) << "of the last second";
    EXPECT_LT((Instance().TotalTimePlayed() - played).TotalSeconds(), 20) << "nobody plays in his sleep";
    TakeWhatIsOwed();
    EXPECT_GT((Amount(Currency::CenterResource1) - before).AsFloat(), 100);
}

TEST_F(LossTest, TheLongestGameWinsWhateverItIsCalled) {
    Restart();
    Cycle().TryCreateAutoSave(true, true);
    host->Pass(2);
    const std::string old = *ReadFile(folder + "/services/cloud/PGSAutosave");
    Data(Currency::Gems)->Add(7);
    Application::Get().Quit();
    Restart();  // makes the backup
    host->Pass(1);
    Application::Get().Quit();
    host.reset();
    std::string save = *ReadFile(Saves() + "autosave.sve");
    save[save.size() / 2] ^= 1;
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
    ASSERT_TRUE(ReplaceFile(folder + "/services/cloud/PGSAutosave", old));
    Restart();
    EXPECT_EQ(Gems(), 57);
    Restart();
    EXPECT_EQ(Gems(), 57) << "nor is the backup replaced by an older game";
}

TEST_F(LossTest, TheCloudHasAllThatWasBoughtAtOnce) {
    Restart();
    host->outside.gameServices.writing.Always(true, 2);
    for (int i = 0; i < 5; ++i) {
        Data(Currency::Gems)->Add(1);
        Cycle().TryCreateAutoSave(true, true);
        host->Pass(0.1);
    }
    host->Pass(6);
    std::filesystem::remove_all(Saves());
    Restart();
    EXPECT_EQ(Gems(), 55);
}

TEST_F(LossTest, AWatchedVideoIsPaidAlsoWhenTheGameIsLoadedAnew) {
    Restart();
    auto& chests = *ServicesRegistry::Get<ChestMechanicController>();
    chests.Open(*chests.Settings().GetFreeChest(), ChestSource::store);
    const int left = chests.AdsChestsAvailable();
    UiManager::Get().ShowUiElement(UiElementType::Store);
    host->Pass(1);
    ASSERT_TRUE(TapOn("adsButton"));
    host->Pass(40);  // it has been watched, and the chest waits for a tap
    host->Sleep(Hour);
    host->Pass(10);
    EXPECT_EQ(ServicesRegistry::Get<ChestMechanicController>()->AdsChestsAvailable(), left - 1);
}

TEST_F(LossTest, AClockThatWasAheadMakesNoTimerLonger) {
    Restart(0, 365 * 24 * Hour);
    Data(Currency::CenterResource1)->Add(1000);
    ModuleController& greenhouse = Module(RefContext::Module_Food);
    ASSERT_EQ(greenhouse.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    const TimeSpan whole = greenhouse.ConstructionTimer()->TimeLeft();
    Application::Get().Quit();
    Restart();
    const auto timer = Module(RefContext::Module_Food).ConstructionTimer();
    ASSERT_TRUE(timer);
    EXPECT_LE(timer->TimeLeft(), whole);
    host->Pass(whole.TotalSeconds());
    EXPECT_TRUE(Module(RefContext::Module_Food).IsBuilt());
}

TEST_F(LossTest, AFeatureThatFailsBeforeASaveStopsNoSaving) {
    Restart();
    Message::Receive<BeforeSaveMessage>().Subscribe(Lifetime::Forever(), [] { throw FormatError("broken"); });
    Data(Currency::Gems)->Add(7);
    Application::Get().Quit();
    Restart();
    EXPECT_EQ(Gems(), 57);
}

TEST_F(LossTest, ThePlayerHearsThatNothingCanBeSaved) {
    Restart();
    std::filesystem::remove_all(Saves());
    ASSERT_TRUE(ReplaceFile(folder + "/Saves", "a file where a folder should be"));
    Cycle().TryCreateAutoSave();
    host->Pass(0.1);
    ServicesRegistry::Get<AllSavesController>()->FinishWriting();
    host->Pass(0.5);
    const std::vector<std::string> texts = Screen::Get().Texts();
    EXPECT_TRUE(std::ranges::any_of(texts, [](const std::string& text) { return text.find("can't be saved") != text.npos; }));
}

TEST_F(LossTest, WhoLeftForACityThatIsNotThereStaysInTheLastOne) {
    Restart();
    VirodaMode::Get()->CompleteCurrentCenter();
    VirodaMode::Get()->LoadCenter(1);
    host->Pass(5);
    VirodaMode::Get()->CompleteCurrentCenter();  // as a truck of an earlier version did
    Data(Currency::Gems)->Add(7);
    host->Pass(1);
    Application::Get().Quit();
    Restart();
    EXPECT_EQ(Gems(), 57);
    EXPECT_EQ(VirodaMode::Get()->CurrentCenter()->Index(), 1);
    EXPECT_FALSE(VirodaMode::Get()->CurrentCenter()->IsCompleted());
}

TEST_F(LossTest, ACityIsAsHappyAsItWasLeft) {
    Restart();
    host->Pass(30);
    const std::string mood = HappyController::Current()->HappyData().Get()->Id;
    ASSERT_NE(mood, HappyController::Current()->HappyRanges().front().Id);
    Application::Get().Quit();
    Prepare();
    App::Initialize({.skipTutorials = true});
    std::string atOnce;
    Message::Receive<LoadGameModeMessage>().Subscribe(Lifetime::Forever(), [&] { atOnce = HappyController::Current()->HappyData().Get()->Id; });
    host->Pass(10);
    EXPECT_EQ(atOnce, mood);
}

TEST_F(LossTest, AnAbsurdLevelHangsNothing) {
    Restart();
    ServicesRegistry::Get<ICardCollection>()->GetCard(CardID::Cook);
    dynamic_cast<CharacterCardCollectionController*>(ServicesRegistry::Get<ICardCollection>())
        ->All().front()->UnlockAndSetLevel(2'000'000'000);
    Application::Get().Quit();
    Restart();
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
}

}  // namespace
}  // namespace dawn
