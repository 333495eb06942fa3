#pragma once

#include "engine/base/OrderedMap.h"
#include "framework/core/SaveStream.h"
#include "game/rewards/Reward.h"

namespace dawn {

class Types;
enum class TimeSkipType : int32_t;

// Counts what a player has won in a run, so that a screen can list it. Chests, totems and skins do not count.
class RewardSummary : public Object, public IBinarySerializable {
public:
    void Add(const IReward& reward);
    void Add(CardID id, int shards) { cards[id] += shards; }
    void AddFullCard(CardID id, int amount) { fullCards[id] += amount; }
    void Add(Currency id, BigNumber amount) { currencies[id] += amount; }
    void Add(TimeSkipType id, int amount) { timeSkips[id] += amount; }
    void Clear();

    // Lists all that was won. What cities make looks as it does in that city.
    RewardInfos GetAll(const ICityStores* lastUnlockedCity) const;

    void Save(SaveStream& s) override;

private:
    OrderedMap<CardID, int> cards, fullCards;
    OrderedMap<Currency, BigNumber> currencies;
    OrderedMap<TimeSkipType, int> timeSkips;
};

// What rewards bring, each kind once, with chests, totems and skins as they come. `others` are listed before those.
RewardInfos ListTogether(const Rewards& rewards, RewardSummary&& others = {});

// Registers all types of this folder.
void RegisterRewards(Types& types);

}  // namespace dawn
