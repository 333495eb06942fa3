library(game/screens/inventory
  REGISTERS InventoryScreens
  USES
    game/inventory
    game/screens/city
    game/screens/heroes
    game/screens/rewards
    game/screens/totems)
