/*
 * Puts impossible values into a saved game, starts the app with it and checks that the game limits
 * them or falls back on the backup. Read parses the good save into game, a test changes the
 * statuses it finds with All and The, Written turns the result into bytes, and Launch stores them
 * as the autosave and plays on. Read has to come before each Written, since Launch drops game;
 * from then on All and The search the running game instead.
 */
#include <climits>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/system/Files.h"
#include "framework/core/MessageService.h"
#include "framework/entities/EntityReferences.h"
#include "framework/saves/SaveMeta.h"
#include "framework/time/ServerTimeController.h"
#include "framework/ui/Taps.h"
#include "game/account/GameInstanceController.h"
#include "game/app/tests/AppTest.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CenterSettings.h"
#include "game/city/CityEvents.h"
#include "game/city/Supplies.h"
#include "game/clans/ClanEvents.h"
#include "game/merge/MergeTwoService.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/Game.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/Center.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleProperty.h"
#include "game/modules/Places.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/Offers.h"
#include "game/quests/QuestLists.h"
#include "game/server/Leaderboards.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Heatstroke.h"
#include "game/totems/TotemsMechanic.h"
#include "game/truck/TravelTruck.h"

namespace dawn {
namespace {

constexpr double Day = 24 * 3600;

// Saves with a right checksum, and with values that no game has.
struct WildSavesTest : AppTest {
    WildSavesTest() {
        Start();
        // Set after Start, so what the first start logs doesn't count. A limited value is known
        // only by a message that begins with "a saved ", whatever its level, so another wording
        // would leave limited at 0.
        before = SetLogReader([this](LogLevel level, const std::string& text) {
            if (level == LogLevel::Error) errors += text + "\n";
            limited += text.starts_with("a saved ");
        });
    }
    // The reader holds this fixture's address, so it must not outlive it.
    ~WildSavesTest() override { SetLogReader(before); }

    // A game of the third month, read anew.
    void Read() { game = SaveMeta::FromCloud(good)->ReadSaveData().gameState; }
    // Keeps the dates of the good save, so the two differ in the state alone.
    std::string Written() const {
        const auto old = SaveMeta::FromCloud(good);
        return SaveMeta(old->SaveDateTime(), old->TotalTimePlayed()).GetBytes(*game);
    }
    // Finding none fails the test, because a loop over nothing would change nothing and the checks
    // after it would pass unnoticed.
    template <class Status>
    std::vector<Status*> All() const {
        std::vector<Status*> all;
        for (const auto& dimension : (game ? *game : *GameState::Get()).Dimensions()) {
            for (Entity* entity : dimension->GetAllEntities()) {
                if (auto* status = entity->GetInstanceComponent<Status>()) all.push_back(status);
            }
        }
        EXPECT_FALSE(all.empty()) << Types::NameFor(typeid(Status));
        return all;
    }
    template <class Status>
    Status& The() const {
        return *All<Status>().at(0);
    }
    // Its numbers are its own, so they are changed as bytes.
    void SetClanRewards(int received, int collected) const {
        GenericClanEvent& event = *The<ClanEventsStatus>().clanEvents.at(0);
        const auto save = [&](SaveStream& s) { event.Save(s); };
        std::string bytes = SaveStream::Write(INT_MAX, save);
        // The two numbers take four bytes each, so eight are replaced and the length stays the
        // same. Their place moves with Counter: if its size is 5, they start at 4 + 1 + 5 + 12 =
        // 22. The sum follows the order in which Save writes, and must change with it.
        const size_t at = 4 + 1 + event.Counter.size() + 3 * 4;
        bytes.replace(at, 8, SaveStream::Write(INT_MAX, [&](SaveStream& s) { s(received, collected); }));
        SaveStream::Read(bytes, INT_MAX, save);
    }

