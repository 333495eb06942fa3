/*
 * Brings up the rating screen in a played city, or calls its controller directly, and checks where
 * an answer leads. Time moves on through Pass and answers go through OnRateResolved: a 3 leads to
 * the feedback screen, a 5 to the store's page or the in-app review. The steps must keep their
 * order, since each builds on the state that the last one left.
 */
#include "engine/services/StoreServices.h"
#include "framework/core/MessageService.h"
#include "framework/scenarios/Unasked.h"
#include "game/account/GameInstanceController.h"
#include "game/app/tests/CityTest.h"
#include "game/modes/VirodaMode.h"
#include "game/rating/RateUs.h"
#include "game/rating/RatingScreenIds.h"
#include "game/ui/RateAppController.h"

namespace dawn {

class RatingTest : public CityTest {};

TEST_F(RatingTest, PlayersAreAskedOnceAndWhoDoesNotLikeItCanSayWhy) {
    VirodaMode::Get()->LoadCenter(1);
    Pass(10);
    for (int reload = 0; reload < 2; ++reload) {
        Application::Get().SetFocus(false);
        host.Sleep(121);
        Application::Get().SetFocus(true);
        Pass(10);
    }
    VirodaMode::Get()->LoadCenter(1);
    Pass(10);
    AllowUnasked(true);
    Message::Publish(CenterTravelTruckMessage{});
    Pass(7);
    UIElementBase* screen = ui.GetActiveUiElement(Screens::Rate);
    ASSERT_TRUE(screen);
    screen->Context().Get<IRateAppController>()->OnRateResolved(3);
    screen->Hide();
    Pass(2);
    EXPECT_TRUE(ui.IsShowing(Screens::RateFeedback));
    EXPECT_FALSE(ui.IsShowing(Screens::Rate)) << "asked by the games before this one too";
    // The feedback screen is put away first, so that only the second truck message could bring the
    // rating back.
    ui.HideAllElements();
    Message::Publish(CenterTravelTruckMessage{});
    Pass(7);
    EXPECT_FALSE(ui.IsShowing(Screens::Rate));
}

TEST_F(RatingTest, WhoLikesItIsLedToTheStoreUnlessThatAsksItself) {
    std::vector<std::string> links;
    host.device.openLink = [&](const std::string& link) { links.push_back(link); };
    auto* account = GameInstanceController::Get()->GetEntity().GetInstanceComponent<GameInstanceStatus>();
    const auto rate = [&] {
        account->inAppReview->GetController<InAppReviewController>()->OnRateResolved(5);
        Pass(2);
    };
    rate();
    EXPECT_EQ(links, std::vector<std::string>{"market://details?id=" + host.device.packageId});
    // The outside review now answers without an error, so the second 5 adds no link and the count
    // stays at 1.
    host.outside.review.requesting.Next(ReviewError::NoError);
    rate();
    EXPECT_EQ(links.size(), 1u);
}

}  // namespace dawn
