library(framework/ui/popups
  REGISTERS Popups
  USES
    framework/ui
    framework/ui/skins
  TEST_USES framework/ui/testing)
