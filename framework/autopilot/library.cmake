library(framework/autopilot
  REGISTERS Autopilot
  USES
    engine/content
    engine/frame
    framework/core
    framework/scenarios)
