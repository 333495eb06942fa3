/*
 * Checks that a watched video brings its reward once, whichever window offered it and whatever
 * becomes of that window. The tests open an offer, start the video with adsButton and let it run.
 * The reward does not come with the end of the video but with a second tap, with the closing of
 * windows or on quitting, so tests look at the state before and after that. Chests are counted
 * through a message the fixture subscribes to, other rewards by the amount the player has.
 */
#include "engine/frame/Application.h"
#include "game/app/tests/CalendarTest.h"
#include "game/chests/ChestScreenIds.h"
#include "game/chests/Chests.h"
#include "game/ministore/MiniStore.h"
#include "game/ministore/MiniStoreScreenIds.h"
#include "game/offers/AdsOffers.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/CumulativeAds.h"
#include "game/offers/OfferScreenIds.h"
#include "game/resources/ResourceScreenIds.h"
#include "game/rewards/TimeSkips.h"
#include "game/screens/store/AdsOfferScreens.h"
#include "game/screens/store/ChainOfOffersScreens.h"
#include "game/screens/store/ChestPanels.h"

namespace dawn {

class VideosTest : public CalendarTest {
protected:
    VideosTest() {
        Visit(1);
        Message::Receive<ChestObtainingAnalyticMessage>().Subscribe(life, [this] { ++chestsOpened; });
    }
    // Three seconds are enough for the video to end, but the reward still waits to be claimed.
    void Watch() {
        Tap("adsButton");
        Pass(3);
    }
    // Closes whatever waits for its second tap, or for the end of a video.
    void CloseAll() {
        // Done twice: the pause lets a running video end, and what then appears has to be closed
        // as well.
        ui.HideAllElements();
        Pass(5);
        ui.HideAllElements();
        Pass(2);
    }

    ChestMechanicController& chests = *ServicesRegistry::Get<ChestMechanicController>();
    double chestsOpened = 0;
    // Declared after the counter and so destroyed before it: the subscription tied to it can't
    // outlive what it counts in.
    Lifetime life;
};

TEST_F(VideosTest, OneVideoBringsOneChestWhereverItIsOffered) {
    // The first free chest is taken without a video, so that the store then asks for one. It is
    // not to be counted, hence the reset.
    chests.Open(*chests.Settings().GetFreeChest(), ChestSource::store);
    chestsOpened = 0;
    Open(Screens::Store);
    Watch();
    // The same chest in a second window: tapping there as well must not turn one reward into two.
    ShowAllAbout(*chests.Settings().GetFreeChest());
    Pass();
    Watch();
    CloseAll();
    EXPECT_EQ(chestsOpened, 1);
}

TEST_F(VideosTest, WhatSeveralVideosBringIsSeenWhateverTheLastOneWasFor) {
    while (CumulativeAdsController::Get()->Data()->adsWatched < 7) CumulativeAdsController::Get()->OnAdRewardReceived();
    // Seven videos are already counted, so the one below is the eighth and completes the series:
    // its chest comes on top of the water. The water is spent first to make room for an offer of
    // it.
    Data(Currency::Water)->Spend(Data(Currency::Water)->Amount(), {});
    AdsOfferController::Current()->GenerateWaterOffer();
    ui.ShowUiElement(UiElementInfo::Of<AdsOfferPopup>(), AdsOfferController::Current()->Offer().Get(), {.force = true});
    Pass();
    Watch();
    EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));
    // The second tap claims the water, and the chest of the series shows up with it.
    Tap("adsButton");
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::ChestOpenScreen));
    EXPECT_EQ(chestsOpened, 1);
}

TEST_F(VideosTest, WhoeverClosesAChestStillSeesTheOneBehindIt) {
    while (CumulativeAdsController::Get()->Data()->adsWatched < 7) CumulativeAdsController::Get()->OnAdRewardReceived();
    auto& totems = *As<StoreChestConfig>(chests.Settings().GetChest(ChestType::TotemRare));
    ShowAllAbout(totems);
    Pass();
    Watch();
    std::vector<std::string> seen;
    // Closes three windows one after the other and notes the titles of those that open a chest.
    // The order counts: first the chest the video was for, then the one of the series.
    for (int windows = 0; windows < 3; ++windows) {
        if (ui.IsShowing(Screens::ChestOpenScreen)) seen.push_back(Text("titleText"));
        Tap("close");
        Pass(2);
    }
    const std::string ofVideos = CumulativeAdsController::Get()->FinalReward().AsRewardInfo()->Name();
    EXPECT_EQ(seen, (std::vector{totems.Name(), ofVideos}));
    EXPECT_FALSE(ui.IsShowing(Screens::ChestOpenScreen));
}

