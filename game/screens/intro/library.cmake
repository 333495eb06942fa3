library(game/screens/intro
  REGISTERS IntroScreens
  USES
    framework/audio
    framework/clock
    framework/scenarios)
