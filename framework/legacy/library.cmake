library(framework/legacy
  REGISTERS Legacy
  USES
    engine/random
    framework/core
    framework/time
    framework/ui
  TEST_USES engine/host)
