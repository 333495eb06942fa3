#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "framework/scenarios/Dialogue.h"
#include "framework/scenarios/ScenarioData.h"
#include "framework/time/Timers.h"
#include "game/analytics/AnalyticsMessages.h"
#include "game/analytics/ReportMessages.h"
#include "game/rewards/RewardInfo.h"

// Travelling traders. Each comes to a city now and then, offers something, and gets to know the player with each
// exchange. DrifterCenter.h decides who comes when, DrifterExchanges.h what he offers.
namespace dawn {

class DrifterController;
class DrifterExchange;
class Types;

// Content names the others beside what they trade. Saves hold the numbers.
#define KNOWN_DRIFTERS(X) \
    X(None, 0) X(Archeologist, 1) X(PirateChick, 20) X(Clown, 40) \
    X(ArcheologistC1, 100) /* as she is when they first meet */
OPEN_ENUM(DrifterId, int32_t, KNOWN_DRIFTERS)

#define DRIFTER_CENTER_STATUSES(X) X(NotPresent, 0) X(Arriving, 1) X(Present, 2) X(Leaving, 3)
NAMED_ENUM(DrifterCenterStatus, int32_t, DRIFTER_CENTER_STATUSES)

// ---- what designers set ----

// What it takes to be a better friend, and what that brings.
struct DrifterLevelUpData {
    int exchangesForUp = 1;
    std::optional<RewardInfo> rewardForUp;
    Handle<const Dialogue> talkAfterLevelUp;
    void Describe(Fields& fields);
};

class DrifterExchangeSettings : public Asset {
public:
    bool hasRelationship = true;
    // The last one is the highest: it leads nowhere.
    std::vector<DrifterLevelUpData> levels;

    virtual std::shared_ptr<DrifterExchange> CreateExchange(DrifterController& drifter) const = 0;
    // Gives none from the highest level on.
    const DrifterLevelUpData* LevelUpData(int levelIndex) const;
    // The level by which prices are looked up, from 1 on.
    int PriceLevel(int levelIndex) const;
    void Describe(Fields& fields) override;
};

// How likely somebody comes, by the state of the city.
class DrifterWeight : public Asset {
public:
    virtual int GetWeight(int centerWeight) const = 0;
};

class DrifterConfig : public Asset {
public:
    DrifterId id = DrifterId::None;
    LocalizableText drifterName, description;
    SpriteSource picture;
    Handle<const DrifterExchangeSettings> exchangeSettings;
    Handle<const DrifterWeight> drifterWeight;  // counts instead of what the city says
    float adsChance = 0.2f;  // how likely he lets the player double what he gives, for watching a video
    std::optional<AuxiliaryTutorialType> unlockTutorial;  // before that he doesn't come for the first time
    // The first time he is met, this scenario of that type comes before trade.
    AssetId tutorial;
    AuxiliaryTutorialType tutorialType = AuxiliaryTutorialType::None;
    std::vector<LocalizableText> greetings;

    std::string RandomGreetings() const;
    void Describe(Fields& fields) override;
};

// Pictures and words for what all drifters may give.
struct DriftersUiConfig {
    SpriteSource waterTillCapSprite, oilTillCapSprite;
    LocalizableText waterTillCapText, oilTillCapText, foodForRides, exchangerRewardsTitle, exchangerRewardsTitle2;
    Handle<const ResourceSkin> randomProductionResource;
    void Describe(Fields& fields);
};

struct DrifterMechanicSettings : SettingsComponent {
    std::vector<Handle<DrifterConfig>> drifters;
    DriftersUiConfig uiConfig;
    std::vector<DrifterId> displayedDrifters{DrifterId::Archeologist, DrifterId::PirateChick, DrifterId::Clown};
    void Describe(Fields& fields) override;
};

// ---- what is saved ----

struct DrifterRelationshipEntry {
    DrifterId id = DrifterId::None;
    int level = 0, exchangesCompleted = 0;
    bool everAppeared = false;
    void Save(SaveStream& s);
};
struct DrifterMechanicStatus : Component {
    std::vector<DrifterRelationshipEntry> relationships;
    DrifterRelationshipEntry& GetRelationship(DrifterId id);
    void Save(SaveStream& s) override { s(relationships); }
};
// Nobody reads it any more; saves have it.
struct DrifterStatusComponent : Component {
    struct DrifterStatus {
        DrifterId id = DrifterId::None;
        int level = 0;
        void Save(SaveStream& s) { s(id, level); }
    };
    std::vector<DrifterStatus> drifters;
    void Save(SaveStream& s) override { s(drifters); }
};

// ---- messages ----

struct DrifterStatusMessage {
    DrifterController* drifter;
    DrifterCenterStatus status;
};
struct DrifterExchangeMessage {
    DrifterController* Drifter;
    std::shared_ptr<IReward> ExchangeReward, RelationshipReward;  // the second only when they got closer
};
// Tells analytics what became of a visit.
struct DrifterInteractionAnalyticsMessage : AnalyticsEvent, IGameReportMessage {
    DrifterInteractionAnalyticsMessage(DrifterId id, int levelBefore, bool isExchanged, bool isLevelUp);
    std::string ReportId() const override { return Id(); }
    std::string ReportContext() const override { return context; }

private:
    const std::string context;
};

// ---- one drifter ----

// How well a drifter knows the player, in all cities.
class DrifterRelationship {
public:
    DrifterRelationship(DrifterController& drifter, DrifterMechanicStatus& status);

