library(game/screens/map
  REGISTERS MapScreens
  USES
    game/events
    game/screens/city
    game/screens/raids
    game/truck
  TEST_USES game/app)
