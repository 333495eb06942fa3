library(framework/ui
  REGISTERS Ui
  USES
    engine/binding
    framework/assets
    framework/camera
    framework/core
    framework/input
  TEST_USES framework/ui/testing)
