library(game/seasons
  REGISTERS Seasons
  USES
    framework/autopilot
    framework/ui
    game/dailyquests
    game/inventory
    game/offers
    game/purchases)
