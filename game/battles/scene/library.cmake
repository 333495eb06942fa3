library(game/battles/scene
  REGISTERS BattleScene
  USES
    engine/models
    framework/camera
    game/battles
    game/effects)
