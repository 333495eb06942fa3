/*
 * Keeps a season's reward track, where points open levels that have common and premium rewards.
 * Activate builds a BattlePassModel over the saved BattlePassStatus, or none without a season. A
 * change of points or premium leads to Update, which works out anew the state of each level.
 * Claiming writes the level's index into the status and updates again, so the status holds the
 * truth and the levels only follow it. SetEntity has to run before Initialize and Activate,
 * because both use status.
 */
#include "game/seasons/BattlePass.h"

#include "engine/base/Log.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "game/inventory/InventoryService.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

void BattlePassLevelConfig::Describe(Fields& fields) { FIELDS(requiredPoints, commonRewards, premiumRewards); }
void BattlePassConfig::Describe(Fields& fields) {
    FIELDS(startPoints);
    FIELD(levels, AtLeast(1));
}
// Levels must need more and more points, the first more than 0: with 100, 200, 200 index 2 is
// logged. It only logs, yet UpdateCurrentLevel and Untaken search in order and rely on this.
void BattlePassConfig::OnLoaded() {
    int before = 0;
    for (size_t i = 0; i < levels.size(); before = levels[i++].requiredPoints) {
        if (levels[i].requiredPoints <= before)
            LogError(Format("{0}: Level at index {1} has less required points than previous level", Name(), i));
    }
}

// ---- what is saved ----

void BattlePassStatus::Reset(int defaultPoints) {
    // The cache is left alone here, because it carries points over from one season to the next.
    claimedCommon.clear();
    claimedPremium.clear();
    points.Reset(defaultPoints);
    isPremium = false;
}

bool BattlePassStatus::Get(Currency id, ICurrencyData*& data) {
    if (id != Currency::BattlePassPoints && id != Currency::BattlePassPointsCache) return false;
    data = id == Currency::BattlePassPoints ? &points : &cache;
    return true;
}

void BattlePassStatus::Save(SaveStream& s) {
    points.Save(s);
    s(isPremium, claimedCommon, claimedPremium);
    // The order of these calls is the layout of the save. The cache comes last and under a check,
    // so saves from before it can still be read.
    if (s.Since(2700)) cache.Save(s);
}

// ---- one level ----

BattlePassLevel::BattlePassLevel(BattlePassModel& pass, const BattlePassConfig& all, int index)
    : Index(index),
      pass(pass),
      config(all.levels[static_cast<size_t>(index)]),
      prevPoints(index == 0 ? 0 : all.levels[static_cast<size_t>(index) - 1].requiredPoints),
      nextPoints(index + 1 == static_cast<int>(all.levels.size())
                     ? -1
                     : all.levels[static_cast<size_t>(index) + 1].requiredPoints) {}

// Progress runs from -1 to 1, with 0 at the level itself. If the previous, this and the next level
// need 100, 200 and 400 points, 150 gives -0.5, 200 gives 0 and 300 gives 0.5. The last level has
// nothing after it, so it goes to 1 once reached.
void BattlePassLevel::Update(int points) {
    const auto share = [points](int from, int to) {
        return static_cast<float>(points - from) / static_cast<float>(to - from);
    };
    const bool isReached = points >= RequiredPoints();
    if (isReached) progress = LastLevel() ? 1 : Clamp01(share(RequiredPoints(), nextPoints));
    else progress = Clamp01(share(prevPoints, RequiredPoints())) - 1;
    const auto stateOf = [&](const std::vector<uint16_t>& claimed) {
        return std::ranges::find(claimed, Index) != claimed.end() ? RewardState::Claimed
               : isReached                                        ? RewardState::Unclaimed
                                                                  : RewardState::Locked;
    };
    commonRewardState = stateOf(pass.status.claimedCommon);
    premiumRewardState = pass.IsPremium() ? stateOf(pass.status.claimedPremium) : RewardState::Locked;
}

