library(player/showcase
  USES
    engine/audio
    framework/camera
    player/paint)
