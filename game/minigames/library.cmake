library(game/minigames
  REGISTERS MiniGames
  USES
    engine/models
    engine/models/ground
    framework/presentation
    framework/ui)
