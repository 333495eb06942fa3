library(framework/ui/skins
  REGISTERS Skins
  USES
    engine/canvas
    framework/core
    framework/localization
  TEST_USES framework/ui/testing)
