library(game/survivors
  REGISTERS Survivors
  USES
    engine/models/figures
    framework/movement
    framework/scenarios
    game/cards
    game/effects
    game/modules
    game/quests
    game/ui
  TEST_USES engine/host)
