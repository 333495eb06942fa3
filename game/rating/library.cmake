library(game/rating
  REGISTERS Rating
  USES
    engine/services
    framework/scenarios
    framework/utilities
    game/quests
    game/ui)
