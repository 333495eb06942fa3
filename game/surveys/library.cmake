library(game/surveys
  REGISTERS Surveys
  USES
    framework/scenarios
    game/modes
    game/rewards)
