library(game/battles/arena
  REGISTERS Arena
  USES
    engine/models/figures
    game/battles/campaign)
