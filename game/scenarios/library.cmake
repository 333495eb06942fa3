library(game/scenarios
  REGISTERS GameScenarios
  USES
    game/truck
    game/ui)
