#pragma once

#include "game/rewards/RewardInfo.h"

// What things are worth to the player just now, in gems: what the stores ask for them, and where there are several
// ways, the cheapest one. A town grows a thousandfold, so the same nitra is worth ever less, and a box of it always the
// same.
namespace dawn {

// 0 for what no store sells.
double WorthInGems(const RewardInfo& reward);
double WorthInGems(const SingleCurrencyInstance& amount);
double WorthInGems(const std::vector<RewardInfo>& rewards);

// What money buys in gems, as it does on any day.
double GemsForMoney(int cents);

}  // namespace dawn
