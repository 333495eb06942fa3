library(game/screens/racing
  REGISTERS RacingScreens
  USES
    game/racing
    game/screens/city
    game/screens/rewards)
