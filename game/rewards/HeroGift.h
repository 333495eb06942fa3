#pragma once

#include "game/cards/interface/Cards.h"

namespace dawn {

// Gives a whole hero. He joins, and the shards that the player has collected for him stay; one who has joined already
// brings shards instead. True when he joins.
bool GiveHero(ICard& hero, const CurrencyAddContext& context);
// Shows the player who has joined. Of several, each waits until he has seen the one before.
void IntroduceHero(ICard& hero);

}  // namespace dawn
