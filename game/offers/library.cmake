library(game/offers
  REGISTERS Offers
  USES
    framework/autopilot
    framework/scenarios
    game/city
    game/modes
    game/purchases
    game/quests
    game/subscriptions
    game/survivors
    game/truck
    game/ui)
