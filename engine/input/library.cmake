library(engine/input
  USES
    engine/scene)
