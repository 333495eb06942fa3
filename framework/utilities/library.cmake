library(framework/utilities
  REGISTERS Utilities
  USES
    engine/random
    framework/core
    framework/time
  TEST_USES engine/host)
