library(engine/models/ground
  REGISTERS Grounds
  USES
    engine/models)
