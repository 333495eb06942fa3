/*
 * Gives each class of the program that needs one a fixed 16-bit number. The names and numbers
 * stand in a single macro list, and the enum below is made by running a macro over that list, so a
 * new class takes one entry and no second place to keep in step. Collections sorted by alias, such
 * as TypeAliasCollection, take their order from these numbers, not from the names or from the
 * place in the list.
 */
#pragma once

#include "framework/core/TypeAlias.h"

// The numbers of classes. New ones go to the end of their group.
namespace dawn {

// Each entry calls X with a name and a number, so whoever uses the list passes a macro of two
// arguments. The entries have no commas between them; that macro must bring its own separator.
// Every line but the last ends in a backslash with nothing after it, or the list would break off
// there. Notes inside must be block comments, since lines are joined before comments are removed
// and a // would swallow all the entries after it. A new entry takes the next free number of its
// group: after GameInstanceStatus, 45028, comes 45029, which still lies below 45500, where the
// next group starts.
#define TYPE_ALIASES(X)                                                                                               \
    X(None, 0)                                                                                                        \
    /* records of entities, dimensions and the game */                                                                \
    X(Dimension, 1000) X(Entity, 1001) X(EntityId, 1002) X(EntityManager, 1003) X(EntityReference, 1004)              \
    X(EntityPick, 1005) X(ComponentsStructure, 1006) X(SerializationContext, 1007) X(PreDestroy, 1008)                \
    X(ApplicationState, 1009) X(GameState, 1010) X(SimpleTimer, 1011)                                                 \
    /* controllers of the framework */                                                                                \
    X(RxController, 3000) X(DisposableController, 3001) X(VersionsController, 3002) X(GameInstance, 3003)             \
    X(GameCycleController, 3004) X(AllSavesController, 3005) X(SaveController, 3006) X(InAppsController, 3007)        \
    X(EquipmentController, 3008) X(GlobalInAppStatus, 3009) X(GlobalInAppController, 3010)                            \
    /* components of the framework */                                                                                 \
    X(TypeComponent, 5000) X(BlueprintComponent, 5001) X(InitializedComponent, 5002) X(ReferencesComponent, 5003)     \
    X(MultiReferencesComponent, 5004) X(ObjectReferences, 5005) X(InterruptionComponent, 5006)                        \
    X(VersionComponent, 5007) X(SceneObjectLink, 5008) X(DateTimeComponent, 5009) X(DescriptionComponent, 5010)       \
    X(LockComponent, 5011) X(PictureComponent, 5012) X(GameInstanceComponent, 5013) X(GameCycleComponent, 5014)       \
    X(EntitiesComponent, 5015) X(PrefabComponent, 5016) X(SceneObjectLinkComponent, 5017) X(TimeSpanComponent, 5018)  \
    X(AddressableAssetComponent, 5019) X(GameObjectSourceComponent, 5020) X(TutorialStatusComponent, 5021)            \
    X(InAppsStatusComponent, 5022)                                                                                    \
    /* the first controllers of the game */                                                                           \
    X(ProjectController, 10000) X(MoneyController, 10001) X(GlobalCurrencyStatus, 10002) X(Scenario, 10003)           \
    X(Tutorial, 10004) X(AdsController, 10005) X(MasterOfCoins, 10006) X(TestMainController, 10007)                   \
    X(IntradayTimeController, 10008) X(BrainController, 10009)                                                        \
    /* the first records and components of the game */                                                                \
    X(TestComponent, 20000) X(BigNumber, 20001) X(MoneyStatusComponent, 20002) X(GemsStatusComponent, 20003)          \
    X(ScenarioStepsComponent, 20004) X(ScenarioStatusComponent, 20005) X(ScenariosComponent, 20006)                   \
    X(IntradayTime, 20007) X(ManagedTimer, 20008) X(IntradayTimeSettings, 20009) X(IntradayTimeStatus, 20010)         \
    X(GameStartTimeSettings, 20011)                                                                                   \
    /* game modes */                                                                                                  \
    X(BattlerMode, 20950) X(AdventureMode, 20951) X(VirodaMode, 20952) X(EventsMode, 20953)                           \
    /* cards, battles, the city and its modules, survivors, quests, timed events, mini-games */                       \
    X(CharacterCardCollectionController, 21000) X(CharacterCardCollectionSettings, 21001)                             \
    X(CharacterCardCollectionStatus, 21002) X(BattlerController, 21003) X(BattlerSettings, 21004)                     \
    X(BattlerStatus, 21005) X(BattlerAgentController, 21006) X(FightingSettings, 21007) X(MovementSettings, 21008)    \
    X(AdventureController, 21009) X(AdventureSettings, 21010) X(AdventureStatus, 21011) X(VirodaSettings, 21012)      \
    X(VirodaStatus, 21013) X(CenterController, 21014) X(CenterModulesSettings, 21015) X(CenterBehaviour, 21016)       \
    X(GenericModuleController, 21017) X(ConstructionBehaviour, 21018) X(ModuleStatus, 21019)                          \
    X(ModuleInputHandler, 21020) X(ConstructionController, 21021) X(ConstructionControllerSettings, 21022)            \
    X(ModuleConstructionSettings, 21023) X(LocalCurrencyStatus, 21024) X(ResourcesSkinSettings, 21025)                \
    X(ModuleCommonSettings, 21026) X(ModulePropertiesSettings, 21027) X(ProductionModuleController, 21028)            \
    X(ModuleProductionSettings, 21029) X(AgentsController, 21030) X(InitialAgentsStatus, 21031)                       \
    X(AgentSkinSettings, 21032) X(AgentSkinStatus, 21033) X(VirodaAgentController, 21034) X(AgentsSettings, 21035)    \
    X(ScheduleSettings, 21036) X(AgentStatus, 21037) X(LivingModuleController, 21038)                                 \
    X(CanteenModuleController, 21039) X(CanteenStatus, 21040) X(FoodProductionModuleController, 21041)                \
    X(ModuleManagerSettings, 21042) X(QuestsController, 21043) X(QuestsSettings, 21044) X(QuestsStatus, 21045)        \
    X(CenterCommonSettings, 21046) X(CanteenDinnerSettings, 21047) X(MainModuleToggleEnvironmentBehaviour, 21048)     \
    X(MainModuleController, 21049) X(MainModuleSettings, 21050) X(MainModuleStatus, 21051)                            \
    X(SandStormMechanicController, 21052) X(SandStormMechanicSettings, 21053) X(SandStormMechanicStatus, 21054)       \
    X(CenterOfflineController, 21055) X(CenterOfflineSettings, 21056) X(OfflineStatus, 21057) X(CenterStatus, 21058)  \
    X(ModuleProductionStatus, 21059) X(BattlerOfflineController, 21060) X(BattlerOfflineSettings, 21061)              \
    X(ChestMechanicController, 21062) X(ChestsStatus, 21063) X(ModuleManagerActivator, 21064) X(AgentsStatus, 21065)  \
    X(CenterCameraInitialSettings, 21066) X(WatchtowerModuleController, 21067) X(CenterAgentSpeedSettings, 21068)     \
    X(BattlerControllerStatus, 21069) X(ModulePreviewIconSettings, 21070) X(NightMechanicController, 21071)           \
    X(NightMechanicSettings, 21072) X(EventsSettings, 21073) X(EventInstanceComponent, 21074)                         \
    X(EventSettingsComponent, 21075) X(EventStatisticsComponent, 21076) X(EventTimeSettings, 21077)                   \
    X(RanchEventController, 21078) X(InitialCardsStatus, 21079) X(StorehouseModuleController, 21080)                  \
    X(StorehouseSettings, 21081) X(StorehouseStatus, 21082) X(EventCurrencyStatus, 21083)                             \
    X(EventSkillController, 21084) X(EventSkillSettings, 21085) X(EventSkillStatus, 21086) X(QuestID, 21087)          \
    X(EventObjectivesSettings, 21088) X(EventStoreController, 21089) X(EventStoreSettings, 21090)                     \
    X(EventStoreStatus, 21091) X(BulletEventController, 21092) X(EventRouletteController, 21093)                      \
    X(EventRouletteSettings, 21094) X(EventRouletteStatus, 21095) X(RiotController, 21096) X(RiotSettings, 21097)     \
    X(RogueliteEventController, 21098) X(RogueliteEventSettings, 21099) X(RogueliteEventStatus, 21100)                \
    X(RogueliteTechnologyController, 21101) X(RogueliteTechnologiesSettings, 21102)                                   \
    X(RogueliteTechnologiesStatus, 21103) X(RogueliteDifficultySettings, 21104) X(RogueliteDifficultyStatus, 21105)   \
    X(RogueliteMutatorsSettings, 21106) X(RogueliteCardCollectionController, 21107)                                   \
    X(RogueliteStoreEquipmentController, 21108) X(RogueliteStoreEquipmentSettings, 21109)                             \
    X(RogueliteStoreEquipmentStatus, 21110) X(ArenaStoreController, 21111) X(ArenaStoreSettings, 21112)               \
    X(ArenaStoreStatus, 21113) X(RewardSummary, 21114) X(JokerCardController, 21115) X(JokerCardSettings, 21116)      \
    X(AdventureControllerStatus, 21117) X(CenterTemporaryEffectsController, 21118)                                    \
    X(CenterTemporaryEffectsStatus, 21119) X(VirodaSkillEffectBehaviour, 21120) X(GamblingModuleController, 21121)    \
    X(BattlerSandboxSettings, 21122) X(CenterTravelTruckController, 21123) X(CenterTravelTruckSettings, 21124)        \
    X(CenterTravelTruckStatus, 21125) X(CenterClickablesController, 21126) X(CenterClickablesSettings, 21127)         \
    X(CenterClickablesStatus, 21128) X(CenterWallDefenceController, 21129) X(CenterFtueEventController, 21130)        \
    X(CenterFtueEventSettings, 21131) X(CenterFtueEventStatus, 21132) X(CenterWallDefenceSettings, 21133)             \
    X(GemsFirstPurchaseController, 21134) X(GemsFirstPurchaseStatus, 21135) X(CenterRoadChaseController, 21136)       \
    X(CenterRoadChaseSettings, 21137) X(RoadChaseService, 21138) X(RoadChaseStatus, 21139)                            \
    X(WallDefenceService, 21140) X(WallDefenceStatus, 21141) X(WallDefenceSettings, 21142)                            \
    X(RacingEventController, 21143) X(RacingEventSettings, 21144) X(RacingEventStatus, 21145)                         \
    X(RacingEventInstanceData, 21146) X(RogueliteSkillStore, 21147) X(RogueliteSkillStoreSettings, 21148)             \
    X(RogueliteSkillStoreStatus, 21149) X(GameTimeComponent, 21150) X(ServerUserController, 21151)                    \
    X(ServerUserSettings, 21152) X(ServerUserStatus, 21153) X(MergeLeaderboardController, 21154)                      \
    X(MergeLeaderboardSettings, 21155) X(MergeLeaderboardStatus, 21156)                                               \
    /* offers, ads, time skips, leaderboards, the personal account */                                                 \
    X(MinionCommonSettings, 25000) X(InProcessCardIDsSettings, 25001) X(ResourceCoefSettings, 25002)                  \
    X(ChestSettings, 25003) X(TimerUpdatingOffersSetting, 25004) X(TimerUpdatingOffersController, 25005)              \
    X(TimerUpdatingOffersStatus, 25006) X(AdsStatusComponent, 25007) X(AdsChestSettings, 25008)                       \
    X(AdsOfferController, 25009) X(AdsOffersSettings, 25010) X(LimitedOffersSettings, 25011)                          \
    X(LimitedOffersStatus, 25012) X(TimeSkipController, 25013) X(TimeSkipStatus, 25014) X(TimeSkipSettings, 25015)    \
    X(EventBlackjackController, 25016) X(EventBlackjackSettings, 25017) X(EventBlackjackStatus, 25018)                \
    X(LeaderboardController, 25019) X(LeaderboardSettings, 25020) X(LeaderboardStatus, 25021)                         \
    X(PersonalAccountController, 25022) X(PersonalAccountSettings, 25023) X(PersonalAccountStatus, 25024)             \
    X(DiscordOfferStatus, 25025) X(RogueliteCardsSettings, 25026) X(RogueliteCardsStatus, 25027)                      \
    X(RogueliteMagnetFishingController, 25028) X(RogueliteMagnetFishingSettings, 25029)                               \
    /* production, hospital, subscriptions, surveys, water and oil, drifters, raids, inventory, totems */             \
    X(ProductionController, 30000) X(AudioClipSourceComponent, 30001) X(HospitalModuleController, 30002)              \
    X(HospitalSettings, 30003) X(HeatstrokeStatusComponent, 30004) X(AgentHeatstrokeController, 30005)                \
    X(GemsSubscriptionStatusComponent, 30006) X(PremiumSubscriptionService, 30007)                                    \
    X(PremiumSubscriptionComponent, 30008) X(ModuleFacilitiesSettings, 30009) X(BalanceModifierSettings, 30010)       \
    X(EndlessQuestListStatus, 30011) X(QuestListStatus, 30012) X(EverQuestSettings, 30013) X(EverQuest, 30014)        \
    X(EverQuestStatusComponent, 30015) X(ModuleSkinService, 30016) X(ModuleSkinSettings, 30017)                       \
    X(ModuleSkinStatus, 30018) X(ModuleSkinMechanicSettings, 30019) X(SurveyService, 30020)                           \
    X(SurveySettingsComponent, 30021) X(SurveyStatusComponent, 30022) X(ModuleNameSettings, 30023)                    \
    X(RepeatedOffersStatus, 30024) X(CumulativeAdsController, 30025) X(CumulativeAdsSettings, 30026)                  \
    X(CumulativeAdsStatus, 30027) X(WaterModuleController, 30028) X(HydrationSettingsComponent, 30029)                \
    X(HydrationStatusComponent, 30030) X(AgentHydrationController, 30031) X(HydrationMechanicStatus, 30032)           \
    X(DrifterMechanicSettings, 30033) X(DrifterCenterSettings, 30034) X(DrifterMechanic, 30035)                       \
    X(DrifterStatusComponent, 30036) X(DrifterCenterMechanic, 30037) X(DrifterMechanicStatus, 30038)                  \
    X(SuppliesSettings, 30039) X(WaterSuppliesStatus, 30040) X(SuppliesController, 30041)                             \
    X(OilModuleController, 30042) X(OilSuppliesStatus, 30043) X(RaidMechanic, 30044) X(RaidMechanicSettings, 30045)   \
    X(RaidInstanceData, 30046) X(RaidEnemyArmy, 30047) X(RaidPlayerArmy, 30048) X(RaidMechanicStatus, 30049)          \
    X(SackEntry, 30050) X(ReturnedTroops, 30051) X(TroopsProductionSettings, 30052) X(TroopsProduction, 30053)        \
    X(TroopsProductionStatus, 30054) X(InventoryService, 30055) X(InventorySettings, 30056) X(TotemsMechanic, 30057)  \
    X(TotemsSettingsComponent, 30058) X(TotemsStatusComponent, 30059) X(TotemsModuleController, 30060)                \
    X(TotemsModuleStatusComponent, 30061) X(TotemsModuleSettingsComponent, 30062) X(TotemData, 30063)                 \
    /* alchemy, merge-two, periodic quests, gambling, the battle pass */                                              \
    X(AlchemyService, 35000) X(AlchemySettings, 35001) X(AlchemyStatus, 35002) X(MergeTwoService, 35003)              \
    X(MergeTwoSettings, 35004) X(MergeTwoLevel, 35005) X(MergeTwoTile, 35006) X(MergeTwoElement, 35007)               \
    X(MergeTwoContainer, 35008) X(MergeTwoStatus, 35009) X(MergeTwoStorage, 35010) X(MergeTwoStore, 35011)            \
    X(DailyQuestsService, 35012) X(PeriodicQuestsSettings, 35013) X(DailyQuestsStatus, 35014)                         \
    X(EventGamblingSettings, 35015) X(EventGamblingStatus, 35016) X(EventGamblingService, 35017)                      \
    X(SkinableEventService, 35018) X(SkinableEventSettings, 35019) X(SkinableEventStatus, 35020)                      \
    X(BattlePassService, 35021) X(BattlePassSettings, 35022) X(BattlePassStatus, 35023)                               \
    X(MergeTwoSpawnerWithTimer, 35024) X(MergeTwoBubbleElement, 35025) X(WeeklyQuestsService, 35026)                  \
    X(WeeklyQuestsStatus, 35027) X(PeriodicQuestsOfflineController, 35028) X(OneTimeSubscriptionService, 35029)       \
    X(OneTimeSubscriptionStatus, 35030) X(OneTimeSubscriptionSettings, 35031) X(CommonAgentController, 35032)         \
    X(CommonAgentActivator, 35033)                                                                                    \
    /* the stash, notifications, the mini inventory, chains of offers, the gems bonus */                              \
    X(StashVirodaController, 40000) X(StashVirodaStatus, 40001) X(StashVirodaSettings, 40002)                         \
    X(LocalNotificationsController, 40003) X(LocalNotificationsStatus, 40004) X(LocalNotificationsSettings, 40005)    \
    X(MiniInventoryController, 40006) X(MiniInventorySettings, 40007) X(MiniInventoryStatus, 40008)                   \
    X(FirstEventController, 40009) X(EventTriggerSettings, 40010) X(EventScenariosSettings, 40011)                    \
    X(ChainOfOffersController, 40012) X(ChainOfOffersSettings, 40013) X(ChainOfOffersStatus, 40014)                   \
    X(GemsBonusOfferController, 40015) X(GemsBonusOfferSettings, 40016) X(GemsBonusOfferStatus, 40017)                \
    /* the roguelite's end, clans, the tycoon tutorial, narrative modules, the game instance */                       \
    X(RogueliteFinalRewardController, 45000) X(RogueliteFinalRewardStatus, 45001)                                     \
    X(RogueliteGamblingController, 45002) X(RogueliteGamblingSettings, 45003) X(CarouselOffersSettings, 45004)        \
    X(ClanController, 45005) X(ClanSettings, 45006) X(ClanStatus, 45007) X(ClanEventsController, 45008)               \
    X(ClanEventsStatus, 45009) X(MergeTwoClanEvent, 45010) X(ClanEventsSettings, 45011) X(GemsClanEvent, 45012)       \
    X(GamblingClanEvent, 45013) X(VirodaTutorialController, 45014) X(VirodaTutorialStatus, 45015)                     \
    X(ClanChatController, 45016) X(ClanChatSettings, 45017) X(ClanChatStatus, 45018)                                  \
    X(NarrativeModuleController, 45019) X(NarrativeSettings, 45020) X(NarrativeStatus, 45021)                         \
    X(NarrativeConstructionBehaviour, 45022) X(HappyController, 45023) X(HappySettings, 45024)                        \
    X(ConsumablesClanEvent, 45025) X(ClashRaidsClanEvent, 45026) X(GameInstanceSettings, 45027)                       \
    X(GameInstanceStatus, 45028)                                                                                      \
    /* rolls, the store, clan support and raids, the seven-day event */                                               \
    X(RollsStatus, 45500) X(RollsMechanicController, 45501) X(StoreService, 45502) X(ClanSupportSettings, 45503)      \
    X(ClanSupportController, 45504) X(ClanSupportStatus, 45505) X(RaidClanEvent, 45506) X(ClanRaidController, 45507)  \
    X(ClanRaidEventStatus, 45508) X(Event7DSettings, 45509) X(Event7DStatus, 45510) X(Event7DService, 45511)          \
    X(Unsorted, 50000)                                                                                                \
    X(NoneMax, 65535)
// The underlying type bounds the numbers to 0 through 65535, and NoneMax takes the last of them; a
// greater one does not compile. A name used twice does not compile either, but a number used twice
// does: the two names would then be equal, and a collection searched by alias could not tell them
// apart. Aliases compare by number, so MoneyController, 10001, sorts before BigNumber, 20001.
// Changing a number therefore changes that order, and a number stored earlier would no longer mean
// the same class.
enum class TypeAlias : uint16_t { TYPE_ALIASES(DAWN_ENUM_VALUE) };

}  // namespace dawn
