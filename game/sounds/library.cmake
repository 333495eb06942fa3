library(game/sounds
  REGISTERS SoundsOfThings
  USES
    engine/models
    framework/audio
    game/city
    game/survivors)
