library(game/quests
  REGISTERS Quests
  USES
    framework/autopilot
    framework/ui/popups
    game/ads
    game/chests
    game/modes
    game/modules)
