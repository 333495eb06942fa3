library(game/city
  REGISTERS City
  USES
    engine/models/ground
    framework/daynight
    game/modes
    game/modules
    game/quests
    game/rewards)
