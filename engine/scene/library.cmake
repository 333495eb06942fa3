library(engine/scene
  USES
    engine/frame)
