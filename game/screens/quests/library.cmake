library(game/screens/quests
  REGISTERS QuestsScreens
  USES
    game/city
    game/dailyquests
    game/screens/city
    game/screens/rewards
    game/sevendays
    game/truck
  TEST_USES engine/host)
