/*
 * Tests what a player is told and paid for the time he was away. Most tests set up workers, needs
 * and stores, let the host sleep, and read the income from CenterOfflineController once the game
 * has loaded again. That controller belongs to the loaded city, so it is looked up anew after each
 * sleep or restart. The welcome window has to be closed before the next round can begin. The last
 * test skips sleep and window and drives the controller directly, to compare many lengths of
 * absence.
 */
#include "framework/camera/CameraController.h"
#include "framework/ui/Screens.h"
#include "game/app/tests/CalendarTest.h"
#include "game/cards/interface/SkillTargets.h"
#include "game/city/CenterController.h"
#include "game/city/CenterOfflineController.h"
#include "game/modules/MainModule.h"
#include "game/modules/Places.h"
#include "game/modules/Production.h"
#include "game/modules/StorageModules.h"
#include "game/modules/WorkModule.h"
#include "game/resources/ResourceSkin.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

// In the third city, where the furnace burns oil.
struct AbsenceTest : CalendarTest {
    // Cities count from 0, so 2 is the third. Both halls are built and upgraded ten times, and the
    // furnace is lit so that oil is burnt.
    AbsenceTest() {
        Visit(2);
        for (const RefContext place : {Places::Module_Water, Places::Module_Oil}) {
            Module(place).SetLevel(1);
            for (int level = 0; level < 10; ++level) Module(place).Property0()->Upgrade();
        }
        MainModuleController::Current()->SetActive(true);
        Pass(30);  // people come
    }
    static CenterOfflineController& Absence() {
        return *ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
    }
    // Changes each need of each agent by the same amount. The tests use 100 to make everybody
    // content and -100 for the opposite.
    static void SetNeeds(float change) {
        for (const auto& agent : AgentsController::Current()->Agents()) {
            for (const auto& [need, stat] : agent->Stats()) stat->Update(change);
        }
    }
    static void SendToWork(RefContext place, int workers) {
        auto& hall = dynamic_cast<WorkModuleController&>(Module(place));
        while (hall.Workers().Count() > 0) AgentsController::Current()->TryToResignFrom(hall);
        // Stops early when nobody else can be assigned, so fewer than asked for may end up at
        // work.
        while (workers-- > 0 && AgentsController::Current()->TryToAssignTo(hall)) {}
    }
};

// Whoever leaves with full tanks comes back to full tanks, as long as more is made than burnt. Where it isn't, what is
// missing can't be more than there was.
TEST_F(AbsenceTest, TanksAreFilledAndEmptiedByWhatTheCityMakes) {
    const std::map<SupplyId, RefContext> halls{{SupplyId::Water, Places::Module_Water},
                                               {SupplyId::Oil, Places::Module_Oil}};
    // Runs 12 rounds: with and without workers, three fill levels, and two lengths of absence.
    for (const bool isMade : {true, false}) {
        for (const auto& [id, hall] : halls) SendToWork(hall, isMade ? 2 : 0);
        // Makes sure that the round tests what it says: more oil made than burnt with workers, and
        // not without them.
        ASSERT_EQ(ProductionController::Current()->GetResource(Currency::Oil).Balance() > 0, isMade);
        for (const float share : {1.0f, 0.99f, 0.0f}) {
            for (const double hours : {1.0, 8.0}) {
                std::map<SupplyId, BigNumber> before;
                for (const auto& [id, hall] : halls) {
                    ISupplyReceiver& tank = *ISupplyReceiver::GetSupplyReceiver(id);
                    ICurrencyData& store = *Data(tank.StoredCurrency());
                    // Emptied first, so the tank then holds exactly its share, whatever the round
                    // before left in it.
                    store.Spend(store.Amount(), CurrencySpendContext::Ignore());
                    store.Add(tank.Cap() * share);
                    before[id] = store.Amount();
                }
                MainModuleController::Current()->SetActive(true);
                // Coming back loads the save, so the amounts just set have to be in it. Without
                // this the absence would be counted from older ones.
                ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
                host.Sleep(hours * 3600);
                Pass(20);
                const auto& told = Absence().OfflineIncome();
                for (const auto& [id, hall] : halls) {
                    SCOPED_TRACE(Format("{0}, made: {1}, {2} of the tank, {3} h", id, isMade, share, hours));
                    const ISupplyReceiver& tank = *ISupplyReceiver::GetSupplyReceiver(id);
                    // A currency that isn't listed didn't change, which counts as 0.
                    const BigNumber* change = told.Find(tank.StoredCurrency());
                    const float delta = change ? change->AsFloat() : 0, had = before[id].AsFloat();
                    // Nothing made: the tank can't gain. Made and not full: it gains, even at
                    // 0.99, where a hundredth is missing. Made and full: there is no room, so
                    // exactly 0 is told.
                    if (!isMade) EXPECT_LE(delta, 0);
                    else if (share < 1) EXPECT_GT(delta, 0);
                    else EXPECT_EQ(delta, 0);
                    // For an empty tank without workers this and the check above leave just one
                    // answer: had is 0, so delta must be 0.
                    EXPECT_GE(had + delta, 0) << "nobody uses what isn't there";
                    // Allows one percent for rounding: a tank of 1000 may come out as 1010 at
                    // most.
                    EXPECT_LE(had + delta, tank.Cap().AsFloat() * 1.01f);
                }
                Tap("continueButton");
                Pass(1);
            }
        }
    }
}

