library(game/numbers
  REGISTERS Numbers
  USES
    engine/content
    framework/core
    framework/localization)
