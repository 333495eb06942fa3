library(game/screens/intro
  REGISTERS IntroScreens
  USES
    framework/audio
    framework/clock
    framework/scenarios
    framework/ui/motions
    framework/ui/skins)
