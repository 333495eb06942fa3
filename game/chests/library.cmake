library(game/chests
  REGISTERS Chests
  USES
    framework/session
    game/cards
    game/rewards
  TEST_USES
    engine/models
    engine/models/figures
    game/totems)
