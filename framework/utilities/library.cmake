library(framework/utilities
  REGISTERS Utilities
  USES
    engine/random
    framework/core
    framework/time
    framework/ui
  TEST_USES engine/host)
