library(game/screens/intro
  REGISTERS IntroScreens
  USES
    engine/models/figures
    framework/audio
    framework/clock
    framework/scenarios
    framework/ui/motions
    framework/ui/skins)
