library(framework/localization
  REGISTERS Localization
  USES
    engine/graphics
    framework/core)
