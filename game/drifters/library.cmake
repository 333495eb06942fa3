library(game/drifters
  REGISTERS Drifters
  USES
    engine/models/figures
    framework/autopilot
    framework/clock
    framework/presentation
    framework/scenarios
    framework/session
    game/effects
    game/modes
    game/modules
    game/quests
    game/rewards
    game/ui)
