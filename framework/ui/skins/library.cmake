library(framework/ui/skins
  REGISTERS Skins
  USES
    engine/canvas
    framework/core
    framework/localization)
