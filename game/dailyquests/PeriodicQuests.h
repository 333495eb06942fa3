#pragma once

#include "framework/time/TimeSystem.h"
#include "game/city/CenterOfflineController.h"
#include "game/dailyquests/QuestRewards.h"
#include "game/quests/QuestSystem.h"
#include "game/resources/Season.h"

// Quests of the day and of the week. They are drawn from a list, and drawn anew at midnight and on Mondays by the
// server's time. What the player has earned by then is his.
namespace dawn {

class PeriodicQuestsList : public Asset {
public:
    int maxActiveQuests = 0;
    std::vector<Handle<const QuestInfo>> quests;  // those that belong to a city are left out
    std::string Mistake() const override;
    void Describe(Fields& fields) override;
};

// What there is to do, and to get, in each season.
class PeriodicQuestsConfig : public Asset {
public:
    struct QuestsConfig {
        Handle<const PeriodicQuestsList> commonQuestsList, specialQuestsList;
        Handle<const PeriodicQuestsRewardsConfig> rewards;
        void Describe(Fields& fields);
    };
    struct QuestsEntry {
        SkinableEventType eventType = SkinableEventType::None;
        QuestsConfig questsConfig;
        void Describe(Fields& fields);
    };
    QuestsConfig defaultNonEventQuests, defaultEventQuests;
    std::vector<QuestsEntry> overrides;

    const QuestsConfig& Current() const { return For(ISeason::Current()); }
    const QuestsConfig& For(SkinableEventType type) const;
    void Describe(Fields& fields) override;
};

struct PeriodicQuestsSettings : SettingsComponent {
    Handle<const PeriodicQuestsConfig> dailyQuestsConfig, weeklyQuestsConfig;
    void Describe(Fields& fields) override;
};

class PeriodicQuestsStatus : public QuestsStatus, public IPeriodicQuestsStatus, public ICurrencySubProvider {
public:
    CurrencyData coins;

    virtual Currency CoinCurrency() const = 0;
    bool GetReward(int index) const override { return rewards.GetOr(index, false); }
    void SetReward(int index, bool isClaimed) override { rewards.Set(index, isClaimed); }
    void ResetRewards();
    bool Get(Currency id, ICurrencyData*& data) override;
    void Save(SaveStream& s) override;

private:
    OrderedMap<int, bool> rewards;  // by number of the box, whether it was opened
};
struct DailyQuestsStatus : PeriodicQuestsStatus {
    Currency CoinCurrency() const override { return Currency::DailyQuestsCoin; }
};
struct WeeklyQuestsStatus : PeriodicQuestsStatus {
    Currency CoinCurrency() const override { return Currency::WeeklyQuestsCoin; }
};

// Keeps when the player was last here. The services of one entity share it.
class PeriodicQuestsOfflineController : public BaseOfflineController {
public:
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;
    DateTime LastSeen() const { return lastSeen->dateTime; }
    float OfflineLimit() const override { throw NotImplemented("quests are not done while the player is away"); }

private:
    Lifetime saving;
};

// The quests drawn from one list.
class PeriodicQuestSource : public IQuestParent {
public:
    PeriodicQuestSource(PeriodicQuestsStatus& status, std::string parentId, IQuestClaimer& claimer)
        : status(status), parentId(std::move(parentId)), claimer(claimer) {}

    // Takes up the quests that were drawn before from that list. Others will come from it, too.
    void Load(const PeriodicQuestsList* from);
    // Draws quests if it has none, of those that can be done in the time that is left. It leaves out what the others
    // ask for already.
    void Draw(const Quests& others, TimeSpan timeLeft);
    void Unload();

    const Quests& ActiveQuests() const { return quests; }
    int Total() const { return static_cast<int>(quests.size()); }
    int Completed() const override { return Count(QuestState::RewardTaken); }
    int AwaitingForClaim() const override { return Count(QuestState::AwaitingForClaim); }
    std::string ParentId() const override { return parentId; }
    void OnQuestStateChanged(Quest&) override {}

private:
    Quests MakeAll();
    void Begin(const Quests& chosen);
    int Count(QuestState state) const;

    const PeriodicQuestsList* list = nullptr;
    PeriodicQuestsStatus& status;
    const std::string parentId;
    IQuestClaimer& claimer;
    Quests quests;
};

class PeriodicQuestsService : public EntityController, public IQuestClaimer, public IPeriodicQuestsService {
public:
    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;

