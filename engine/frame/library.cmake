library(engine/frame
  USES
    engine/reactive)
