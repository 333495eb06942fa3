library(game/screens/rewards
  REGISTERS RewardScreens
  USES
    game/chests
    game/ui)