TEST_F(VideosTest, WhoTurnsToAnotherWindowClaimsLaterAndWhoQuitsHasIt) {
    chests.Open(*chests.Settings().GetFreeChest(), ChestSource::store);
    chestsOpened = 0;
    Open(Screens::Store);
    Watch();
    Application::Get().SetFocus(false);
    Pass(10);
    Application::Get().SetFocus(true);
    Pass();
    EXPECT_EQ(chestsOpened, 0);
    // Quitting pays what is still unclaimed, and does so at once, as no time passes before the
    // check.
    Application::Get().Quit();
    EXPECT_EQ(chestsOpened, 1);
}

TEST_F(VideosTest, AVideoPaysWhatWasOfferedWhateverHasBecomeOfThat) {
    const auto chain = ChainOfOffersController::Current()->MainOfferScope()->Instances()[0];
    // Gives back a function, so that the amount is read at each call and not just once here.
    const auto amountOf = [](Currency currency) { return [=] { return Data(currency)->Amount()->AsFloat(); }; };
    const auto& free = *chests.Settings().GetFreeChest();
    const auto offerWater = [] { AdsOfferController::Current()->GenerateWaterOffer(); };
    // One way to be offered a video: open shows the offer with its adsButton, vanish takes the
    // offer away, and has measures what it brings. A new kind must be able to open twice, since it
    // is tried twice.
    struct Kind {
        const char* what;
        std::function<void()> open, vanish;
        std::function<double()> has;
    };
    const std::vector<Kind> kinds = {
        {"a chest",
         [&] {
             Later(9);
             chests.Open(free, ChestSource::store);
             chestsOpened = 0;
             Open(Screens::Store);
         },
         [this] { ui.HideUiElement(Screens::Store); }, [this] { return chestsOpened; }},
        {"water",
         [&] {
             Data(Currency::Water)->Spend(Data(Currency::Water)->Amount(), {});
             offerWater();
             ui.ShowUiElement(UiElementInfo::Of<AdsOfferPopup>(), AdsOfferController::Current()->Offer().Get(),
                              {.force = true});
             Pass();
         },
         offerWater, amountOf(Currency::Water)},
        {"a step of a chain",
         [&] {
             chain->Reset();
             chain->TryStart();
             // Buys the first step, so that the window shows the next one, which asks for a video.
             chain->TryBuy();
             Open(Screens::ChainOfOffersPopup, ChainOfOffersPopupParams{chain, "test"}, {.force = true});
         },
         [&] { chain->Reset(); },
         [] { return ServicesRegistry::Get<TimeSkipController>()->Count(TimeSkipType::TimeSkipSuperSmall); }},
        {"energy for merging",
         [this] {
             Open(Screens::MiniInventoryPopup, MiniInventoryResourceInfo{Currency::MergeTwoEnergy, 0}, {.force = true});
             Pass(1);
         },
         [this] { ui.HideUiElement(Screens::MiniInventoryPopup); }, amountOf(Currency::MergeTwoEnergy)},
    };
    for (const Kind& kind : kinds) {
        // The offer vanishes either right after the tap, while the video still runs, or once it is
        // over and the reward is waiting. In the first case the pauses in CloseAll let the video
        // end.
        for (const bool isWatched : {false, true}) {
            SCOPED_TRACE(std::string(kind.what) + (isWatched ? ", watched" : ", while it runs"));
            kind.open();
            const double before = kind.has();
            Tap("adsButton");
            if (isWatched) Pass(3);
            EXPECT_EQ(kind.has(), before);
            kind.vanish();
            CloseAll();
            // Only more than before is asked for, as the kinds bring different amounts.
            EXPECT_GT(kind.has(), before);
        }
    }
}

}  // namespace dawn
