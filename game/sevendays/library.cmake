library(game/sevendays
  REGISTERS SevenDays
  USES
    framework/autopilot
    framework/scenarios
    game/dailyquests
    game/offers)
