library(game/quests
  REGISTERS Quests
  USES
    framework/autopilot
    game/ads
    game/chests
    game/modes
    game/modules)
