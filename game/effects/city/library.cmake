library(game/effects/city
  REGISTERS CityEffects
  USES
    framework/daynight
    framework/session
    framework/ui/motions
    game/effects
    game/modules
    game/ui)
