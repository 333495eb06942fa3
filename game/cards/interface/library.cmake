library(game/cards/interface
  USES
    framework/purchases
    game/numbers)
