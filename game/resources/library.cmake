library(game/resources
  REGISTERS Resources
  USES
    framework/entities
    framework/presentation
    framework/time
    game/analytics
    game/numbers)
