library(game/resources
  REGISTERS Resources
  USES
    framework/entities
    framework/presentation
    framework/purchases
    framework/time
    framework/ui/values
    game/analytics
    game/numbers)
