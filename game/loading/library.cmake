library(game/loading
  REGISTERS Loading
  USES
    engine/random
    framework/ui
    framework/ui/values)
