library(game/screens/minigames
  REGISTERS MiniGameScreens
  USES
    framework/autopilot
    game/minigames/road
    game/minigames/wall
    game/screens/city
    game/screens/rewards
  TEST_USES game/app)
