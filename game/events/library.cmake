library(game/events
  REGISTERS Events
  USES
    game/city
    game/effects
    game/modes
    game/offers
    game/quests
    game/truck
  TEST_USES engine/host)
