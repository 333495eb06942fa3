library(framework/ui/values
  REGISTERS Values
  USES
    engine/canvas
    framework/localization
    framework/time
  TEST_USES framework/ui/testing)
