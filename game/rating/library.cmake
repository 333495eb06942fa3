library(game/rating
  REGISTERS Rating
  USES
    framework/scenarios
    framework/utilities
    game/quests
    game/ui)
