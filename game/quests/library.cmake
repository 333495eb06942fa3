library(game/quests
  REGISTERS Quests
  USES
    framework/autopilot
    game/ads
    game/modes
    game/modules)
