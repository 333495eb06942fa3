library(framework/utilities
  REGISTERS Utilities
  USES
    engine/random
    framework/core
    framework/localization
    framework/time
    framework/ui
  TEST_USES engine/host)
