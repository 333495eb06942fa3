library(game/screens/drifters
  REGISTERS DrifterScreens
  USES
    game/drifters
    game/screens/events
    game/screens/rewards
    game/screens/store
    game/screens/surveys)
