library(game/analytics
  REGISTERS Analytics
  USES
    engine/content
    engine/services
    framework/time)