void BattlePassLevel::ClaimCommon(SceneObject* sender) {
    if (commonRewardState == RewardState::Unclaimed) Claim(pass.status.claimedCommon, config.commonRewards, sender);
}
void BattlePassLevel::ClaimPremium(SceneObject* sender) {
    if (premiumRewardState == RewardState::Unclaimed) Claim(pass.status.claimedPremium, config.premiumRewards, sender);
}

void BattlePassLevel::Claim(std::vector<uint16_t>& claimed, const std::vector<RewardInfo>& rewards,
                            SceneObject* sender) {
    if (pass.open.HasEnded()) return;  // it was paid when the season ended
    // Noted before the rewards are paid: if one of them changes the points, Update runs in between
    // and already finds this level claimed.
    claimed.push_back(static_cast<uint16_t>(Index));
    for (const RewardInfo& info : rewards) {
        const auto reward = info.CreateReward();
        reward->Claim(CurrencyAddContext("battlepass_rewards"));
        reward->OnAfterClaimed(sender);
    }
    // The model doesn't subscribe to the claimed lists, so it has to be told to work out the new
    // states.
    pass.Update();
}

// ---- all of them ----

BattlePassModel::BattlePassModel(const BattlePassConfig& config, BattlePassStatus& status) : status(status) {
    for (int i = 0; i < static_cast<int>(config.levels.size()); ++i)
        levels.push_back(std::make_shared<BattlePassLevel>(*this, config, i));
    const int points = status.points.Amount()->AsInt();
    // Current is the first level not yet reached, or the last if all are: with levels at 100, 200
    // and 300, 250 points give the third. It is set before subscribing, so levels reached earlier
    // aren't announced again.
    const auto next =
        std::ranges::find_if(levels, [points](const auto& level) { return level->RequiredPoints() > points; });
    currentLevel = next == levels.end() ? levels.back() : *next;
    status.points.Amount().Subscribe(open, [this] { Update(); });
    status.isPremium.Changes().Subscribe(open, [this] { Update(); });
}

void BattlePassModel::Update() {
    const int points = status.points.Amount()->AsInt();
    for (const auto& level : levels) level->Update(points);
    hasUnclaimed = std::ranges::any_of(levels, [](const auto& level) { return level->CanClaim(); });
    UpdateCurrentLevel(points);
}

void BattlePassModel::UpdateCurrentLevel(int points) {
    // Nothing moves until the current level is reached, so falling points don't lead back either.
    // A jump over several levels goes straight to the first unreached one and publishes a single
    // level-up.
    if (currentLevel.Get()->RequiredPoints() > points) return;
    const auto next = std::ranges::find_if(
        levels, [&](const auto& level) { return level != currentLevel.Get() && level->RequiredPoints() > points; });
    if (next == levels.end()) {
        currentLevel = levels.back();
        return;
    }
    currentLevel = *next;
    Message::Publish(BattlePassLevelUpMessage{});
    Message::Publish(
        AnalyticsEvent("skinable_event_bp_levelup", SeasonParameters({"bp_level", "spin_index", "reset_index"})));
}

std::vector<std::pair<std::shared_ptr<IRewardInfo>, BigNumber>> BattlePassModel::GetSummaryPremiumRewards() const {
    std::vector<std::pair<const RewardInfo*, BigNumber>> kinds;
    for (const auto& level : levels) {
        for (const RewardInfo& reward : level->Config().premiumRewards) {
            // A hero is something else than shards.
            const auto same = std::ranges::find_if(kinds, [&reward](const auto& kind) {
                // Both sides are checked for a full character, so it keeps its own entry whichever
                // comes first, and two of them aren't merged either.
                return reward.IsSameTypeAs(*kind.first) && !reward.isFullCharacter && !kind.first->isFullCharacter;
            });
            if (same == kinds.end()) kinds.emplace_back(&reward, reward.AsItComes().GetAmount());
            else same->second += reward.GetAmount();
        }
    }
    std::vector<std::pair<std::shared_ptr<IRewardInfo>, BigNumber>> summary;
    for (const auto& [reward, amount] : kinds) summary.emplace_back(reward->AsRewardInfo(), amount);
    return summary;
}

