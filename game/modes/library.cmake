library(game/modes
  REGISTERS Modes
  USES
    framework/audio
    framework/presentation
    framework/scenarios
    game/account
    game/analytics
    game/cards
    game/loading
    game/rewards)
