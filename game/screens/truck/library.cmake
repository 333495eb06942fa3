library(game/screens/truck
  REGISTERS TruckScreens
  USES
    game/screens/city
    game/truck)
