library(game/racing
  REGISTERS Racing
  USES
    framework/autopilot
    framework/scenarios
    game/account
    game/city
    game/quests
    game/truck)
