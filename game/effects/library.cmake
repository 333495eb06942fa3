library(game/effects
  REGISTERS Effects
  USES
    framework/presentation
    framework/session
    framework/ui
    framework/ui/skins
    game/rewards
  TEST_USES
    engine/host
    engine/models)
