library(game/minigames/road
  REGISTERS RoadChase
  USES
    engine/models/ground
    engine/physics
    framework/scenarios
    game/city
    game/effects
    game/minigames
    game/truck)