    // Nine days later, when all that ran is over. The good save is the backup.
    void Launch(const std::string& save, const std::function<void()>& atFirst = [] {}) {
        const DateTime saved = SaveMeta::FromCloud(good)->SaveDateTime();
        // The old host ends before its folder is deleted and filled again, so nothing it does at
        // its end can touch the new files.
        game.reset();
        host.reset();
        std::filesystem::remove_all(folder);
        ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
        ASSERT_TRUE(ReplaceFile(Saves() + "backup.sve", good));
        Prepare();
        // Covers the gap to the time of the save too: with a device clock two days behind it, this
        // sleeps 2 + 9 = 11 days.
        host->Sleep((saved - host->device.utcTime()).TotalSeconds() + 9 * Day);
        App::Initialize();
        // Runs before the first pass, so that what it subscribes to is heard from the first frame
        // on.
        atFirst();
        host->Pass(10, 0.25);
        ASSERT_TRUE(TapOn("continueButton"));
        host->Pass(5, 0.25);
        EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
        EXPECT_NEAR((ServerTimeController::Now() - saved).TotalSeconds(), 9 * Day, 60);
    }
    // The name under which an unreadable autosave is set aside. Launch empties the folder first,
    // so the file can't be left from an earlier start.
    bool IsOnTheBackup() const { return FileExists(Saves() + "autosave.sve.unreadable-1"); }

    const std::string good = *ReadFile("benchmarks/ThirdMonth.sve");
    std::shared_ptr<GameState> game;
    LogReader before;
    std::string errors;
    int limited = 0;
};

TEST_F(WildSavesTest, NothingOfAGoodOneIsLimited) {
    Launch(good);
    EXPECT_FALSE(IsOnTheBackup());
    EXPECT_EQ(limited, 0);
}

// All at once, for a start takes long.
TEST_F(WildSavesTest, LevelsCountsAndIndicesAreLimitedAndTheGameGoesOn) {
    for (const int wild : {INT_MIN, INT_MAX}) {
        SCOPED_TRACE(wild);
        Read();
        for (auto* module : All<ModuleStatus>()) {
            if (wild > 0) module->level = wild;
            for (const auto& property : module->properties) *property = wild;
        }
        for (auto* heroes : All<CharacterCardCollectionStatus>()) {
            for (const auto& hero : heroes->data) hero->starLevel = hero->level = wild;
        }
        for (auto* lists : All<EndlessQuestListStatus>()) {
            for (auto& [list, slots] : lists->entries) slots[0].pointer = slots[1].loopsCompleted = wild;
        }
        for (auto* offers : All<LimitedOffersStatus>()) {
            for (const auto& offer : offers->limitedOfferStatuses) {
                // Here the state is wild and not a number: the offer runs, but has no timer.
                offer->timer = nullptr;
                offer->started = true;
                offer->finished = offer->purchased = false;
            }
        }
        for (auto* chains : All<ChainOfOffersStatus>()) {
            for (auto& [id, chain] : chains->offers) {
                chain->currentBlockIndex = wild;
                chain->started = true;
                chain->finished = false;
            }
        }
        for (auto* people : All<AgentsStatus>()) people->maxAgentsRegistered = wild;
        for (auto* truck : All<CenterTravelTruckStatus>()) truck->owedRewards = wild;
        // NaN is unequal to everything and neither less nor greater, so a limit made of plain
        // comparisons can let it through. The other round tries a number that is merely far too
        // large.
        const float seconds = wild < 0 ? NAN : 1e30f;
        for (auto* storm : All<SandStormMechanicStatus>()) storm->timePassed = seconds;
        for (auto* absence : All<OfflineStatus>()) absence->untold = seconds;
        for (auto* person : All<HeatstrokeStatusComponent>()) person->curePointsLeft = seconds;
        for (auto* canteen : All<CanteenStatus>()) canteen->dinnersReady = wild;
        for (auto* supply : All<OilSuppliesStatus>()) supply->remained = -5;
        The<BattlerStatus>().battleIndex = wild;
        The<MergeTwoStatus>().energyTimeLeft = seconds;
        The<TotemsStatusComponent>().totems.at(0)->TotalAmount = wild;
        The<MergeLeaderboardStatus>().lastCollectedRewardIndex = wild;
        // INT_MIN in both rounds, since INT_MAX here makes the whole save be refused, as the next
        // test shows.
        The<MergeLeaderboardStatus>().lastReceivedRewardIndex = INT_MIN;
        The<MergeLeaderboardStatus>().shouldReset = true;
        // A failed ASSERT inside Launch only leaves Launch, so without this the checks below would
        // run on a game that hasn't started.
        ASSERT_NO_FATAL_FAILURE(Launch(Written()));

        EXPECT_FALSE(IsOnTheBackup());
        EXPECT_EQ(std::exchange(errors, ""), "");
        const ModuleController& hall = *ICenter::Current()->FindModule(Places::Module_Resource_1);
        if (wild > 0) EXPECT_EQ(hall.Level(), hall.MaxLevel());
        EXPECT_EQ(hall.Property0()->Level(), wild > 0 ? hall.Property0()->MaxLevel() : 1);
        for (const auto& hero : CharacterCardCollectionController::OfAccount()->All()) {
            EXPECT_EQ(hero->StarLevel(), wild > 0 ? CharacterCard::MaxStarLevel : 0);
            EXPECT_EQ(hero->Level(), hero->MaxLevel(hero->StarLevel()));
        }
        EXPECT_GE(AgentsController::Current()->Canteen()->DinnersReady(), 0);
        for (auto* supply : All<OilSuppliesStatus>()) EXPECT_GE(supply->remained, 0);
        for (const auto& person : AgentsController::Current()->Agents())
            EXPECT_GE(person->Heatstroke().CurePointsLeft(), 0);
        // One past the last battle is still a valid index, so with a last index of 30 the limit is
        // 31.
        EXPECT_EQ(BattlerMode::Get()->Index(), wild > 0 ? BattlerMode::Get()->LastBattleIndex() + 1 : 0);
        const int totems = The<TotemsStatusComponent>().totems.at(0)->TotalAmount;
        EXPECT_TRUE(totems >= 0 && totems < 20'000) << totems;
    }
}

TEST_F(WildSavesTest, WhatHasNoNearestValueIsRefused) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"rarity", [&] { The<TotemsStatusComponent>().totems.at(0)->ID.Rarity = TotemRarity{8}; }},
        {"rewards of a week", [&] { The<MergeLeaderboardStatus>().lastReceivedRewardIndex = INT_MAX; }},
        {"time", [&] { The<GameTimeComponent>().shift = TimeSpan(INT64_MIN); }},
        {"time", [&] { The<GameTimeComponent>().shift = TimeSpan(INT64_MAX); }},
    };
    // Outlives the loop because the save of the last case, the shift of INT64_MAX, is the one
    // launched at the end. The others are only read back.
    std::string save;
    for (const auto& [name, change] : cases) {
        Read();
        change();
        save = Written();
        EXPECT_TRUE(SaveMeta::FromCloud(save)->ReadSaveData().error) << name;
    }
    // Only one of the two numbers has a nearest value: a collected index of INT_MIN becomes -1,
    // while a received index of INT_MAX makes the reading throw.
    Read();
    SetClanRewards(3, INT_MIN);
    EXPECT_EQ(The<ClanEventsStatus>().clanEvents.at(0)->LastCollectedRewardIndex(), -1);
    EXPECT_THROW(SetClanRewards(INT_MAX, 3), SerializationError);

