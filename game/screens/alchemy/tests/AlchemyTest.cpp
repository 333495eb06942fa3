/*
 * Tests the alchemy book from its recipes to its saves: whether each dish can be reached, how
 * cooking on the screen spends fuel, when the book opens, when fuel comes and how stored numbers
 * are read. The fixture works on the live service; CookDough changes it directly, while Choose
 * taps an item on the screen and so needs AlchemyScreen to be open.
 */
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "framework/clock/IntradayTimeController.h"
#include "game/app/tests/CityTest.h"
#include "game/minigames/MiniGameScreenIds.h"
#include "game/minigames/alchemy/Alchemy.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Places.h"
#include "game/screens/alchemy/AlchemyScreen.h"

namespace dawn {

class AlchemyTest : public CityTest {
protected:
    // Dereferenced while the fixture is being built, so the service must exist once the CityTest
    // base is constructed.
    AlchemyService& book = *AlchemyService::Get();

    // Resolves the pair 1 and 2 without the screen and burns what fuel there is, which leaves one
    // revealed recipe and nothing to cook with.
    void CookDough() {
        AlchemyEquation dough;
        dough.first = book.FindItem(1), dough.second = book.FindItem(2);
        book.CalculateEquation(dough);
        book.ResolveRecipe(dough);
        while (book.AvailableFuel() > 0) book.ConsumeFuel();
    }
    void Choose(int item) {
        auto* screen = ui.GetActiveUiElement<AlchemyScreen>();
        PointerEvent tap;
        screen->FindPanel(item)->OnPointerClick(tap);
        Pass(0.1);
    }
};

TEST_F(AlchemyTest, EveryRecipeCanBeFoundInFiveSteps) {
    const auto& recipes = book.Recipes();
    EXPECT_GE(recipes.size(), 60u);
    int steps = 0;
    for (bool isNew = true; isNew; ++steps) {
        isNew = false;
        // The recipes of a round are collected first and resolved afterwards. Otherwise a dish
        // found in this round could serve as an ingredient in the same round, and the number of
        // steps would depend on the order of the recipes.
        std::vector<AlchemyRecipe*> found;
        for (const auto& recipe : recipes) {
            if (recipe->first.isDisplayable && recipe->second.isDisplayable && !recipe->resolved)
                found.push_back(recipe.get());
        }
        for (AlchemyRecipe* recipe : found) recipe->resolved = recipe->result.isDisplayable = isNew = true;
    }
    // The last round finds nothing and only ends the loop, so six rounds mean five steps.
    EXPECT_EQ(steps - 1, 5);
    EXPECT_EQ(book.RevealedRecipesCount(), static_cast<int>(recipes.size()));
    for (const AlchemyItem* item : book.GetSection().Items()) {
        EXPECT_TRUE(item->isDisplayable) << item->Name();
        EXPECT_NE(item->Description(), "");
    }
    for (const auto& a : recipes) {
        EXPECT_EQ(std::ranges::count_if(recipes, [&](const auto& b) { return b->Id() == a->Id(); }), 1) << a->Id();
        // Asks with the pair turned round, so the order of the ingredients mustn't matter. If two
        // recipes shared a pair, one of them would get the other's pointer back.
        EXPECT_EQ(book.FindRecipe(a->second, a->first), a.get()) << "two recipes for one pair: " << a->Id();
    }
}

TEST_F(AlchemyTest, ADishCostsFuelAndPaysInFood) {
    // Fills the store up to three.
    book.AddFuel();
    EXPECT_EQ(book.AvailableFuel(), 3);
    const BigNumber before = Data(Currency::CenterFood)->Amount();
    Open(Screens::AlchemyScreen);
    Choose(1);
    Choose(2);
    Tap("bakeButton");
    // The fuel isn't taken at the moment of the tap, so time has to pass before the checks.
    Pass(6);
    EXPECT_EQ(book.AvailableFuel(), 2);
    EXPECT_TRUE(book.FindItem(20)->isDisplayable);
    EXPECT_GT(Data(Currency::CenterFood)->Amount(), before);
    EXPECT_TRUE(IsTold("minigame_alchemy_reveal"));
    // A pair that leads nowhere costs nothing.
    Tap("text");
    Choose(8);
    Choose(5);
    Choose(1);
    Pass(1);
    EXPECT_EQ(book.AvailableFuel(), 2);
}

TEST_F(AlchemyTest, WhileADishIsSeenOnlyTheNextOneCanBeCooked) {
    book.AddFuel();
    Open(Screens::AlchemyScreen);
    Choose(7);
    Choose(1);
    Tap("bakeButton");
    while (book.AvailableFuel() == 3) Pass(0.1);
    // The loop above ends as soon as the first dish has taken its fuel, from 3 to 2, so that dish
    // is still on display here.
    const auto& button = *ui.GetActiveUiElement<AlchemyScreen>()->merger->bakeButton;
    EXPECT_FALSE(button.IsInteractable()) << "this one is done";
    Choose(3);
    Choose(1);
    EXPECT_TRUE(button.IsInteractable());
    Tap("bakeButton");
    Pass(3);
    // Two dishes out of 3 leave 1. A 2 would mean that the second bake was broken off when the
    // first dish left the screen.
    EXPECT_EQ(book.AvailableFuel(), 1) << "the first one, which leaves meanwhile, takes nothing out of the pot";
}

TEST_F(AlchemyTest, WhatTheMenuTellsOfADishCanBeRead) {
    book.AddFuel();
    Open(Screens::AlchemyScreen);
    Tap("infoButton");
    Tap("AlchemyMenuItemPanel");
    auto& screen = *ui.GetActiveUiElement<AlchemyScreen>();
    // An ASSERT, because the tap below needs the button of an open info screen.
    ASSERT_TRUE(screen.itemInfoScreen->IsShowing());
    // A finger comes to the upper one of the two.
    Input::Get().Tap(Screen::Get().ToPixel(screen.itemInfoScreen->okButton->Owner().Rect()->WorldRect().Center()));
    Pass();
    EXPECT_FALSE(screen.itemInfoScreen->IsShowing());
    EXPECT_TRUE(screen.menuScreen->IsShowing());
}

TEST_F(AlchemyTest, TheCanteenLeadsToItsBook) {
    Module(Places::Module_Canteen).SetLevel(1);
    while (book.AvailableFuel() > 0) book.ConsumeFuel();
    Tap("Canteen");
    EXPECT_FALSE(Find("alchemyButton")) << "nobody has brought it yet";
    Pass(12 * 60);
    EXPECT_EQ(book.AvailableFuel(), 0);
    // This leaves the store empty, so the point that tells of fuel has to stay away until AddFuel.
    CookDough();
    Tap("Canteen");
    EXPECT_FALSE(Find("hasFuelPoint"));
    book.AddFuel();
    Pass(0.1);
    EXPECT_TRUE(Find("hasFuelPoint"));
    Tap("alchemyButton");
    EXPECT_TRUE(ui.IsShowing(Screens::AlchemyScreen));
    // What is taken out of the pot in time costs nothing.
    Choose(1);
    Choose(2);
    Tap("bakeButton");
    PointerEvent tap;
    // Tapping the first slot takes the item back before the dish is done.
    ui.GetActiveUiElement<AlchemyScreen>()->merger->firstItem->OnPointerClick(tap);
    Pass(4);
    EXPECT_EQ(book.AvailableFuel(), 3);
    // The one recipe is the dough from CookDough; the pair taken out of the pot was the same and
    // paid no fuel.
    EXPECT_EQ(book.RevealedRecipesCount(), 1);
}

TEST_F(AlchemyTest, TheBookComesToTheSecondCityAndIsInAllLaterOnes) {
    VirodaMode::Get()->CheatLoadCenter(1);
    Pass(15);
    // Level 4 is the threshold: at 3 the book is still closed, at 4 the fuel is there at once.
    Module(Places::Module_Main).SetLevel(3);
    EXPECT_FALSE(book.IsOpen());
    Module(Places::Module_Main).SetLevel(4);
    EXPECT_EQ(book.AvailableFuel(), 3);
    while (book.AvailableFuel() > 0) book.ConsumeFuel();
    VirodaMode::Get()->CheatLoadCenter(2);
    Pass(15);
    // No level has been raised in this city, so the book must have come along by itself.
    EXPECT_TRUE(book.IsOpen());
}

TEST_F(AlchemyTest, FuelComesAtSixAndIsNeverMoreThanThree) {
    CookDough();
    // CookDough has left nothing, so this one checks that taking from an empty store stays at 0
    // and doesn't go to -1.
    book.ConsumeFuel();
    EXPECT_EQ(book.AvailableFuel(), 0);
    Open(Screens::AlchemyScreen);
    EXPECT_TRUE(CanRead("Fuel comes at 6:00"));
    // Long enough to cross six in the morning, after which the notice has to go.
    host.Pass(13 * 60, 0.25);
    EXPECT_EQ(book.AvailableFuel(), 3);
    EXPECT_FALSE(CanRead("Fuel comes at 6:00"));
    book.AddFuel();
    EXPECT_EQ(book.AvailableFuel(), 3);
}

TEST_F(AlchemyTest, SavesAreReadWithCare) {
    // Builds a save by hand: each number goes in as its four bytes in memory order, and
    // AlchemyStatus reads them as a save of the given version.
    const auto read = [](std::initializer_list<int> numbers, int version) {
        std::string bytes;
        for (int number : numbers) bytes.append(reinterpret_cast<const char*>(&number), 4);
        AlchemyStatus status;
        SaveStream::Read(bytes, version, [&](SaveStream& s) { status.Save(s); });
        return status;
    };
    // The second 2 is the length of the list, 5 and 9 are its entries and 11 is the tries. The
    // bytes end there, so sessionCount has to keep its 0.
    const AlchemyStatus old = read({2, 2, 5, 9, 11}, 1899);
    EXPECT_EQ(old.receivedRecipes, (std::vector<int>{5, 9}));
    EXPECT_EQ(old.totalTries, 11);
    EXPECT_EQ(old.sessionCount, 0);
    // A negative length is read as an empty list.
    EXPECT_TRUE(read({1, -4, 3, 6}, 1900).receivedRecipes.empty());
    // A length far beyond the bytes that follow must throw and not be believed.
    EXPECT_ANY_THROW(read({1, 2000000000, 3, 6}, 1900));
}

}  // namespace dawn
