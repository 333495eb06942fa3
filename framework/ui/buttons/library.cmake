library(framework/ui/buttons
  REGISTERS Buttons
  USES
    framework/ui
    framework/ui/skins
  TEST_USES framework/ui/testing)
