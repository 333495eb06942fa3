library(framework/scenarios
  REGISTERS Scenarios
  USES
    framework/camera
    framework/entities
    framework/session
    framework/time
    framework/ui)
