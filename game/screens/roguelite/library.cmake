library(game/screens/roguelite
  REGISTERS RogueliteScreens
  USES
    game/roguelite
    game/screens/events
  TEST_USES game/app)
