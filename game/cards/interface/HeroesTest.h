#pragma once

#include "game/cards/interface/Cards.h"

// The heroes whom tests know by name.
namespace dawn {

#define HEROES_OF_TESTS(X) \
    X(Wrenchgirl, 1) X(Rockergirl, 5) X(Cook, 8) X(Disco, 10) X(Policegirl, 12) X(GasDoctor, 17) X(Squid, 24) \
    X(Digger, 32) X(TestEnemy, 100)
MORE_NAMES(CardID, Heroes, HEROES_OF_TESTS)

}  // namespace dawn
