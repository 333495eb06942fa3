library(engine/audio
  REGISTERS Audio
  USES
    engine/camera
    engine/content
    engine/scene)
