library(framework/autopilot
  REGISTERS Autopilot
  USES
    engine/content
    engine/frame)
