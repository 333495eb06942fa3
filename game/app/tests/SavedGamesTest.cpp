#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/saves/AllSavesController.h"
#include "game/app/tests/AppTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/Chests.h"
#include "game/events/EventSettings.h"
#include "game/modules/Module.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/TroopsProduction.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/truck/TravelTruck.h"

namespace dawn {
namespace {

template <class T>
std::vector<T*> All(const GameState& game) {
    std::vector<T*> found;
    for (const auto& dimension : game.Dimensions()) {
        for (const Entity* entity : dimension->GetAllEntities()) {
            if (T* component = entity->GetInstanceComponent<T>()) found.push_back(component);
        }
    }
    return found;
}

std::string StoresOf(ICurrencySubProvider& stores) {
    std::string text;
    for (const EnumName& currency : EnumNamesOf(Currency{})) {
        ICurrencyData* data = nullptr;
        if (!stores.Get(static_cast<Currency>(currency.value), data) || !(data->Amount() > 0)) continue;
        text += Format(" {0} {1}", currency.name, data->DisplayedValue());
    }
    return text;
}

// As it stands in the save, so that two fields that change places are seen.
std::string Belongings(const GameState& game) {
    std::string text = "account" + StoresOf(*All<GlobalCurrencyStatus>(game).at(0)) + "\nheroes";
    const auto& heroes = All<CharacterCardCollectionStatus>(game).at(0)->data;
    for (size_t i = 0; i < 8; ++i) {
        text += Format(" {0} {1}/{2}/{3}/{4}", NameOf(heroes.at(i)->cardID), heroes[i]->starLevel.Get(),
                       heroes[i]->shards.Get(), heroes[i]->level.Get(), heroes[i]->skillLevel.Get());
    }
    text += "\nchests";
    for (const ChestStatistic& chest : All<ChestsStatus>(game).at(0)->statistics) {
        text += Format(" {0} {1}/{2}/{3}/{4}", NameOf(chest.type), chest.chestsOpened, chest.badLuckStreak,
                       chest.leftInSack, chest.luckyIndex);
    }
    text += "\nmodules";
    const auto modules = All<ModuleStatus>(game);
    for (size_t i = 0; i < 8; ++i) {
        text += Format(" {0}", modules.at(i)->level.Get());
        for (const auto& property : modules[i]->properties) text += Format("+{0}", property->Get());
    }
    const auto& raids = *All<RaidMechanicStatus>(game).at(0);
    text += Format("\nraids {0}/{1}\ntroops", raids.tierIndex, raids.raidsCompletedOnTier);
    for (const auto* troops : All<TroopsProductionStatus>(game))
        text += Format(" {0}/{1}", troops->level.Get(), troops->troopsSelectedCache);
    text += "\ntrucks";
    for (const auto* truck : All<CenterTravelTruckStatus>(game)) text += Format(" {0}", truck->level.Get());
    text += "\nevents";
    for (const auto* event : All<EventStatisticsComponent>(game))
        text += Format(" {0}/{1}", event->eventAbsoluteIndex, event->eventsCompleted);
    return text;
}

// A game that was saved by an earlier version. Nobody changes that file.
TEST_F(AppTest, AThirdMonthOfAnEarlierVersionGoesOn) {
    const std::string save = *ReadFile("benchmarks/ThirdMonth.sve");
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
    Start();
    EXPECT_FALSE(FileExists(Saves() + "autosave.sve.unreadable-1"));
    EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
    EXPECT_GT(Instance().SessionsCount(), 1);

    EXPECT_EQ(Belongings(*SaveMeta::FromCloud(save)->ReadSaveData().gameState),
              "account Gems 3,893 ConstructionTicketsSmall 30 ArenaTickets 4 ConstructionTicketsMedium 4 "
              "ConstructionTicketsBig 6 CardLevelResource 17.8K CardStarLevelResource 767 RaidBeer 15K "
              "RogueliteCash 42.1K RogueliteSkillResource 813B ArmyCars 15 MergeTwoEnergy 39\n"
              "heroes Wrenchgirl 5/224/46/1 Fatty 4/250/32/3 Prophet 2/1/11/0 Madman 4/262/37/0 "
              "Rockergirl 3/51/28/7 Gunner 4/146/31/0 Harpooner 4/225/33/2 Cook 7/437/62/31\n"
              "chests Rare 448/3/0/0 Epic 0/0/0/0 Common 51/0/0/0 TotemRare 61/0/4/1 TotemEpic 3/0/1/0 "
              "Legendary 0/0/0/0\n"
              "modules 3+12+12 5+7+12 5+8+10 7+12+12 8+35 8+70+1 8+11+12 7+13\n"
              "raids 4/0\ntroops 10/30 10/24 10/16\ntrucks 4 5 7 8 9\nevents 43/6 43/6 86/83 0/1");

    // It is read to the last byte: whoever reads less or more than was written reads something else.
    constexpr size_t checksum = 12;
    const auto cut = SaveMeta::FromCloud(SaveMeta::WithChecksum(save.substr(0, save.size() - checksum - 1)));
    EXPECT_TRUE(cut->ReadSaveData().error);
}

}  // namespace
}  // namespace dawn
