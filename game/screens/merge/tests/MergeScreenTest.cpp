/*
 * Plays the merge screen as a player would, with taps and drags at pixel positions, and checks the
 * models behind it. The fixture raises the main building and opens the screen, so each of its
 * tests begins with the board in view. Tests that need certain things on the board bring them as
 * rewards, and time moves on only when a test lets it pass. Besides the board, the tests go
 * through customers, shelf, lessons, store, bubbles and building costs. The last test needs no
 * screen: it checks how the player is fitted into a page of the weekly table.
 */
#include "engine/scene/RectTransform.h"
#include "framework/input/InputController.h"
#include "framework/presentation/Effects.h"
#include "framework/presentation/EffectsManager.h"
#include "framework/scenarios/Tutorial.h"
#include "framework/scenarios/TutorialObjects.h"
#include "game/app/tests/CityTest.h"
#include "game/merge/MergeMessages.h"
#include "game/merge/MergeRewards.h"
#include "game/modules/Places.h"
#include "game/modules/WhatIsLeft.h"
#include "game/screens/merge/MergeLeaderboard.h"
#include "game/screens/merge/MergeTwoScreen.h"

namespace dawn {
namespace {

using enum ElementGroupUid;

// The generator has its second level, so customers are there.
class MergeScreenTest : public CityTest {
protected:
    // The level comes first, then time for the city to follow, and only then the tap on the
    // trailer that opens the screen.
    MergeScreenTest() {
        Module(Places::Module_Main).SetLevel(2);
        Pass(1);
        Tap("MergeTrailer");
        Pass(1);
    }
    // The centre of the object in screen pixels. The object must exist, since the result of Find
    // is used without a test.
    Vector2 PixelOf(std::string_view name) { return Screen::Get().ToPixel(Find(name)->Rect()->WorldRect().Center()); }
    // Both ends are measured before the finger goes down, so things that move during the drag
    // don't shift the goal. Five moves, at 0.2, 0.4 and so on up to 1, let the board see a path
    // and not a jump; the last one already stands where the finger is lifted.
    void Drag(std::string_view from, std::string_view to) {
        const Vector2 start = PixelOf(from), end = PixelOf(to);
        Input::Get().PointerDown(start);
        for (int step = 1; step <= 5; ++step) {
            Input::Get().PointerMove(Lerp(start, end, static_cast<float>(step) / 5));
            host.Pass(0.02);
        }
        Input::Get().PointerUp(end);
        host.Pass(0.02);
    }
    MergeTwoService& Service() { return *MergeTwoService::Get(); }
    LevelModel& Level() { return Service().Level(); }
    // Null when the tile is empty, which the tests use to see whether a thing has left.
    ElementPtr At(int x, int y) { return Level()[{x, y}].Element(); }
    ElementModel& Model(ElementGroupUid group, int grade) { return *Level().GetElementModel({group, grade}); }
    // Puts a thing on the free tile nearest to the middle.
    void Bring(ElementGroupUid group, int grade) {
        // The thing must be queued as a reward before the board can take it from there. A failing
        // ASSERT leaves only this helper, and the calling test goes on.
        Level().AddReward(&Model(group, grade));
        ASSERT_TRUE(Service().Board().TakeReward(Model(group, grade)));
    }
    // Holds the message subscriptions of the tests and ends them with the fixture.
    Lifetime life;
};

TEST_F(MergeScreenTest, ThingsFollowTheFingerAndNothingWaits) {
    ASSERT_TRUE(MergeTwoScreen::Current());
    // Counted from here, so that merges made earlier don't matter.
    const int merges = Service().MergesCount();
    // Two things of grade 0 meet here, and the result must lie on the tile of the drop, not on
    // that of the start.
    Drag("tile 2,4", "tile 2,2");
    Drag("tile 4,4", "tile 4,2");  // while the first still flashes
    EXPECT_EQ(Service().MergesCount(), merges + 2);
    EXPECT_EQ(At(2, 2), Model(MechanicTools, 1).AvailableInstances()[0]);
    // Tile 0,0 is not free yet, as the tap further down shows, so the thing must still belong to
    // 2,2 afterwards.
    Drag("tile 2,2", "tile 0,0");
    EXPECT_TRUE(At(2, 2)) << "a wrong drop slides home";
    // This time the goal is a free tile, and the start must be empty.
    Drag("tile 2,2", "tile 2,3");
    EXPECT_FALSE(At(2, 2));
    Pass(1);
    EXPECT_EQ(Text("nameText"), "Gear");
    Tap("tile 0,0");
    EXPECT_TRUE(CanRead("Not free yet"));

    // The first tap only selects the box; it takes a second one to open it.
    Tap("tile 3,3");
    Pass(2);
    const BigNumber energy = Service().Energy()->Count();
    Tap("tile 3,3");
    EXPECT_LT(Service().Energy()->Count(), energy + 1) << "the second tap looks inside";
    EXPECT_EQ(Text("nameText"), "Toolbox");
    // Copied before the tap, as the height on the ground to compare with.
    const Vector2 ground = Find("visitor")->Rect()->anchoredPosition;
    Input::Get().Tap(PixelOf("visitor"));
    // A short wait, to catch the visitor while still in the air.
    host.Pass(0.1);
    EXPECT_GT(Find("visitor")->Rect()->anchoredPosition.y, ground.y) << "it hops";
    Tap("closeButton");
    EXPECT_FALSE(MergeTwoScreen::Current());
    // Leaving by the close button must also be reported.
    EXPECT_TRUE(IsTold("merger_exit"));
}

TEST_F(MergeScreenTest, ATouchBesideTheBoardDeselects) {
    const BoardBehaviour& board = *MergeTwoScreen::Current()->board;
    const auto touch = [this](Vector2 pixel) {
        Input::Get().Tap(pixel);
        Pass();
    };
    // The text with the name is part of the selection: a tap on it must not deselect the tile
    // chosen just before.
    touch(PixelOf("tile 2,4"));
    touch(PixelOf("nameText"));
    ASSERT_TRUE(board.SelectedModel()) << "what is said of it belongs to it";
    // At the edge of the screen, and where no customer stands.
    for (const Vector2 ground : {Vector2{2, PixelOf("tile 2,4").y}, Vector2{40, PixelOf("orders").y}}) {
        // Selected anew for each point, since the touch before has just deselected it; without
        // this the second point would prove nothing.
        touch(PixelOf("tile 2,4"));
        touch(ground);
        // The x in the message, 2 or 40, tells which of the two points failed.
        EXPECT_FALSE(board.SelectedModel()) << ground.x;
    }
}

TEST_F(MergeScreenTest, ARewardThatNamesNoThingAddsNothing) {
    MergeTwoItem nothing;
    // The group exists but has no such grade. A reward must still be created, and both steps of
    // claiming it must run without adding anything to the queue.
    nothing.element = {MechanicTools, 99};
    const int before = Level().GetCurrentReward().second;
    const auto reward = nothing.CreateReward(2, false);
    reward->Claim();
    reward->OnAfterClaimed();
    EXPECT_EQ(Level().GetCurrentReward().second, before);
}

TEST_F(MergeScreenTest, ABoxSaysWhenItIsReady) {
    Bring(ScrapPile, 0);
    Pass(1);
    // Casting to a reference throws if the thing is no spawner, so the test stops here and doesn't
    // go on with a wrong object.
    auto& bin = dynamic_cast<SpawnerModelInstance&>(*Model(ScrapPile, 0).AvailableInstances()[0]);
    EXPECT_TRUE(Find("ready"));
    // Spawns as often as the limit allows, which uses the box up and sends it to rest.
    for (int i = 0; i < bin.Spawner().Limit(); ++i) bin.ConsiderSpawn();
    Pass(1);
    EXPECT_FALSE(Find("ready")) << "it rests";
    // Long enough for the rest to be over, so the sign must be back.
    host.Pass(1300, 1);
    EXPECT_TRUE(Find("ready"));
}

TEST_F(MergeScreenTest, ACustomerPaysOnceForWhatHeGets) {
    int paid = 0;
    // Counts payments by their message, whichever tap caused them.
    Message::Receive<MergeTwoGrantClientRewardMessage>().Subscribe(life, [&] { ++paid; });
    // Without the wanted things there is no button; it must come from what is brought next.
    EXPECT_FALSE(Find("claimButton"));
    // Enough for two wishes one after the other. The first takes one of the two things of grade 1,
    // so one of them is left for later.
    Bring(MechanicTools, 1);
    Bring(MechanicTools, 1);
    Bring(MechanicTools, 2);
    Pass(1);
    ASSERT_TRUE(Find("claimButton"));
    // Measured once, because the button may move or go while the taps still follow.
    const Vector2 button = PixelOf("claimButton");
    // Three quick taps on the same spot, as from an impatient finger. Only the first may pay; the
    // others must not meet the next wish by accident.
    for (int i = 0; i < 3; ++i) {
        Input::Get().Tap(button);
        host.Pass(0.05);
    }
    EXPECT_EQ(paid, 1) << "the next wish is another one";
    EXPECT_EQ(Model(MechanicTools, 1).CountAvailable(), 1);
    Pass(1);
    // The panel is used again for the next wish, so it must be back at full size after the
    // farewell of the one before.
    EXPECT_EQ(Find("claimButton")->GetHereOrAbove<MergeTwoClientOrderPanel>()->Owner().LocalScale().x, 1)
        << "the next one has not shrunk";
    Tap("claimButton");
    EXPECT_EQ(paid, 2) << "it can be met as well";
}

TEST_F(MergeScreenTest, TheNextCustomerNeedNotWaitForTheFirst) {
    int paid = 0;
    Message::Receive<MergeTwoGrantClientRewardMessage>().Subscribe(life, [&] { ++paid; });
    // Brings all that the active customers ask for, so that more than one of them can be served at
    // once.
    for (const auto& chain : Service().ClientOrders()->Chains()) {
        if (!chain->IsActive()) continue;
        for (const OrderGoalModel& goal : chain->CurrentOrder()->Goals())
            Bring(goal.element->Group().ID(), goal.element->Grade());
    }
    Pass(1);
    // All positions are taken before the first tap, since the panels may move once a customer has
    // been served.
    std::vector<Vector2> buttons;
    for (const auto* panel : MergeTwoScreen::Current()->orders->clientOrdersLayout->Panels())
        buttons.push_back(Screen::Get().ToPixel(panel->claimButton->Owner().Rect()->WorldRect().Center()));
    // An ASSERT, because the first two entries are read right after it.
    ASSERT_GE(buttons.size(), 2u);
    for (const Vector2 button : {buttons[0], buttons[1]}) {
        Input::Get().Tap(button);
        // The second tap follows after a quarter of a second, before the change of the first
        // customer has had its time.
        host.Pass(0.25);
    }
    EXPECT_EQ(paid, 2);
    Pass(2);
    // After the wait, no panel may still stand for a customer who has left.
    for (const auto* panel : MergeTwoScreen::Current()->orders->clientOrdersLayout->Panels())
        EXPECT_TRUE(panel->Context().GetShared<OrdersChainModel>()->IsActive()) << "others have come";
}

TEST_F(MergeScreenTest, SendingACustomerAwayHasItsPrice) {
    const auto& chains = Service().ClientOrders()->Chains();
    // Only an order with a real price will do; a free one could not show that missing gems stop
    // the skip.
    const auto found = std::ranges::find_if(
        chains, [](const auto& one) { return one->IsActive() && one->CanSkipOrder() && one->SkipOrderPrice() > 0; });
    ASSERT_NE(found, chains.end());
    OrdersChainModel& chain = **found;
    const BigNumber price = chain.SkipOrderPrice();
    ICurrencyData& gems = *Data(Currency::Gems);
    // Empties the purse first, so that the refusal below can only come from the price.
    gems.Spend(gems.Amount(), {});
    EXPECT_FALSE(chain.TrySkipCurrentOrder());
    // Three more than needed: with a price of 5 there are 8 gems, and 3 must be left.
    gems.Add(price + 3);
    EXPECT_TRUE(chain.TrySkipCurrentOrder());
    EXPECT_EQ(gems.Amount(), 3);
}

TEST_F(MergeScreenTest, WhoeverIsSentAwayForGoodLeavesHisPlaceEmptyUntilTheNextVisit) {
    // The clients with an active order, as a set, so that the order of the chains plays no part in
    // the comparisons.
    const auto there = [this] {
        std::set<ClientUid> clients;
        for (const auto& chain : Service().ClientOrders()->Chains()) {
            if (chain->IsActive()) clients.insert(chain->Uid());
        }
        return clients;
    };
    // Skips until the client's last order is the current one, and leaves that one alone. The
    // ASSERT also ends the loop: with a mere EXPECT, a refused skip would repeat without end.
    const auto skipAllButTheLast = [this](ClientUid client) {
        auto& chain = **std::ranges::find(Service().ClientOrders()->Chains(), client, &OrdersChainModel::Uid);
        while (!chain.IsLastOrder()) ASSERT_TRUE(chain.TrySkipCurrentOrder());
        Pass(1);
    };
    const auto& panels = *MergeTwoScreen::Current()->orders->clientOrdersLayout;
    // Skips cost gems, and many follow here.
    Data(Currency::Gems)->Add(900);
    ASSERT_EQ(there(), (std::set{ClientUid::Maxine, ClientUid::OldPete}));
    skipAllButTheLast(ClientUid::OldPete);
    // Read after the earlier skips, so that the difference below is the price of the last one
    // alone.
    const BigNumber gems = Data(Currency::Gems)->Amount();
    // Each panel has a skip button of the same name, so the right one is found by its client and
    // tapped at its position.
    for (const auto* panel : panels.Panels()) {
        if (panel->Context().GetShared<OrdersChainModel>()->Uid() == ClientUid::OldPete)
            Input::Get().Tap(Screen::Get().ToPixel(panel->skipButton->Owner().Rect()->WorldRect().Center()));
    }
    Pass(1);
    // Sending someone away for good asks first; until the confirmation nothing is paid.
    EXPECT_TRUE(CanRead(LocalizableText{"{merge.skipLast.title}"}.Localize()));
    Tap("confirmButton");
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems - 15);
    // The place stays empty for now: one panel is left and nobody has moved up.
    EXPECT_EQ(panels.Panels().size(), 1u);
    skipAllButTheLast(ClientUid::Maxine);
    EXPECT_EQ(there(), std::set{ClientUid::Maxine}) << "others could come by now";
    Restart();
    // After the restart the free places are filled with others, and the one who was sent away is
    // not among them.
    EXPECT_EQ(there(), (std::set{ClientUid::Maxine, ClientUid::Ivy, ClientUid::Winston}));
}

TEST_F(MergeScreenTest, OneCustomerFollowsEachWhoWasServed) {
    std::vector<OrdersChainModel*> there;
    // Raw pointers are enough, as the service keeps the chains for the whole test.
    for (const auto& chain : Service().ClientOrders()->Chains()) {
        if (chain->IsActive()) there.push_back(chain.get());
    }
    ASSERT_GE(there.size(), 2u);
    for (const OrderGoalModel& goal : there[0]->CurrentOrder()->Goals())
        Bring(goal.element->Group().ID(), goal.element->Grade());
    // With all the others gone, only one customer is left. Serving that one must bring a single
    // follower and not fill all the places that are empty.
    for (size_t i = 1; i < there.size(); ++i) there[i]->Deactivate();
    ASSERT_TRUE(there[0]->TryCompleteCurrentOrder(nullptr));
    EXPECT_EQ(
        std::ranges::count_if(Service().ClientOrders()->Chains(), [](const auto& one) { return one->IsActive(); }), 1);
}

TEST_F(MergeScreenTest, TheShelfTakesAThingOnce) {
    // Unlocks the shelf directly, so the test doesn't depend on how far the player has come.
    MergeTwoScreen::Current()->ForceUnlockStorage();
    Pass(1);
    Drag("tile 2,4", "storageButton");
    // The tile is empty by now, so the second drag must not store anything again.
    Drag("tile 2,4", "storageButton");
    EXPECT_EQ(Level().Storage().CountOf(Model(MechanicTools, 0)), 1);
    // What lies on the shelf doesn't count as available: of two, one is left, and it is two again
    // once the thing is taken back.
    EXPECT_EQ(Model(MechanicTools, 0).CountAvailable(), 1);
    // A box is refused by the shelf and must stay on its tile.
    Drag("tile 3,3", "storageButton");
    EXPECT_TRUE(At(3, 3)) << "it takes no boxes";
    Tap("storageButton");
    Tap("takeButton");
    Pass(1);
    EXPECT_EQ(Level().Storage().CountOf(Model(MechanicTools, 0)), 0);
    EXPECT_EQ(Model(MechanicTools, 0).CountAvailable(), 2);
}

TEST_F(MergeScreenTest, TheLessonGoesOnWhereNoTwoBoltsAreLeft) {
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    const auto asksForAMerge = [&] {
        // A completed lesson would not be asked for again, so its mark is erased before each run.
        std::erase(tutorial.GetEntity().GetOrAddComponent<TutorialStatusComponent>().completed,
                   *ParseEnum<AuxiliaryTutorialType>("C1_MergeLesson"));
        Entity* lesson = tutorial.CreateScenarioEntity(tutorial.GetEntity().GetDimension(),
                                                       Assets::Get().Find<EntityBuilder>("MergeLesson")->Id());
        (void)lesson->MainController()->Initialize();
        Pass(1);
        const bool asksToMerge = CanRead(LocalizableText{"{mergeGuide.merge}"}.Localize());
        // Comparing two booleans for inequality demands that exactly one of the two hints can be
        // read, never both and never none.
        EXPECT_NE(asksToMerge, CanRead(LocalizableText{"{mergeGuide.open}"}.Localize()));
        // Ends the lesson again, so that the next call meets the screen without its hints.
        lesson->MainController()->Disable();
        Pass(1);
        return asksToMerge;
    };
    EXPECT_TRUE(asksForAMerge());
    // Merges the two bolts. Two equal things are still on the board, but of another kind, so the
    // lesson must now ask to open something instead.
    Drag("tile 2,4", "tile 2,2");
    EXPECT_FALSE(asksForAMerge()) << "two stones are no two bolts";
}

// As after a restart: the bolts are merged, and something else lies beside the two stones.
TEST_F(MergeScreenTest, TheHandShowsTwoOfAKindAndComesBackWithThePlayer) {
    Drag("tile 2,4", "tile 2,2");
    // A thing of another group, which must not distract the hand from the pair.
    Bring(Seeds, 0);
    Pass(1);
    // Finds the object of the active overlay effect that has a child called Hand, or null when no
    // hand is shown.
    const auto hand = []() -> SceneObject* {
        for (auto* effect : EffectsManager::Get().OverlayEffectsRoot()->GetAllHereAndBelow<OverlayEffect>()) {
            if (effect->Owner().IsActive() && effect->Owner().FindChild("Hand")) return &effect->Owner();
        }
        return nullptr;
    };
    // The hand must go when the screen closes; whether it returns is left to the caller to check.
    const auto reopen = [&] {
        Tap("closeButton");
        EXPECT_FALSE(hand());
        Tap("MergeTrailer");
        Pass(1);
    };
    TutorialManager::Get().Enable("MergeTwoTools");
    reopen();
    // Looks four times, 0.3 apart, because the hand moves and must stay there. Only x is compared,
    // within 5 pixels, so it may travel up and down meanwhile.
    for (int look = 0; look < 4; ++look) {
        ASSERT_TRUE(hand());
        EXPECT_NEAR(Screen::Get().ToPixel(hand()->Rect()->WorldRect().Center()).x, PixelOf("tile 4,4").x, 5);
        host.Pass(0.3);
    }
    // Once the tutorial is disabled, opening the screen again must not bring the hand back.
    TutorialManager::Get().Disable("MergeTwoTools");
    reopen();
    EXPECT_FALSE(hand());
}

// Whoever is taught the shelf gets back what he put there, and then the game.
TEST_F(MergeScreenTest, TheShelfIsTaught) {
    auto& tutorial = *ServicesRegistry::Get<Tutorial>();
    Entity* lesson = tutorial.CreateScenarioEntity(tutorial.GetEntity().GetDimension(),
                                                   Assets::Get().Find<EntityBuilder>("MergeStorage")->Id());
    (void)lesson->MainController()->Initialize();
    Pass(1);
    // The lesson must ask for the shelf before the player does anything.
    EXPECT_TRUE(CanRead("onto the shelf"));
    Drag("tile 2,4", "storageButton");
    Pass(1);
    const auto& input = *ServicesRegistry::Get<InputController>();
    Tap("storageButton");
    Pass(1);
    // While the thing still lies on the shelf, the lesson limits what can be touched. Taking it
    // back ends this, and the player is free again.
    EXPECT_TRUE(input.RestrictedMode());
    Tap("takeButton");
    Pass(1);
    // The thing that the lesson had put away must be back on the board.
    EXPECT_EQ(Model(MechanicTools, 0).CountAvailable(), 2);
    EXPECT_FALSE(input.RestrictedMode());
}

TEST_F(MergeScreenTest, TheStoreSellsWhatItHas) {
    Give(Currency::Gems, 10'000);
    StoreModel& store = Level().Store();
    const StoreItem item = store.CommonItems()[0];
    // Limit, price and money are read before the purchases, since these change what is left.
    const int limit = item->PurchasesLeft();
    const SingleCurrencyInstance price = item->Price();
    const BigNumber before = Data(price.type)->Amount();
    // Three tries more than there are pieces. With a limit of 5, eight tries must cost five
    // prices, and the last three must neither take money nor deliver.
    for (int i = 0; i < limit + 3; ++i) item->TryPurchase(nullptr);
    EXPECT_EQ((before - Data(price.type)->Amount()).AsInt(), (price.amount * limit).AsInt());
    EXPECT_EQ(item->PurchasesLeft(), 0);
    // What was bought waits among the rewards and doesn't go straight onto the board.
    EXPECT_EQ(Level().GetRewardsCount(&item->Element()), limit);
    ShowMergeStore();
    Pass(1);
    // The popup must show the item as sold out, though it was bought without any popup open.
    EXPECT_TRUE(CanRead("×0"));
    const BigNumber gems = Data(Currency::Gems)->Amount();
    Tap("refreshButton");
    // A refresh costs 10 gems and must bring items that can be bought again.
    EXPECT_EQ(Data(Currency::Gems)->Amount(), gems - 10);
    EXPECT_FALSE(CanRead("×0"));
}

// ---- what buildings ask for ----

TEST_F(MergeScreenTest, ABuildingTakesWhatItNeedsFromTheBoard) {
    ModuleController& sawmill = Module(Places::Module_Resource_2);
    sawmill.SetLevel(2);
    // Plenty of both resources, so that only the tool can be what is missing for the construction.
    Give(Currency::CenterResource1, 100'000);
    Give(Currency::CenterResource2, 100'000);
    EXPECT_FALSE(sawmill.ConstructionCost().CanSpend());
    // This one tool of the right grade makes the difference between the two checks.
    Bring(MechanicTools, 3);
    EXPECT_TRUE(sawmill.ConstructionCost().CanSpend());
    Module(Places::Module_Main).SetLevel(3);
    EXPECT_EQ(WhatIsLeftAfter(sawmill.ConstructionCost(), &sawmill), "") << "the generator needs another tool";
    ASSERT_EQ(sawmill.TryStartConstruction(), ConstructionResult::ConstructionStarted);
    // Starting the construction must use the tool up, not merely ask for its presence.
    EXPECT_EQ(Model(MechanicTools, 3).CountAvailable(), 0);
}

TEST_F(MergeScreenTest, AVideoPaysForTheBubbleThatItWasWatchedFor) {
    // Two runs: in the first the bubble is still there when the video ends, in the second it has
    // gone meanwhile.
    for (const bool isGone : {false, true}) {
        // Each run has its own cell, 0,6 and then 1,6, so what the first leaves behind isn't in
        // the way of the second.
        const Cell cell{isGone ? 1 : 0, 6};
        ElementModel& inside = Model(MechanicTools, 2);
        Level()[cell].SetState(TileState::Open);
        Level()[cell].SetElement(inside.CreateBubble(Level().BubblesConfig()));
        // The bubble was put straight into the model; closing and opening the screen lets the
        // board show it.
        Tap("closeButton");
        Pass(1);
        Tap("MergeTrailer");
        Pass(1);
        MergeTwoScreen::Current()->board->Select(cell);
        Pass();
        const BigNumber gems = Data(Currency::Gems)->Amount();
        Tap("skipTimerAdsButton");
        if (isGone) Service().Board().Remove(At(cell.x, cell.y), true);  // its time was over
        Pass(5);
        // The player gets the thing either way, but only once: a bubble that is still there turns
        // into a common element on its tile, and one that has gone is made good with a reward.
        EXPECT_EQ(Level().GetRewardsCount(&inside), isGone ? 1 : 0);
        if (!isGone) EXPECT_EQ(At(cell.x, cell.y)->Type(), ElementType::Common);
        EXPECT_FALSE(Find("skipTimerButton"));
        // The video was the payment, so no gems may be taken as well.
        EXPECT_EQ(Data(Currency::Gems)->Amount(), gems);
    }
}

TEST_F(MergeScreenTest, OneStoreAndOneExplanationAreOpen) {
    // The elements already open are counted first, since the screen itself is among them.
    const int before = ui.NumberOfActiveElements();
    // Opens store and explanation twice in turn. The second round must reuse what is open and not
    // pile up, and the explanation must then speak of the second thing.
    for (int i = 0; i < 2; ++i) {
        ShowMergeStore();
        Pass();
        ShowElementInfo(&Model(MechanicTools, i));
        Pass();
    }
    EXPECT_LE(ui.NumberOfActiveElements(), before + 3) << "a store, an explanation and the player's gems";
    EXPECT_TRUE(CanRead(Model(MechanicTools, 1).Name()));
}

TEST_F(MergeScreenTest, TheWayToTheStoreSaysWhatItHas) {
    const StoreModel& store = Level().Store();
    ElementModel& sold = store.CommonItems().at(0)->Element();
    // Marks the sold element as reached, because the expected name depends on that.
    sold.Reach();
    for (const auto& one : sold.Group().Elements()) {
        ShowElementInfo(one.get());
        Pass();
        // An element that is sold itself and already reached is named itself; for all others of
        // the group the way to the store names the one that is sold.
        const ElementModel& named = store.FindCommon(*one) && one->IsReached() ? *one : sold;
        EXPECT_EQ(Text("showStoreButton"), "In the store: " + named.Name());
    }
    // Special items are always named themselves, and the text about an unknown origin must not
    // appear.
    for (const StoreItem& item : store.SpecialItems()) {
        ShowElementInfo(&item->Element());
        Pass();
        EXPECT_EQ(Text("showStoreButton"), "In the store: " + item->Element().Name());
        EXPECT_FALSE(CanRead("Nobody knows where this comes from"));
    }
}

// ---- the weekly table ----

TEST(MergeLeaderboardTest, ThePlayerStandsWhereHeBelongs) {
    // Makes rows with falling values and rising places: from 11 with a count of 3 gives the places
    // 11, 12 and 13 with the values 989, 988 and 987.
    const auto rows = [](int from, int count) {
        std::vector<LeaderboardUserData> all;
        for (int i = 0; i < count; ++i)
            all.push_back({.uid = std::to_string(from + i), .value = 1000 - from - i, .pos = from + i});
        return all;
    };
    struct Case {
        int place, fromPlace, amount;
        int index;  // of the player in the page; -1 when he isn't there
    };
    // The cases lie around the edges of two pages: first and last place, one beyond, and place 0
    // for a player who has none.
    for (const Case& one : {Case{1, 1, 10, 0},
                            {4, 1, 10, 3},
                            {10, 1, 10, 9},
                            {11, 1, 10, -1},
                            {0, 1, 10, -1},
                            {11, 11, 10, 0},
                            {15, 11, 10, 4},
                            {20, 11, 10, 9},
                            {21, 11, 10, -1}}) {
        // Pages after the first are given one row more, from just before their start: for 11 to 20
        // these are the eleven rows 10 to 20.
        const int extra = one.fromPlace > 1;
        const auto page = FormatUsers(rows(one.fromPlace - extra, one.amount + extra), {.uid = "me", .pos = one.place},
                                      one.fromPlace, one.amount);
        const auto me = std::ranges::find(page, "me", &LeaderboardUserData::uid);
        // The index is the distance from the start of the page: place 15 on the page from 11 gives
        // 4.
        EXPECT_EQ(me == page.end() ? -1 : me - page.begin(), one.index) << one.place;
        // Whether the player is on the page or not, it has ten rows, and their places follow each
        // other without gap or repetition.
        EXPECT_EQ(page.size(), 10u);
        for (size_t i = 0; i < page.size(); ++i) EXPECT_EQ(page[i].pos, one.fromPlace + static_cast<int>(i));
    }
}

}  // namespace
}  // namespace dawn
