library(game/screens/surveys
  REGISTERS SurveyScreens
  USES
    game/screens/rewards
    game/surveys)
