library(framework/session
  USES
    engine/random
    framework/ui)
