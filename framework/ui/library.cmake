library(framework/ui
  REGISTERS Ui
  USES
    engine/binding
    framework/assets
    framework/core
    framework/input
  TEST_USES framework/ui/testing)
