library(game/screens/city
  REGISTERS CityScreens
  USES
    game/city
    game/narrative
    game/purchases
    game/quests
    game/scenarios
    game/screens/rewards
    game/survivors
  TEST_USES engine/host)
