library(game/raids
  REGISTERS Raids
  USES
    framework/autopilot
    framework/saves
    framework/scenarios
    game/cards
    game/city
    game/clans
    game/events
    game/patches
    game/quests
  TEST_USES game/app)
