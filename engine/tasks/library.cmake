library(engine/tasks
  USES
    engine/frame)
