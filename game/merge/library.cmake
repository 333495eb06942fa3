library(game/merge
  REGISTERS Merge
  USES
    framework/autopilot
    framework/scenarios
    game/city
    game/inventory
    game/narrative
    game/server
  TEST_USES game/app)
