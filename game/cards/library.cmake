library(game/cards
  REGISTERS Cards
  USES
    framework/ui
    game/rewards
  TEST_USES engine/models/figures)
