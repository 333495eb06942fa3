#include <algorithm>

#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/core/VersionsController.h"
#include "framework/saves/AllSavesController.h"
#include "game/account/GameInstanceController.h"
#include "game/app/tests/AppTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/merge/MergeTwoService.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/Module.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/truck/TravelTruck.h"

namespace dawn {
namespace {

// Games that players have saved with earlier versions. Nobody changes these files: a game of today is added beside them
// when it saves more.
struct SavedGamesTest : AppTest {
    static std::string Old(const std::string& name) { return "game/app/tests/saves/" + name + ".sve"; }

    template <class T>
    static std::vector<T*> All(const GameState& game) {
        std::vector<T*> found;
        for (const auto& dimension : game.Dimensions()) {
            for (const Entity* entity : dimension->GetAllEntities()) {
                if (T* component = entity->GetInstanceComponent<T>()) found.push_back(component);
            }
        }
        return found;
    }
    static std::string StoresOf(ICurrencySubProvider& stores) {
        std::string text;
        for (const EnumName& currency : EnumNamesOf(Currency{})) {
            ICurrencyData* data = nullptr;
            if (!stores.Get(static_cast<Currency>(currency.value), data) || !(data->Amount() > 0)) continue;
            text += " " + std::string(currency.name) + " " + data->DisplayedValue();
        }
        return text;
    }
    // What the player has, as it stands in the save.
    static std::string Belongings(const GameState& game) {
        std::string text;
        const auto& instance = *All<GameInstanceComponent>(game).at(0);
        const auto& cities = *All<VirodaStatus>(game).at(0);
        text += Format("{0} hours in {1} sessions, city {2} of {3}\n",
                       static_cast<int>(instance.totalTimePlayed.TotalSeconds() / 3600), instance.sessionsCount,
                       cities.lastLoadedCenterIndex, cities.lastUnlockedCenterIndex);
        text += "account:" + StoresOf(*All<GlobalCurrencyStatus>(game).at(0)) + "\n";
        for (auto* city : All<LocalCurrencyStatus>(game)) text += "city:" + StoresOf(*city) + "\n";
        text += "heroes:";
        for (const auto& hero : All<CharacterCardCollectionStatus>(game).at(0)->data) {
            text += Format(" {0} {1}/{2}/{3}/{4}", NameOf(hero->cardID), hero->starLevel.Get(), hero->shards.Get(),
                           hero->level.Get(), hero->skillLevel.Get());
        }
        text += "\nmodules:";
        for (const auto* module : All<ModuleStatus>(game)) {
            text += " " + std::to_string(module->level.Get());
            for (const auto& property : module->properties) text += "+" + std::to_string(property->Get());
        }
        text += "\ntrucks:";
        for (const auto* truck : All<CenterTravelTruckStatus>(game)) text += " " + std::to_string(truck->level.Get());
        for (const auto* merging : All<MergeTwoStatus>(game))
            text += Format("\nmerges: {0}, energy in {1}", merging->mergesCount, merging->energyTimeLeft);
        return text + "\n";
    }
};

TEST_F(SavedGamesTest, OpenWithAllThatTheyHad) {
    for (const char* name : {"NewGame", "ThirdMonth", "ThirdMonth-0.31"}) {
        std::filesystem::remove_all(folder);
        ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile(Old(name))));
        Start();
        EXPECT_TRUE(ListFiles(Saves(), "-1").empty()) << name << " was put aside";
        EXPECT_EQ(Instance().SessionState(), SessionState::InGame) << name;

        const SaveMeta::Data data = SaveMeta::FromFile(Old(name))->ReadSaveData();
        ASSERT_TRUE(data.gameState) << name;
        EXPECT_EQ(Instance().SessionsCount(), All<GameInstanceComponent>(*data.gameState).at(0)->sessionsCount + 1);
        EXPECT_EQ(Belongings(*data.gameState), ReadFile(Old(name) + ".txt").value_or("")) << name;

        // To the last byte: what reads less or more than was written reads something else.
        constexpr size_t checksum = 12;
        std::string records = *ReadFile(Old(name));
        records.resize(records.size() - checksum);
        const auto again = SaveMeta::FromCloud(SaveMeta::WithChecksum(records.substr(0, records.size() - 1)));
        EXPECT_TRUE(again->ReadSaveData().error) << name;
        // And each field is written as it was read.
        if (again->Version() != ServicesRegistry::Get<VersionsController>()->Version()) continue;
        const std::string written = SaveStream::GetBytes({data.gameState.get()});
        constexpr size_t header = 10;
        EXPECT_TRUE(records.ends_with(std::string_view(written).substr(header))) << name;
    }
}

}  // namespace
}  // namespace dawn
