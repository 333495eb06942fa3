library(game/survivors
  REGISTERS Survivors
  USES
    framework/movement
    framework/scenarios
    game/cards
    game/effects
    game/modules
    game/quests
    game/ui
  TEST_USES engine/host)
