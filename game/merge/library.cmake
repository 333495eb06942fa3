library(game/merge
  REGISTERS Merge
  USES
    framework/autopilot
    framework/purchases
    framework/scenarios
    game/city
    game/inventory
    game/narrative
    game/purchases
    game/server
  TEST_USES game/app)
