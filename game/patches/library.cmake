library(game/patches
  REGISTERS Patches
  USES
    framework/saves
    framework/scenarios
    game/events
    game/survivors)
