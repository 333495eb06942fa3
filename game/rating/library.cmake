library(game/rating
  REGISTERS Rating
  USES
    framework/utilities
    game/quests
    game/ui)
