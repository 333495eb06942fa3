library(game/screens/rewards
  USES
    game/chests
    game/ui)
