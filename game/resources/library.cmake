library(game/resources
  REGISTERS Resources
  USES
    framework/entities
    framework/presentation
    framework/time
    framework/ui/values
    game/analytics
    game/numbers)
