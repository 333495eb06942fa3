library(engine/models
  REGISTERS Models
  USES
    engine/graphics)
