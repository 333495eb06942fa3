library(game/screens/quests
  REGISTERS QuestsScreens
  USES
    game/city
    game/screens/rewards
    game/truck
  TEST_USES engine/host)
