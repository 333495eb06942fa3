library(game/chests
  REGISTERS Chests
  USES
    framework/session
    game/cards
    game/rewards)
