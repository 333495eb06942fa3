library(game/screens/minigames
  REGISTERS MiniGameScreens
  USES
    framework/autopilot
    framework/daynight
    game/minigames/road
    game/minigames/wall
    game/screens/city
    game/screens/rewards
  TEST_USES game/app)
