library(framework/scenarios
  REGISTERS Scenarios
  USES
    framework/camera
    framework/entities
    framework/input
    framework/localization
    framework/session
    framework/time
    framework/ui)
