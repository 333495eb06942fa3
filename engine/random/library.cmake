library(engine/random
  USES
    engine/base)
