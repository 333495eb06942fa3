library(game/truck
  REGISTERS Truck
  USES
    game/effects
    game/quests
    game/survivors)
