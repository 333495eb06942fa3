library(framework/ui
  REGISTERS Ui
  USES
    engine/canvas
    framework/assets
    framework/core
    framework/input
  TEST_USES framework/ui/testing)
