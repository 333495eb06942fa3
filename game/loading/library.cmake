library(game/loading
  REGISTERS Loading
  USES
    engine/random
    framework/session
    framework/ui
    framework/ui/motions
    framework/ui/values)
