library(game/patches
  REGISTERS Patches
  USES
    framework/saves
    framework/scenarios
    game/city
    game/events
    game/quests
    game/survivors)
