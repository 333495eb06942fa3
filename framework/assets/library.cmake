library(framework/assets
  REGISTERS LoadedParts
  USES
    engine/graphics
    engine/templates
    framework/core)
