library(game/battles/scene
  REGISTERS BattleScene
  USES
    engine/models
    framework/camera
    framework/movement
    game/battles
    game/effects)
