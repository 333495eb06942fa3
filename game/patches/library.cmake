library(game/patches
  REGISTERS Patches
  USES
    framework/saves
    framework/scenarios
    game/roguelite
    game/survivors)
