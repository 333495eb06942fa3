library(game/battles/arena
  REGISTERS Arena
  USES
    game/battles/campaign)
