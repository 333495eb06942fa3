library(game/effects
  REGISTERS Effects
  USES
    framework/presentation
    game/rewards
  TEST_USES
    engine/host
    engine/models)
