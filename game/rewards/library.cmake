library(game/rewards
  REGISTERS Rewards
  USES
    game/cards/interface
    game/resources)
