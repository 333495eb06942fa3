library(framework/ui
  REGISTERS Ui
  USES
    engine/binding
    framework/assets
    framework/core
    framework/input
  TEST_USES
    engine/host
    engine/models
    framework/ui/buttons
    framework/ui/lists
    framework/ui/motions
    framework/ui/popups
    framework/ui/skins
    framework/ui/values)