    Launch(save);
    EXPECT_TRUE(IsOnTheBackup());
}

TEST_F(WildSavesTest, ACityThatIsHalfMadeGivesWayToTheBackup) {
    Read();
    for (Entity* entity : game->GetDimension(RealmDimension(4)).GetAllEntities()) {
        if (!entity->GetInstanceComponent<CenterStatus>()) continue;
        auto& places = entity->GetInstanceComponent<ReferencesComponent>()->references;
        // The bytes can still be written and launched, but the last place of the city now refers
        // to an entity in no dimension.
        places.back().entityId.dimensionName = DimensionName::None;
    }
    Launch(Written());
    EXPECT_TRUE(IsOnTheBackup());
}

TEST_F(WildSavesTest, TheTimeThatAFailedOneHasSkippedIsNotThatOfTheNext) {
    Read();
    The<GameTimeComponent>().shift = TimeSpan::FromDays(400);
    int failures = 2;
    double mostAhead = 0;
    Launch(Written(), [&] {
        // Counts 2, 1, 0: the first two loads throw, and the third goes through.
        Message::Receive<LoadGameModeMessage>().Subscribe(Lifetime::Forever(), [&] {
            if (failures-- > 0) throw FormatError("broken");
        });
        // The next one is read and brought up to date between the two.
        Frame::Get().On(FrameStep::End).Subscribe(Lifetime::Forever(), [&] {
            // Looks only after the first failure and while no game exists. Were the shift of 400
            // days carried over, the server's time would be about that far ahead of the device's.
            if (failures < 2 && !GameInstanceController::Get())
                mostAhead = std::max(mostAhead, (ServerTimeController::Now() - host->device.utcTime()).TotalDays());
        });
    });
    EXPECT_TRUE(IsOnTheBackup());
    EXPECT_LT(mostAhead, 1);
    // The subscriptions last forever and refer to failures and mostAhead, which end with this
    // function, while the fixture would keep the host longer.
    host.reset();
}

}  // namespace
}  // namespace dawn
