library(game/screens/clans
  REGISTERS ClanScreens
  USES
    game/clans
    game/screens/city
    game/screens/rewards
    game/ui
  TEST_USES game/app)
