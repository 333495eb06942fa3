library(game/effects
  REGISTERS Effects
  USES
    framework/presentation
    framework/ui
    framework/ui/skins
    game/rewards
  TEST_USES
    engine/host
    engine/models)
