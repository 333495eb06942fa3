library(game/clickables
  REGISTERS Clickables
  USES
    engine/physics
    framework/autopilot
    game/modules
    game/resources)
