/*
 * Loads stored saves into the app and checks that nothing in them is lost or read differently.
 * Members turns a component into one line of text, reaching private and inherited members through
 * a Clang builtin; Belongings joins these lines for a whole game, and ExpectSameLines compares
 * them with a text kept beside the save. The other tests check that a save made by the current
 * version can be read and that scenarios are added to old games without repeating those already
 * told. Each test puts its save in place before Start, since the app reads it there.
 */
#include <array>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>

#include "engine/content/Assets.h"
#include "engine/system/Files.h"
#include "engine/text/Format.h"
#include "framework/clock/IntradayTimeController.h"
#include "framework/core/VersionsController.h"
#include "framework/entities/Components.h"
#include "framework/entities/EntityReferences.h"
#include "framework/purchases/InAppStore.h"
#include "framework/saves/AllSavesController.h"
#include "framework/scenarios/ScenarioData.h"
#include "game/account/GameInstanceController.h"
#include "game/account/PersonalAccountController.h"
#include "game/ads/AdsController.h"
#include "game/app/tests/AppTest.h"
#include "game/battles/arena/AdventureController.h"
#include "game/battles/arena/ArenaStoreController.h"
#include "game/battles/campaign/BattlerController.h"
#include "game/cards/CharacterCardCollection.h"
#include "game/chests/Chests.h"
#include "game/chests/DropLists.h"
#include "game/city/CenterOfflineController.h"
#include "game/city/CenterSettings.h"
#include "game/city/CityEvents.h"
#include "game/city/Supplies.h"
#include "game/clans/ClanChat.h"
#include "game/clans/ClanController.h"
#include "game/clans/ClanEvents.h"
#include "game/clans/ClanRaid.h"
#include "game/clans/ClanSupport.h"
#include "game/clickables/Clickables.h"
#include "game/dailyquests/PeriodicQuests.h"
#include "game/drifters/Drifters.h"
#include "game/events/ChipGames.h"
#include "game/events/EventSettings.h"
#include "game/events/EventSkills.h"
#include "game/events/EventStore.h"
#include "game/events/FtueEvent.h"
#include "game/events/Leaderboard.h"
#include "game/events/Storehouse.h"
#include "game/merge/MergeTwoService.h"
#include "game/minigames/alchemy/Alchemy.h"
#include "game/minigames/road/RoadChaseService.h"
#include "game/minigames/wall/WallDefenceService.h"
#include "game/ministore/MiniStore.h"
#include "game/modes/AdventureMode.h"
#include "game/modes/BattlerMode.h"
#include "game/modes/VirodaMode.h"
#include "game/modules/CanteenModule.h"
#include "game/modules/MainModule.h"
#include "game/modules/Module.h"
#include "game/modules/ModuleSettings.h"
#include "game/modules/TemporaryEffects.h"
#include "game/moduleskins/ModuleSkins.h"
#include "game/narrative/NarrativeModule.h"
#include "game/notifications/LocalNotifications.h"
#include "game/offers/ChainOfOffers.h"
#include "game/offers/CumulativeAds.h"
#include "game/offers/GemsBonusOffer.h"
#include "game/offers/Offers.h"
#include "game/offers/StashViroda.h"
#include "game/purchases/DayTimer.h"
#include "game/purchases/PurchaseStatistics.h"
#include "game/quests/QuestLists.h"
#include "game/quests/QuestsStatus.h"
#include "game/racing/RacingEvent.h"
#include "game/raids/RaidMechanic.h"
#include "game/raids/TroopsProduction.h"
#include "game/resources/CurrencyStatuses.h"
#include "game/rewards/TimeSkips.h"
#include "game/roguelite/FinalReward.h"
#include "game/roguelite/RogueliteCards.h"
#include "game/roguelite/RogueliteEvent.h"
#include "game/roguelite/RogueliteStores.h"
#include "game/roguelite/Technologies.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/Gambling.h"
#include "game/seasons/SkinableEvent.h"
#include "game/server/Leaderboards.h"
#include "game/server/ServerUserController.h"
#include "game/sevendays/Event7D.h"
#include "game/subscriptions/OneTimeSubscriptions.h"
#include "game/subscriptions/Subscriptions.h"
#include "game/surveys/Surveys.h"
#include "game/survivors/AgentSkins.h"
#include "game/survivors/AgentsController.h"
#include "game/survivors/Heatstroke.h"
#include "game/survivors/Hydration.h"
#include "game/survivors/Needs.h"
#include "game/totems/TotemsMechanic.h"
#include "game/totems/TotemsModuleController.h"
#include "game/truck/TravelTruck.h"

