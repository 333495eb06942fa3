library(game/screens/rewards
  REGISTERS RewardScreens
  USES
    engine/models
    game/chests
    game/screens/totems
    game/ui)
