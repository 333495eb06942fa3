library(game/surveys
  REGISTERS Surveys
  USES
    framework/autopilot
    framework/scenarios
    game/modes
    game/rewards)
