library(game/narrative
  REGISTERS Narrative
  USES
    framework/autopilot
    game/modules
    game/rewards
    game/ui)
