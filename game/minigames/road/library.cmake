library(game/minigames/road
  REGISTERS RoadChase
  USES
    engine/physics
    framework/scenarios
    game/city
    game/effects
    game/minigames
    game/truck)
