library(engine/physics
  REGISTERS Physics
  USES
    engine/scene)
