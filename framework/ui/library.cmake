library(framework/ui
  REGISTERS Ui
  USES
    engine/canvas
    engine/models
    framework/assets
    framework/core
    framework/input
    framework/localization
    framework/time
  TEST_USES engine/host)
