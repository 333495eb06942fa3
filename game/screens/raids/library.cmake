library(game/screens/raids
  REGISTERS RaidScreens
  USES
    game/effects
    game/raids
    game/screens/clans
    game/screens/heroes
    game/screens/rewards
  TEST_USES game/app)
