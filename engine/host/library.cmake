library(engine/host
  USES
    engine/scene
    engine/services
    engine/workers)
