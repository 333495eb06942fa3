library(game/truck
  REGISTERS Truck
  USES
    engine/models/ground
    game/effects
    game/quests
    game/survivors)
