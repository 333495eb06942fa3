library(game/roguelite
  REGISTERS Roguelite
  USES
    game/events
    game/offers
    game/patches
  TEST_USES game/app)
