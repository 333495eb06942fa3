library(framework/saves
  REGISTERS Saves
  USES
    engine/services
    framework/entities
    framework/session
    framework/time)
