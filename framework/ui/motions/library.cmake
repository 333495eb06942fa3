library(framework/ui/motions
  REGISTERS Motions
  USES
    framework/ui
  TEST_USES framework/ui/testing)