// Leaving the welcome window by a resource's link has to do all that its button does, and then
// open the place where that resource is made.
TEST_F(AbsenceTest, WhoFollowsAResourceFromTheWelcomeIsPaidAndLetIn) {
    SendToWork(Places::Module_Oil, 2);
    host.Sleep(3600);
    Pass(20);
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    // The first call gets the action, the second pair of brackets runs it.
    ProductionOrResourceSkin(Currency::Oil)->RedirectAction()();
    Pass(2);
    EXPECT_TRUE(IsTold("back_online"));
    EXPECT_TRUE(ui.IsShowing(Screens::GameView));
    // The element on top must be the window of a module, not just the game view below it.
    EXPECT_TRUE(ui.ActiveElements().back()->Context().Is<ModuleController>());
    Tap("close");
    Pass(3);
    // Once the window is closed, the camera must stand where it ends up after a normal start, with
    // nothing left over from the interrupted welcome.
    EXPECT_FLOAT_EQ(ServicesRegistry::Get<ICameraController>()->Zoom().CurrentZoom(),
                    ServicesRegistry::Get<CenterController>()->CameraInitialSettings().endZoom);
}

// The promised income has to survive a second absence and a restart while the window is still
// open, and must be paid a single time.
TEST_F(AbsenceTest, WhoQuitsInTheWelcomeGetsAllOfItOnce) {
    if (!Module(Places::Module_Resource_1).IsBuilt()) Module(Places::Module_Resource_1).SetLevel(1);
    SendToWork(Places::Module_Resource_1, 2);
    SetNeeds(100);
    Pass(2);
    host.Sleep(8 * 3600);
    Pass(20);
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    const BigNumber promised = Absence().OfflineIncome().GetOr(Currency::CenterResource1, 0);
    // Enough for the limits below to mean something; with a promise near 0 they would hardly tell
    // one payment from two.
    ASSERT_GT(promised, 100);
    // If the income were worked out afresh from these unhappy workers, it would come out lower
    // than promised.
    SetNeeds(-100);  // behind the window
    // Just over the 120 seconds after which a return loads the save, so the welcome is interrupted
    // by a real reload.
    host.Sleep(125);
    Pass(20);
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    Restart();
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    const BigNumber before = Data(Currency::CenterResource1)->Amount();
    Tap("continueButton");
    const float paid = (Data(Currency::CenterResource1)->Amount() - before).AsFloat();
    EXPECT_GE(paid, promised.AsFloat());
    // The tenth on top leaves room for the short second absence. Of a promised 1000, anything from
    // 1000 to just under 1100 will do, while paying twice would give 2000.
    EXPECT_LT(paid, promised.AsFloat() * 1.1f);
    // Once collected, the income must be gone from the save too: no window and no second payment.
    Restart();
    EXPECT_FALSE(ui.IsShowing(Screens::WelcomeBack));
    EXPECT_LT((Data(Currency::CenterResource1)->Amount() - before).AsFloat(), promised.AsFloat() * 1.1f);
}

// The limit on paid time must not be written over the real length of the absence, or a longer term
// bought later would have nothing to extend.
TEST_F(AbsenceTest, WhoBuysLongerAbsencesOnHisSecondLookIsPaidForTheWholeOne) {
    struct Bought : IOfflineTerm {
        float OfflineTerm(TimeSpan) const override { return 6; }
    } bought;
    constexpr float Hour = 3600;
    host.Sleep(12 * Hour);
    Pass(20);
    const float limit = Absence().OfflineTime();
    // Without the purchase, less than 9 of the 12 hours are paid.
    EXPECT_LT(limit, 9 * Hour);
    Restart();
    EXPECT_NEAR(Absence().OfflineTime(), limit, 200);
    // Declared after bought and so destroyed before it, which ends the registration while the
    // object is still there.
    Lifetime life;
    ServicesRegistry::Register<IOfflineTerm>(life, bought);
    // Counts the full 12 hours without another load. That works only if the true absence was kept
    // through the restart.
    EXPECT_NEAR(Absence().OfflineTime(), 12 * Hour, 200);
}

