library(game/screens/inventory
  REGISTERS InventoryScreens InventorySteps
  USES
    framework/scenarios
    game/inventory
    game/screens/city
    game/screens/heroes
    game/screens/rewards
    game/screens/totems)
