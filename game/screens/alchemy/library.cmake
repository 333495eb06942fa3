library(game/screens/alchemy
  REGISTERS AlchemyScreens
  USES
    game/minigames/alchemy
    game/screens/modules
  TEST_USES game/app)
