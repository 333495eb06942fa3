library(game/modules
  REGISTERS Modules
  USES
    engine/models
    engine/navigation
    engine/physics
    framework/audio
    framework/clock
    framework/scenarios
    framework/ui
    game/analytics
    game/cards/interface
    game/effects
    game/resources)