// Compares the same absence of 8 hours without a boost, with one of 2 hours and with one of 20.
TEST_F(AbsenceTest, ABoostThatEndsOnTheWayCountsForAsLongAsItRan) {
    if (!Module(Places::Module_Resource_1).IsBuilt()) Module(Places::Module_Resource_1).SetLevel(1);
    SendToWork(Places::Module_Resource_1, 2);
    constexpr float Hour = 3600;
    std::vector<float> made;
    for (const float seconds : {0.0f, 2 * Hour, 20 * Hour}) {
        if (seconds > 0)
            ServicesRegistry::Get<ITemporaryEffects>()->CreateEffect(CardID::None, Places::Module_Main,
                                                                     BoostedProperty::HeroEfficiency, 1, seconds);
        // Oil, furnace and needs are set anew in each round, so that the boost is the one thing
        // that differs.
        Give(Currency::Oil, 1000);
        MainModuleController::Current()->SetActive(true);
        SetNeeds(100);
        Pass(2);
        host.Sleep(8 * Hour);
        Pass(20);
        made.push_back(Absence().OfflineIncome().GetOr(Currency::CenterResource1, 0).AsFloat());
        Tap("continueButton");
        Pass(2);
    }
    // The boost doubles the work. For 2 of 8 hours that makes (2 * 2 + 6) / 8 = 1.25 times as
    // much.
    EXPECT_NEAR(made[1] / made[0], 1.25f, 0.05f);
    // 20 hours outlast the absence, so all of it counts double and nothing beyond it.
    EXPECT_NEAR(made[2] / made[0], 2, 0.1f);
}

// Whatever is made there, with all that makes longer absences count.
TEST_F(CalendarTest, ALongerAbsenceNeverBringsLess) {
    struct Bought : IOfflineTerm {
        float hours = 0;
        float OfflineTerm(TimeSpan) const override { return hours; }
    } bought;
    Lifetime life;
    ServicesRegistry::Register<IOfflineTerm>(life, bought);
    for (int city = 0; city < 5; ++city) {
        // The test begins in the first city, so it has to travel only for the others.
        if (city > 0) Visit(city);
        auto& hall = dynamic_cast<WorkModuleController&>(Module(Places::Module_Resource_1));
        if (!hall.IsBuilt()) hall.SetLevel(1);
        Pass(30);  // people come
        while (AgentsController::Current()->TryToAssignTo(hall)) {}
        auto& absence = *ICenter::Current()->CenterEntity().GetExistingController<CenterOfflineController>();
        // Hours bought on top of the usual term. Each value starts its own comparison with an
        // empty record.
        for (const float hours : {0, 6, 14}) {
            bought.hours = hours;
            std::map<Currency, BigNumber> most;
            // From one minute to two days, in rising order, as each income is compared with the
            // most that a shorter absence brought.
            for (const double minutes : {1, 5, 9, 11, 12, 13, 20, 39, 41, 60, 120, 240, 480, 840, 1320, 2880}) {
                // Needs are filled before each absence; otherwise the later, longer ones would
                // start with unhappier workers and could bring less for that reason.
                for (const auto& agent : AgentsController::Current()->Agents()) {
                    for (const auto& [need, stat] : agent->Stats()) stat->Update(100);
                }
                Pass(1.1);  // they feel it
                // Unloading, moving the clock and loading again makes an absence without
                // restarting the game, which keeps this many rounds affordable.
                absence.Unload(false);
                SetTime(Now() + TimeSpan::FromMinutes(minutes));
                absence.SetShowInfo();
                (void)absence.Load(false);
                absence.TakeShowInfo();
                for (const auto& [currency, amount] : absence.OfflineIncome()) {
                    if (IsWaterOrOil(currency)) continue;  // their tanks are full one day
                    // A thousandth is allowed for rounding: after 1000, an income of 999 is still
                    // enough and 998 is not.
                    EXPECT_GE(amount.AsFloat() * 1.001f, most[currency].AsFloat())
                        << NameOf(currency) << " in " << city << " after " << minutes << " min, " << hours << " h more";
                    most[currency] = std::max(most[currency], amount);
                }
                // Takes the income out, so that the next absence starts with none waiting.
                absence.Collect();
            }
            // Without any income the comparisons above would prove nothing.
            EXPECT_GT(most[Currency::CenterResource1], 0) << city;
        }
    }
}

}  // namespace dawn
