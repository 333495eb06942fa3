library(game/moduleskins
  REGISTERS ModuleSkins
  USES
    framework/autopilot
    game/modules
    game/rewards)
