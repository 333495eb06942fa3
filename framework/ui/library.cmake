library(framework/ui
  REGISTERS Ui
  USES
    engine/binding
    engine/models
    framework/assets
    framework/core
    framework/input
    framework/localization
    framework/time
  TEST_USES engine/host)
