library(game/seasons
  REGISTERS Seasons
  USES
    framework/autopilot
    framework/ui
    game/dailyquests
    game/offers
    game/purchases)
