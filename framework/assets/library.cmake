library(framework/assets
  USES
    engine/graphics
    engine/templates
    framework/core)
