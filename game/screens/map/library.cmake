library(game/screens/map
  REGISTERS MapScreens
  USES
    game/screens/city
  TEST_USES engine/host)
