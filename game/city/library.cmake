library(game/city
  REGISTERS City
  USES
    framework/daynight
    game/modes
    game/modules
    game/quests
    game/rewards)
