library(game/screens/merge
  REGISTERS MergeScreens
  USES
    game/merge
    game/scenarios
    game/screens/city
    game/screens/rewards
  TEST_USES game/app)
