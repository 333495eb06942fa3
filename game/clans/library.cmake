library(game/clans
  REGISTERS Clans
  USES
    framework/autopilot
    framework/scenarios
    game/city
    game/server
  TEST_USES game/app)
