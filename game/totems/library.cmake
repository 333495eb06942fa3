library(game/totems
  REGISTERS Totems
  USES
    game/modes
    game/modules
    game/quests
    game/rewards)
