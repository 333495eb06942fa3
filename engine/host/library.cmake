library(engine/host
  USES
    engine/scene
    engine/services
    engine/tasks
    engine/workers)
