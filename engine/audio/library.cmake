library(engine/audio
  REGISTERS Audio
  USES
    engine/content
    engine/scene)
