library(game/cards
  REGISTERS Cards
  USES
    framework/ui
    game/rewards)
