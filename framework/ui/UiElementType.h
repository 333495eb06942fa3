#pragma once

#include "engine/base/Enums.h"

namespace dawn {

// Every screen and popup of the game. Quests, tutorials and settings name them. `All` is for hiding.
#define UI_ELEMENT_TYPES(X) \
    X(Unknown, 0) X(GameView, 1) X(WelcomeBack, 2) X(TechMessageScreen, 3) X(DebugConfirmation, 4) X(Tutorial, 5)   \
    X(Store, 6) X(Rate, 7) X(QuitGame, 8) X(Settings, 9) X(MessageBox, 10) X(CardCollection, 11) X(CardInfo, 12)    \
    X(BattlerView, 13) X(BattlerVictory, 14) X(BattlerDefeat, 15) X(AdventureView, 16) X(UnitRewardSelector, 17)    \
    X(ModuleScreen_NotBuilt, 18) X(ModuleScreen_Built, 19) X(ConstructionList, 20) X(Quests, 21)                    \
    X(MainModule_Built, 22) X(CenterCompleted, 23) X(MapScreen, 24) X(CenterManagement, 25)                         \
    X(BattlerOfflineScreen, 26) X(Dialogue, 27) X(TutorialMessageScreen, 28) X(StatInfo, 29) X(StatInfoPopup, 30)   \
    X(Storehouse, 31) X(EventSkills, 32) X(EventInfo, 33) X(EventProgressPopup, 34) X(StoreCurrencyPopup, 35)       \
    X(EventRouletteScreen, 36) X(Riot, 37) X(EventStatInfo, 38) X(TravelTruckScreen, 39)                            \
    X(RogueliteTechnologies, 40) X(WallDefenceScreen, 41) X(RogueliteResourceInfo, 42) X(ArenaStoreScreen, 43)      \
    X(AdventureRewardsPopup, 44) X(JokerExchangePopup, 45) X(ConfirmationScreen, 46) X(BattleMapScreen, 47)         \
    X(GameTabs, 48) X(EventX2OfferPopup, 49) X(IntroScreen, 50) X(RogueliteMapScreen, 51)                           \
    X(RogueliteDifficultyPopup, 52) X(RogueliteMutatorsInfo, 53) X(FTUEEventScreen, 54) X(ProductionChain, 55)      \
    X(RoadChaseScreen, 56) X(WallDefenceStarterScreen, 57) X(RacingEventStartScreen, 58) X(RacingEventScreen, 59)   \
    X(RacingEventFinishScreen, 60) X(BarScreen, 61) X(RaidTroopsScreen, 62) X(RaidsScreen, 63)                      \
    X(SpeedUpConstructionPopup, 64) X(RogueliteFinalRewardPopup, 65) X(MergeLeaderboardScreen, 66)                  \
    X(NoInternetPopup, 67) X(MergeLeaderboardRewardPopup, 68) X(DialogueLetterIvy, 69) X(Production, 1000)          \
    X(Schedule, 1001) X(MainModule_Upgrade, 1002) X(EverQuest, 1003) X(ModuleSkinScreen, 1004)                      \
    X(GenericPopup, 1005) X(SurveyScreen, 1006) X(OfferCarousel, 1007) X(DrifterPopup, 1008) X(DrifterScreen, 1009) \
    X(InventoryScreen, 1010) X(ChestOpenScreen, 10000) X(ConsentPopup, 10001) X(TimeSkipPopup, 10002)               \
    X(InAppOfferPopup, 10003) X(EventBlackjackScreen, 10004) X(PersonalAccountPopup, 10005)                         \
    X(EventGamblingScreen, 10006) X(TimeSkipPreviewPopup, 10007) X(StashVirodaPopup, 11000)                         \
    X(MiniInventoryPopup, 11001) X(ChainOfOffersPopup, 11002) X(GemsBonusOfferPopup, 11003)                         \
    X(MiniInventoryCardLevelPopup, 11004) X(TotemModulePopup, 11005) X(AlchemyScreen, 15000)                        \
    X(MergeTwoScreen, 15001) X(DailyQuestsScreen, 15002) X(RogueliteMilestonesScreen, 15003)                        \
    X(TotemsEvolveScreen, 15004) X(ChestDropRateScreen, 15005) X(SkinableEventScreen, 15006)                        \
    X(OneTimeSubscriptionScreen, 15007) X(EventHubScreen, 16000) X(EventLeaderboardPopup, 16001)                    \
    X(EventMilestonesPopup, 16002) X(SearchClansScreen, 16003) X(ClanInfoScreen, 16004) X(ClanMembersScreen, 16005) \
    X(MyClanSettings, 16006) X(ClanNotificationPopup, 16007) X(ClanSupportScreen, 16008)                            \
    X(ClanRaidEventScreen, 16009) X(RogueliteEventSkillsScreen, 17000) X(NewHeroStatePanel, 17001)                  \
    X(WelcomeClansScreen, 17002) X(CreateOrChangeClanScreen, 17003) X(StylizableConfirmationScreen, 17004)          \
    X(MyClanInfoScreen, 17005) X(ClanEventRewardsPopup, 17006) X(ClansLeaderboardScreen, 17007)                     \
    X(ClanChatScreen, 17008) X(MembersLeaderboardScreen, 17009) X(NarrativeModule_Upgrade, 17010)                   \
    X(RateFeedback, 17011) X(HowToPopup, 18000) X(Event7dScreen, 18001) X(All, 1000000)
NAMED_ENUM(UiElementType, int32_t, UI_ELEMENT_TYPES)

}  // namespace dawn
