library(game/moduleskins
  REGISTERS ModuleSkins
  USES
    game/modules
    game/rewards)
