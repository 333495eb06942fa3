library(framework/time
  REGISTERS Time
  USES
    engine/random
    engine/services
    framework/core)
