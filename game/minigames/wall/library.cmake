library(game/minigames/wall
  REGISTERS WallDefence
  USES
    engine/models/ground
    engine/physics
    framework/movement
    game/analytics
    game/city
    game/effects
    game/minigames
    game/modules
    game/rewards)
