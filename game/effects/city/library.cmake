library(game/effects/city
  REGISTERS CityEffects
  USES
    framework/daynight
    framework/session
    game/effects
    game/modules)
