library(game/screens/totems
  REGISTERS TotemScreens
  USES
    game/inventory
    game/totems
    game/ui)
