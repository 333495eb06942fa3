library(game/cards/interface
  USES
    game/numbers)
