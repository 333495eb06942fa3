/*
 * Plays visits to a city and checks what opens without a tap, whether a popup outlives taps that
 * come too early, and how the end of a week of merging is told and shown. SeeWhatComes is the
 * measure for the visits: it lets time pass, closes what blocks the screen and returns what came
 * unasked. The tests that use it allow unasked screens and set the clock before Visit.
 */
#include <set>

#include "engine/camera/Camera.h"
#include "engine/input/Input.h"
#include "framework/camera/CameraController.h"
#include "framework/scenarios/StoryScreenIds.h"
#include "framework/scenarios/Unasked.h"
#include "game/app/tests/CalendarTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/city/CityScreenIds.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeScreenIds.h"
#include "game/modules/ModuleBehaviour.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/OfferScreenIds.h"
#include "game/quests/QuestsController.h"
#include "game/racing/RacingScreenIds.h"
#include "game/rating/RatingScreenIds.h"
#include "game/screens/merge/MergeLeaderboard.h"
#include "game/server/Leaderboards.h"
#include "game/sevendays/SevenDaysScreenIds.h"
#include "game/subscriptions/SubscriptionScreenIds.h"

namespace dawn {

// In the fourth city on a day of races, with all that wants to be shown.
class VisitsTest : public CalendarTest {
protected:
    using ShownScreens = std::multiset<UiElementType>;

