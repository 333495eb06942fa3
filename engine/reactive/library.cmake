library(engine/reactive
  USES
    engine/base)
