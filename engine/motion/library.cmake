library(engine/motion
  REGISTERS Motion
  USES
    engine/content
    engine/scene)
