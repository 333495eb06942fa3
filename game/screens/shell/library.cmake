library(game/screens/shell
  REGISTERS ShellScreens
  USES
    framework/audio
    framework/presentation
    framework/purchases
    game/account
    game/modules
    game/notifications
    game/screens/clans
    game/ui
  TEST_USES
    engine/host
    engine/models/figures)