namespace dawn {
namespace {

// What a saved object has in its members, by their names: "{level=3 name=Anna}". What is nothing is left out, so
// members that come later change no text of an older game.
struct Members {
    static std::string Of(const Object& object) {
        // Looks up the object's actual class, so a derived class needs its own entry in Known even
        // when its base is listed. An unlisted one gets this sentence as its text, which shows up
        // as a difference in ExpectSameLines.
        const auto known = Known().find(typeid(object));
        return known == Known().end() ? "its class must be listed in Members::Known" : known->second(object);
    }

private:
    using Texts = std::unordered_map<std::type_index, std::string (*)(const Object&)>;
    static const Texts& Known();
    // Makes one entry for each class: its type as the key and a function that casts back to that
    // class and dumps it. The lambda captures nothing, so it fits a plain function pointer.
    template <class... T>
    static Texts All() {
        return {{typeid(T), [](const Object& object) { return OfRecord(dynamic_cast<const T&>(object)); }}...};
    }

    // The compiler knows all members, also private ones and those of bases.
    template <class T>
    static std::string OfRecord(const T& record) {
        std::string text;
        __builtin_dump_struct(&record, Visit, text);
        return text;
    }
    // Called with the pattern of a line and what belongs in it: the indentation, a member's type, name and value.
    template <class... Parts>
    static void Visit(std::string& text, std::string_view pattern, const Parts&... parts) {
        // No space comes right after an opening brace, so "{" goes on as "{level=3" and then "
        // name=Anna".
        const std::string space = text.ends_with('{') ? "" : " ";
        // The number of parts tells the kinds of line apart: four are a member with its value,
        // three the name of a nested record whose members follow in calls of their own, and fewer
        // a brace or a record's type, which is passed over.
        if constexpr (sizeof...(Parts) == 4) {
            const auto& [indentation, type, name, value] = std::tie(parts...);
            // A raw pointer is left out, for its address differs from run to run.
            const bool isPointer = pattern.ends_with(" = %p\n");
            const std::string said = isPointer ? "" : TextOf(Value(value));
            if (!IsNothing(said)) text += space + name + "=" + said;
        } else if constexpr (sizeof...(Parts) == 3) {
            text += space + std::get<2>(std::tie(parts...)) + "=";
        } else if (pattern.ends_with("{\n")) {
            text += "{";
        } else if (pattern.ends_with("}\n")) {
            // A nested record with nothing in it is taken back with its name: "{a=1 b={" shrinks
            // to "{a=1 ". The outermost brace stays and gives "{}", which IsNothing recognises.
            if (text.ends_with('{') && text.size() > 1) text.erase(text.find_last_of(" {", text.size() - 2) + 1);
            else text += "}";
        }
    }
    static bool IsNothing(std::string_view text) {
        // Nothing means the text of one value. A list of two zeros reads "[0, 0]" and stays, so
        // its length is not lost.
        return text.empty() || text == "0" || text == "False" || text == "{}" || text == "[]";
    }
    // What is no plain value comes as its address.
    template <class T>
    static const T& Value(const T& value) {
        return value;
    }
    template <class T>
    static const T& Value(T* const& value) {
        return *value;
    }

