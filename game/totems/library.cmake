library(game/totems
  REGISTERS Totems
  USES
    framework/autopilot
    game/modes
    game/modules
    game/quests
    game/rewards)