    Currency QuestCurrency() const override { return status->CoinCurrency(); }
    const PeriodicQuestsRewards& Rewards() const override { return rewards; }
    const Quests& CurrentQuests() const { return common->ActiveQuests(); }
    const Quests& SpecialQuests() const { return special->ActiveQuests(); }
    // The quests of both lists, the special ones first.
    Quests All() const;
    // Tells when other quests were drawn.
    Stream<Unit> OnQuestsChanged() const { return changed.Stream(); }

    int AwaitingForClaim() const { return common ? common->AwaitingForClaim() + special->AwaitingForClaim() : 0; }
    int Completed() const { return common ? common->Completed() + special->Completed() : 0; }
    bool AllCompleted() const { return Completed() == static_cast<int>(All().size()); }
    // How many boxes can be opened now.
    const Property<int>& UnclaimedRewards() const { return unclaimedRewards; }
    std::shared_ptr<const ITimer> TimerUntilReset() const { return timer; }
    const PeriodicQuestsOfflineController& OfflineController() const { return *offline; }

    void Claim(Quest& quest, SceneObject* sender) override;
    // Begins another day, or week, with other quests. Developers do so at any time.
    void ResetQuests();

protected:
    virtual const PeriodicQuestsConfig* ConfigOf(const PeriodicQuestsSettings& settings) const = 0;
    virtual PeriodicQuestsStatus& StatusOf(Entity& e) const = 0;
    virtual std::string ParentId() const = 0;
    // When the period began in which that moment lies.
    virtual DateTime PeriodOf(DateTime moment) const = 0;
    // How long it takes until the next period begins.
    virtual TimeSpan GetResetTime() const = 0;
    virtual std::shared_ptr<PeriodicQuestsRewardsModel> CreateRewardModel(const PeriodicQuestsReward& config,
                                                                          int index) const = 0;
    virtual void RegisterService(Lifetime& life) = 0;

    PeriodicQuestsStatus* status = nullptr;

private:
    void Activate();
    void EndPeriod();
    void SetupQuests();
    void Draw();
    void PayWhatWasEarned();
    void CountUnclaimed();

    PeriodicQuestsOfflineController* offline = nullptr;
    const PeriodicQuestsConfig* config = nullptr;
    std::unique_ptr<PeriodicQuestSource> common, special;
    PeriodicQuestsRewards rewards;
    Property<int> unclaimedRewards{0};
    Subject<Unit> changed;
    std::shared_ptr<SimpleTimer> timer;
    Lifetime active, waiting;
};

class DailyQuestsService : public PeriodicQuestsService {
protected:
    const PeriodicQuestsConfig* ConfigOf(const PeriodicQuestsSettings& settings) const override {
        return settings.dailyQuestsConfig.Get();
    }
    PeriodicQuestsStatus& StatusOf(Entity& e) const override { return e.GetOrAddComponent<DailyQuestsStatus>(); }
    std::string ParentId() const override { return "daily_quests"; }
    DateTime PeriodOf(DateTime moment) const override { return moment.Date(); }
    TimeSpan GetResetTime() const override;
    std::shared_ptr<PeriodicQuestsRewardsModel> CreateRewardModel(const PeriodicQuestsReward& reward,
                                                                  int index) const override;
    void RegisterService(Lifetime& life) override { ServicesRegistry::Register(life, *this); }
};

class WeeklyQuestsService : public PeriodicQuestsService {
protected:
    const PeriodicQuestsConfig* ConfigOf(const PeriodicQuestsSettings& settings) const override {
        return settings.weeklyQuestsConfig.Get();
    }
    PeriodicQuestsStatus& StatusOf(Entity& e) const override { return e.GetOrAddComponent<WeeklyQuestsStatus>(); }
    std::string ParentId() const override { return "weekly_quests"; }
    // A week begins on its Monday.
    DateTime PeriodOf(DateTime moment) const override {
        return moment.Date() - TimeSpan((moment.DayOfWeek() + 6) % 7, 0, 0, 0);
    }
    TimeSpan GetResetTime() const override;
    std::shared_ptr<PeriodicQuestsRewardsModel> CreateRewardModel(const PeriodicQuestsReward& reward,
                                                                  int index) const override;
    void RegisterService(Lifetime& life) override { ServicesRegistry::Register(life, *this); }
};

// ---- for those who are asked about both ----

std::vector<PeriodicQuestsService*> AllPeriodicQuests();

// On how many days the player can come within that time, with today.
inline int DaysWithin(TimeSpan time) { return static_cast<int>(std::ceil(time.TotalDays())); }

// This was removed long ago, but old saves still have it.
struct EverQuestStatusComponent : Component {
    void Save(SaveStream& s) override;
};
class EverQuest : public MainController {};

}  // namespace dawn
