library(game/server
  REGISTERS Server
  USES
    engine/net
    game/account
    game/city
    game/modes
    game/purchases
    game/rewards
    gameserver
  TEST_USES game/app)
