library(engine/models/figures
  REGISTERS Figures
  USES
    engine/models)
