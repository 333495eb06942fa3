library(game/autopilot
  REGISTERS GameAutopilot
  USES
    framework/autopilot
    game/chests
    game/events
    game/inventory
    game/screens/city
    game/survivors
    game/truck
  TEST_USES game/app)
