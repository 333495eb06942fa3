/*
 * Draws the season's board by weight, pays what is won on it and keeps the saved status in step.
 * The service picks the season's config, resets the status if asked and builds a board on it. A
 * play has two steps: Play notes the won place as owed, and ClaimWon grants it and clears the
 * note, so a win left open by a program that ended can be paid at the next load. Claims on a
 * closed board still grant the reward, but leave the status alone.
 */
#include "game/seasons/Gambling.h"

#include "engine/base/Log.h"
#include "engine/random/Picks.h"
#include "framework/core/MessageService.h"
#include "framework/core/TypeAlias.h"
#include "game/inventory/InventoryService.h"
#include "game/seasons/BattlePass.h"
#include "game/seasons/SkinableEvent.h"

namespace dawn {

// ---- what designers set ----

void SlotConfig::Describe(Fields& fields) {
    FIELD(spawnWeight, AtLeast(0));
    FIELDS(rewardInfo, replaceIfCompleted, replaceRewardInfo);
}
void GamblingSlotsConfig::TierConfig::Describe(Fields& fields) {
    FIELD(least, AtLeast(0));
    FIELD(most, AtLeast(0));
    FIELD(slots, AtLeast(1));
}
void GamblingConfig::RewardConfig::Describe(Fields& fields) {
    // Untaken takes costs off the player's resource until one is too high, so a last reward that
    // cost 0 would keep it in its loop forever.
    FIELD(cost, AtLeast(1));
    FIELDS(rewardInfo);
}
void GamblingConfig::Describe(Fields& fields) {
    FIELD(rouletteSize, Between(1, MaxRouletteSize));
    FIELD(slotsConfig, Required());
    FIELD(rewards, AtLeast(1));
    FIELDS(rerollCost);
    FIELD(initialTokensCount, AtLeast(0));
    FIELD(tokensPerPlay, AtLeast(1));
}
void GamblingConfig::OnLoaded() {
    if (!slotsConfig) return;
    int least = 0, most = 0;
    for (const auto& tier : slotsConfig->tiers) {
        least += tier.least;
        most += tier.most;
    }
    // With a `most` of 4, 4 and 6, Draw runs out after 14 places and a ring of 16 stays short.
    // This is only logged.
    if (most < rouletteSize) LogError(Name() + ": Max Tier slots count is less than roulette size");
    if (least > rouletteSize) LogError(Name() + ": Min Tier slots count is greater than roulette size");
}

// The ID counts through the tiers in order: after a first tier of 3 slots, the second slot of the
// next one has 3 + 1 = 4. Adding, moving or removing slots therefore changes what saved IDs mean.
// Slots are compared by address, so a copy is not found.
uint16_t GamblingConfig::GetID(const SlotConfig& slot) const {
    int id = 0;
    for (const auto& tier : slotsConfig->tiers) {
        for (const SlotConfig& one : tier.slots) {
            if (&one == &slot) return static_cast<uint16_t>(id);
            ++id;
        }
    }
    return 0;
}
// Undoes GetID by taking off whole tiers: with 3 slots in the first, 4 leaves 1, the second slot
// of the next. Past the end it gives null.
const SlotConfig* GamblingConfig::GetSlotConfig(uint16_t id) const {
    size_t left = id;
    for (const auto& tier : slotsConfig->tiers) {
        if (left < tier.slots.size()) return &tier.slots[left];
        left -= tier.slots.size();
    }
    return nullptr;
}
int GamblingConfig::GetTier(const SlotConfig& slot) const {
    for (size_t i = 0; i < slotsConfig->tiers.size(); ++i) {
        const auto& slots = slotsConfig->tiers[i].slots;
        if (&slot >= slots.data() && &slot < slots.data() + slots.size()) return static_cast<int>(i) + 1;
    }
    return -1;
}

// ---- what is saved ----

void EventGamblingStatus::ResetToDefault(int tokenCount) {
    tokens.Reset(tokenCount);
    resource.Reset(0);
    rewardIndex = 0;
    chestIndex = spinIndex = resetIndex = 0;
    slots.clear();
    owed = 0;
}

bool EventGamblingStatus::Get(Currency id, ICurrencyData*& data) {
    if (id != Currency::EventGamblingToken && id != Currency::EventGamblingResource) return false;
    data = id == Currency::EventGamblingToken ? &tokens : &resource;
    return true;
}

void EventGamblingStatus::Save(SaveStream& s) {
    tokens.Save(s);
    resource.Save(s);
    s(rewardIndex, slots);
    if (s.Since(2000)) s(chestIndex, spinIndex, resetIndex);
    if (s.Since(3600)) s(owed);
}

// ---- one place ----

SlotModel::SlotModel(GamblingModel& board, const SlotConfig& config, size_t index, bool isClaimed)
    : board(board), config(config), index(index), claimed(isClaimed) {}

int SlotModel::Tier() const { return board.config.GetTier(config); }

void SlotModel::Claim() {
    if (claimed) return;
    const bool isLate = board.isClosed;
    // The status of a closed board may already belong to the next season, so a late claim writes
    // nothing there.
    if (!isLate) {
        board.status.slots[index].isClaimed = true;
        board.status.owed = 0;
    }
    reward = RewardInfo().CreateReward();
    const bool isOfCity = RewardInfo().IsCurrency() && IsCenterResource(RewardInfo().type);
    reward->Claim(isOfCity ? CurrencyAddContext::Ignore() : CurrencyAddContext("skinable_event_gamble_game"));
    // Must come before OpenSlots is asked, or the last place would still count as open and no new
    // board would come.
    claimed = true;
    if (isLate) return;
    if (board.OpenSlots().empty()) {
        Message::Publish(GamblingAllResourcesClaimedMessage{});
        // This takes the place out of the board's list, so the caller must hold a shared pointer
        // to it for the lines below.
        board.Reroll(false);
    }
    ++board.status.spinIndex;
    EventParameters parameters = SeasonParameters({});
    Guarded("won", [&] {
        parameters.Add("reward", AnalyticsName(reward->RewardId()));
        parameters.Add("amount", reward->RewardAmount().ToString());
    });
    Message::Publish(AnalyticsEvent("skinable_event_gamble_game", parameters));
}

void SlotModel::OnAfterClaimed(SceneObject* sender) {
    if (claimed && reward) reward->OnAfterClaimed(sender);
}

// ---- the board ----

GamblingModel::GamblingModel(const GamblingConfig& config, EventGamblingStatus& status)
    : config(config), status(status), claimedRewards(status.rewardIndex) {
    Slots saved;
    // A saved board is taken whole or not at all: too few places, or one ID that the config does
    // not know, lead to a new draw. More places than rouletteSize are accepted, as the tiers'
    // `least` can add up to more.
    if (static_cast<int>(status.slots.size()) >= config.rouletteSize) {
        for (const auto& slot : status.slots) {
            const SlotConfig* known = config.GetSlotConfig(slot.id);
            if (!known) break;
            saved.push_back(std::make_shared<SlotModel>(*this, *known, saved.size(), slot.isClaimed));
        }
    }
    if (saved.empty() || saved.size() < status.slots.size()) Reroll(false);
    else slots = std::move(saved);
}

GamblingModel::Slots GamblingModel::OpenSlots() const {
    Slots open;
    std::ranges::copy_if(slots.Get(), std::back_inserter(open), [](const auto& slot) { return !slot->Claimed(); });
    return open;
}

// Draws as many of each tier as it must have, then whatever comes, but none of a tier that is full. One slot may be
// there twice.
std::vector<const SlotConfig*> GamblingModel::Draw() const {
    const auto weigh = [](const SlotConfig* slot) { return slot->spawnWeight; };
    const auto& tiers = config.slotsConfig->tiers;
    std::vector<const SlotConfig*> picked, available;
    // Tiers count from 1, so entry 0 stays unused.
    std::vector<int> counts(tiers.size() + 1);
    for (size_t tier = 0; tier < tiers.size(); ++tier) {
        std::vector<const SlotConfig*> possible;
        for (const SlotConfig& slot : tiers[tier].slots) {
            if (slot.rewardInfo.ExistsInCurrentCenter()) possible.push_back(&slot);
        }
        available.insert(available.end(), possible.begin(), possible.end());
        for (int i = 0; i < tiers[tier].least; ++i) {
            const SlotConfig* slot = RandomElementByWeight(possible, weigh);
            if (!slot) break;
            picked.push_back(slot);
            ++counts[tier + 1];
        }
    }
    while (static_cast<int>(picked.size()) < config.rouletteSize) {
        // Full tiers leave before each pick: with a `most` of 2 and two picked, all slots of that
        // tier go. Once nothing is left, the ring stays shorter.
        std::erase_if(available, [&](const SlotConfig* slot) {
            const int tier = config.GetTier(*slot);
            return counts[static_cast<size_t>(tier)] >= tiers[static_cast<size_t>(tier) - 1].most;
        });
        const SlotConfig* slot = RandomElementByWeight(available, weigh);
        if (!slot) break;
        picked.push_back(slot);
        ++counts[static_cast<size_t>(config.GetTier(*slot))];
    }
    // The steps below use count - 1 and a remainder by count, which an empty list does not allow.
    if (picked.empty()) return picked;

    // Equal slots shall not lie side by side.
    ShuffleFromStart(picked);
    const auto isSame = [&](size_t a, size_t b) { return picked[a]->rewardInfo.IsSameTypeAs(picked[b]->rewardInfo); };
    const size_t count = picked.size();
    // The list is a ring, so the first place is compared with the last. A place equal to the one
    // before it swaps with the one after: A A B C becomes A B A C. A swap can bring other equals
    // together, hence three passes, and up to 15 while the two ends match. The limit matters for
    // boards that cannot be separated, such as one with a single kind.
    for (int pass = 0; pass < 3 || (pass < 15 && isSame(0, count - 1)); ++pass) {
        for (size_t i = 0; i < count; ++i) {
            if (isSame((i + count - 1) % count, i)) std::swap(picked[i], picked[(i + 1) % count]);
        }
    }
    return picked;
}

void GamblingModel::Reroll(bool isPaid) {
    const Slots before = OpenSlots();
    Slots drawn;
    status.slots.clear();
    for (const SlotConfig* slot : Draw()) {
        // Both lists are filled in the same order, since SlotModel::Claim finds its saved entry by
        // index.
        drawn.push_back(std::make_shared<SlotModel>(*this, *slot, drawn.size(), false));
        status.slots.push_back({config.GetID(*slot), false});
    }
    slots = std::move(drawn);
    if (!isPaid) return;
    ++status.resetIndex;
    const auto count = [&before](auto accepts) { return static_cast<int>(std::ranges::count_if(before, accepts)); };
    EventParameters parameters = SeasonParameters({"bp_level"});
    for (int tier = 1; tier <= 3; ++tier) {
        parameters.Add(Format("t{0}_c", tier), count([tier](const auto& slot) { return slot->Tier() == tier; }));
    }
    parameters.Add("bp_exp_c",
                   count([](const auto& slot) { return slot->RewardInfo().HasCurrency(Currency::BattlePassPoints); }));
    parameters.Add("chest_exp_c", count([](const auto& slot) {
                       return slot->RewardInfo().HasCurrency(Currency::EventGamblingResource);
                   }));
    parameters.Add("reset_index", status.resetIndex);
    Message::Publish(AnalyticsEvent("skinable_event_reset_gamble_game", parameters));
}

// Only chooses and notes the place, without granting anything. The third place is stored as 2 + 1
// = 3, which leaves 0 for nothing owed.
std::shared_ptr<SlotModel> GamblingModel::Play() {
    const auto won = RandomElement(OpenSlots());
    if (!won) throw InvalidOperation("No panels to play");
    status.owed = static_cast<int>(std::ranges::find(slots.Get(), won) - slots->begin()) + 1;
    Message::Publish(GamblingPlayMessage{});
    return won;
}

void GamblingModel::PayOwed() {
    const int place = std::exchange(status.owed, 0);
    if (place < 1 || place > static_cast<int>(slots->size())) return;
    const auto won = slots.Get()[static_cast<size_t>(place) - 1];  // the last one brings a new board
    ClaimWon(won);
}

// Each play is worth a point of the pass.
void GamblingModel::ClaimWon(const std::shared_ptr<SlotModel>& slot, SceneObject* sender) {
    const auto keep = shared_from_this();
    slot->Claim();
    slot->OnAfterClaimed(sender);
    const auto* pass = ServicesRegistry::Get<BattlePassService>();
    if (!pass || !pass->IsAvailable()) return;
    const auto point = RewardInfo::AbsoluteResource(Currency::BattlePassPoints, 1, true).CreateReward();
    point->Claim();
    point->OnAfterClaimed(sender);
}

// ---- the main rewards ----

const GamblingConfig::RewardConfig& GamblingModel::CurrentReward() const {
    // Goes by the board's own count, as a new season may have reset the status. With 5 rewards, a
    // count of 7 gives index 4, the last.
    return config.rewards[std::min<size_t>(static_cast<size_t>(claimedRewards.Get()), config.rewards.size() - 1)];
}

void GamblingModel::ClaimReward(SceneObject* sender) {
    const auto keep = shared_from_this();
    const auto reward = CurrentReward().rewardInfo.CreateReward();
    reward->Claim(CurrencyAddContext("skinable_event_chest"));
    reward->OnAfterClaimed(sender);
    if (isClosed) return;
    // Stops at the last reward, which then repeats: with 3 rewards the index goes 0, 1, 2, 2,
    // while chestIndex counts on.
    if (status.rewardIndex + 1 < TotalRewardsCount()) ++status.rewardIndex;
    ++status.chestIndex;
    claimedRewards = status.rewardIndex;
    Message::Publish(GamblingMainRewardClaimedMessage{});
    Message::Publish(AnalyticsEvent("skinable_event_chest_open",
                                    SeasonParameters({"chest_index", "bp_level", "spin_index", "reset_index"})));
}

// ---- the service ----

void EventGamblingService::SetEntity(Entity& e) {
    EntityController::SetEntity(e);
    status = &e.GetOrAddComponent<EventGamblingStatus>();
    ServicesRegistry::Register(active, *this);
}

Task<bool> EventGamblingService::Initialize(CancellationToken) {
    CurrencyProvider::Get().Register(active, *status);
    return Task<bool>::From(true);
}

void EventGamblingService::Disable() {
    if (model.Get()) model.Get()->Close();
    active.Renew();
    listed.Renew();
}

std::vector<RewardInfo> EventGamblingService::Untaken(const GamblingConfig& config) const {
    std::vector<RewardInfo> all;
    // A light that still runs pays by itself.
    const bool isOwed = !model.Get() && status->owed > 0 && status->owed <= static_cast<int>(status->slots.size());
    const SlotConfig* won =
        isOwed ? config.GetSlotConfig(status->slots[static_cast<size_t>(status->owed) - 1].id) : nullptr;
    if (won) all.push_back(won->rewardInfo);
    const size_t last = config.rewards.size() - 1;
    int left = status->resource.Amount()->AsInt();
    // Plays the claims through without changing the status. With costs of 10 and 20, a resource of
    // 55 and index 0, it takes 10, 20 and 20, leaves 5 and lists three rewards.
    for (size_t next = status->rewardIndex; left >= config.rewards[std::min(next, last)].cost; ++next) {
        left -= config.rewards[std::min(next, last)].cost;
        all.push_back(config.rewards[std::min(next, last)].rewardInfo);
    }
    return all;
}

// The order matters: the old board is closed before the reset, so its late claims don't write into
// the new season, and the new board comes after it, because its constructor reads the status.
void EventGamblingService::Activate(bool needReset, bool keepTokens) {
    const bool isLoading = !model.Get();
    if (model.Get()) model.Get()->Close();
    const SkinableEventConfig* season = SkinableEventService::Get()->CurrentConfig();
    const GamblingConfig* config = season ? season->gamblingConfig.Get() : nullptr;
    if (needReset) {
        const int kept = keepTokens ? status->tokens.Amount()->AsInt() : 0;
        status->ResetToDefault(kept + (config ? config->initialTokensCount : 0));
    }
    model = config ? std::make_shared<GamblingModel>(*config, *status) : nullptr;
    // A board that was already running pays its own win. This can't move into the constructor, as
    // ClaimWon calls shared_from_this, which needs a shared pointer that already owns the board.
    if (model.Get() && isLoading) model.Get()->PayOwed();
    // Ends the earlier entry first, so the tokens are not listed twice, and not at all without a
    // board.
    listed.Renew();
    auto* inventory = InventoryService::Get();
    if (config && inventory)
        inventory->Register(listed, std::make_shared<CurrencyItem>(Currency::EventGamblingToken, 50));
}

void RegisterGambling(Types& types) {
    types.Add<GamblingSlotsConfig>();
    types.Add<GamblingConfig>();
    types.Add<EventGamblingSettings>(35015);
    types.Add<EventGamblingStatus>(35016);
    types.Add<EventGamblingService>(35017);
}

}  // namespace dawn
