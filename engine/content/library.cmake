library(engine/content
  USES
    engine/system
    engine/tasks
    engine/workers)