    template <class T>
    static std::string TextOf(const T& value) {
        // The order of the branches matters. A string is also something to iterate and would come
        // out as letters, and a time or an observable is also a class and would be dumped member
        // by member. Enums come as numbers, so a new name for a value changes nothing but a new
        // number does.
        if constexpr (std::is_enum_v<T>) {
            return std::to_string(static_cast<int64_t>(value));
        } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>) {
            return ToText(value);
        } else if constexpr (requires { value.Ticks(); }) {
            return std::to_string(value.Ticks());
        } else if constexpr (requires { std::begin(value); }) {
            std::string text;
            for (const auto& item : value) text += (text.empty() ? "" : ", ") + TextOf(item);
            return "[" + text + "]";
        } else if constexpr (requires { value.first; }) {
            return TextOf(value.first) + ": " + TextOf(value.second);
        } else if constexpr (requires { dynamic_cast<const Object*>(value.get()); }) {
            // A null pointer is left out, and so is an object whose class is not in Known, for
            // "{}" counts as nothing.
            if (!value) return "";
            return Known().contains(typeid(*value)) ? Of(dynamic_cast<const Object&>(*value)) : "{}";
        } else if constexpr (requires { value.has_value(); }) {
            return value ? TextOf(*value) : "";
        } else if constexpr (requires { value.Changes(); }) {
            return TextOf(value.Get());
        } else if constexpr (
            requires { value.Stream(); } || requires { typename T::result_type; } || std::is_same_v<T, Lifetime>) {
            return "";  // who listens is not saved
        } else if constexpr (std::is_class_v<T>) {
            return OfRecord(value);
        } else {
            return "";
        }
    }
};

const Members::Texts& Members::Known() {
    // Built at the first call and kept. A new component class must be added here, or its line
    // shows the hint from Of instead of its members.
    static const Texts known =
        All<AdsStatusComponent, AdventureControllerStatus, AdventureStatus, AgentSkinStatus, AgentStatus, AgentsStatus,
            AlchemyStatus, ArenaStoreStatus, BattlePassStatus, BattlerControllerStatus, BattlerStatus,
            BlueprintComponent, CanteenStatus, CenterClickablesStatus, CenterFtueEventStatus, CenterStatus,
            CenterTemporaryEffectsStatus, CenterTravelTruckStatus, ChainOfOffersStatus, CharacterCardCollectionStatus,
            ChestsStatus, ClanChatStatus, ClanEventsStatus, ClanRaidStatus, ClanStatus, ClanSupportStatus,
            CumulativeAdsStatus, DailyQuestsStatus, DateTimeComponent, DrifterMechanicStatus, EndlessQuestListStatus,
            Event7DStatus, EventBlackjackStatus, EventCurrencyStatus, EventGamblingStatus, EventInstanceComponent,
            EventRouletteStatus, EventSkillStatus, EventStatisticsComponent, EventStoreStatus, GameInstanceComponent,
            GatheringStatus, MergeEnergyStatus, GameInstanceStatus, GameTimeComponent, GemsBonusOfferStatus,
            GemsFirstPurchaseStatus, GlobalCurrencyStatus, GlobalInAppStatus, HeatstrokeStatusComponent,
            HydrationMechanicStatus, HydrationStatusComponent, InAppsStatusComponent, InitialAgentsStatus,
            InitialCardsStatus, InitializedComponent, IntradayTimeStatus, LeaderboardStatus, LimitedOffersStatus,
            LocalCurrencyStatus, LocalNotificationsStatus, MainModuleStatus, MergeLeaderboardStatus, MergeTwoStatus,
            MiniInventoryStatus, ModuleProductionStatus, ModuleSkinStatus, ModuleStatus, MoreCurrenciesStatus,
            NarrativeStatus, OfflineStatus, OilSuppliesStatus, OneTimeSubscriptionStatus, PersonalAccountStatus,
            PremiumSubscriptionComponent, QuestListStatus, QuestsStatus, RacingEventStatus, RaidEnemyArmy,
            RaidInstanceData, RaidMechanicStatus, RaidPlayerArmy, ReferencesComponent, RepeatedOffersStatus,
            RoadChaseStatus, RogueliteCardsStatus, RogueliteDifficultyStatus, RogueliteEventStatus,
            RogueliteFinalRewardStatus, RogueliteSkillStoreStatus, RogueliteStoreEquipmentStatus,
            RogueliteTechnologiesStatus, RollsStatus, SandStormMechanicStatus, ScenarioStatusComponent,
            ServerUserStatus, SkinableEventStatus, StashVirodaStatus, StorehouseStatus, SurveyStatusComponent,
            TimeSkipStatus, TimerUpdatingOffersStatus, TotemsModuleStatusComponent, TotemsStatusComponent,
            TroopsProductionStatus, TutorialStatusComponent, TypeComponent, VirodaStatus, VirodaTutorialStatus,
            WallDefenceStatus, WaterSuppliesStatus, WeeklyQuestsStatus>();
    return known;
}

// What the player has, a line for each component. Many have the same, and are told once.
std::string Belongings(const GameState& game) {
    std::string text;
    std::unordered_set<std::string> told;
    for (const auto& dimension : game.Dimensions()) {
        for (const Entity* entity : dimension->GetAllEntities()) {
            for (const auto& component : entity->Components()) {
                // The class name and one space come first; ExpectSameLines takes the name from
                // there.
                const std::string line = Types::NameFor(typeid(*component)) + " " + Members::Of(*component) + "\n";
                // insert tells whether the line is new, so the text keeps the order in which lines
                // first appear.
                if (told.insert(line).second) text += line;
            }
        }
    }
    return text;
}

void ExpectSameLines(const std::string& now, const std::string& kept, const std::string& keptIn) {
    if (now == kept) return;
    // The new text goes to the temporary folder under the same file name, so the kept one is not
    // touched by a failing test.
    const std::string file = testing::TempDir() + std::filesystem::path(keptIn).filename().string();
    EXPECT_TRUE(ReplaceFile(file, now));
    const auto differs = std::ranges::mismatch(now, kept);
    const auto lineAt = [](const std::string& text, auto at) {
        const size_t place = static_cast<size_t>(at - text.begin());
        // Searching back from place - 1 keeps a difference at a line's end in that line. In "a
        // 1\nb 2\n" the place 6 gives begin 4 and "b 2". Without an earlier newline rfind gives
        // npos, and adding 1 makes it 0.
        const size_t begin = place == 0 ? 0 : text.rfind('\n', place - 1) + 1;
        return text.substr(begin, text.find('\n', place) - begin);
    };
    // With no kept text this line is empty, and the first line of the new text is shown against
    // it.
    const std::string line = lineAt(kept, differs.in2);
    ADD_FAILURE() << line.substr(0, line.find(' ')) << " is read otherwise than it was saved:\n  "
                  << lineAt(now, differs.in1) << "\ninstead of\n  " << line << "\nWhere that is meant, " << file
                  << " replaces " << keptIn;
}

// Games that were saved by earlier versions. Nobody changes these files.
TEST_F(AppTest, GamesOfEarlierVersionsGoOnWithAllThatTheyHad) {
    for (const std::string name :
         {"game/app/tests/saves/NewGame", "game/app/tests/saves/RaidAndBattles", "benchmarks/ThirdMonth"}) {
        SCOPED_TRACE(name);
        const std::string save = *ReadFile(name + ".sve");
        // The running app goes before its folder, so that the last game leaves nothing behind for
        // the next.
        host.reset();
        std::filesystem::remove_all(folder);
        ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", save));
        Start();
        EXPECT_FALSE(FileExists(Saves() + "autosave.sve.unreadable-1"));
        EXPECT_EQ(Instance().SessionState(), SessionState::InGame);
        // A game begun anew would be in its first session, so a higher count shows that the saved
        // one went on.
        EXPECT_GT(Instance().SessionsCount(), 1);

        // Read once more from the bytes in hand, because the running app has already moved its own
        // state on.
        const SaveMeta::Data data = SaveMeta::FromCloud(save)->ReadSaveData();
        ASSERT_TRUE(data.gameState);
        ExpectSameLines(Belongings(*data.gameState), ReadFile(name + ".txt").value_or(""), name + ".txt");
        for (const auto& dimension : data.gameState->Dimensions()) {
            for (const Entity* entity : dimension->GetAllEntities()) {
                // An id of 0 is let through; any other must still have a name in the content.
                EXPECT_TRUE(entity->BlueprintId() == 0 || !Assets::Get().NameOf(entity->BlueprintId()).empty())
                    << entity->ToString() << " is lost, for content has forgotten it";
            }
        }

        // It is read to the last byte: whoever reads less or more than was written reads something else.
        constexpr size_t checksum = 12;
        // Cuts the checksum and the last byte before it, then adds a fitting checksum, so that the
        // error comes from reading the data and not from the checksum: of 1000 bytes the first 987
        // remain.
        const auto cut = SaveMeta::FromCloud(SaveMeta::WithChecksum(save.substr(0, save.size() - checksum - 1)));
        EXPECT_TRUE(cut->ReadSaveData().error);
    }
}

// What is saved changes only with the version of the game: otherwise nobody could go on with what this one has saved.
TEST_F(AppTest, GamesOfThisVersionGoOn) {
    const std::string kept = "game/app/tests/saves/Latest.sve";
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile(kept)));
    Start();
    const auto save = SaveMeta::FromFile(kept);
    const auto unreadable = save->ReadSaveData().error;
    EXPECT_FALSE(unreadable) << "Raise `version` in CMakeLists.txt, and ask for it where a class saves something else";
    if (unreadable || save->Version() == VersionsController().Version()) return;
    // Quit saves the game in this version's form, and that file is offered as the new Latest.sve.
    // The failure below comes even when all went well, so the test stays red until the file is
    // replaced.
    Application::Get().Quit();
    const std::string file = testing::TempDir() + "Latest.sve";
    EXPECT_TRUE(ReplaceFile(file, *ReadFile(Saves() + "autosave.sve")));
    ADD_FAILURE() << "This version has no save here yet: " << file << " replaces " << kept;
}

