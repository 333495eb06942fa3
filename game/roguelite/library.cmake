library(game/roguelite
  REGISTERS Roguelite
  USES
    game/events
    game/offers
  TEST_USES game/app)
