#pragma once

#include "framework/core/ServicesRegistry.h"
#include "framework/entities/EntityController.h"
#include "game/resources/CurrencyProviders.h"
#include "game/resources/Season.h"
#include "game/rewards/RewardInfo.h"

// The season's board: a ring of rewards, of which each play wins one. Some of them pay for the main rewards beside it,
// one after the other. When all are won, there is a new board.
namespace dawn {

class GamblingSlotsConfig : public Asset {
public:
    struct SlotConfig {
        float spawnWeight = 1;
        RewardInfo rewardInfo;
        bool replaceIfCompleted = false;  // it has another reward, see SlotModel::ToggleReward
        RewardInfo replaceRewardInfo;
        void Describe(Fields& fields);
    };
    struct TierConfig {
        int least = 0, most = 0;  // places on the board
        std::vector<SlotConfig> slots;
        void Describe(Fields& fields);
    };
    std::vector<TierConfig> tiers;
    void Describe(Fields& fields) override { FIELD(tiers, AtLeast(1)); }
};
using SlotConfig = GamblingSlotsConfig::SlotConfig;

class GamblingConfig : public Asset {
public:
    static constexpr int MaxRouletteSize = 16;
    struct RewardConfig {
        int cost = 0;
        RewardInfo rewardInfo;
        void Describe(Fields& fields);
    };

    int rouletteSize = MaxRouletteSize;
    Handle<const GamblingSlotsConfig> slotsConfig;
    std::vector<RewardConfig> rewards;  // the last one can be won again and again
    SingleCurrencyInstance rerollCost;
    int initialTokensCount = 0, tokensPerPlay = 1;

    // A slot's place among all of them, which saves hold. None for a place that there isn't.
    uint16_t GetID(const SlotConfig& slot) const;
    const SlotConfig* GetSlotConfig(uint16_t id) const;
    int GetTier(const SlotConfig& slot) const;  // counted from 1
    void Describe(Fields& fields) override;

protected:
    void OnLoaded() override;
};

// Holds the boards by the season's theme. The theme itself names the one that is played.
struct EventGamblingSettings : SettingsComponent {
    OrderedMap<SkinableEventType, Handle<const GamblingConfig>> entries;

    // Gives none for a theme that has no board.
    const GamblingConfig* GetConfig(SkinableEventType type = ISeason::Current()) const {
        return entries.GetOr(type, {}).Get();
    }
    void Describe(Fields& fields) override { FIELDS(entries); }
};

class EventGamblingStatus : public Component, public ICurrencySubProvider {
public:
    struct Slot {
        uint16_t id = 0;
        bool isClaimed = false;
        void Save(SaveStream& s) { s(id, isClaimed); }
    };
    CurrencyData tokens, resource;
    uint16_t rewardIndex = 0;                           // how many main rewards were claimed
    int chestIndex = 0, spinIndex = 0, resetIndex = 0;  // these count main rewards, plays and paid new boards
    std::vector<Slot> slots;
    int owed = 0;  // the place that was won and has not been shown yet, from 1; 0 for none

    void ResetToDefault(int tokenCount);
    bool Get(Currency id, ICurrencyData*& data) override;
    void Save(SaveStream& s) override;
};

class GamblingModel;

// One place of the board.
class SlotModel : public Object, public std::enable_shared_from_this<SlotModel> {
public:
    SlotModel(GamblingModel& board, const SlotConfig& config, size_t index, bool isClaimed);

    const Property<bool>& Claimed() const { return claimed; }
    const dawn::RewardInfo& RewardInfo() const { return isReplaced ? config.replaceRewardInfo : config.rewardInfo; }
    // Tells at once, and whenever the place has another reward.
    Stream<Unit> OnRewardInfo() const { return isReplaced.Stream().AsUnit(); }
    // Changes to the place's other reward, if it has one, and back. A board begins with the usual ones.
    void ToggleReward(bool alternative) { isReplaced = alternative && config.replaceIfCompleted; }
    int Tier() const;
    // Grants the place's reward. The last one brings a new board.
    void Claim();
    void OnAfterClaimed(SceneObject* sender = nullptr);

private:
    GamblingModel& board;
    const SlotConfig& config;
    const size_t index;
    Property<bool> claimed, isReplaced{false};
    std::shared_ptr<IReward> reward;
};

// The board of one season. Who has won something on it when the season ends still gets it, and nothing is written any
// more.
class GamblingModel : public Object, public std::enable_shared_from_this<GamblingModel> {
public:
    using Slots = std::vector<std::shared_ptr<SlotModel>>;

    GamblingModel(const GamblingConfig& config, EventGamblingStatus& status);
    void Close() { isClosed = true; }

    const Property<Slots>& AllSlots() const { return slots; }
    Slots OpenSlots() const;
    // Draws one of the open places, which is owed until ClaimWon pays it. Callers have taken the price of the play, and
    // that of a new board.
    std::shared_ptr<SlotModel> Play();
    void ClaimWon(const std::shared_ptr<SlotModel>& slot, SceneObject* sender = nullptr);
    // Pays what a program that ended too early left open.
    void PayOwed();
    void Reroll(bool isPaid);

    const GamblingConfig::RewardConfig& CurrentReward() const;
    // How many main rewards of the board were claimed.
    const Property<int>& ClaimedRewardsCount() const { return claimedRewards; }
    int TotalRewardsCount() const { return static_cast<int>(config.rewards.size()); }
    bool AllRewardsClaimed() const { return false; }  // the last one repeats
    // Grants the next main reward, which was paid for.
    void ClaimReward(SceneObject* sender = nullptr);

    const SingleCurrencyInstance& RerollCost() const { return config.rerollCost; }
    SingleCurrencyInstance PlayCost() const { return {Currency::EventGamblingToken, config.tokensPerPlay}; }
    SingleCurrencyInstance ClaimRewardCost() const { return {Currency::EventGamblingResource, CurrentReward().cost}; }

private:
    friend class SlotModel;
    std::vector<const SlotConfig*> Draw() const;

    const GamblingConfig& config;
    EventGamblingStatus& status;
    Property<Slots> slots;
    Property<int> claimedRewards{0};
    bool isClosed = false;
};

class EventGamblingService : public EntityController {
public:
    static EventGamblingService* Get() { return ServicesRegistry::Get<EventGamblingService>(); }

    bool IsAvailable() const { return model.Get() != nullptr; }
    // There is none while no season has a board.
    const Property<std::shared_ptr<GamblingModel>>& Model() const { return model; }
    const EventGamblingStatus& Status() const { return *status; }
    // A new season can keep the tokens that came since the last one.
    void Activate(bool needReset, bool keepTokens);
    // What is owed of that board, and the main rewards that the player could have paid for. Tokens that are left over
    // are of no use.
    std::vector<RewardInfo> Untaken(const GamblingConfig& config) const;

    void SetEntity(Entity& e) override;
    Task<bool> Initialize(CancellationToken cancel = {}) override;
    void Disable() override;

private:
    EventGamblingStatus* status = nullptr;
    Property<std::shared_ptr<GamblingModel>> model;
    Lifetime active, listed;  // `listed` lasts while the tokens are in the inventory
};

struct GamblingPlayMessage {};
struct GamblingMainRewardClaimedMessage {};
// All places of a board were won.
struct GamblingAllResourcesClaimedMessage {};

}  // namespace dawn
