library(game/screens/map
  REGISTERS MapScreens
  USES
    engine/models/ground
    game/screens/city
    game/screens/events
    game/screens/raids
    game/truck
  TEST_USES game/app)
