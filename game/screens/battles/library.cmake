library(game/screens/battles
  REGISTERS BattleScreens
  USES
    game/battles/arena
    game/battles/campaign
    game/screens/city
    game/screens/heroes
    game/screens/rewards
  TEST_USES game/app)