    // What opens although nobody taps anything. The player closes it.
    ShownScreens SeeWhatComes() {
        // He has been away, he has won something, or somebody talks to him.
        static const std::set<UiElementType> answers{Screens::WelcomeBack, Screens::RacingEventScreen,
                                                     Screens::RacingEventFinishScreen, Screens::ChestOpenScreen,
                                                     Screens::Dialogue};
        // A multiset keeps repeats, so a screen that comes twice in one visit counts as two and
        // breaks the limit of one.
        ShownScreens seen;
        // Ends after ten passes in a row that find nothing. A find sets quiet to 0 and the loop
        // raises it to 1 at once, so nine more empty passes are needed then.
        for (int quiet = 0; quiet < 10; ++quiet) {
            Pass(1);
            for (const auto& open : ui.ActiveElements()) {
                if (!open || open->Info()->allowOther) continue;
                // An answer isn't counted, but it is closed and restarts the wait like the rest,
                // so that what comes after it is seen too.
                if (!answers.contains(open->Type())) seen.insert(open->Type());
                open->Hide(TransitionMode::Force);
                quiet = 0;
            }
        }
        return seen;
    }
};

TEST_F(VisitsTest, OneScreenComesByItselfAndTheOthersAnotherTime) {
    AllowUnasked(true);
    SetTime(DateTime(2026, 3, 3, 9));
    Visit(3);
    InAppsController::Current()->GetOffer("pack_first_road")->TryStart(Now());
    ChainOfOffersController::Current()->MainOfferScope()->Instances()[0]->TryStart();
    const auto any = QuestsController::Current()->Quests().GetQuest([](const Quest&) { return true; });
    for (int i = 0; i < 15; ++i) Message::Publish(QuestClaimedMessage{any});  // the piggy bank is worth a look
    Message::Publish(CenterTravelTruckMessage{});                             // and the game a question
    OneTimeSubscriptionService::Get()->isNewSubscriptionAvailable = true;

    std::set<UiElementType> all;
    // Seven screens are expected below and a visit may bring one, so seven visits are the least
    // that could do. Sixteen leave room for visits that bring none.
    for (int visit = 0; visit < 16; ++visit) {
        const ShownScreens seen = SeeWhatComes();
        std::string names;
        for (const UiElementType screen : seen) names += std::string(NameOf(screen)) + " ";
        EXPECT_LE(seen.size(), 1u) << "visit " << visit << ": " << names;
        all.insert(seen.begin(), seen.end());
        ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
        ComeBackAt(Now() + TimeSpan::FromHours(5));
    }
    // A game that showed nothing would keep the limit above, so each of these must have come at
    // some visit.
    for (const UiElementType screen :
         {Screens::Event7dScreen, Screens::RacingEventStartScreen, Screens::Rate, Screens::OneTimeSubscriptionScreen,
          Screens::InAppOfferPopup, Screens::StashVirodaPopup, Screens::ChainOfOffersPopup}) {
        EXPECT_TRUE(all.contains(screen)) << NameOf(screen);
    }
}

TEST_F(VisitsTest, WhatComesByItselfIsSeenBeforeATapCounts) {
    Visit(3);
    const auto isThere = [this] {
        const auto open = ui.ActiveElements();
        return std::ranges::any_of(open, [](const auto& one) { return one->Owner().Name() == "NewsPopup"; });
    };
    const Camera& eye = ServicesRegistry::Get<ICameraController>()->Camera();
    // Taken before the popup opens: the pixel where the canteen's roof is seen, so that the tap
    // below aims at a building behind the popup.
    const Vector2 canteen = eye.WorldToScreen(Module(Places::Module_Canteen).InScene()->Roof().Position()).XY();
    ui.ShowUiElement(UiElementInfo::Named("NewsPopup"), {},
                     {.force = true, .callback = [](UIElementBase* shown) { IgnoreFirstTaps(*shown); }});
    Pass(0.1);
    ASSERT_TRUE(isThere());
    Input::Get().Tap(canteen);
    Pass(0.1);
    EXPECT_TRUE(isThere()) << "the building behind it would have closed it";
    // By the passes here this is 0.2 seconds after the popup was shown, and the button has no
    // effect yet. The popup is still there 0.3 later, so it wasn't merely closing slowly.
    TapOn("okButton");
    Pass(0.3);
    ASSERT_TRUE(isThere());
    TapOn("okButton");
    Pass(0.1);
    EXPECT_FALSE(isThere());
}

TEST_F(VisitsTest, WhatThePlayerHasOpenedHimselfDoesNotComeToo) {
    AllowUnasked(true);
    SetTime(DateTime(2026, 3, 5, 9));
    Visit(3);
    SeeWhatComes();
    ComeBackAt(Now() + TimeSpan::FromHours(2));
    const auto any = QuestsController::Current()->Quests().GetQuest([](const Quest&) { return true; });
    for (int i = 0; i < 15; ++i) Message::Publish(QuestClaimedMessage{any});
    Pass(0.5);
    // The popup has to be waiting for its turn before the player opens it himself, or its absence
    // later would prove nothing.
    ASSERT_TRUE(WasHeldBack(Screens::StashVirodaPopup));
    ASSERT_TRUE(Open(Screens::StashVirodaPopup));
    ui.HideUiElement(Screens::StashVirodaPopup);
    for (int visit = 0; visit < 3; ++visit) {
        EXPECT_FALSE(SeeWhatComes().contains(Screens::StashVirodaPopup)) << visit;
        ComeBackAt(Now() + TimeSpan::FromHours(2));
    }
}

TEST_F(VisitsTest, HowTheWeekOfMergesEndedIsToldToWhoComesBack) {
    AllowUnasked(true);
    SetTime(DateTime(2026, 3, 3, 9));
    Visit(2);
    for (int i = 0; i < 70; ++i) Message::Publish(MergeTwoElementMergedMessage{});
    Pass(70);  // the server hears of them
    ServicesRegistry::Get<IGameCycle>()->TryCreateAutoSave();
    // A full week crosses one end of a week whatever day it starts on; here it runs from Tuesday
    // to Tuesday.
    host.Sleep(7 * 24 * 60 * 60);
    Pass(20);
    ASSERT_TRUE(ui.IsShowing(Screens::WelcomeBack));
    EXPECT_TRUE(CanRead("The week's merging is over"));
    const int gems = Amount(Currency::Gems);
    Tap("continueButton");
    Pass(2);
    EXPECT_GT(Amount(Currency::Gems), gems);
    EXPECT_LE(SeeWhatComes().size(), 1u);
    EXPECT_TRUE(ServerUserController::Get()->UnresolvedLeaderboardRewards()->empty());
    EXPECT_FALSE(ServerUserController::Get()->MergeLeaderboard().ShouldReset());
}

TEST_F(VisitsTest, WhoLooksAtTheTableAtTheEndOfAWeekSeesTheNextOne) {
    SetTime(DateTime(2026, 3, 8, 23, 59));  // a Sunday
    Visit(2);
    Open(Screens::MergeLeaderboardScreen);
    Pass(5);
    // Reads the highest value from the panels of the open screen, so it tells what the player
    // sees. No panels give 0, which the check for more than 100 refuses.
    const auto best = [this] {
        const auto panels = ui.GetActiveUiElement<MergeLeaderboardScreen>()->users->Panels();
        int most = 0;
        for (const auto* panel : panels) most = std::max(most, panel->Context().Get<LeaderboardUserData>().value);
        return most;
    };
    const int before = best();
    ASSERT_GT(before, 100);
    // With the 5 seconds before, this ends at 00:00:35 on Monday or later, with the screen still
    // open.
    Pass(90);
    EXPECT_LT(best(), before / 2);
}

}  // namespace dawn
