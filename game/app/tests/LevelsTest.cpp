/*
 * Raises every building and its equipment step by step, in the cities and at the events, and
 * reports each step that gives the player nothing. Worth and Allowed turn a building into lists of
 * numbers in which more is better, and LevelsForNothing compares the lists before and after each
 * step. The test expects an empty report, so a failure prints the names of the steps at fault.
 * Levels come first and equipment second, since a level can raise the cap of the equipment.
 */
#include <cmath>
#include <map>

#include "game/app/tests/EventCityTest.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/LivingModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/OtherModules.h"
#include "game/modules/StorageModules.h"
#include "game/narrative/NarrativeModule.h"
#include "game/survivors/Hospital.h"
#include "game/survivors/VirodaAgent.h"

namespace dawn {

// Everything that buildings sell, in every city and at every event.
struct LevelsTest : EventCityTest {
    // All that a player gets from a building as it stands.
    static std::vector<float> Worth(ModuleController& module) {
        // Collects the values in a fixed order, so that the same index means the same thing before
        // and after a level.
        std::vector<float> all;
        const bool isEvent = ICenter::Current()->EventId().has_value();
        if (const auto* work = dynamic_cast<const WorkModuleController*>(&module)) {
            // Counted as a rate, so a shorter time is a gain too: 10 in 5 seconds is 2, and 10 in
            // 4 seconds is 2.5.
            for (const auto& made : work->ProductionProvider().ProductionResources(work->WorkSlots().Count(), false))
                all.push_back(made.amount.AsFloat() / work->TemporaryProductionTime());
        }
        if (const auto* store = dynamic_cast<const ISupplyReceiver*>(&module)) all.push_back(store->Cap().AsFloat());
        if (const auto* generator = dynamic_cast<const MainModuleController*>(&module)) {
            all.push_back(generator->GetOilProduction(generator->Level()));
            all.push_back(generator->WaterCap().AsFloat());
        }
        // Needs count only in cities, so at an event a level that improves nothing else is
        // reported.
        if (const auto* needs = dynamic_cast<const IAgentNeedsProvider*>(&module); needs && !isEvent) {
            for (const auto& [need, amount] : needs->Needs()) all.push_back(amount.AsFloat());
        }
        if (const auto* home = dynamic_cast<const LivingModuleController*>(&module))
            all.push_back(static_cast<float>(home->OccupantSlots()));
        // The time is turned upside down because less of it is better: from 4 to 2 seconds the
        // value goes from 0.25 to 0.5.
        if (auto* canteen = dynamic_cast<CanteenModuleController*>(&module))
            all.insert(all.end(), {static_cast<float>(canteen->Tables().Count()), 1 / canteen->ProductionTime()});
        if (const auto* tower = dynamic_cast<const WatchtowerModuleController*>(&module))
            all.push_back(tower->SpeedPercent());
        if (const auto* hospital = dynamic_cast<const HospitalModuleController*>(&module))
            all.push_back(hospital->CureChance());
        // A consumption below zero is production, so -5 counts as 5. Buildings that use oil count
        // as 0, whether they need more or less of it.
        all.push_back(std::max(-module.OilConsumption().Get(), 0.0f));  // windmills
        return all;
    }
    // What another level of the building allows.
    static std::vector<float> Allowed(const ModuleController& module) {
        std::vector<float> all;
        for (const auto& property : module.Properties()) all.push_back(static_cast<float>(property->LevelCap()));
        for (const ModuleController* other : ICenter::Current()->Modules()) {
            const auto& next = other->NextLevel();
            // Becomes 1 once this building is high enough for the next level of another, and stays
            // 0 for those that require something else.
            all.push_back(next.requirement == module.RefContext() && next.level <= module.Level());
        }
        return all;
    }
    std::string LevelsForNothing() {
        std::string all;
        // Takes both lists around one step and notes the step if no value rose. One rise is
        // enough, even if another value falls. The second list is read with the indexes of the
        // first, so it must not be shorter.
        const auto sell = [&](ModuleController& module, const std::string& what, auto worth, auto next) {
            const std::vector<float> before = worth();
            next();
            Pass(0.1);
            const std::vector<float> after = worth();
            bool isBetter = false;
            for (size_t i = 0; i < before.size(); ++i) isBetter |= after[i] > before[i];
            if (!isBetter)
                all += Format("{0} {1} in {2}\n", module.Name(), what, ICenter::Current()->CenterObject()->Name());
        };
        for (ModuleController* module : ICenter::Current()->Modules()) {
            if (dynamic_cast<NarrativeModuleController*>(module)) continue;  // each level has a reward
            // Each building goes up to its maximum before the next one starts, so the later ones
            // are measured with the earlier ones complete.
            for (int level = module->Level(); level < module->MaxLevel(); ++level) {
                const auto both = [&] {
                    std::vector<float> worth = Worth(*module), allowed = Allowed(*module);
                    worth.insert(worth.end(), allowed.begin(), allowed.end());
                    return worth;
                };
                // The first level only puts the building there, so it isn't compared with
                // anything.
                if (level == 0) module->SetLevel(1);
                else sell(*module, Format("level {0}", level + 1), both, [&] { module->SetLevel(level + 1); });
            }
        }
        for (ModuleController* module : ICenter::Current()->Modules()) {
            // Goes from the last piece of equipment to the first. The index is unsigned, so it is
            // tested before it is lowered and the loop ends after 0.
            for (size_t i = module->Properties().size(); i-- > 0;) {
                auto& property = *module->Properties()[i];
                // Equipment is judged by Worth alone, as it has to be useful in itself and not by
                // what it opens.
                while (property.CanUpgrade())
                    sell(
                        *module, Format("equipment {0}, level {1}", i + 1, property.Level() + 1),
                        [&] { return Worth(*module); }, [&] { property.Upgrade(); });
            }
        }
        return all;
    }
};

TEST_F(LevelsTest, EachChangesSomethingForThePlayer) {
    for (int city = 0; city < 5; ++city) {
        VirodaMode::Get()->CheatLoadCenter(city);
        Pass(15);
        EXPECT_EQ(LevelsForNothing(), "");
    }
    for (const EventID event : {EventID::Ranch, EventID::Bullet, EventID::Roguelite, EventID::First}) {
        EventsMode::Get()->CheatLoadEvent(BaseEventController::Find(event)->Index());
        Pass(15);
        // If the event hadn't loaded, the loop would measure some other place and could pass for
        // the wrong reason.
        ASSERT_TRUE(ICenter::Current() && ICenter::Current()->EventId()) << NameOf(event);
        EXPECT_EQ(LevelsForNothing(), "") << NameOf(event);
    }
}

}  // namespace dawn
