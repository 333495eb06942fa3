library(engine/workers
  USES
    engine/base)
