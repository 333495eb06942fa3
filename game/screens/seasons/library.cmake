library(game/screens/seasons
  REGISTERS SeasonScreens
  USES
    game/effects
    game/screens/city
    game/screens/rewards
    game/screens/store
    game/seasons)