TEST_F(AppTest, GamesOfEarlierVersionsGetTheNewStoriesAndNoOldOneTwice) {
    // Gives null when the city has no entity from that scenario; the scenario itself must exist in
    // the content, for its Id is needed.
    const auto find = [](int city, const char* scenario) {
        const Dimension& its = GameState::Get()->GetDimension(RealmDimension(city));
        return its.GetEntityByBlueprint(Assets::Get().Find<EntityBuilder>(scenario)->Id());
    };
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile("game/app/tests/saves/NewGame.sve")));
    Start();
    EXPECT_TRUE(find(0, "FilmTonight"));
    for (const char* told : {"FilmTonight", "SecondEvening"}) {
        // Not both need be there at this point, so one that is missing is passed over.
        if (Entity* scenario = find(0, told))
            EntityDisableUtility::DisableAndDestroy(*scenario->ExistingMainController());
    }
    // Only a second start shows whether loading adds the told stories again. find is called
    // afresh, since the entities of the first run are gone.
    Application::Get().Quit();
    Start();
    EXPECT_FALSE(find(0, "FilmTonight"));
    EXPECT_FALSE(find(0, "SecondEvening"));

    host.reset();
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(ReplaceFile(Saves() + "autosave.sve", *ReadFile("benchmarks/ThirdMonth.sve")));
    Start();
    EXPECT_TRUE(find(4, "OneCloud"));
    EXPECT_FALSE(find(4, "SaltwindAnswers")) << "it was told before it had an id";
}

}  // namespace
}  // namespace dawn
