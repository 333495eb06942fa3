/*
 * Checks that the city's halls make, use and show the amounts that the game promises. The fixture
 * raises the modules to level 2, and the tests then staff halls through AgentsController, run
 * single steps of a cycle and compare the change in stock with what ProductionController and the
 * halls report. FigureOf turns one piece of equipment into the number it affects, so that an
 * upgrade can be measured as a difference. The last tests look at the estimates, the production
 * diagram and one description.
 */
#include <cstring>
#include <map>

#include "game/app/tests/CityTest.h"
#include "game/cards/CharacterCard.h"
#include "game/city/CityScreenIds.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/LivingModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/OtherModules.h"
#include "game/modules/Places.h"
#include "game/modules/Production.h"
#include "game/modules/ProductionModule.h"
#include "game/modules/StorageModules.h"
#include "game/resources/FakeProduction.h"
#include "game/screens/city/ProductionScreen.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Hospital.h"

namespace dawn {

class ProductionTest : public CityTest {
protected:
    // The modules get their level before the main module is made active, and one pass follows so
    // that tests start from a city that has already been updated.
    ProductionTest() {
        for (ModuleController* module : ICenter::Current()->Modules()) module->SetLevel(2);
        Give(Currency::CenterResource1, 100);
        MainModuleController::Current()->SetActive(true);
        Pass(1);
    }
    static float Amount(Currency currency) { return Data(currency)->Amount()->AsFloat(); }
};

TEST_F(ProductionTest, ACycleTakesAndPaysWhatIsPromised) {
    for (RefContext place :
         {Places::Module_Resource_1, Places::Module_Resource_2, Places::Module_Water, Places::Module_Oil}) {
        // The cast is to a reference, so a place without a production hall throws and fails the
        // test instead of going on with a null pointer.
        auto& hall = dynamic_cast<ProductionModuleController&>(Module(place));
        SCOPED_TRACE(hall.Name());
        hall.Properties()[0]->Upgrade();
        // Assigns until the controller refuses, which leaves the hall as full as it can be.
        while (AgentsController::Current()->TryToAssignTo(hall)) {}
        const int workers = hall.Workers().Count();
        // The worker count divides the figures below, so an empty hall has to stop the test here.
        ASSERT_GT(workers, 0);
        // ProductionTime is in seconds, while the production and consumption figures are per
        // minute.
        const float minutes = hall.ProductionTime() / 60;
        const Currency made = hall.ProductionCurrency();
        // One ProduceResources call pays the share of one worker. With 60 a minute, a cycle of 30
        // seconds and 3 workers, that is 60 * 0.5 / 3 = 10.
        const float promised = ProductionController::Current()->GetResource(made).Production().AsFloat() * minutes /
                               static_cast<float>(workers);
        // Income is per second, so here the time stays in seconds: 1 a second * 30 / 3 gives the
        // same 10.
        const float reported = Income(made).income.AsFloat() * hall.ProductionTime() / static_cast<float>(workers);

        const CurrencyAmounts inputs = hall.ConsumptionProvider().ConsumptionPerMinute();
        // Holds the stocks in the order of the inputs, because the loop after ConsumeResources
        // pairs the two by index.
        std::vector<float> before;
        for (const auto& input : inputs) before.push_back(Amount(input.type));
        ASSERT_TRUE(hall.ConsumeResources());
        for (size_t i = 0; i < inputs.size(); ++i) {
            EXPECT_NEAR(before[i] - Amount(inputs[i].type),
                        inputs[i].amount.AsFloat() * minutes / static_cast<float>(workers), 0.01f);
        }
        // Read after the inputs are taken, so that the difference below holds only what the hall
        // pays out.
        const float stored = Amount(made);
        hall.ProduceResources();
        EXPECT_GT(promised, 0);
        EXPECT_NEAR(Amount(made) - stored, promised, 0.01f);
        EXPECT_NEAR(reported, promised, 0.01f);
        while (hall.Workers().Count() > 0) AgentsController::Current()->TryToResignFrom(hall);
    }
}

// What the module's window shows beside that equipment, with somebody at every place. None where it shows nothing.
static std::optional<float> FigureOf(const ModuleController& module, const ModulePropertyController& property) {
    // Either cast may give null. The Default and Time cases read the work module directly, so
    // equipment with those effects has to belong to one.
    const auto* work = dynamic_cast<const WorkModuleController*>(&module);
    const auto* needs = dynamic_cast<const IAgentNeedsProvider*>(&module);
    switch (property.EffectType()) {
        // Scales the present output up to a full hall, and needs at least one worker for it. If 3
        // workers in 5 places make 30, the figure is 30 * 5 / 3 = 50.
        case PropertyEffectType::Default:
            return AmountOf(work->ProductionCurrency(), work->ProductionProvider().CurrentProduction(false)).AsFloat() *
                   static_cast<float>(work->WorkSlots().Count()) / static_cast<float>(work->Workers().Count());
        case PropertyEffectType::Time: return work->TemporaryProductionTime();
        // The speed is a fraction and the button speaks of percent, so 0.25 becomes 25. The cure
        // chance below is treated alike.
        case PropertyEffectType::Speed:
            return dynamic_cast<const WatchtowerModuleController&>(module).SpeedPercent() * 100;
        case PropertyEffectType::Rest:
            return needs ? std::optional(needs->Needs().back().amount.AsFloat()) : std::nullopt;
        case PropertyEffectType::CureChance: return HospitalModuleController::Current()->CureChance() * 100;
        // Capacities are read from their own controllers, whichever module was passed in.
        case PropertyEffectType::WaterCapacity: return MainModuleController::Current()->WaterCap().AsFloat();
        case PropertyEffectType::OilCapacity: return OilModuleController::Current()->Cap().AsFloat();
    }
    // An effect that has no case above gives no figure, and the caller skips that equipment.
    return {};
}

// With heroes and their skills, in the mood that the city is in.
TEST_F(ProductionTest, AnUpgradeAddsWhatItsButtonPromises) {
    for (int city = 0; city < 5; ++city) {
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(15);
        // Levels and heroes are set in a loop of their own, so that the figures in the next loop
        // are read with the whole city prepared.
        for (ModuleController* module : ICenter::Current()->Modules()) {
            module->SetLevel(2);
            if (auto* hero = dynamic_cast<CharacterCard*>(module->ManagerInfo().Manager())) {
                hero->UnlockAndSetLevel(7);
                if (hero->HasVirodaSkill()) hero->UseSkill();
            }
        }
        for (ModuleController* module : ICenter::Current()->Modules()) {
            auto* work = dynamic_cast<WorkModuleController*>(module);
            // The check of work comes first in the condition, so modules without workers skip the
            // loop.
            while (work && AgentsController::Current()->TryToAssignTo(*work)) {}
            for (const auto& property : module->Properties()) {
                const std::optional<float> before = FigureOf(*module, *property);
                std::string written = property->DisplayedUpgradeEffect();
                if (!before || written.empty()) continue;
                // Leaves a bare number for the parser: "+1,250" becomes "1250", "+12%" becomes
                // "12" and "-5s" becomes "-5". The minus stays, as a shorter time is a negative
                // change.
                std::erase_if(written, [](char letter) { return std::strchr("+,%s", letter) != nullptr; });
                BigNumber promised;
                ASSERT_TRUE(TextForm<BigNumber>::Read(written, promised)) << written;
                property->Upgrade();
                const float came = *FigureOf(*module, *property) - *before;
                // Allows for rounding on the button: 3 percent of the change, but at least 0.02. A
                // change of 10 may be off by 0.3, one of 0.5 by 0.02.
                EXPECT_NEAR(came, promised.AsFloat(), std::max(0.02f, std::abs(came) * 0.03f))
                    << module->Name() << " in city " << city + 1 << ", its equipment " << property->Index();
            }
            while (work && work->Workers().Count() > 0) AgentsController::Current()->TryToResignFrom(*work);
        }
    }
}

// Rewards of time pay what the halls make. Food is made for the canteen.
TEST_F(ProductionTest, OnlyHallsWithWorkersCountAsResourcesMadeNow) {
    for (RefContext place : {Places::Module_Food, Places::Module_Water, Places::Module_Resource_1}) {
        EXPECT_TRUE(AgentsController::Current()->TryToAssignTo(dynamic_cast<WorkModuleController&>(Module(place))));
    }
    // The whole list is compared, so the food and water halls staffed above must be absent from
    // it.
    EXPECT_EQ(ProductionController::Current()->MadeNow(), std::vector{Currency::CenterResource1});
}

TEST_F(ProductionTest, TheCityTellsWhatAFullHallWouldMake) {
    auto& hall = dynamic_cast<ProductionModuleController&>(Module(Places::Module_Resource_1));
    // Taken before anybody is assigned. The same value is expected again once the hall is full,
    // and the highest income has to agree with it to a thousandth.
    const float empty = Fake(hall.ProductionCurrency()).fakeIncome;
    while (AgentsController::Current()->TryToAssignTo(hall)) {}
    EXPECT_GT(empty, 0);
    EXPECT_EQ(Fake(hall.ProductionCurrency()).fakeIncome, empty) << "whoever works there now";
    EXPECT_NEAR(Income(hall.ProductionCurrency()).maxIncome.AsFloat(), empty, empty * 0.001f);
    EXPECT_GT(Fake(Currency::CenterFood).fakeAmount, 0);
    EXPECT_EQ(Fake(Currency::Gems).fakeIncome, 0);
}

// Whatever is made of something stands below that.
TEST_F(ProductionTest, TheDiagramLeadsDownFromWhatIsUsed) {
    Open(Screens::Production);
    auto& screen = *ui.GetActiveUiElement<ProductionScreen>();
    // The second button opens the tab with the diagram, and the pass lets it settle before
    // positions are read.
    screen.tabs->radioButtonsGroup->radioButtons[1]->Click();
    Pass(1);
    std::map<Currency, const ProductionNodePanel*> nodes;
    for (const auto* node : screen.chainTab->nodes->Panels()) nodes[node->Context().Get<Currency>()] = node;
    // A greater y is higher on the screen. A currency without a card makes at() throw, so a
    // missing node fails the test too.
    const auto height = [&](Currency one) { return nodes.at(one)->Owner().Position().y; };
    for (ModuleController* module : ICenter::Current()->Modules()) {
        const auto* work = dynamic_cast<WorkModuleController*>(module);
        if (!work) continue;
        for (const Currency made : work->ProductionProvider().ResourcesProduced()) {
            if (!ProductionController::Current()->TryGetResource(made)) continue;  // such as dinners
            for (const Currency used : work->ConsumptionProvider().ResourcesConsumed())
                EXPECT_GT(height(used), height(made)) << work->Name();
        }
    }
    EXPECT_EQ(nodes.at(Currency::CenterResource1)->currentText->Text(),
              ProductionController::Current()->GetResource(Currency::CenterResource1).DisplayedCurrentValue());

    // Counts touches between lines and cards. A line that meets two cards adds two, and the total
    // must reach at least the number of cards.
    size_t ends = 0;
    for (const auto& line : screen.chainTab->nodes->Owner().Children()) {
        for (const auto& [one, node] : nodes) {
            const Rect way = line->Rect()->WorldRect(), card = node->Owner().Rect()->WorldRect();
            // Children with another name are not connecting lines, and a line is measured only
            // against cards that it overlaps.
            if (line->Name() != "way" || !way.Overlaps(card)) continue;
            EXPECT_NEAR(way.Center().x, card.Center().x, 1) << NameOf(one) << ": a line misses the middle";
            ++ends;
        }
    }
    EXPECT_GE(ends, nodes.size());
}

TEST_F(ProductionTest, WhatNeverRunsOutSaysSo) {
    EXPECT_EQ(ProductionController::Current()->GetResource(Currency::InfiniteResource1).Description(),
              "There will always be enough of it.");
}

}  // namespace dawn
