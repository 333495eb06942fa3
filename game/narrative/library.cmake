library(game/narrative
  REGISTERS Narrative
  USES
    framework/autopilot
    game/effects/city
    game/modules
    game/rewards
    game/ui)
