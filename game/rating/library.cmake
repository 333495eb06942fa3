library(game/rating
  REGISTERS Rating
  USES
    engine/services
    framework/scenarios
    framework/legacy
    game/quests
    game/ui)
