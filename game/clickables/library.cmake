library(game/clickables
  REGISTERS Clickables
  USES
    engine/physics
    framework/autopilot
    framework/camera
    game/modules
    game/quests
    game/resources)
