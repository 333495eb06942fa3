library(player/showcase
  USES
    engine/audio
    framework/camera
    framework/clock
    game/modules
    player/paint)
