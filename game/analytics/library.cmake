library(game/analytics
  USES
    engine/services
    framework/time)
