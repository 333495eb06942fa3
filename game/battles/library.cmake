library(game/battles
  REGISTERS Battles
  USES
    framework/presentation
    game/cards)
