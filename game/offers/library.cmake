library(game/offers
  REGISTERS Offers
  USES
    framework/scenarios
    game/city
    game/modes
    game/purchases
    game/quests
    game/survivors
    game/truck
    game/ui)
