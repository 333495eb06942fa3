library(game/minigames
  REGISTERS MiniGames
  USES
    engine/models
    framework/presentation
    framework/ui)
