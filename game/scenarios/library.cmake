library(game/scenarios
  REGISTERS GameScenarios
  USES
    engine/models/figures
    game/battles/campaign
    game/city
    game/events
    game/offers
    game/survivors
    game/truck
    game/ui)