    // Whether the drifter gets to know players at all.
    bool IsAvailable() const;
    int CurrentLevelIndex() const { return IsAvailable() ? Entry().level : -1; }
    int CurrentLevel() const { return CurrentLevelIndex() + 1; }
    int ExchangesCompleted() const { return Entry().exchangesCompleted; }
    bool IsFinalLevel() const { return !Next(); }
    int ExchangesRequired() const { return Next() ? Next()->exchangesForUp : 0; }
    std::shared_ptr<IRewardInfo> RewardForUp() const;

    // Counts one more exchange. Gives what a new level has brought, if anything.
    std::shared_ptr<IReward> IncreaseExchanges();

private:
    DrifterRelationshipEntry& Entry() const;
    const DrifterLevelUpData* Next() const;

    DrifterController& drifter;
    DrifterMechanicStatus& status;
};

class DrifterController : public Mortal {
public:
    DrifterController(const DrifterConfig& config, DrifterMechanicStatus& status);
    ~DrifterController() override;

    const DrifterConfig& Config() const { return config; }
    DrifterId Id() const { return config.id; }
    DrifterExchange& Exchange() { return *exchange; }
    const std::shared_ptr<DrifterExchange>& SharedExchange() const { return exchange; }
    DrifterRelationship& Relationship() { return relationship; }
    bool EverAppeared() const { return status.GetRelationship(Id()).everAppeared; }
    // Whether he offers, this time, to double the reward for a video.
    bool AdsAvailable() const { return adsAvailable; }

    DrifterCenterStatus Status() const { return centerStatus; }
    bool IsReadyForExchange() const { return centerStatus == DrifterCenterStatus::Present; }
    // Works out what he would offer now. True when there is nothing: then he stays away.
    bool IsForbiddenToAppear();
    int Weight(int centerWeight) const;

    // ---- a visit ----

    void AppearInCenter(int stayTime);
    // Begins to talk with the player, who wants to.
    void StartInteraction();
    // He does not leave while this is locked, whatever the time.
    void SetInteractionLock(bool isLocked);
    void StartDialogue(Handle<const Dialogue> dialogue);
    void OnExchangeCompleted();
    void OnCenterUnload();

private:
    void SetStatus(DrifterCenterStatus next);
    void Leave();
    void LeaveUnlessLocked();

    const DrifterConfig& config;
    DrifterMechanicStatus& status;
    DrifterRelationship relationship;
    std::shared_ptr<DrifterExchange> exchange;
    DrifterCenterStatus centerStatus = DrifterCenterStatus::NotPresent;
    bool adsAvailable = false, isInteractionLock = false, isDialogueLock = false;
    int levelAtArrival = 0;
    bool isExchanged = false;
    Lifetime visit, staying;
};

// All drifters whom the account may meet.
class DrifterMechanic : public EntityController {
public:
    static Found<DrifterMechanic> Get() { return ServicesRegistry::Get<DrifterMechanic>(); }
    void SetEntity(Entity& e) override;

    // Raises an error for a stranger.
    DrifterController& GetDrifter(DrifterId id) const;
    // The drifters whom players are told about, in the order of the settings.
    std::vector<Handle<DrifterController>> DisplayedDrifters() const;
    const DriftersUiConfig& UiConfig() const { return settings->uiConfig; }

private:
    const DrifterMechanicSettings* settings = nullptr;
    std::vector<std::shared_ptr<DrifterController>> drifters;
};

void RegisterDrifters(Types& types);

}  // namespace dawn