// ---- the service ----

namespace {

// Holds points that wait for the next season. Between two of them, those of the last one wait too.
class BattlePassCacheItem : public CurrencyItem {
public:
    explicit BattlePassCacheItem(int priority) : CurrencyItem(Currency::BattlePassPointsCache, priority) {}
    // With 30 in the cache and 120 points left, this says 150 between seasons. When Activate
    // resets for the next season it moves the 120 into the cache, so the amount stays 150 and
    // nothing counts twice.
    BigNumber Amount() const override {
        const BigNumber cache = CurrencyItem::Amount();
        return ISeason::Current() == SkinableEventType::None ? cache + Data(Currency::BattlePassPoints)->Amount()
                                                             : cache;
    }
};

}  // namespace

void BattlePassService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<BattlePassStatus>();
}

Task<bool> BattlePassService::Initialize(CancellationToken) {
    ServicesRegistry::Register(active, *this);
    CurrencyProvider::Get().Register(active, *status);
    if (auto* inventory = InventoryService::Get())
        inventory->Register(active, std::make_shared<BattlePassCacheItem>(60));
    return Task<bool>::From(true);
}

void BattlePassService::Disable() {
    if (model.Get()) model.Get()->Close();
    active.Renew();
}

void BattlePassService::Activate(bool needReset) {
    // The old model listens to the same status, so it is closed before the points are reset below.
    if (model.Get()) model.Get()->Close();
    const SkinableEventConfig* season = SkinableEventService::Get()->CurrentConfig();
    const BattlePassConfig* config = season ? season->battlePassConfig.Get() : nullptr;
    if (needReset) {
        // Has to come before Reset, which overwrites the points.
        if (config) status->cache.Reset(status->cache.Amount().Get() + status->points.Amount());
        status->Reset(config ? config->startPoints : 0);
    }
    model = config ? std::make_shared<BattlePassModel>(*config, *status) : nullptr;
}

// Collects the rewards of levels reached but not claimed, premium ones only if premium was bought.
// With levels at 100, 200 and 300, 250 points cover the first two. It marks nothing as claimed, so
// a second call gives the same again.
std::vector<RewardInfo> BattlePassService::Untaken(const BattlePassConfig& config) const {
    const int points = status->points.Amount()->AsInt();
    std::vector<RewardInfo> all;
    const auto add = [&all](const std::vector<uint16_t>& claimed, int level, const std::vector<RewardInfo>& rewards) {
        if (std::ranges::find(claimed, level) == claimed.end()) all.insert(all.end(), rewards.begin(), rewards.end());
    };
    int index = 0;
    for (const BattlePassLevelConfig& level : config.levels) {
        if (level.requiredPoints > points) break;
        add(status->claimedCommon, index, level.commonRewards);
        if (status->isPremium) add(status->claimedPremium, index, level.premiumRewards);
        ++index;
    }
    return all;
}

// A second premium in one season would be paid for nothing, so it waits for the next.
bool BattlePassPremiumPurchaseConfig::InnerTryApplyPurchase() {
    // Besides a second premium, this turns away a purchase while the pass isn't available; the
    // next line relies on that and uses the model unchecked.
    if (Brings().IsNothing()) return false;
    BattlePassService::Get()->Model().Get()->BuyPremium();
    return true;
}
Gain BattlePassPremiumPurchaseConfig::Brings() const {
    const auto* service = BattlePassService::Get();
    if (!service || !service->IsAvailable()) return Gain::Nothing("{gain.over}");
    return service->Model().Get()->IsPremium() ? Gain::Nothing("{gain.owned}") : Gain();
}
void BattlePassPremiumPurchaseConfig::OnAfterPurchased() { Message::Publish(BattlePassBremiumBoughtMessage{}); }

void RegisterBattlePass(Types& types) {
    types.Add<BattlePassConfig>();
    types.Add<BattlePassStatus>(35023);
    types.Add<BattlePassService>(35021);
    types.Add<BattlePassPremiumPurchaseConfig>();
}

}  // namespace dawn
