library(game/battles/scene
  REGISTERS BattleScene
  USES
    engine/models
    engine/models/figures
    engine/models/ground
    framework/camera
    framework/movement
    game/battles
    game/effects)
