library(player/desktop
  USES
    engine/audio
    engine/host
    player/paint)
